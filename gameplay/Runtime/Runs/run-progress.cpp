#include "gameplay/Runtime/Runs/run-progress.h"

#include <boost/algorithm/string/case_conv.hpp>
#include "game-commons/Runtime/Quests/quest-mapping.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// --- the end

void RunCloser::Close(const ActiveRun& run, RunEnding ending) {
  const std::string source = boost::algorithm::to_lower_copy(NameOf(run.RunType)) +
                             (ending.DueToRewardedAd ? "_rewards_rewarded_ad" : "_rewards");
  for (const ResourceAmount& earned : run.AccumulatedRewards)
    resources->Update(earned.ResourceId, earned.Amount, {.changeContext = ResourceChangeContext{.Source = source}});
  if (ending.DueToRewardedAd || !run.IsRecordable()) return;
  if (ending.Win && progress->GetCurrentWorldIndex() == run.WorldIndex) progress->FinishCurrentWorld();
  runs->Delete();
}

// --- from room to room

bool RunProgressController::RecordRoomWin(const std::shared_ptr<ActiveRun>& run) {
  const bool leadsToBoss = room->Type == RoomType::BossSubRoom;
  if (!leadsToBoss && run->CurrentRoomIndex + 1 >= world->RoomCount()) return true;
  if (leadsToBoss) {
    ++run->RoomSubIndex;
  } else {
    ++run->CurrentRoomIndex;
    run->RoomSubIndex = 0;
    run->BossRoomProgress = 0;
  }
  if (run->IsRecordable()) runs->CreateOrUpdate(run);
  return false;
}

// --- rewards

void RunRewardHandler::PrepareRunRewards(bool win) {
  if (std::exchange(prepared, true))
    return Log::Error("Run rewards have already been prepared, make sure this method is called only once per run.");
  for (const auto& handler : handlers)
    if (const auto rewards = handler->TryGetRewards(run->RunType, win)) {
      for (const ResourceAmount& amount : *rewards) accumulator->Update(amount);
      return;
    }
}

void RunRewardHandler::GiveRunRewards(bool win, bool dueToRewardedAd) {
  closer->Close(*run, {.Win = win, .DueToRewardedAd = dueToRewardedAd});
  if (dueToRewardedAd) return;
  for (const auto& listener : listeners)
    Log::Guarded("a listener to a run's rewards", [&] { listener->OnRunRewardsGranted(win); });
}

class QuestRunCompletionListener final : public virtual Service, public IRunRewardsListener {
 public:
  void OnRunRewardsGranted(bool win) override {
    if (run->RunType == RunType::Main) quests->SendProgress(QuestType::PlayMainGameMode, 1);
    if (run->RunType != RunType::GameplayEvent || !win || events.empty()) return;
    if (const auto quest = mapping->TryGetQuestForEventId(events.front()->EventId)) quests->SendProgress(*quest, 1);
  }

 private:
  Needs<ActiveRun> run;
  Needs<QuestMessageBus> quests;
  NeedsAll<GameplayEventIdContext> events;  // the one that is played, or none
  Needs<QuestToIdMapping> mapping;
};

ROOM_SERVICES(RunProgressController, RunRewardHandler, QuestRunCompletionListener)

}  // namespace Talvero::Ottrel::Gameplay
