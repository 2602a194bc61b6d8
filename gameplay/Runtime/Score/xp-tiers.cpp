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

bool RoomScoreCollector::EmptiesBar() const {
  if (room->Type == RoomType::BossSubRoom) return run->BossRoomProgress + BossProgress() >= 1;
  const XpTier tier = tiers->GetTierInfo(run->XpScore);
  return tier.Index >= 0 && score->CollectedXpScore >= tier.Missing();
}

Task<> RoomScoreCollector::Collect() {
  const auto* range = dynamic_cast<const RoomRangeConfiguration*>(configuration.get());
  if (range && range->blockXpCollection) score->CollectedXpScore = 0;
  stats->CollectedScore += score->CollectedScore;
  if (room->Type == RoomType::Normal) co_await FillTier();
  if (room->Type == RoomType::BossSubRoom) co_await ComeNearerToBoss();
  stats->CollectedXp += score->CollectedXpScore;
}

// A room fills one tier at most; what is left over is lost.
Task<> RoomScoreCollector::FillTier() {
  const XpTier tier = tiers->GetTierInfo(run->XpScore);
  if (tier.Index < 0) co_return;
  if (score->CollectedXpScore >= tier.Missing()) {
    score->CollectedXpScore = tier.Missing();
    co_await LevelUp(tier.Index);
  } else {
    co_await bar->Drain(static_cast<float>(tier.Missing() - score->CollectedXpScore) / static_cast<float>(tier.Target));
  }
}

Task<> RoomScoreCollector::LevelUp(int tier) {
  const SkillPool pool = world->destructionSkillPool;
  run->SkillPoints.push_back({pool, 1});
  co_await bar->Drain(0);  // the cards are what bursts out
  points->Create({.Pool = pool});
  co_await Until([this] { return !points->Any(); });
  bar->ShowTier(tiers->GetTierInfo(run->XpScore + score->CollectedXpScore).Index);
}

// Here XP fills no tier: the next room that can, completes it.
Task<> RoomScoreCollector::ComeNearerToBoss() {
  if (const XpTier tier = tiers->GetTierInfo(run->XpScore); tier.Index >= 0)
    score->CollectedXpScore = std::min(score->CollectedXpScore, tier.Missing() - 1);
  score->BossProgressCollected = BossProgress();
  co_await bar->Drain(1 - Clamp01(run->BossRoomProgress + score->BossProgressCollected));
}

REGISTER(XpScoreSettings)

ROOM_SERVICES(XpTierEvaluator, RoomScoreCollector)

}  // namespace Talvero::Ottrel::Gameplay
