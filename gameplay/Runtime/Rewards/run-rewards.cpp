#include "gameplay/Runtime/Rewards/run-rewards.h"

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "gameplay/announce.h"
#include "ui/pop-text.h"

namespace Talvero::Ottrel::Gameplay {

static auto FindAmount(auto& list, std::string_view resourceId) {
  return std::find_if(list.begin(), list.end(), [&](auto& amount) { return amount.ResourceId == resourceId; });
}

ResourceAmount& AddTo(EarnedResources& list, const ResourceAmount& added) {
  const auto found = FindAmount(list, added.ResourceId);
  if (found == list.end()) return list.emplace_back(added);
  found->Amount += added.Amount;
  return *found;
}

int AmountOf(const EarnedResources& list, std::string_view resourceId) {
  const auto found = FindAmount(list, resourceId);
  return found == list.end() ? 0 : found->Amount;
}

void ResourceAccumulator::Update(const ResourceAmount& amount) {
  if (amount.Amount < 0) return Log::Error("These aren't real resources, you can't take them away.");
  const ResourceAmount all = AddTo(*earned, amount);
  ResourceUpdated.Raise(all.ResourceId, all.Amount, amount.Amount);
}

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

// --- at the end of a run

int CalculateGold(const WorldRewardConfiguration& rewards, int worldIndex, int roomIndex) {
  // Step by step in single precision: 601 for the sixth room of the first world, not 602.
  const float forWorld = rewards.failGoldMultiplier * static_cast<float>(worldIndex + 1);
  const float perRoom = forWorld + 120;
  const float gold = perRoom * static_cast<float>(roomIndex);
  return static_cast<int>(std::ceil(gold));
}

class MainRunTypeRewardHandler final : public virtual Service, public IRunTypeRewardHandler {
 public:
  std::optional<std::vector<ResourceAmount>> TryGetRewards(RunType type, bool win) override {
    if (type != RunType::Main) return std::nullopt;
    const WorldRewardConfiguration& rewards = configurations->GetRewards(run->WorldIndex);
    std::vector<ResourceAmount> amounts{{"gold", CalculateGold(rewards, run->WorldIndex, run->CurrentRoomIndex)}};
    if (win)
      for (const ResourceReward& reward : rewards.winResources) AddTo(amounts, {reward.ResourceId, reward.Amount});
    return amounts;
  }

 private:
  Needs<WorldRewardConfigurations> configurations;
  Needs<ActiveRun> run;
};

REGISTER(RewardConfigurations)

ROOM_SYSTEMS(GameplayRewardSystem)
ROOM_SERVICES(ResourceAccumulator, MainRunTypeRewardHandler)
ROOM_QUEUE(GameplayRewards, 32)

}  // namespace Talvero::Ottrel::Gameplay
