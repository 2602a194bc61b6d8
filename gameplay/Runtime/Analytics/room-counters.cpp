// Counts what happens in a room, for analytics. It costs a frame next to nothing, and allocates only what is new.
#include "game-commons/Runtime/Analytics/analytics-context.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "gameplay/Runtime/Analytics/room-names.h"
#include "gameplay/Runtime/Blocks/block-destruction.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Decks/UI/deck-presenter.h"
#include "gameplay/Runtime/Enemies/enemy-turn.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Score/room-score.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class GameplayAnalyticsSystem final : public GameplaySystemBase {
 public:
  // It listens as soon as it is made: some systems have news while they set up the room.
  GameplayAnalyticsSystem() {
    if (run->RunType == RunType::Test) contexts->OnGameplayStarted(0, "Test");
    contexts->OnRoomStarted();
    CountThrows();
    CountDamage();
    On<BlockDestroyed>([this](auto& block) { Add(now.BlocksDestroyedInfo, AnalyticsNameOf(block.Material), 1); });
    On<ObjectScored>([this](auto& object) { CountScore(object); });
    On<PickupSpawned>([this](auto& pickup) { Add(now.PickupSpawns, StringUtility::ToSnakeCase(pickup.Id), 1); });
    On<MaxHealthChanged>([this](auto& health) { now.HighestMaxHp = std::max(now.HighestMaxHp, health.Now); });
  }

  void FixedUpdate(float fixedDeltaTime) override { now.RunAccumulatedTime += fixedDeltaTime; }
  void Update(float deltaTime) override { now.RunTotalAccumulatedTime += deltaTime; }
  void UnscaledUpdate(float deltaTime) override { now.RunTotalAccumulatedTime += deltaTime; }

 private:
  template <class TNews, class Count>
  void On(Count count) {
    news->On<TNews>().Add(*this, std::move(count));
  }
  template <class TNumber>
  static void Add(std::map<std::string, TNumber, std::less<>>& counts, std::string_view name, TNumber more) {
    const auto known = counts.find(name);
    if (known != counts.end())
      known->second += more;
    else
      counts.emplace(name, more);
  }

  void CountThrows() {
    AnalyticsShotInfo& info = now.ShotInfo;
    On<HeroThrown>([&info](auto& thrown) { info.shots.push_back({thrown.Hero}); });
    On<ThrowPulled>([&info](auto& pulled) {
      if (!info.shots.empty()) info.shots.back().FromLeft = pulled.FromLeft;
    });
    On<AbilityFired>([&info](auto& fired) {
      if (!info.shots.empty()) info.shots.back().FiredByTap |= fired.ByTap;
    });
    On<AimGivenUp>([&info](auto&) { ++info.at_shots; });
    On<HeroSwitched>([&info](auto&) { ++info.hero_switches; });
  }

  void CountDamage() {
    On<DarazHurt>([this](auto& hit) {
      Add(now.DamageValuesInfo, AnalyticsNameOf(hit.Source), hit.Damage);
      Add(now.DamageValuesInfo, "total_dmg", hit.Damage);
      now.RunDamageTaken += hit.Damage;
    });
    On<AttackBlocked>([this](auto&) { Add<int64_t>(now.ScoreValuesInfo, "tomato_blocked", 1); });
    On<AttackMissed>([this](auto&) { Add(now.DamageValuesInfo, "tomato_misses", 1); });
    On<LastWindGranted>([this](auto&) { ++now.LastWinds; });
  }

  // Of blocks, only those that are worth more with some skills.
  void CountScore(const ObjectScored& object) {
    using enum BlockMaterial;
    if (object.Block) {
      if (*object.Block != Ice && *object.Block != Wood && *object.Block != Stone && *object.Block != Static) return;
      Add(now.ScoreValuesInfo, AnalyticsNameOf(*object.Block), object.Score);
    }
    if (object.IsEnemy) Add(now.ScoreValuesInfo, "tomato", object.Score);
    now.RunScore += object.Score;
  }

  Needs<News> news;
  Needs<ActiveRun> run;
  Needs<GameplayAnalyticsContextProvider> contexts;
  GameplayAnalyticsContext& now = contexts->GetCurrent();
};

ROOM_SYSTEMS(GameplayAnalyticsSystem)

}  // namespace Talvero::Ottrel::Gameplay
