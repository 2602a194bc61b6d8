// Writes what happens on the board as events of analytics.
#include "engine/data/json.h"
#include "game-commons/Runtime/Analytics/game-dispatchers.h"
#include "game-commons/Runtime/Analytics/player-state.h"
#include "game-commons/Runtime/Analytics/standard-parameters.h"
#include "gameplay/Runtime/Plinko/plinko-news.h"

namespace Talvero::Ottrel::Gameplay {

class CloudPlinkoEventDispatcher final : public CloudEventDispatcher {
 public:
  void Initialize() override {
    On<PlinkoRunStarted>([this](auto&) {
      EventParameters state;
      player->FillPlayerState(state);
      Send("plinko_started", state);
    });
    On<PlinkoBallsShot>([this](const PlinkoBallsShot& shot) {
      Send("plinko_shoot",
           {{"rewards", Describe(shot.Rewards)}, {"current_wave", shot.Wave}, {"balls_spent", shot.BallsSpent}});
    });
    On<PlinkoWaveResolved>([this](const PlinkoWaveResolved& wave) {
      Send("plinko_resolve", {{"rewards", Describe(wave.Rewards)},
                              {"wave_rewards", Describe(wave.WaveRewards)},
                              {"current_wave", wave.Wave}});
    });
    On<PlinkoRunFinished>([this](const PlinkoRunFinished& run) {
      Send("plinko_finish", {{"run_active_time", run.RunActiveTime, "{:.2f}"}, {"rewards", Describe(run.Rewards)}});
    });
  }

 private:
  // Only what counts as money.
  std::string Describe(const EarnedResources& rewards) const {
    std::map<std::string, int> amounts;
    for (const ResourceAmount& reward : rewards)
      if (const std::string id = names->GetId(reward.ResourceId); !id.empty()) amounts[id] = reward.Amount;
    return WriteJson(amounts);
  }

  Needs<PlayerStateAnalyticsProvider> player;
  Needs<AnalyticsCurrencyIdMapper> names;
};

void PlinkoAnalyticsBindings::Configure(Builder& builder) {
  ScopedAnalyticsBindings::Configure(builder);
  builder.Register<CloudPlinkoEventDispatcher>();
}

}  // namespace Talvero::Ottrel::Gameplay
