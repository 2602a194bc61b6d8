#include "game-commons/Runtime/Runs/play-run-handler.h"

namespace Talvero::Ottrel::Commons::inline Runs {

// Where the first steps in the first two worlds begin.
constexpr int FirstWorldStep = 1, SecondWorldStep = 36;

PlayRunHandler::PlayRunHandler(std::shared_ptr<IActiveRunProvider> runs, std::shared_ptr<IRunLoader> loader,
                               std::shared_ptr<Talvero::Commons::Feedback::IMusicManager> music,
                               std::shared_ptr<ILoadingScreenController> loadingScreen,
                               std::shared_ptr<IGameProgressController> progress,
                               std::shared_ptr<IEnemyDamageProvider> enemyDamage,
                               std::shared_ptr<IFtueStepProvider> ftueSteps)
    : runs(std::move(runs)),
      loader(std::move(loader)),
      music(std::move(music)),
      loadingScreen(std::move(loadingScreen)),
      progress(std::move(progress)),
      enemyDamage(std::move(enemyDamage)),
      ftueSteps(std::move(ftueSteps)) {}

Task<> PlayRunHandler::PlayRunAsync() {
  const auto [run, world] = co_await runs->GetAsync();
  if (run->CurrentRoomIndex == 0 && run->WorldIndex == 0) ftueSteps->Reset(FirstWorldStep);
  if (run->CurrentRoomIndex == 0 && run->WorldIndex == 1) ftueSteps->Reset(SecondWorldStep);
  music->PlayMusic(Talvero::Commons::Feedback::MusicType::Game);
  co_await loader->LoadRunAsync(
      {.run = run, .world = world, .enemyDamage = enemyDamage->GetEnemyDamage(run->WorldIndex)});
  progress->StartRoom(run->CurrentRoomIndex);
  loadingScreen->Toggle(false);
}

}  // namespace Talvero::Ottrel::Commons::inline Runs
