#include "game-commons/Runtime/Analytics/analytics-context.h"

#include "commons/Runtime/Utilities/strings.h"
#include "engine/data/preferences.h"
#include "engine/log.h"
#include "game-commons/Runtime/Runs/run-news.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

Json AnalyticsLevelInfo::ForEvents() const {
  return Json::Members{{"lvl", lvl}, {"theme", theme}, {"area", area}, {"bn", bn}, {"rn", rn}, {"rt", rt}};
}

void GameplayAnalyticsContext::Reset() {
  AccumulatedFps = SnapShottedFps = RunAccumulatedTime = RunTotalAccumulatedTime = 0;
  RunDamageTaken = RunScore = LastWinds = Revives = 0;
  HpInfo.clear();
  AttackInfo.clear();
}

void GameplayAnalyticsContext::ResetForRoom() {
  TerrainInfo.clear();
  for (Counts* counts : {&TowersInfo, &BlocksInfo, &EnemiesInfo, &BlocksDestroyedInfo, &DamageValuesInfo})
    counts->clear();
  ScoreValuesInfo.clear();
  ShotInfo = {};
  LevelInfo.rn = LevelInfo.bn = -1;
}

// --- what is known of a world before it is played

std::string NameOfTheme(const Flags<Theme>& theme) {
  std::string themes;
  for (const Theme one : theme.flags) themes += (themes.empty() ? "" : ", ") + StringUtility::ToSnakeCase(NameOf(one));
  return themes.empty() ? "none" : themes;
}

static void Describe(const WorldConfiguration& world, GameplayAnalyticsContext& context) {
  context.LevelInfo.theme = NameOfTheme(world.theme);
  context.RoomInfo = {{"total_rooms", world.RoomCount()}, {"bella_nonnas", 0}, {"angels", 0}, {"bosses", 0}};
  for (const auto& room : world.rooms) {
    const auto* gift = dynamic_cast<const RewardRoomConfiguration*>(room.get());
    if (gift && gift->skillPool == SkillPool::Specials) ++context.RoomInfo["bella_nonnas"];
    if (gift && gift->skillPool == SkillPool::Heals) ++context.RoomInfo["angels"];
    if (dynamic_cast<const BossRoomConfiguration*>(room.get())) ++context.RoomInfo["bosses"];
  }
  const auto& power = world.recommendedAttackPowerCurve.keys;
  context.StartAttackPower = power.empty() ? 0 : power.front().value;
  context.EndAttackPower = power.empty() ? 0 : power.back().value;
}

void GameplayAnalyticsContextProvider::Initialize() {
  news->On<RunStarted>().Add(*this, [this](const RunStarted& started) {
    if (started.Run.RunType == RunType::Test) return;
    OnGameplayStarted(started.LevelIndex, started.Catalog);
    Describe(started.World, current);
    current.LevelInfo.area = started.Area;
    Save();
  });
  news->On<RunResumed>().Add(*this, [this](const RunResumed& resumed) {
    OnGameplayResumed(resumed.Run.WorldIndex, NameOf(resumed.Run.RunType));
  });
  // A stored run can be given up from the menu: then it ends without having been resumed.
  news->On<RunFinished>().Add(*this, [this](const RunFinished& finished) {
    if (current.LevelCollectionName.empty()) OnGameplayResumed(finished.Run.WorldIndex, NameOf(finished.Run.RunType));
  });
  news->On<ReviveGained>().Add(*this, [this](auto&) { ++current.Revives; });
}

// --- stored among the preferences

static std::string KeyOf(const std::string& catalogName) { return "ANALYTICS_CONTEXT_" + catalogName; }

void GameplayAnalyticsContextProvider::Open(int levelIndex, const std::string& catalogName) {
  current = {};
  try {
    current = ReadJson<GameplayAnalyticsContext>(Preferences::GetText(KeyOf(catalogName)));
  } catch (...) {
    Log::Caught("what analytics remember of " + catalogName);
  }
  if (current.LevelIndex != levelIndex || current.LevelCollectionName != catalogName) current = {};
  current.LevelIndex = levelIndex;
  current.LevelCollectionName = catalogName;
  current.LevelInfo.lvl = levelIndex + 1;
}

GameplayAnalyticsContext& GameplayAnalyticsContextProvider::OnGameplayStarted(int levelIndex,
                                                                              const std::string& catalogName) {
  Open(levelIndex, catalogName);
  current.Reset();
  current.StartTime = clock->UtcNow();
  ++current.Attempts;
  Save();
  return current;
}

GameplayAnalyticsContext& GameplayAnalyticsContextProvider::OnGameplayResumed(int levelIndex,
                                                                              const std::string& catalogName) {
  Open(levelIndex, catalogName);
  return current;
}

void GameplayAnalyticsContextProvider::OnRoomStarted() {
  current.RoomStartTime = clock->UtcNow();
  current.ResetForRoom();
}

void GameplayAnalyticsContextProvider::Save() const {
  if (!current.LevelCollectionName.empty())
    Preferences::SetText(KeyOf(current.LevelCollectionName), WriteJson(current));
}

REGISTER(AnalyticsLevelInfo)
REGISTER(AnalyticsShot)
REGISTER(AnalyticsShotInfo)
REGISTER(GameplayAnalyticsContext)

}  // namespace Talvero::Ottrel::Commons::inline Analytics
