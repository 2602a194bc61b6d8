#include "gameplay/Runtime/Score/room-score.h"

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Score/score-configuration.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Score/UI/score-display.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class ScoreContextInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    const Curve& power = world->recommendedAttackPowerCurve;
    if (!power.keys.empty()) score->RecommendedAttackPower = RoundToInt(power.keys[0].value);
  }

 private:
  Needs<RoomScoreContext> score;
  Needs<WorldConfiguration> world;
};

class RoomScoreEvaluator final : public virtual Service, public IDestructionEvaluator {
 public:
  void Evaluate(const ObjectDestroyedContext& destruction) override {
    const SceneObject& subject = *destruction.Subject;
    const Ref<Enemy> enemy = subject.Get<Enemy>();
    const Ref<Block> block = subject.Get<Block>();
    if (!score->CanGenerateScore || (enemy && enemy->HasAttacked()) || (block && block->doesNotGrantScore)) return;
    const int64_t damage = int64_t{stats->Get<int>(StatIds::ATTACK_POWER)} * configuration->scorePerBlock;
    const StatIds::Id multiplier = enemy   ? StatIds::ENEMY_SCORE_MULTIPLIER
                                   : block ? MultiplierOf(block->blockMaterial)
                                           : StatIds::Id();
    const float times = !enemy && !block ? 0 : multiplier.empty() ? 1 : stats->Get<float>(multiplier);
    const auto bonus = static_cast<int64_t>(times * static_cast<float>(configuration->bonusScorePerBlock));
    score->CollectedScore += damage + bonus;
    score->CollectedXpScore += damage + bonus;
    news->Tell(ObjectScored{damage + bonus, block ? std::optional(block->blockMaterial) : std::nullopt, bool(enemy)});
    if (room->Type != RoomType::Normal && room->Type != RoomType::BossSubRoom) return;
    display->ShowDamage(Flat(subject.Position()), damage);
    if (!multiplier.empty() && bonus > 0) display->ShowBonus(multiplier, bonus);
  }

 private:
  // What makes a material worth more; empty: nothing does.
  static StatIds::Id MultiplierOf(BlockMaterial material) {
    switch (material) {
      case BlockMaterial::Wood:
        return StatIds::WOOD_SCORE_MULTIPLIER;
      case BlockMaterial::Stone:
        return StatIds::STONE_SCORE_MULTIPLIER;
      case BlockMaterial::Ice:
        return StatIds::ICE_SCORE_MULTIPLIER;
      case BlockMaterial::Static:
        return StatIds::STATIC_SCORE_MULTIPLIER;
      default:
        return {};
    }
  }

  Needs<RoomScoreContext> score;
  Needs<RoomContext> room;
  Needs<ScoreConfiguration> configuration;
  Needs<News> news;
  Needs<IStatProvider> stats;
  Lazy<RoomScorePresenter> display;
};

ROOM_SYSTEMS(ScoreContextInitializationSystem)
ROOM_SERVICES(RoomScoreEvaluator)
ROOM_CONTEXTS(RoomScoreContext)

}  // namespace Talvero::Ottrel::Gameplay
