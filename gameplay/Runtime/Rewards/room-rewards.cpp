#include "gameplay/Runtime/Rewards/room-rewards.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "engine/data/describe.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/announce.h"
#include "ui/pop-text.h"

namespace Talvero::Ottrel::Gameplay {

// Collects what is found and won while the room is played.
class GameplayRewardSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override {
    MessageBus<ResourceFoundContext>::RegisterListener(*this, [this](const ResourceFoundContext& message) {
      earned->Create({.Reward = message.Found, .ShowPop = true, .Position = message.Position});
    });
    MessageBus<GameplayRewardKeyContext>::RegisterListener(
        *this, [this](const GameplayRewardKeyContext& message) { Earn(message); });
  }

  void FixedUpdate(float fixedDeltaTime) override {
    for (const GameplayRewardContext& one : earned->Values()) {
      if (one.ShowPop) popTexts->Show(std::to_string(one.Reward.Amount), one.Position);
      accumulator->Update(one.Reward);
      MessageBus<GameplayRewardContext>::SendMessage(one);
    }
    earned->Clear();
  }

 private:
  void Earn(const GameplayRewardKeyContext& message) {
    const ResourceReward* reward = rewards->Get(message.RewardId);
    if (!reward) return Log::Warning("No gameplay reward configured for key {}", message.RewardId);
    earned->Create(
        {.Reward = {reward->ResourceId, reward->Amount}, .ShowPop = message.ShowPop, .Position = message.Position});
  }

  Needs<GameplayRewards> earned;
  Needs<ResourceAccumulator> accumulator;
  Needs<RewardCollection> rewards;
  Needs<PopTextController> popTexts;
};

REGISTER(RewardConfigurations)

ROOM_SYSTEMS(GameplayRewardSystem)
ROOM_QUEUE(GameplayRewards, 32)

}  // namespace Talvero::Ottrel::Gameplay
