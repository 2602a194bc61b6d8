// The scene Streaks: a streak event to try. Levels are won and lost by a tap.
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"
#include "metagame/Runtime/StreakEvents/streak-screens.h"

namespace Talvero::Metagame::StreakEvents {

class StreakTrial : public SceneScope {
 public:
  std::shared_ptr<StreakEventConfiguration> event;
  std::shared_ptr<StreakEventAnimationSettings> animations;
  Ref<SceneObject> place;
  Ref<Button> win, lose;

  void Configure(Builder& builder) override {
    SceneUiBindings::Configure(builder);
    builder.RegisterInstance(event);
    builder.RegisterInstance(animations);
    builder.Register<RewardViewDisplayHandler>();
    CommonEventBindings::Configure(builder);
  }
  void OnStart() override {
    Build(Scopes::Root());
    win->clicked.Add(*this, [this] { Play(true); });
    lose->clicked.Add(*this, [this] { Play(false); });
    Begin();
  }
  DESCRIBE(StreakTrial, (SceneScope), event, animations, place, win, lose)

 private:
  StreakEventContext Current() { return *GetScope()->Get<StreakEventController>()->GetEventContext(event->id); }

  void Begin() {
    std::vector<std::shared_ptr<ActiveStreakEvent>> begun;
    GetScope()->Get<StreakEventScheduler>()->TryScheduleEvents(begun);
    DestroyChildren(*place);
    button =
        GetScope()->Get<UiFactory>()->Create<StreakEventButtonPresenter>(place, StreakEventPresenterContext(Current()));
  }

  Task<> Play(bool isWon) {
    if (std::exchange(isPlaying, true)) co_return;
    StreakEventLevelContext level(Current());
    const auto results = GetScope()->Get<StreakEventResultRecorder>();
    isWon ? results->RecordWin(level) : results->RecordLoss(level);
    ConfirmRewards(level.RewardPayload);
    co_await button->ProgressAsync();
    button->UpdateStreakToCurrent();
    co_await button->AnimateSliderStreak();
    Begin();
    isPlaying = false;
  }

  // Nothing flies to a purse here.
  static void ConfirmRewards(const std::string& payload) {
    const auto pending = Scopes::Root()->Get<PendingReceipts>();
    const std::vector<ResourceReceiptPtr> receipts = pending->Receipts();  // a copy: confirmed ones leave the list
    for (const ResourceReceiptPtr& receipt : receipts)
      if (!payload.empty() && receipt->Payload == payload) pending->Confirm(receipt);
  }

  std::shared_ptr<StreakEventButtonPresenter> button;
  bool isPlaying = false;
};
REGISTER(StreakTrial)

}  // namespace Talvero::Metagame::StreakEvents
