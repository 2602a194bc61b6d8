#include "gameplay/Runtime/Score/xp-tiers.h"

#include "engine/data/describe.h"
#include "gameplay/Runtime/Score/UI/room-bar.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

XpTier XpTierEvaluator::GetTierInfo(int64_t collectedScore) const {
  int64_t start = 0;
  for (size_t i = 0; i < settings->baseXpLevels.size(); ++i) {
    const int64_t end = settings->baseXpLevels[i] * score->RecommendedAttackPower;
    if (collectedScore < end) return {static_cast<int>(i), collectedScore - start, end - start};
    start = end;
  }
  return {};
}

float RoomScoreCollector::BossProgress() const {
  const auto& boss = dynamic_cast<const BossRoomConfiguration&>(*configuration);
  if (boss.requiredScore <= 0) return 1;
  return static_cast<float>(score->CollectedScore) / static_cast<float>(boss.requiredScore);
}

bool RoomScoreCollector::FillsTier() const {
  const XpTier tier = Tier();
  return room->Type == RoomType::Normal && tier.Index >= 0 && score->CollectedXpScore >= tier.Missing();
}

bool RoomScoreCollector::EmptiesBar() const {
  return room->Type == RoomType::BossSubRoom ? run->BossRoomProgress + BossProgress() >= 1 : FillsTier();
}

// A room fills one tier at most; what is left over is lost. On the way to a boss XP fills none: the next room that can,
// completes it.
void RoomScoreCollector::Settle() {
  const auto* range = dynamic_cast<const RoomRangeConfiguration*>(configuration.get());
  if (range && range->blockXpCollection) score->CollectedXpScore = 0;
  if (const XpTier tier = Tier(); tier.Index >= 0)
    score->CollectedXpScore =
        std::min(score->CollectedXpScore, room->Type == RoomType::Normal ? tier.Missing() : tier.Missing() - 1);
  if (room->Type == RoomType::BossSubRoom) score->BossProgressCollected = BossProgress();
}

std::vector<SkillPool> RoomScoreCollector::SkillsToCome() const {
  std::vector<SkillPool> pools;
  if (FillsTier()) pools.push_back(world->destructionSkillPool);
  if (const auto* range = dynamic_cast<const RoomRangeConfiguration*>(configuration.get()))
    pools.insert(pools.end(), range->skillPointAllocations.begin(), range->skillPointAllocations.end());
  return pools;
}

Task<> RoomScoreCollector::Collect() {
  Settle();
  stats->CollectedScore += score->CollectedScore;
  stats->CollectedXp += score->CollectedXpScore;
  const XpTier tier = Tier();
  if (room->Type == RoomType::BossSubRoom)
    co_await bar->Drain(1 - Clamp01(run->BossRoomProgress + score->BossProgressCollected));
  else if (FillsTier())
    co_await LevelUp(tier.Index);
  else if (tier.Index >= 0)
    co_await bar->Drain(static_cast<float>(tier.Missing() - score->CollectedXpScore) / static_cast<float>(tier.Target));
}

Task<> RoomScoreCollector::LevelUp(int tier) {
  const SkillPool pool = world->destructionSkillPool;
  run->SkillPoints.push_back({pool, 1});
  co_await bar->Drain(0);  // the cards are what bursts out
  points->Create({.Pool = pool});
  co_await Until([this] { return !points->Any(); });
  bar->ShowTier(tiers->GetTierInfo(run->XpScore + score->CollectedXpScore).Index);
}

REGISTER(XpScoreSettings)

ROOM_SERVICES(XpTierEvaluator, RoomScoreCollector)

}  // namespace Talvero::Ottrel::Gameplay
