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
  DarazDamageSystem(std::shared_ptr<DarazDamageQueue> hits, std::shared_ptr<ActiveRun> run,
                    std::shared_ptr<SecondWindContext> secondWind, std::shared_ptr<DarazContext> daraz,
                    std::shared_ptr<DarazGameplaySettings> settings, std::shared_ptr<FloatingTextRequests> texts,
                    std::shared_ptr<IFeedbackController> feedback,
                    std::shared_ptr<IGameplayAnalyticsCollector> analytics)
      : hits(std::move(hits)),
        run(std::move(run)),
        secondWind(std::move(secondWind)),
        daraz(std::move(daraz)),
        settings(std::move(settings)),
        texts(std::move(texts)),
        feedback(std::move(feedback)),
        analytics(std::move(analytics)) {}
  void Update(float deltaTime) override;

 private:
  int TakeHits();  // gives the damage that came through
  void Hurt(int damage);

  const std::shared_ptr<DarazDamageQueue> hits;
  const std::shared_ptr<ActiveRun> run;
  const std::shared_ptr<SecondWindContext> secondWind;
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<FloatingTextRequests> texts;
  const std::shared_ptr<IFeedbackController> feedback;
  const std::shared_ptr<IGameplayAnalyticsCollector> analytics;
};

}  // namespace Talvero::Ottrel::Gameplay
