#include "gameplay/Runtime/Analytics/room-events.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "commons/Runtime/News/news.h"
#include "engine/data/json.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Analytics/analytics-context.h"
#include "game-commons/Runtime/Analytics/game-dispatchers.h"
#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Analytics/player-state.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "gameplay/Runtime/Analytics/room-names.h"
#include "gameplay/Runtime/Analytics/skill-codes.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/room-start.h"
#include "gameplay/Runtime/Score/xp-tiers.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "metagame/Runtime/Analytics/analytics-bindings.h"

namespace Talvero::Ottrel::Gameplay {

class GameplayPlayerBaseStatsAnalyticsProvider final : public virtual Service, public IPlayerStatsAnalyticsProvider {
 public:
  int GetStat(StatIds::Id stat) const override { return stats->GetWithoutModifiers<int>(stat, skills->Get()); }

 private:
  Needs<IStatProvider> stats;
  Needs<SkillStatModifierProvider> skills;
};

class CloudGameplayEventDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<RoomStarted>([this](auto&) {
      if (run->RunType == RunType::Test) return;
      TakeCensus();
      DescribeRoom(now.HpInfo, now.AttackInfo);
      Send("room_started", Describe(now.HpInfo, now.AttackInfo));
    });
    On<RoomFinished>([this](auto&) {
      if (run->RunType == RunType::Test) return;
      Log::Guarded("room_finished", [this] { SendRoomFinished(); });
      contexts->OnGameplayEnded();  // also when the event couldn't be sent
    });
    On<SkillsPresented>([this](const SkillsPresented& offer) {
      Send("skill_presented", DescribeOffer({{"skills_presented", CodesOf(offer.Skills)}}, offer.Pool));
    });
    On<SkillSelected>([this](const SkillSelected& picked) {
      Send("skill_selected", DescribeOffer({{"skills_presented", CodesOf(picked.Presented)},
                                            {"skill_picked", SkillAnalyticsName(picked.Skill)}},
                                           picked.Pool));
    });
  }

 private:
  void TakeCensus() {
    now.LevelInfo.theme = NameOfTheme(terrain->Terrain->theme);
    now.TerrainInfo = {{"terrain_name", terrain->Terrain->object->name},
                       {"terrain_difficulty", std::to_string(terrain->Terrain->difficulty)}};
    for (const TowerContext& tower : towers->Towers) {
      if (!tower.Tower) continue;
      ++now.TowersInfo[boost::to_lower_copy(NameOf(tower.Tower->TowerType))];
      for (const Ref<Block>& block : tower.Tower->object->GetAllInChildren<Block>())
        ++now.BlocksInfo[AnalyticsNameOf(block->blockMaterial)];
    }
    for (const Ref<Enemy>& enemy : enemies->Enemies)
      if (enemy) ++now.EnemiesInfo[AnalyticsNameOf(enemy->type)];
  }

  void DescribeRoom(Counts& hp, Counts& attack) const {
    const bool isBoss = room->Type == RoomType::BossRoom || room->Type == RoomType::BossSubRoom;
    now.LevelInfo.rt = AnalyticsNameOf(room->Type);
    now.LevelInfo.rn = run->CurrentRoomIndex + 1;
    if (isBoss) now.LevelInfo.bn = run->RoomSubIndex + 1;
    const HealthContext& health = run->HealthContext;
    hp = {{"c_hp", health.CurrentHealth},
          {"c_max_hp", health.MaxHealth},
          {"max_hp", baseStats->GetStat(StatIds::MAX_HEALTH)},
          {"shield", health.Shield}};
    attack = {{"c_atk", stats->Get<int>(StatIds::ATTACK_POWER)},
              {"atk", baseStats->GetStat(StatIds::ATTACK_POWER)},
              {"rap", score->RecommendedAttackPower}};
  }

  // The next goal is the first tier that isn't reached; once all are, the last one.
  Sums DescribeXp() const {
    const auto& levels = tiers->baseXpLevels;
    const auto isAhead = [&](int64_t level) { return run->XpScore < level * score->RecommendedAttackPower; };
    const auto next = std::ranges::find_if(levels, isAhead);
    const int64_t goal = levels.empty() ? 0 : next == levels.end() ? levels.back() : *next;
    return {{"xp_gained", run->XpScore}, {"xp_next_goal", goal}};
  }

  EventParameters Describe(const Counts& hp, const Counts& attack) const {
    EventParameters event;
    player->FillPlayerStats(event);
    event.push_back({"level_info", now.LevelInfo.ForEvents().Print()});
    event.push_back({"run_attempt", now.Attempts});
    event.push_back({"run_start_time", MakeDateTimeString(now.StartTime)});
    event.push_back({"room_start_time", MakeDateTimeString(now.RoomStartTime)});
    event.push_back({"skills_taken", SkillsTaken()});
    event.push_back({"terrain_info", WriteJson(now.TerrainInfo)});
    event.push_back({"towers_info", WriteJson(now.TowersInfo)});
    event.push_back({"blocks_start", WriteJson(now.BlocksInfo)});
    event.push_back({"tomato_info", WriteJson(now.EnemiesInfo)});
    event.push_back({"hp_info", WriteJson(hp)});
    event.push_back({"atk_info", WriteJson(attack)});
    event.push_back({"xp_info", WriteJson(DescribeXp())});
    event.push_back({"pickups_spawned", WriteJson(now.PickupSpawns)});
    player->FillCharacterStats(*run, event);
    return event;
  }

  void SendRoomFinished() const {
    Counts hp, attack;
    DescribeRoom(hp, attack);
    EventParameters event = Describe(hp, attack);
    event.push_back({"blocks_destroyed", WriteJson(now.BlocksDestroyedInfo)});
    event.push_back({"score_values", WriteJson(now.ScoreValuesInfo)});
    event.push_back({"damage_values", WriteJson(now.DamageValuesInfo)});
    event.push_back({"shot_info", DescribeShots()});
    event.push_back({"hero_switches", now.ShotInfo.hero_switches});
    Send("room_finished", std::move(event));
  }

  std::string SkillsTaken() const {  // "AA1,BF2"
    std::vector<std::string> taken;
    for (const auto& [skill, count] : run->SelectedSkills)
      taken.push_back(SkillAnalyticsName(skill) + std::to_string(count));
    return fmt::format("{}", fmt::join(taken, ","));
  }

  static std::string CodesOf(const std::vector<std::string>& skills) {
    std::vector<std::string> codes;
    for (const std::string& skill : skills)
      if (const std::string code = SkillAnalyticsName(skill); !IsIn(code, codes)) codes.push_back(code);
    return fmt::format("{}", fmt::join(codes, ","));
  }

  std::string DescribeShots() const {
    const AnalyticsShotInfo& info = now.ShotInfo;
    if (info.shots.empty()) return "";
    Json::Members shots{{"shots", info.shots.size()}, {"at_shots", info.at_shots}};
    for (const AnalyticsShot& shot : info.shots)
      shots.push_back({fmt::format("s{}", shots.size() - 1),
                       fmt::format("{}_{}_{}", HeroAnalyticsName(shot.Hero), shot.FromLeft ? "L" : "R",
                                   shot.FiredByTap ? "yes" : "no")});
    return Json(std::move(shots)).Print();
  }

  EventParameters DescribeOffer(EventParameters event, SkillPool pool) const {
    event.push_back({"skill_type", StringUtility::ToCamelCase(NameOf(pool))});
    event.push_back({"area", AnalyticsNameOf(run->RunType)});
    event.push_back({"level", now.LevelInfo.lvl});
    event.push_back({"room_type", AnalyticsNameOf(room->Type)});
    event.push_back({"room_number", run->CurrentRoomIndex + 1});
    return event;
  }

  Needs<GameplayAnalyticsContextProvider> contexts;
  Needs<PlayerStateAnalyticsProvider> player;
  Needs<IPlayerStatsAnalyticsProvider> baseStats;
  Needs<IStatProvider> stats;
  Needs<ActiveRun> run;
  Needs<RoomContext> room;
  Needs<RoomScoreContext> score;
  Needs<XpScoreSettings> tiers;
  Needs<GameplayTerrainContext> terrain;
  Needs<RoomTowerContext> towers;
  Needs<RoomEnemyContext> enemies;
  GameplayAnalyticsContext& now = contexts->GetCurrent();
};

// Where the game is advertised, one hears who has finished its first world.
class AppEventsRunEventDispatcher final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    news->On<RunFinished>().Add(*this, [this](const RunFinished& finished) {
      const GameplayAnalyticsContext& context = contexts->GetCurrent();
      if (context.LevelIndex == 0 && finished.Outcome == "win" && context.LevelInfo.area == "main")
        events->SendEvent("Achieve Level", {{"World 1 Complete", true}});
    });
  }

 private:
  Needs<News> news;
  Needs<GameplayAnalyticsContextProvider> contexts;
  Needs<AppEventsController> events;
};

void GameplayAnalyticsBindings::Configure(Builder& builder) {
  ScopedAnalyticsBindings::Configure(builder);
  builder.Register<GameplayPlayerBaseStatsAnalyticsProvider>();
  builder.Register<CloudGameplayEventDispatcher>();
  builder.Register<AppEventsRunEventDispatcher>();
}

}  // namespace Talvero::Ottrel::Gameplay
