#include "gameplay/Runtime/Health/daraz-damage.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Health/daraz-status.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Takes all hits of a frame together.
class DarazDamageSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  int TakeHits();  // gives the damage that came through
  void Hurt(int damage);

  Needs<DarazDamageQueue> hits;
  Needs<ActiveRun> run;
  Needs<SecondWindContext> secondWind;
  Needs<RoomGuardContext> roomGuard;
  Needs<ModifierCache> modifiers;
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<FloatingTextRequests> texts;
  Needs<IFeedbackController> feedback;
  Needs<News> news;
};

void DarazDamageSystem::Update(float deltaTime) {
  if (!hits->Any()) return;
  if (const int damage = TakeHits(); damage > 0)
    Hurt(damage);
  else
    daraz->Daraz->animator->Play("Block");
  feedback->PlayFeedback(settings->HitFeedback);
}

int DarazDamageSystem::TakeHits() {
  int& shield = run->HealthContext.Shield;
  const bool hasRoomGuard = modifiers->TryGetModifier<RoomIgnoresFirstAttack>();
  int damage = 0;
  for (const DarazDamageContext& hit : hits->Values()) {
    if (hasRoomGuard && !std::exchange(roomGuard->IsUsed, true)) {
      news->Tell(AttackBlocked{});
    } else if (shield > 0) {
      --shield;
      news->Tell(AttackBlocked{});
    } else {
      damage += static_cast<int>(hit.Damage);
      news->Tell(DarazHurt{static_cast<int>(hit.Damage), hit.Source});
    }
  }
  hits->Clear();
  return damage;
}

void DarazDamageSystem::Hurt(int damage) {
  int& health = run->HealthContext.CurrentHealth;
  const int least = secondWind->IsActive ? std::min(secondWind->SecondWindHp, health) : 0;
  health = std::max(health - damage, least);
  Daraz& launcher = *daraz->Daraz;
  launcher.animator->Play("Hit");
  launcher.status->animator->Play("TakingDamage");
  texts->Create(
      {.Template = "damage-text", .Value = -damage, .Position = Flat(launcher.status->damageTracker->Position())});
}

ROOM_SYSTEMS(DarazDamageSystem)
ROOM_CONTEXTS(SecondWindContext, RoomGuardContext)
ROOM_QUEUE(DarazDamageQueue, 32)

}  // namespace Talvero::Ottrel::Gameplay
