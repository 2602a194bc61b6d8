#include "gameplay/Runtime/Score/room-score.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Score/score-configuration.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/win-sequence.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/announce.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

class ScoreContextInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    const Curve& power = world->recommendedAttackPowerCurve;
    if (!power.keys.empty()) score->RecommendedAttackPower = RoundToInt(power.keys[0].value);
    MessageBus<ObjectDestroyedContext>::RegisterListener(
        *this, [this](const ObjectDestroyedContext& destruction) { Evaluate(*destruction.Subject); });
  }

 private:
  void Evaluate(const SceneObject& subject) {
    const Ref<Enemy> enemy = subject.Get<Enemy>();
    const Ref<Block> block = subject.Get<Block>();
    // Enemies that have thrown themselves at the launcher aren't the player's doing.
    if (!score->CanGenerateScore || (enemy && !enemy->GetBody()->Simulated()) || (block && block->doesNotGrantScore))
      return;
    const float multiplier = enemy   ? stats->Get<float>(StatIds::ENEMY_SCORE_MULTIPLIER)
                             : block ? MultiplierOf(block->blockMaterial)
                                     : 0;
    const int worth = stats->Get<int>(StatIds::ATTACK_POWER) * configuration->scorePerBlock +
                      static_cast<int>(multiplier * static_cast<float>(configuration->bonusScorePerBlock));
    score->CollectedScore += worth;
    score->CollectedXpScore += worth;
    if (room->Type == RoomType::Normal || room->Type == RoomType::BossSubRoom)
      texts->Create({.Template = "score-text", .Value = worth, .Position = Flat(subject.Position())});
  }

  float MultiplierOf(BlockMaterial material) const {
    switch (material) {
      case BlockMaterial::Wood:
        return stats->Get<float>(StatIds::WOOD_SCORE_MULTIPLIER);
      case BlockMaterial::Stone:
        return stats->Get<float>(StatIds::STONE_SCORE_MULTIPLIER);
      case BlockMaterial::Ice:
        return stats->Get<float>(StatIds::ICE_SCORE_MULTIPLIER);
      case BlockMaterial::Static:
        return stats->Get<float>(StatIds::STATIC_SCORE_MULTIPLIER);
      default:
        return 1;
    }
  }

  Needs<RoomScoreContext> score;
  Needs<WorldConfiguration> world;
  Needs<RoomContext> room;
  Needs<ScoreConfiguration> configuration;
  Needs<IStatProvider> stats;
  Needs<FloatingTextRequests> texts;
};

// --- what the player sees of it

// The run's score. The room's own flies there when the room is won.
class RoomScorePresenter final : public Presenter {
 public:
  void Prepare() override { total->SetValue(static_cast<float>(run->Score), true); }

  Task<> Collect(int64_t score) {
    collected = score;
    flying->text = fmt::format("+{}", score);
    return view->Play("Collect");
  }
  void OnAnimationEvent(std::string_view name) override {
    if (name == "Arrived") total->SetValue(total->TargetValue() + static_cast<float>(collected), false);
  }

 private:
  Element<RampingText> total{"Total"};
  Element<Text> flying{"Flying"};
  Needs<ActiveRun> run;
  int64_t collected = 0;
};
PRESENTER(RoomScorePresenter)

class WinSequenceScoreAnimationStep : public WinSequenceStep {
 public:
  DESCRIBE(WinSequenceScoreAnimationStep, (WinSequenceStep))
};
class WinSequenceScoreAnimationExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    if (std::exchange(score->CanGenerateScore, false) && score->CollectedScore > 0)
      collecting = presenter->Collect(score->CollectedScore);
  }
  bool IsComplete() override { return collecting.IsDone(); }

 private:
  Needs<RoomScoreContext> score;
  Needs<RoomScorePresenter> presenter;
  Task<> collecting;
};

WIN_SEQUENCE_STEP(WinSequenceScoreAnimationStep, WinSequenceScoreAnimationExecutor)

ROOM_SYSTEMS(ScoreContextInitializationSystem)
ROOM_CONTEXTS(RoomScoreContext)

}  // namespace Talvero::Ottrel::Gameplay
