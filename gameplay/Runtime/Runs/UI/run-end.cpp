#include "gameplay/Runtime/Runs/UI/run-end.h"

#include "engine/scene/animation.h"
#include "game-commons/Runtime/Worlds/room-list.h"

namespace Talvero::Ottrel::Gameplay {

constexpr std::string_view DoublingPlacement = "run_end_double";

void RunCompletedPresenter::Prepare() {
  ShowHeroes();
  score->SetValue(static_cast<float>(run->Score), false);
  news->Tell(RunFinished{*run, completed ? "win" : "lose"});
  home->clicked.Add(*this, [this] { GoHome(); });
  doubleRewards->SetActive(!rewards->IsEmpty() && run->WorldIndex > 0 && ads->IsRewardedAdReady(DoublingPlacement));
  doubleRewards->GetInChildren<Button>(Inactive::Include)->clicked.Add(*this, [this] { DoubleRewards(); });
}

void RunCompletedPresenter::OnAnimationEvent(std::string_view name) {
  if (name != "Title") return;
  const bool isEvent = run->RunType == RunType::GameplayEvent;
  const std::string_view jingle =
      completed ? (isEvent ? "event_won" : "world_cleared") : (isEvent ? "event_lost" : "run_lost");
  feedback->PlayFeedback(jingle);
}

// Those who took part, each in its own time.
void RunCompletedPresenter::ShowHeroes() {
  float begin = 0;
  for (const Card& card : run->Deck.Cards) {
    const CharacterConfiguration* character = characters->TryGetCharacter(card.CharacterId);
    if (!character) continue;
    SceneObject& figure = *Clone(*hero, hero->Parent()).Child("Figure");
    figure.Get<Image>()->sprite = character->uiSprite;
    figure.Get<Animator>()->Play(completed ? "Cheer" : "Pant", begin);
    begin = std::fmod(begin + 0.37f, 1.0f);
  }
  Destroy(*hero);
}

Task<> RunCompletedPresenter::DoubleRewards() {
  doubleRewards->SetActive(false);
  if (!co_await ads->ShowRewardedAd(std::string(DoublingPlacement))) co_return;
  rewardHandler->GiveRunRewards(completed, true);
  if (view) rewards->ShowTwice();
}

Task<> RunCompletedPresenter::GoHome() {
  reports->SendStep(FtueDispatchReason::RewardClaimed);
  home->interactable = false;
  co_await loadingScreen->Toggle(true);
  co_await loader->UnloadRunAsync(completed);
  loadingScreen->Toggle(false);
}

void RunWinPresenter::Prepare() {
  RunCompletedPresenter::Prepare();
  if (run->RunType == RunType::GameplayEvent) title->text = "You did it!";  // no world was cleared
}

// A good moment to ask what the player thinks of the game.
Task<> RunWinPresenter::Show() {
  co_await Presenter::Show();
  if (run->RunType == RunType::Main) co_await ratings->ShowRateUs();
}

void RunLosePresenter::Prepare() {
  RunCompletedPresenter::Prepare();
  currentRoom->object->Parent()->SetActive(run->RunType != RunType::GameplayEvent);
  const int number = RoomConfigurationProvider::GetRoomVisualIndex(*world, run->CurrentRoomIndex);
  currentRoom->text = std::to_string(number);
  totalRooms->text = fmt::format("/{}", run->VisualRoomCount);
  if (3 * number < 2 * run->VisualRoomCount) title->text = "Not this time!";  // it wasn't close
  ShowWinners();
  ShowPrizes();
}

// What an event is played for can still be won, unless this was the only try of the day.
void RunLosePresenter::ShowPrizes() {
  const auto isUsedUp = [this](const std::shared_ptr<GameplayEventInjectedRunObject>& event) {
    const Events::ActiveEventContext& context = event->EventContext;
    return std::ranges::all_of(context.Event->EntryCosts.Costs, [&](const CostPtr& entry) {
      return limits->IsCostLimited(*entry, context.InstanceId());
    });
  };
  missed->SetActive(!events.empty() && std::ranges::none_of(played, isUsedUp));
  for (const auto& event : events)
    previews->Create(event->Rewards.ResourceRewards, event->Rewards.GachaRewards,
                     {.ShowPrefix = true, .ShowAmounts = true}, *prizes);
}

// Those who live in this world.
void RunLosePresenter::ShowWinners() {
  for (const auto& enemy : enemies->EnemiesOf(*world))
    if (enemy.Get().Get<Enemy>()->type == EnemyType::Medium)
      leftSlime->sprite = rightSlime->sprite = enemy.Get().Child("Body")->Get<SpriteRenderer>()->sprite;
}

PRESENTER(RunWinPresenter, "run-win")
PRESENTER(RunLosePresenter, "run-lose")

}  // namespace Talvero::Ottrel::Gameplay
