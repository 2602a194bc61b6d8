/*
 * Takes a wave from loading to the next loading. Launch spends the loaded balls and turns them
 * into delays in the queue, PlinkoLaunchSystem shoots each one when its delay is over, and
 * PlinkoBallMessagesReceiver takes it off the board. When both the queue and the list of balls in
 * play are empty, PlinkoWaveController has the prizes paid and loads again, or stops if the player
 * has no balls and buys none. The same two lists decide whether a launch is allowed.
 */
#include "gameplay/Runtime/Plinko/plinko-waves.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "engine/lists.h"
#include "gameplay/Runtime/Plinko/plinko-hud.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// --- loading

int PlinkoBallLoader::Balance() const {
  const auto balls = resources->GetPlayerResource(settings->ballResourceType);
  return balls ? balls->Amount : 0;
}

void PlinkoBallLoader::LoadBallsForNextWave() {
  loaded->LoadedBalls.clear();
  const int balance = Balance();
  if (balance > 0) loaded->LoadedBalls.resize(std::min(balance, loaded->MinimumLoad));
  // With 3 balls in the store and a limit of 5 this shows 3. With none, nothing is loaded, but the
  // full wave of 5 is shown.
  hud->SetLoadedCount(balance > 0 ? static_cast<int>(loaded->LoadedBalls.size()) : loaded->MinimumLoad);
}

// On false the closing overlay has already been made here, so callers have nothing left to do; on
// true they must load the balls themselves.
Task<bool> PlinkoBallLoader::OfferBallsAsync() {
  const bool hasBought = co_await shop->RequestShopAsync({.EntryPoint = "plinko_refill",
                                                          .ResourceRequirement = settings->ballResourceType,
                                                          .CloseOnConsume = true,
                                                          .CustomShopAddress = "BallShopPopup",
                                                          .CustomName = "no_balls",
                                                          .HideGachas = true});
  if (!hasBought) ui->CreateOverlay<PlinkoRunCompletedPresenter>(PlinkoRunCompleteContext{.AllowResume = false});
  co_return hasBought;
}

// --- throwing

Task<> PlinkoBallLauncher::LaunchLoadedBalls() {
  if (!CanLaunch()) co_return;
  if (const int balance = loader->Balance(); balance > 0) co_return Launch(balance);
  // After a purchase the balls are only loaded, not thrown; that takes another launch.
  if (co_await loader->OfferBallsAsync()) loader->LoadBallsForNextWave();
}

// The balls are spent before the first one flies.
void PlinkoBallLauncher::Launch(int balance) {
  if (loaded->LoadedBalls.empty()) loader->LoadBallsForNextWave();
  int spent = 0, launched = 0;
  for (const PlinkoLoadedBall& ball : std::exchange(loaded->LoadedBalls, {})) {
    // Only balls that are deducted count against the balance: with 5 of them loaded and 3 in the
    // store, 3 fly and 2 are dropped. Balls that cost nothing fly in any case.
    if (ball.DeductFromResources && spent == balance) continue;  // the player has fewer than when they were loaded
    spent += ball.DeductFromResources;
    // The first ball has no delay and each further one waits an interval more, so at 0.2 seconds
    // the third is due after 0.4. Dropped balls leave no gap, as only launched ones are counted.
    queue->Balls.push_back({static_cast<float>(launched++) * settings->ballLaunchInterval});
  }
  if (spent > 0)
    resources->Update(settings->ballResourceType, -spent,
                      {.changeContext = ResourceChangeContext{.Source = "dozovuvi"}});
  hud->SetPauseButtonVisible(false);
  analytics->BallsSpent += launched;
  // Consumed holds what the finished waves have brought; this one has yet to bring anything.
  news->Tell(PlinkoBallsShot{accumulator->Consumed(), analytics->Wave, analytics->BallsSpent});
  quests->SendProgress(QuestType::PlayDozovuvi, 1);
}

class PlinkoLaunchSystem final : public GameplaySystemBase {
 public:
  void Initialize() override { hud->SetLoadedCount(static_cast<int>(loaded->LoadedBalls.size())); }

  void Update(float deltaTime) override {
    PlinkoLaunchArea& launchArea = *board->Shape->launchArea;
    // The area can be moved only before a launch; it stays active until the last waiting ball is
    // out.
    launchArea.AllowMovement = queue->Balls.empty();
    launchArea.SetActive(!loaded->LoadedBalls.empty() || !queue->Balls.empty());
    hud->SetLaunchButtonActive(launcher->CanLaunch());
    auto& waiting = queue->Balls;
    // It runs from the back because erasing shifts the later balls forward. Those have already
    // been counted down in this frame, so none is skipped or counted twice.
    for (size_t i = waiting.size(); i-- > 0;) {
      if ((waiting[i].DelayUntilLaunch -= deltaTime) > 0) continue;
      waiting.erase(waiting.begin() + i);
      Shoot(launchArea);
      hud->SetLoadedCount(static_cast<int>(waiting.size()));
    }
  }

