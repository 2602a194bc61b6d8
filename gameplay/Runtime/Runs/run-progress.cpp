#include "gameplay/Runtime/Runs/run-progress.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// --- the end

void RunCloser::Initialize() {
  const auto run = runs->Get();
  const bool isWon = run && run->TotalRoomCount > 0 && run->CurrentRoomIndex == run->TotalRoomCount;
  if (!isWon) return;
  Close(*run, {.Win = true});
  --run->CurrentRoomIndex;  // back in its last room, as the news of its end tells it
  paidAtStart = run;
}

void RunCloser::Close(const ActiveRun& run, RunEnding ending) {
  const std::string source = boost::algorithm::to_lower_copy(NameOf(run.RunType)) +
                             (ending.DueToRewardedAd ? "_rewards_rewarded_ad" : "_rewards");
  for (const auto& [resource, earned] : run.AccumulatedRewards)
    if (const int due = earned - AmountOf(ending.Paid, resource))
      resources->Update(resource, due, {.changeContext = ResourceChangeContext{.Source = source}});
  if (ending.DueToRewardedAd || !run.IsRecordable()) return;
  if (ending.Win && progress->GetCurrentWorldIndex() == run.WorldIndex) progress->FinishCurrentWorld();
  runs->Delete();
  quests->SendProgress(QuestType::PlayMainGameMode, 1);
  quests->Settled.Raise();
}

// --- from room to room

bool RunProgressController::IsLastRoom() const {
  return room->Type != RoomType::BossSubRoom && run->CurrentRoomIndex + 1 >= world->RoomCount();
}

void RunProgressController::RecordRoomWin(const std::shared_ptr<ActiveRun>& run) {
  if (room->Type == RoomType::BossSubRoom) {
    ++run->RoomSubIndex;
  } else {
    ++run->CurrentRoomIndex;
    run->RoomSubIndex = 0;
    run->BossRoomProgress = 0;
  }
  if (run->IsRecordable()) runs->CreateOrUpdate(run);
}

ROOM_SERVICES(RunProgressController)

}  // namespace Talvero::Ottrel::Gameplay
