// The gallery's page of rewards: one of everything that can be won.
#include "commons/Runtime/Rewards/reward-views.h"
#include "engine/describe.h"

namespace Talvero {

using namespace Commons;

class RewardShelf : public Component {
 public:
  std::shared_ptr<RewardViewObjects> views;

  void OnCreated() override {
    const auto resources = Assets::Load<ConfigAssetResourceRepository>("resources");
    const auto scope = Scope::Build(nullptr, [&](Builder& builder) {
      builder.RegisterInstance(resources);
      builder.Register<RewardViewDisplayHandler>();
    });
    IRewardViewDisplayHandler& handler = *scope->Get<IRewardViewDisplayHandler>();
    int amount = 5;
    for (const Resource& resource : resources->resources) {
      ResourceReward reward;
      reward.ResourceId = resource.Id;
      reward.Amount = resource.Type == ResourceType::NonConsumable ? 1 : amount = amount * 3 % 9'999'991;
      handler.Handle(Clone(*views->BasicResourceRewardView, object), reward, {});
    }
    TimedReward energy;
    energy.AffectedResources = {"energy"};
    energy.DurationInSeconds = 3600;
    for (const auto& view : {views->BasicTimedRewardView, views->FlowTimedRewardView})
      handler.Handle(Clone(*view, object), energy, {});
    GachaReward pulls;
    pulls.Pulls = 10;
    pulls.IconAddress = "hero-key";
    handler.Handle(Clone(*views->BasicGachaRewardView, object), pulls, {});
    ResourceReward gold;
    gold.ResourceId = "gold";
    gold.Amount = 50;
    handler.Handle(Clone(*views->FlowResourceRewardView, object), gold, {.ShowPrefix = false});
  }
  DESCRIBE(RewardShelf, (Component), views)
};
REGISTER(RewardShelf)

}  // namespace Talvero
