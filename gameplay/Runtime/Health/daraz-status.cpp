#include "gameplay/Runtime/Health/daraz-status.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class DarazStatusSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnDisplay() override;
  void Update(float deltaTime) override;

 private:
  void ShowHealth();

  Needs<DarazContext> daraz;
  Needs<ActiveRun> run;
  Needs<RoomGuardContext> roomGuard;
  Needs<ModifierCache> modifiers;
  Needs<IStatProvider> values;
  Needs<RoomStats> stats;
  Needs<RoomContext> room;
  Needs<GameplaySettings> settings;
  Needs<ActiveAimContext> aim;
};

static void ShowCount(int count, int& shown, const Ref<Text>& text, const Ref<SceneObject>& container) {
  if (std::exchange(shown, count) == count) return;
  text->text = std::to_string(count);
  container->SetActive(count > 0);
}

void DarazStatusView::Show(const HealthContext& health, bool hasOneTimeShield) {
  const bool another = std::exchange(maxHp, health.MaxHealth) != health.MaxHealth;
  if (another) maxHpText->text = std::to_string(maxHp);
  const float left = maxHp > 0 ? static_cast<float>(health.CurrentHealth) / static_cast<float>(maxHp) : 0;
  const float before = hpBar->TargetValue();
  if (!another && left < before) Lose(left, before);
  hpBar->SetValue(left, another);
  ShowCount(health.Shield, shield, shieldText, shieldContainer);
  ShowCount(static_cast<int>(health.PendingRevives.size()), revives, reviveText, reviveContainer);
  for (const Ref<SceneObject>& each : oneTimeShieldObjects) each->SetActive(hasOneTimeShield);
}

// The bar runs back below it. Another hit meanwhile makes it longer.
void DarazStatusView::Lose(float from, float to) {
  if (lostPart->object->IsActive()) to = std::max(to, lostPart->AnchorMax().x);
  lostPart->SetAnchorsX(from, to);
  lostPart->object->SetActive(true);
  lostPart->object->Get<Animator>()->Play("Lose");
}

// The number counts along with the bar.
void DarazStatusView::Update() {
  const int hp = RoundToInt(hpBar->CurrentValue() * static_cast<float>(maxHp));
  if (std::exchange(lastSeenHp, hp) == hp) return;
  hpText->text = std::to_string(hp);
  animator->SetBool("LowHP", hpBar->CurrentValue() <= hpBar->normalizedCutoffs[0]);
}

// By now the launcher has what the room adds to it.
GameplayTaskPtr DarazStatusSystem::OnDisplay() {
  ShowHealth();
  daraz->Daraz->status->attackPowerText->SetValue(static_cast<float>(values->Get<int>(StatIds::ATTACK_POWER)), true);
  return nullptr;
}

void DarazStatusSystem::ShowHealth() {
  daraz->Daraz->status->Show(run->HealthContext,
                             modifiers->TryGetModifier<RoomIgnoresFirstAttack>() && !roomGuard->IsUsed);
}

void DarazStatusSystem::Update(float deltaTime) {
  DarazStatusView& view = *daraz->Daraz->status;
  ShowHealth();
  const int shots = UsesAttempts(*room, *settings) ? room->NumberOfAttempts : 0;
  view.shotsLeft->Show(shots - stats->ShotsFired, shots, aim->ActiveAim.has_value());
  const auto attackPower = static_cast<float>(values->Get<int>(StatIds::ATTACK_POWER));
  if (view.attackPowerText->TargetValue() == attackPower) return;
  view.attackPowerText->SetValue(attackPower, false);
  daraz->Daraz->animator->Play("Attack");
}

REGISTER(DarazStatusView)

ROOM_SYSTEMS(DarazStatusSystem)

}  // namespace Talvero::Ottrel::Gameplay
