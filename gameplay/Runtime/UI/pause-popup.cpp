#include "gameplay/Runtime/UI/pause-popup.h"

#include "game-commons/Runtime/Worlds/room-list.h"
#include "gameplay/Runtime/Skills/UI/collected-skills.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel::Gameplay {

void PausePopupPresenter::Prepare() {
  state->TogglePause();
  time.Set(0);
  if (world->RoomCount() > 0)  // otherwise one only tries things
    room->text =
        fmt::format("Room {} of {}", RoomConfigurationProvider::GetRoomVisualIndex(*world, run->CurrentRoomIndex),
                    world->VisualRoomCount());
  else
    room->object->SetActive(false);
  skills->clicked.Add(*this, [this] { ui->CreateOverlay<CollectedSkillsPresenter>(); });
  exit->clicked.Add(*this, [this] {
    if (leaving.IsDone()) leaving = Leave();
  });
}

void PausePopupPresenter::OnClosed() {
  time.Set(1);
  if (state->State() == GameplayState::Paused) state->TogglePause();
}

Task<> PausePopupPresenter::Leave() {
  const auto question = ui->CreateOverlay<YesNoPresenter>(
      YesNoContext{.Title = "You sure?",
                   .Text = "If you exit now, all progress and rewards from this run will be lost!",
                   .YesText = "Stay",
                   .NoText = "Exit"});
  if (co_await question->WaitForDecision()) co_return;
  news->Tell(RunFinished{*run, "quit"});
  if (run->IsRecordable())
    runs->Delete();
  else
    unplayed->Delete();
  co_await loadingScreen->Toggle(true);
  co_await loader->UnloadRunAsync(false);
  loadingScreen->Toggle(false);
}

PRESENTER(PausePopupPresenter, "pause-popup")

}  // namespace Talvero::Ottrel::Gameplay
