#include "gameplay/Runtime/Health/daraz-healing.h"

#include "engine/random.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void DarazHealing::Initialize() {
  AdoptMaxHealth();  // a room may bring stats of its own
  statChanges->OnModified(StatIds::MAX_HEALTH).Add(*this, [this](const StatModifier&) {
    if (AdoptMaxHealth()) daraz->Daraz->animator->Trigger("Heal");
  });
}

bool DarazHealing::AdoptMaxHealth() {
  HealthContext& health = run->HealthContext;
  const int before = std::exchange(health.MaxHealth, stats->Get<int>(StatIds::MAX_HEALTH)), now = health.MaxHealth;
  if (before == now) return false;
  health.CurrentHealth = before > 0 ? static_cast<int>(int64_t(health.CurrentHealth) * now / before) : now;
  return true;
}

void DarazHealing::HealRelative(float factor) {
  HealthContext& health = run->HealthContext;
  const float boost = modifiers->GetFloatMultiplierValue<BoostHealingFactor>();
  const int amount = static_cast<int>(static_cast<float>(health.MaxHealth) * factor * boost),
            before = health.CurrentHealth;
  health.CurrentHealth = std::clamp(before + amount, 0, health.MaxHealth);
  daraz->Daraz->animator->Trigger("Heal");
  if (const int healed = health.CurrentHealth - before; healed > 0)
    texts->Create(
        {.Template = "heal-text", .Value = healed, .Position = Flat(daraz->Daraz->status->damageTracker->Position())});
}

void DarazHealing::AddShield(int amount) {
  run->HealthContext.Shield += amount;
  daraz->Daraz->animator->Trigger("Shield");
}

void DarazHealOnEventListener::OnGameplayEvent(GameplayEvent event, const std::string& context) {
  const IHealOnEvent* chance = nullptr;
  for (const auto& modifier : modifiers->Active()) {
    if (const auto* hero = dynamic_cast<const HealOnCharacterThrow*>(modifier.get()))
      if (event == GameplayEvent::Throw && hero->Character == context) healing->HealRelative(hero->Factor);
    const auto* healer = dynamic_cast<const IHealOnEvent*>(modifier.get());
    if (!chance && healer && healer->Event() == event) chance = healer;
  }
  if (chance && Random::Value() <= chance->Value) healing->HealRelative(chance->factor);
}

ROOM_SERVICES(DarazHealing, DarazHealOnEventListener)

}  // namespace Talvero::Ottrel::Gameplay
