// What a room tells new players before they begin. Its template is named by the room.
#include "game-commons/Runtime/Ftue/ftue.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Ftue/tutorial.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Beside its own buttons, a finger on the room may close it: the same touch can already aim.
class FtueIntroView : public Component {
 public:
  bool closeOnClick = false, closeOnDrag = false;
  bool waitForHide = false;  // the room begins once it has left
  DESCRIBE(FtueIntroView, (Component), closeOnClick, closeOnDrag, waitForHide)
};

class FtueIntroPresenter final : public Presenter {
 public:
  void Prepare() override {
    reports->SendStep(FtueDispatchReason::EntryPopupShown);
    hud->IsCovered = true;
    const auto close = [this](const Pointer& pointer) { Hide(); };
    if (how->closeOnClick) input->PointerDown.Add(*this, close);
    if (how->closeOnDrag) input->Drag.Add(*this, close);
  }
  Task<> Hide() override {
    if (std::exchange(hud->IsCovered, false)) reports->SendStep(FtueDispatchReason::EntryPopupClicked);
    return view->Hide();
  }
  bool IsWaitedFor() const { return how->waitForHide; }

 private:
  Element<FtueIntroView> how;
  Needs<HudVisibilityContext> hud;
  Needs<IFtueAnalyticsHandler> reports;
  NeedsRef<InputHandler> input;
};

class FtuePromptSystem final : public GameplaySystemBase {
 public:
  // While the room is being built, the HUD would only come to leave again.
  void Initialize() override { hud->IsCovered = HasIntro(); }
  GameplayTaskPtr OnGameplayStart() override {
    return HasIntro() ? std::make_shared<AsyncGameplayTask>([this] { return ShowIntro(); }) : nullptr;
  }

 private:
  bool HasIntro() const {
    const RoomFtueConfiguration& lesson = room->ftueConfiguration;
    const bool isKnown = !lesson.popupIgnoreFlag.empty() && features->HasSeenFtue(lesson.popupIgnoreFlag);
    return lesson.introPopup && !isKnown && !tutorial->IsOver();
  }
  Task<> ShowIntro() {
    const auto intro =
        ui->CreateFromAddress<FtueIntroPresenter>(room->ftueConfiguration.introPopup.address, root->OverlayRoot);
    if (intro->IsWaitedFor()) co_await intro->WaitForCloseAsync();
  }

  Needs<IRoomConfiguration> room;
  Needs<Tutorial> tutorial;
  Needs<FeatureAccessTracker> features;
  Needs<HudVisibilityContext> hud;
  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
};

REGISTER(FtueIntroView)
PRESENTER(FtueIntroPresenter, "intro-popup")
ROOM_SYSTEMS(FtuePromptSystem)

}  // namespace Talvero::Ottrel::Gameplay
