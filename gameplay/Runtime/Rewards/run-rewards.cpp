#include "gameplay/Runtime/Rewards/run-rewards.h"

#include "game-commons/Runtime/Quests/quest-mapping.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

int CalculateGold(const WorldRewardConfiguration& rewards, int worldIndex, int roomIndex) {
  // Step by step in single precision: 601 for the sixth room of the first world, not 602.
  const float forWorld = rewards.failGoldMultiplier * static_cast<float>(worldIndex + 1);
  const float perRoom = forWorld + 120;
  const float gold = perRoom * static_cast<float>(roomIndex);
  return static_cast<int>(std::ceil(gold));
}

std::vector<ResourceAmount> RunRewardHandler::RewardsFor(bool win) const {
  for (const auto& handler : handlers)
    if (const auto rewards = handler->TryGetRewards(run->RunType, win)) return *rewards;
  return {};
}

void RunRewardHandler::PrepareRunRewards(bool win) {
  if (std::exchange(prepared, true))
    return Log::Error("Run rewards have already been prepared, make sure this method is called only once per run.");
  for (const ResourceAmount& amount : RewardsFor(win)) accumulator->Update(amount);
}

void RunRewardHandler::GiveRunRewards(bool win, bool dueToRewardedAd) {
  if (dueToRewardedAd) return closer->Close(*run, {.Win = win, .DueToRewardedAd = true});
  Give(*run, win);
}

void RunRewardHandler::Give(const ActiveRun& run, bool win) {
  closer->Close(run, {.Win = win, .Paid = std::exchange(given, run.AccumulatedRewards)});
  if (std::exchange(hasToldListeners, true)) return;
  for (const auto& listener : listeners)
    Log::Guarded("a listener to a run's rewards", [&] { listener->OnRunRewardsGranted(win); });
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

class QuestRunCompletionListener final : public virtual Service, public IRunRewardsListener {
 public:
  void OnRunRewardsGranted(bool win) override {
    if (run->RunType != RunType::GameplayEvent || !win || events.empty()) return;
    if (const auto quest = mapping->TryGetQuestForEventId(events.front()->EventId)) quests->SendProgress(*quest, 1);
  }

 private:
  Needs<ActiveRun> run;
  Needs<QuestMessageBus> quests;
  NeedsAll<GameplayEventIdContext> events;  // the one that is played, or none
  Needs<QuestToIdMapping> mapping;
};

ROOM_SERVICES(RunRewardHandler, MainRunTypeRewardHandler, QuestRunCompletionListener)

}  // namespace Talvero::Ottrel::Gameplay
