#include "gameplay/Runtime/Health/daraz-healing.h"

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Health/daraz-status.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Also keeps the most health in step with its stat: the launcher then has the same part of it left as before. An
// event's run begins with a health of its own, which grows as the stat does.
class DarazHealing final : public virtual Service, public IDarazHealing, public IInitializable {
 public:
  void Initialize() override;
  void HealRelative(float factor) override;
  void AddShield(int amount) override;
  void ShowHealed(int health) override;

 private:
  bool AdoptMaxHealth();  // whether it changed
  int MaxHealthNow();

  Needs<ActiveRun> run;
  Needs<DarazContext> daraz;
  Needs<ModifierCache> modifiers;
  Needs<IStatProvider> stats;
  Needs<StatModifierMessageBus> statChanges;
  Needs<News> news;
  Needs<FloatingTextRequests> texts;
  int stat = stats->Get<int>(StatIds::MAX_HEALTH);  // when it was last looked at
};

// Some skills heal when something happens.
class DarazHealOnEventListener final : public virtual Service, public IGameplayEventListener {
 public:
  void OnGameplayEvent(GameplayEvent event, const std::string& context) override;

 private:
  Needs<ModifierCache> modifiers;
  Needs<IDarazHealing> healing;
  Needs<RoomRngContext> random;
};

void DarazHealing::Initialize() {
  AdoptMaxHealth();  // a room may bring stats of its own
  statChanges->OnModified(StatIds::MAX_HEALTH).Add(*this, [this](const StatModifier&) {
    if (AdoptMaxHealth()) daraz->Daraz->animator->Play("Heal");
  });
}

int DarazHealing::MaxHealthNow() {
  const int before = std::exchange(stat, stats->Get<int>(StatIds::MAX_HEALTH)), given = run->HealthContext.MaxHealth;
  return run->RunType != RunType::GameplayEvent || before <= 0 ? stat
                                                               : static_cast<int>(int64_t{given} * stat / before);
}

bool DarazHealing::AdoptMaxHealth() {
  HealthContext& health = run->HealthContext;
  const int before = std::exchange(health.MaxHealth, MaxHealthNow()), now = health.MaxHealth;
  if (before == now) return false;
  news->Tell(MaxHealthChanged{now});
  const int least = std::min(health.CurrentHealth, 1);  // a launcher that lives isn't killed by a smaller maximum
  health.CurrentHealth =
      before > 0 ? std::max(static_cast<int>(int64_t(health.CurrentHealth) * now / before), least) : now;
  return true;
}

void DarazHealing::HealRelative(float factor) {
  HealthContext& health = run->HealthContext;
  if (health.CurrentHealth <= 0) return;  // only another life helps now
  const float boost = modifiers->GetFloatMultiplierValue<BoostHealingFactor>();
  const int amount = static_cast<int>(static_cast<float>(health.MaxHealth) * factor * boost),
            before = health.CurrentHealth;
  health.CurrentHealth = std::clamp(before + amount, 0, health.MaxHealth);
  daraz->Daraz->animator->Play("Heal");
  ShowHealed(health.CurrentHealth - before);
}

void DarazHealing::ShowHealed(int health) {
  if (health > 0)
    texts->Create(
        {.Template = "heal-text", .Value = health, .Position = Flat(daraz->Daraz->status->damageTracker->Position())});
}

void DarazHealing::AddShield(int amount) {
  run->HealthContext.Shield += amount;
  daraz->Daraz->animator->Play("Shield");
}

void DarazHealOnEventListener::OnGameplayEvent(GameplayEvent event, const std::string& context) {
  const IHealOnEvent* chance = nullptr;
  for (const auto& modifier : modifiers->Active()) {
    if (const auto* hero = dynamic_cast<const HealOnCharacterThrow*>(modifier.get()))
      if (event == GameplayEvent::Throw && hero->Character == context) healing->HealRelative(hero->Factor);
    const auto* healer = dynamic_cast<const IHealOnEvent*>(modifier.get());
    if (!chance && healer && healer->Event() == event) chance = healer;
  }
  if (chance && random->UnseededRng->Next(0.0f, 1.0f) <= chance->Value) healing->HealRelative(chance->factor);
}

ROOM_SERVICES(DarazHealing, DarazHealOnEventListener)

}  // namespace Talvero::Ottrel::Gameplay