 private:
  void Shoot(const PlinkoLaunchArea& launchArea) {
    const Vec2 way = launchArea.GetLaunchDirection();
    // The ball starts on the rim of the area, one radius from its centre in the direction of the
    // shot.
    const Vec2 from = Flat(launchArea.object->Position()) + way * launchArea.radius;
    PlinkoBall& ball = Clone(*settings->ballTemplate, Vec3(from, 0), 0, board->Shape->object);
    ball.ballBody->SetVelocity(way * settings->ballLaunchSpeed);
    ball.object->SetUp(way);
    // The count goes on from wave to wave, so the colours keep their turn: with 3 of them, the
    // fourth ball has the first colour again. The list must not be empty, since its size is the
    // divisor.
    ball.Paint(settings->ballColors[launched++ % settings->ballColors.size()]);
    launchArea.animator->Play("Shoot");
    feedback->PlayFeedback("ball_launched");
    balls->Balls.push_back(&ball);
  }

  Needs<PlinkoGameplaySettings> settings;
  Needs<PlinkoShapeContext> board;
  Needs<PlinkoLoadedBallsContext> loaded;
  Needs<PlinkoBallLaunchQueue> queue;
  Needs<ActivePlinkoBalls> balls;
  Needs<PlinkoBallLauncher> launcher;
  Needs<PlinkoHudPresenter> hud;
  Needs<IFeedbackController> feedback;
  size_t launched = 0;
};

// --- landing

// Takes balls off the board. One may touch two slots in the same step: only the first counts.
class PlinkoBallMessagesReceiver final : public GameplaySystemBase {
 public:
  void Initialize() override {
    // A killed ball pays nothing, but it can still be the one that ends the wave.
    MessageBus<PlinkoBallKillContext>::RegisterListener(*this, [this](const PlinkoBallKillContext& killed) {
      if (IsInPlay(killed.Ball)) Remove(killed.Ball);
    });
    MessageBus<PlinkoSlotTriggerContext>::RegisterListener(*this, [this](const PlinkoSlotTriggerContext& fallen) {
      const Ref<PlinkoBall> ball = fallen.Collider->object->GetInParents<PlinkoBall>();
      if (!IsInPlay(ball)) return;
      feedback->PlayFeedback("ball_arrived");
      // The reward must be added before Remove, which ends the wave with the last ball; otherwise
      // the payout would miss it. The ball's position is also needed while it still exists.
      rewards->AddSlotReward(fallen.SlotIndex, Flat(ball->object->Position()) + Vec2(0, HowFarAboveItPays));
      Remove(ball);
    });
  }

 private:
  static constexpr float HowFarAboveItPays = 1.2f;  // so that the slot's front doesn't hide it

  bool IsInPlay(const Ref<PlinkoBall>& ball) const { return ball && IsIn(ball, balls->Balls); }

  // The wave is over when none is left that was to be thrown, either.
  void Remove(const Ref<PlinkoBall>& ball) {
    // Once it is out of this list, IsInPlay refuses any further message about the same ball.
    std::erase(balls->Balls, ball);
    Destroy(*ball->object);
    if (balls->Balls.empty() && queue->Balls.empty()) waves->ActiveWaveEnded();
  }

  Needs<ActivePlinkoBalls> balls;
  Needs<PlinkoBallLaunchQueue> queue;
  Needs<PlinkoRewardConsumer> rewards;
  Needs<PlinkoWaveController> waves;
  Needs<IFeedbackController> feedback;
};

Task<> PlinkoWaveController::ActiveWaveEnded() {
  // Paying comes first, so that any balls among the prizes count in the balance that is checked
  // below.
  co_await rewards->ConsumeAccumulatedRewardsAsync();
  ++analytics->Wave;
  // The number has already gone up: after the first wave the news says 2, together with the
  // rewards of the first.
  news->Tell(PlinkoWaveResolved{accumulator->Consumed(), analytics->WaveRewards, analytics->Wave});
  // The shop is offered only when the store is empty. If the player declines, no balls are loaded,
  // the bumpers stay as they are and the pause button isn't shown again.
  if (loader->Balance() <= 0 && !co_await loader->OfferBallsAsync()) co_return;
  loader->LoadBallsForNextWave();
  bumpers->ResetBumpers();
  hud->SetPauseButtonVisible(true);
}

ROOM_SYSTEMS(PlinkoLaunchSystem, PlinkoBallMessagesReceiver)

}  // namespace Talvero::Ottrel::Gameplay
