#include "game-commons/Runtime/Runs/play-run-handler.h"

#include "game-commons/Runtime/Runs/run-music.h"

namespace Talvero::Ottrel::Commons::inline Runs {

// Where the first steps in the first two worlds begin.
constexpr int FirstWorldStep = 1, SecondWorldStep = 36;

Task<> PlayRunHandler::PlayRunAsync(std::function<Task<>()> depart) {
  const auto [run, world] = co_await runs->GetAsync();
  co_await depart();
  if (run->CurrentRoomIndex == 0 && run->WorldIndex == 0) ftueSteps->Reset(FirstWorldStep);
  if (run->CurrentRoomIndex == 0 && run->WorldIndex == 1) ftueSteps->Reset(SecondWorldStep);
  PlayMusicOfRoom(*music, *world, run->CurrentRoomIndex);
  if (!ftue->HasBeenShown()) co_await ftue->ShowFtueAsync();
  co_await loader->LoadRunAsync(
      {.run = run, .world = world, .enemyDamage = enemyDamage->GetEnemyDamage(run->WorldIndex)});
  progress->StartRoom(run->CurrentRoomIndex);
  loadingScreen->Toggle(false);
}

}  // namespace Talvero::Ottrel::Commons::inline Runs
