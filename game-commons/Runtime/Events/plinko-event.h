// The event Dozovuvi: balls fall through a board, on which bumpers hide prizes. Here is what its document says, what is
// kept from one visit to the next, and the way in. The board is gameplay/Runtime/Plinko.
#pragma once

#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Events/event-play.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"

namespace Talvero::Ottrel::Commons::Events {

class PlinkoEventConfiguration : public EventConfiguration {
 public:
  std::string LayoutId;      // the address of its layout
  int InitialBallCount = 0;  // of one wave; 0: five
  DESCRIBE(PlinkoEventConfiguration, (EventConfiguration), LayoutId, InitialBallCount)
};

// --- the layout, a document

struct PlinkoTubeConfiguration {  // a slot at the foot of the board
  ResourceName ResourceId;
  int Multiplier = 0;  // how much of it; of gold, how many times what a ball is worth
  float Weight = 0;    // its width, against the others
  DESCRIBE(PlinkoTubeConfiguration, (), ResourceId, Multiplier, Weight)
};

BOOST_DEFINE_ENUM_CLASS(BumperSize, Small, Medium, Large, XLarge)

// The first two sizes are as new in each wave, and give gold.
struct SmallBumperRewardConfiguration {
  BumperSize Size{};
  int Hp = 0, CashMultiplier = 0;
  DESCRIBE(SmallBumperRewardConfiguration, (), Size, Hp, CashMultiplier)
};
// The others keep their cracks until they burst, whenever that is. Then the next prize is in them.
struct BumperRewardEntry {
  int Hp = 0;
  std::optional<GachaReward> GachaReward;
  std::optional<ResourceReward> ResourceReward;
  DESCRIBE(BumperRewardEntry, (), Hp, GachaReward, ResourceReward)
};
struct LargeBumperRewardConfiguration {
  std::string BumperId;
  std::vector<BumperRewardEntry> RewardTable;  // after the last one, the first
  DESCRIBE(LargeBumperRewardConfiguration, (), BumperId, RewardTable)
};

class PlinkoLayoutConfiguration : public Object {
 public:
  std::string LayoutId;
  std::vector<AssetReference<SceneObject>> ShapeIds;  // boards: one is drawn by lot for each visit
  uint32_t Seed = 0;
  std::vector<PlinkoTubeConfiguration> Tubes;  // from left to right
  std::vector<SmallBumperRewardConfiguration> SmallBumpers;
  std::vector<LargeBumperRewardConfiguration> LargeBumpers;

  const LargeBumperRewardConfiguration* FindLargeBumper(std::string_view bumperId) const;  // nullptr when there is none
  DESCRIBE(PlinkoLayoutConfiguration, (), LayoutId, ShapeIds, Seed, Tubes, SmallBumpers, LargeBumpers)
};
using PlinkoLayouts = IAddressableConfigProvider<PlinkoLayoutConfiguration>;

// --- what is kept

struct LargeBumperState {
  std::string Id;
  int CurrentRewardTableIndex = 0;  // counts on for ever
  float Progress = 0;               // the part of its hits that it has taken
  DESCRIBE(LargeBumperState, (), Id, CurrentRewardTableIndex, Progress)

  // nullptr when it has none.
  const BumperRewardEntry* CurrentEntry(const LargeBumperRewardConfiguration& bumper) const;
};

class PlinkoEventProgress : public EventInstanceEntityBase {
 public:
  uint32_t RngState = 0;
  std::vector<LargeBumperState> BumperStates;
  LargeBumperState* FindBumper(std::string_view bumperId);  // nullptr when there is none
  DESCRIBE(PlinkoEventProgress, (EventInstanceEntityBase), RngState, BumperStates)
};

class PlinkoEventProgressProvider final : public EventProgressProviderBase<PlinkoEventProgress> {
 public:
  // With a state for each large bumper that the layout has by now.
  std::shared_ptr<PlinkoEventProgress> GetProgress(const ActiveEventContext& event) const;

 private:
  Needs<PlinkoLayouts> layouts;
};

// --- the way in

struct IPlinkoRunLoader {
  struct Load {
    int StartingBalls = 0, MinimumLoadCount = 0;
    ActiveEventContext Event;
    std::shared_ptr<const PlinkoLayoutConfiguration> Layout;
    std::shared_ptr<PlinkoEventProgress> Progress;  // a copy, which is stored after each wave
  };
  virtual Task<> LoadPlinkoRunAsync(Load load) = 0;  // done when the board can be played
  virtual Task<> UnloadPlinkoRunAsync() = 0;         // to the menu
};

class PlinkoEventStarter final : public EventStarterBase<PlinkoEventConfiguration> {
 public:
  Task<> StartEventAsync(ActiveEventContext event, CostConsumeResult paid) override;

 private:
  IPlinkoRunLoader::Load Prepare(const ActiveEventContext& event) const;

  Needs<PlinkoLayouts> layouts;
  Needs<PlinkoEventProgressProvider> progress;
  Needs<PlayerResourceHandler> resources;
  Needs<ILoadingScreenController> loadingScreen;
  Needs<IPlinkoRunLoader> loader;
};

struct RootPlinkoBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::Events
