#include "gameplay/Runtime/Runs/run-progress.h"

#include <boost/algorithm/string/case_conv.hpp>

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

ROOM_SERVICES(RunProgressController)

}  // namespace Talvero::Ottrel::Gameplay
