// The look of a screen, popup or card: a template with a View on its first object. It comes and goes with the
// animations "PopupEnter" and "PopupExit" of the animator beside it, and does what its presenter tells it.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class Presenter;
struct PresenterClass;

// When a screen that has come takes its first touch. AfterRest: it has stood still for a moment. AfterCalm: it sells
// something, its prices could be read, and hurried taps have stopped. AtOnce: no tap costs anything.
BOOST_DEFINE_ENUM_CLASS(FirstTouch, AfterRest, AfterCalm, AtOnce)

class View : public Component {
 public:
  const PresenterClass* presenter = nullptr;  // what fills it, if it stands in a scene or in another view
  std::vector<Ref<Button>> closeButtons;
  bool staysWhenHidden = false;  // switched off and ready to be shown again; others are destroyed
  FirstTouch firstTouch = FirstTouch::AfterRest;
  float defaultAnimationTimeout = 5;  // seconds after which an animation that stalls counts as over
  DESCRIBE(View, (Component), presenter, closeButtons, staysWhenHidden, firstTouch, defaultAnimationTimeout)

  Task<> Show();                            // done when it has come in
  Task<> Hide();                            // done when it has left, right before it is gone
  Task<> Play(std::string animationState);  // done when that is over; at once when there is no such animation

  // A touch that began before a screen stood still for a moment was meant for what the player saw there before. The
  // view takes none until then.
  Task<> TakeTouchesAfter(Task<> motion);

  Task<> WaitForCloseAsync() const { return closed; }  // done when it has left, by its buttons or by Hide
  Event<> destroyed;

  SceneObject& Part(std::string_view path) const;  // "Buttons/Yes"; each name may be at any depth below the one before

  View();
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimationEvent(std::string_view name) override;

 private:
  friend class UiFactory;
  friend struct SceneUiBindings;

  // Hears of the view's end even when it was never switched on, unlike its hooks.
  struct Last final : Owned {
    explicit Last(View& view) : view(view) {}
    void End() override { view.destroyed.Raise(); }
    View& view;
  };

  Task<> Leave();
  void UpdateTouch();

  bool wanted = false;  // on the screen
  int moving = 0;       // how much is under way that no touch should hit
  Task<> entering, leaving;
  Source<> closed{*this};
  std::shared_ptr<Scope> scope;  // of its presenter
  std::weak_ptr<Presenter> filledBy;
  bool isComplete = false;  // its presenter has prepared
  Last last{*this};
};

}  // namespace Talvero::UI
