// The gallery's page of rewards: one of everything that can be won.
#include "commons/Runtime/Rewards/reward-views.h"
#include "engine/describe.h"

namespace Talvero {

using namespace Commons;

class RewardShelf : public Component {
 public:
  Ref<ResourceRewardView> resourceView, gachaView;
  Ref<TimedRewardView> timedView;

  void OnCreated() override {
    const auto resources = Assets::Load<ConfigAssetResourceRepository>("resources");
    RewardViewDisplayHandler handler(resources);
    int amount = 5;
    for (const Resource& resource : resources->resources) {
      if (resource.Id.ends_with("_upgrade")) continue;
      ResourceReward reward;
      reward.ResourceId = resource.Id;
      reward.Amount = resource.Type == ResourceType::NonConsumable ? 1 : amount = amount * 3 % 9'999'991;
      handler.Handle(Clone(*resourceView, object), reward, {});
    }
    TimedReward energy;
    energy.AffectedResources = {"energy"};
    energy.DurationInSeconds = 3600;
    handler.Handle(Clone(*timedView, object), energy, {});
    GachaReward pulls;
    pulls.Pulls = 10;
    pulls.IconAddress = "hero-key";
    handler.Handle(Clone(*gachaView, object), pulls, {});
  }
  DESCRIBE(RewardShelf, (Component), resourceView, gachaView, timedView)
};
REGISTER(RewardShelf)

}  // namespace Talvero
