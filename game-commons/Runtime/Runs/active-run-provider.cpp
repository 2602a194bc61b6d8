#include "game-commons/Runtime/Runs/active-run-provider.h"

#include "commons/Runtime/Json/json-bindings.h"

namespace Talvero::Ottrel::Commons::inline Runs {

Task<RunAndWorld> ActiveRunProvider::GetAsync() {
  if (auto run = Resume()) {
    auto world = worlds->GetWorld(run->WorldIndex).Get();
    // The world may have been authored anew since.
    run->TotalRoomCount = world->RoomCount();
    run->VisualRoomCount = world->VisualRoomCount();
    if (run->CurrentRoomIndex < run->TotalRoomCount) {
      news->Tell(RunResumed{*run});
      co_return RunAndWorld{run, world};
    }
    runs->Delete();
  }
  const int worldIndex = progress->GetCurrentWorldIndex();
  auto world = worlds->GetWorld(worldIndex).Get();
  auto run = Begin(worldIndex, *world);
  run->Deck = world->forcedRoster.empty() ? co_await deckBuilder->BuildAsync()
                                          : IDeckBuilder::BuildForRoster(world->forcedRoster);
  runs->CreateOrUpdate(run);
  news->Tell(RunStarted{*run, *world, "main", NameOf(run->RunType), run->WorldIndex});
  co_return RunAndWorld{run, world};
}

std::shared_ptr<ActiveRun> ActiveRunProvider::Resume() const {
  auto run = runs->Get();
  if (!run) return nullptr;
  if (run->GameVersion == VersionUtility::GetVersion() && run->WorldIndex < worlds->WorldCount()) return run;
  runs->Delete();
  return nullptr;
}

std::shared_ptr<ActiveRun> ActiveRunProvider::Begin(int worldIndex, const WorldConfiguration& world) const {
  auto run = std::make_shared<ActiveRun>();
  run->Id = Guid::New();
  run->RunType = RunType::Main;
  run->StartTime = clock->UtcNow();
  run->GameVersion = VersionUtility::GetVersion();
  run->WorldIndex = worldIndex;
  run->TotalRoomCount = world.RoomCount();
  run->VisualRoomCount = world.VisualRoomCount();
  HealthContext& health = run->HealthContext;
  health.CurrentHealth = health.MaxHealth = stats->Get<int>(StatIds::MAX_HEALTH);
  health.Shield = stats->Get<int>(StatIds::STARTING_SHIELD);
  run->SkillRerolls = stats->Get<int>(StatIds::SKILL_REROLLS);
  const int starterPoints = world.starterPoints + stats->Get<int>(StatIds::ADDITIONAL_STARTING_SKILLS);
  if (starterPoints > 0) run->SkillPoints.push_back({SkillPool::Starter, starterPoints});
  return run;
}

RunSeedStates CreateSeeds(RandomFactory& randomFactory, uint32_t seed) {
  const auto random = randomFactory.Create(seed);
  RunSeedStates seeds;
  for (const SeedType type : {SeedType::Terrain, SeedType::Room, SeedType::Pickup})
    seeds.States.push_back({type, random->NextUInt()});
  return seeds;
}

void RootRunBindings::Configure(Builder& builder) {
  RegisterPrivateRepository<ActiveRunRepository>(builder);
  builder.Register<DeckValidator>();
}

}  // namespace Talvero::Ottrel::Commons::inline Runs
