#include "gameplay/Runtime/UI/hud.h"

#include "engine/ui/ui.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Daraz/shots.h"
#include "gameplay/Runtime/Decks/UI/deck-presenter.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/pause-popup.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// What leaves while the player aims and a hero flies. The hand of cards within it also leaves with the last throw.
class HudPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override {
    pause->clicked.Add(*this, [this] {
      if (state->State() == GameplayState::Active) ui->CreateOverlay<PausePopupPresenter>();
    });
  }
  bool ShowOnInitialize() const override { return room->IsGameplayRoom(); }
  // It comes in where a run begins; in later rooms it is there from the start.
  Task<> Show() override {
    const Task<> shown = view->Show();
    if (!std::exchange(wasShown, true) && run->CurrentRoomIndex > 0) {
      moves->Play("Idle");
      group->alpha = 1;
    }
    return shown;
  }
  void Tick() override {
    constexpr float FadesASecond = 10;
    group->alpha = MoveTowards(group->alpha, wanted->IsCovered ? 0.0f : 1.0f, FadesASecond * Time::UnscaledDelta());
    group->blocksPointer = !wanted->IsCovered;
  }

 private:
  Element<Button> pause{"Pause"};
  Element<CanvasGroup> group;
  Element<Animator> moves;
  Needs<HudVisibilityContext> wanted;
  Needs<ActiveRun> run;
  Needs<RoomContext> room;
  Needs<GameplayStateHandler> state;
  Needs<UiFactory> ui;
  bool wasShown = false;
};

// One throw moves the hand on once, however much its hero hits.
class DiscardRequester final : public virtual Service, public IDiscardRequester {
 public:
  void TryRequestDiscard() override {
    if (std::exchange(lastShot, stats->ShotsFired) < stats->ShotsFired) requested = true;
  }
  bool TakeRequest() { return std::exchange(requested, false); }

 private:
  Needs<RoomStats> stats;
  int lastShot = 0;
  bool requested = false;
};

class HideHudOnThrow final : public GameplayEventListenerBase {
  void OnCharacterThrowInternal(const std::string& characterId) override { hud->RequestedVisibility = false; }
  Needs<HudVisibilityContext> hud;
};

// The next hero is picked where the player can see it.
class SelectDefaultCharacterSystem final : public virtual Service, public IHudVisibilityListener {
 public:
  void OnHudShown() override {
    if (discards->TakeRequest()) hand->SelectNextAvailableCard();
  }

 private:
  Needs<DiscardRequester> discards;
  Needs<DeckPresenter> hand;
};

class HudVisibilitySystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override { TellShotsLeft(); }
  void FixedUpdate(float fixedDeltaTime) override {
    // Once the boss is beaten, or the room is decided, the player only watches.
    const bool wants = wanted->RequestedVisibility && !boss->HaveSpawnedBosslets && !completion->Result;
    if (wants == visible || !room->IsGameplayRoom()) return;
    if (wants && multishots->Any()) return;
    visible = wants;
    visible ? ShowAll() : HideAll();
  }

 private:
  // False: there is none.
  bool TellShotsLeft() {
    if (!UsesAttempts(*room, *settings)) return true;
    const int shotsLeft = room->NumberOfAttempts - stats->ShotsFired;
    if (shotsLeft > 0) hand->ShowShotsLeft(shotsLeft);
    return shotsLeft > 0;
  }

  Task<> ShowAll() {
    Tell(&IHudVisibilityListener::OnHudShowing);
    hud->Show();
    if (!TellShotsLeft()) co_return;
    co_await hand->Show();
    if (visible) Tell(&IHudVisibilityListener::OnHudShown);
  }
  Task<> HideAll() {
    Tell(&IHudVisibilityListener::OnHudHiding);
    hud->Hide();
    co_await hand->Hide();
    if (!visible) Tell(&IHudVisibilityListener::OnHudHidden);
  }
  void Tell(void (IHudVisibilityListener::*what)()) const {
    for (const auto& listener : listeners) ((*listener).*what)();
  }

  Needs<HudVisibilityContext> wanted;
  Needs<RoomContext> room;
  Needs<BossRoomContext> boss;
  Needs<RoomCompletionContext> completion;
  Needs<RoomStats> stats;
  Needs<GameplaySettings> settings;
  Needs<MultishotQueue> multishots;
  Needs<HudPresenter> hud;
  Needs<DeckPresenter> hand;
  NeedsAll<IHudVisibilityListener> listeners;
  bool visible = true;
};

PRESENTER(HudPresenter)

ROOM_SYSTEMS(HudVisibilitySystem)
ROOM_SERVICES(DiscardRequester, HideHudOnThrow, SelectDefaultCharacterSystem)
ROOM_CONTEXTS(HudVisibilityContext)

}  // namespace Talvero::Ottrel::Gameplay
