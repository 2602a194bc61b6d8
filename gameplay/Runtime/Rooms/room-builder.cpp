#include "gameplay/Runtime/Rooms/room-builder.h"

#include "commons/Runtime/Utilities/Hashing/hashing.h"

namespace Talvero::Ottrel::Gameplay {

// A boss room is the same for everyone: its seed is authored. The rooms that lead to the boss each have their own.
static std::optional<uint32_t> BossSeed(const IRoomConfiguration& room, const ActiveRun& run) {
  static constexpr uint32_t FinalRoomSeed = 45141;
  const auto* boss = dynamic_cast<const BossRoomConfiguration*>(&room);
  if (!boss) return std::nullopt;
  const uint32_t seed =
      run.BossRoomProgress >= 1
          ? FNV1::ComputeHash({boss->seed, FinalRoomSeed})
          : FNV1::ComputeHash({boss->seed, uint32_t(run.CurrentRoomIndex), uint32_t(run.RoomSubIndex)});
  return std::max(seed, 1u);  // a generator with seed 0 would always draw the same
}

RoomBuildContext RoomBuilder::Build(const WorldConfiguration& world, const ActiveRun& run) {
  const auto& room = RoomConfigurationProvider::GetRoomConfigurationForIndex(world, run.CurrentRoomIndex);
  const std::optional<uint32_t> bossSeed = BossSeed(*room, run);
  auto random = std::make_shared<RoomRngContext>();
  random->UnseededRng = randomFactory->Create(bossSeed);
  for (const RunSeedState& state : run.SeedStates.States)
    if (const uint32_t seed = bossSeed.value_or(state.State))
      random->SeededRngs[state.Type] = randomFactory->Create(seed);
  return {random, room};
}

}  // namespace Talvero::Ottrel::Gameplay
