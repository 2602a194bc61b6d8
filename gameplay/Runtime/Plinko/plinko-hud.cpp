#include "gameplay/Runtime/Plinko/plinko-hud.h"

#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/random.h"
#include "engine/time.h"
#include "gameplay/Runtime/Plinko/plinko-waves.h"

namespace Talvero::Ottrel::Gameplay {

void PlinkoHudPresenter::Prepare() {
  launchButton->clicked.Add(*this, [this] { launcher->LaunchLoadedBalls(); });
  pauseButton->clicked.Add(*this, [this] {
    if (launcher->CanLaunch())
      ui->CreateOverlay<PlinkoRunCompletedPresenter>(PlinkoRunCompleteContext{.AllowResume = true});
  });
  purses->AddRequest(*this, {resources->ballsResourceId});
  ShowTimeRemaining();
}

void PlinkoHudPresenter::Tick() {
  if ((accumulatedTime += Time::Delta()) < 1) return;
  accumulatedTime = 0;
  ShowTimeRemaining();
}

void PlinkoHudPresenter::ShowTimeRemaining() {
  const auto end = event->ActivePlayerEvent->EndTime;
  timeRemainingText->object->Parent()->SetActive(end.has_value());
  if (!end) return;
  const TimeSpan left = *end - clock->UtcNow();
  timeRemainingText->text = left < TimeSpan{} ? "Ended!" : FormattedTime(left, false);
}

void PlinkoHudPresenter::PlayConsumeRewardFeedback() {
  const auto& said = Random::ForShow().Range(0.0f, 100.0f) <= 10 ? consumeTextAlt : consumeText;
  said->object->SetActive(true);
  said->Play("Announce");
}

// --- the end

void PlinkoRunCompletedPresenter::Prepare() {
  if (accumulator->Consumed().empty()) title->text = "See you soon!";  // there is nothing to celebrate
  if (context->AllowResume) title->text = "Pause";
  pig->SetActive(!context->AllowResume);
  settings->SetActive(context->AllowResume);
  resumeButton->object->SetActive(context->AllowResume);
  resumeButton->clicked.Add(*this, [this] { Hide(); });
  homeButton->clicked.Add(*this, [this] { GoHome(); });
}

Task<> PlinkoRunCompletedPresenter::GoHome() {
  if (!std::exchange(homeButton->interactable, false)) co_return;
  resumeButton->interactable = false;
  for (const ResourceAmount& reward : accumulator->Consumed())
    news->Tell(CurrencyChange{reward.ResourceId, "Gained", reward.Amount, "cachinko_reward", "", ""});
  news->Tell(PlinkoRunFinished{analytics->RunAccumulatedTime, accumulator->Consumed()});
  co_await loadingScreen->Toggle(true);
  co_await loader->UnloadPlinkoRunAsync();
  loadingScreen->Toggle(false);
}

PRESENTER(PlinkoHudPresenter)
PRESENTER(PlinkoRunCompletedPresenter, "plinko-complete")

}  // namespace Talvero::Ottrel::Gameplay
