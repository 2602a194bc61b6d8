#include "game-commons/Runtime/Rooms/room-stats.h"

#include <fmt/core.h>

#include "engine/data/types.h"

namespace Talvero::Ottrel::Commons::inline Rooms {

template <class Key>
static int Sum(const std::map<Key, int>& counts) {
  int sum = 0;
  for (auto [key, count] : counts) sum += count;
  return sum;
}

template <class Key>
static std::string Breakdown(const std::map<Key, int>& counts) {
  std::string text;
  for (auto [key, count] : counts) text += fmt::format("{}{}:{}", text.empty() ? "" : " ", Engine::NameOf(key), count);
  return text;
}

std::string RoomStats::ToString() const {
  const int destroyed = Sum(BlocksDestroyed);
  return fmt::format(
      "Room Number: {}\nNumber of Blocks: {}\nNumber of Enemies: {}\nEnemies Killed: {}\nTotal Blocks Destroyed: {}\n"
      "% destruction: {}\nXP Collected: {}\nScore Collected: {}\nBlock Breakdown: {}\nShots Fired: {}\nHits Taken: {}\n"
      "Total Damage Dealt: {}\nHit Breakdown: {}",
      RoomNumber, TotalBlocksAtStart, EnemyCount, EnemiesKilled, destroyed,
      TotalBlocksAtStart ? float(destroyed) * 100 / TotalBlocksAtStart : 0, CollectedXp, CollectedScore,
      Breakdown(BlocksDestroyed), ShotsFired, Sum(EnemyHitCount), TotalDamage, Breakdown(EnemyHitCount));
}

}  // namespace Talvero::Ottrel::Commons::inline Rooms
