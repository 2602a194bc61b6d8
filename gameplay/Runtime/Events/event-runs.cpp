#include "gameplay/Runtime/Events/event-runs.h"

#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"

namespace Talvero::Ottrel::Gameplay {

class GameplayEventRunRewardHandler final : public virtual Service, public IRunTypeRewardHandler {
 public:
  std::optional<std::vector<ResourceAmount>> TryGetRewards(RunType type, bool win) override {
    if (type != RunType::GameplayEvent || !win || rewards.empty()) return std::nullopt;
    std::vector<ResourceAmount> amounts;
    const auto add = [&](const std::vector<ResourceReward>& won) {
      for (const ResourceReward& reward : won) amounts.push_back({reward.ResourceId, reward.Amount});
    };
    add(rewards.front()->ResourceRewards);
    for (const GachaReward& gacha : rewards.front()->GachaRewards) add(gachas->Resolve(gacha));
    return amounts;
  }

 private:
  NeedsAll<GameplayEventRewards> rewards;  // of the event that is played, or none
  Needs<Metagame::Commons::ResourceGachaResolver> gachas;
};

class DeathAlleyRunRewardsListener final : public virtual Service, public IRunRewardsListener {
 public:
  void OnRunRewardsGranted(bool win) override {
    if (!win || events.empty()) return;
    DeathAlleyEventProgress reached = progress->GetProgress(events.front()->EventId);
    ++reached.CurrentStageIndex;
    progress->SaveProgress(reached);
  }

 private:
  NeedsAll<DeathAlleyInjectedRunObject> events;
  Lazy<IDeathAlleyProgressProvider> progress;  // there when the event is
};

ROOM_SERVICES(GameplayEventRunRewardHandler, DeathAlleyRunRewardsListener)

}  // namespace Talvero::Ottrel::Gameplay
