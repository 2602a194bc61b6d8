// What balls bring. During a wave it is only counted; when the last ball has gone, it becomes the player's.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Plinko/plinko-bumper.h"
#include "gameplay/Runtime/Plinko/plinko-news.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rewards/prize-counters.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoHudPresenter;

class PlinkoResourceAccumulator final : public virtual Service {
 public:
  void Update(const ResourceAmount& amount);
  const EarnedResources& Accumulated() const { return accumulated; }  // by this wave
  const EarnedResources& Consumed() const { return *consumed; }       // by those before it: the player has it
  int GetCurrent(std::string_view resourceId) const { return AmountOf(accumulated, resourceId); }  // of this wave
  EarnedResources Consume();                            // gives what the wave has brought, once
  Event<const std::string&, int, int> ResourceUpdated;  // its id, all that the visit has brought, how much was added

 private:
  EarnedResources accumulated;
  Needs<EarnedResources> consumed;
};

class PlinkoRewardConsumer final : public virtual Service {
 public:
  ResourceAmount RewardOf(const Events::PlinkoTubeConfiguration& tube) const;  // for a ball that falls in now
  void AddSlotReward(int slotIndex, Vec2 place);
  void AddBumperReward(const PlinkoBumper& bumper);  // of the prize that is in it

  Task<> ConsumeAccumulatedRewardsAsync();  // done when the player has seen it
  bool IsConsuming() const { return consuming; }

 private:
  ResourceAmount GoldFor(int multiplier) const;
  void Add(const ResourceAmount& reward, Vec2 place);
  void Grant();

  Needs<Events::PlinkoLayoutConfiguration> layout;
  Needs<Events::PlinkoEventProgress> progress;
  Needs<Events::PlinkoEventProgressProvider> progressProvider;
  Needs<PlinkoResourceAccumulator> accumulator;
  Needs<PlinkoAnalyticsContext> analytics;
  Needs<PlinkoVisualSettings> visuals;
  Needs<PrizeCountersPresenter> counters;
  Lazy<PlinkoHudPresenter> hud;
  Needs<PlayerResourceHandler> resources;
  Needs<IStatProvider> stats;
  Needs<ResourceSettings> ids;
  Needs<ResourceGachaResolver> gachas;
  bool consuming = false;
};

// What is in the bumpers, and how much they still stand.
class PlinkoBumperController final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;
  bool TrySetBumperHp(PlinkoBumper& bumper) const;  // not for a large one of which nothing is known
  void ShowReward(PlinkoBumper& bumper) const;
  void ResetBumpers();  // those that have burst come back

 private:
  void OnDamaged(const PlinkoBumper& bumper);
  void OnDestroyed(PlinkoBumper& bumper);

  std::vector<Ref<PlinkoBumper>> destroyed;  // in this wave
  Needs<Events::PlinkoLayoutConfiguration> layout;
  Needs<Events::PlinkoEventProgress> progress;
  Needs<PlinkoRewardConsumer> rewards;
  Needs<ResourceIconLoader> icons;
};

}  // namespace Talvero::Ottrel::Gameplay
