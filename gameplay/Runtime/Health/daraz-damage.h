// What enemies do to the launcher. Each point of its shield takes a whole hit; the rest costs health.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"
#include "gameplay/Runtime/Analytics/gameplay-analytics.h"
#include "gameplay/Runtime/Health/daraz-status.h"
#include "gameplay/Runtime/UI/floating-texts.h"

namespace Talvero::Ottrel::Gameplay {

struct DarazDamageContext {
  float Damage = 0;
  EnemyType Source = EnemyType::Small;
};
using DarazDamageQueue = ReferenceContextCollectionBase<DarazDamageContext>;

// Once in a run, a hit that would end it leaves a little.
struct SecondWindContext {
  bool IsActive = false;
  int SecondWindHp = 0;
};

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
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<FloatingTextRequests> texts;
  Needs<IFeedbackController> feedback;
  Needs<IGameplayAnalyticsCollector> analytics;
};

}  // namespace Talvero::Ottrel::Gameplay
