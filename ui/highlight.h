// Leads a new player by the hand: covers the screen, points at one element and lets only the taps on it through.
//
//   highlight->SetHighlightEnabled(true);
//   co_await highlight->HighlightTarget("play_button", "Tap here to throw heroes!");
#pragma once

#include "engine/scene/animation.h"
#include "ui/presenter.h"
#include "ui/ui-root.h"

namespace Talvero::UI {

class HighlightTarget : public Component {
 public:
  std::string TargetId;
  DESCRIBE(HighlightTarget, (Component), TargetId)
};

class HighlightArea;

class HighlightUiPresenter : public Presenter, public ILateTickable {
 public:
  // Done when the player has pressed it, right before its button hears of that; one without a button may be anywhere.
  // At once when there is no such target. One that is made anew meanwhile is found again.
  Task<> HighlightTarget(std::string_view targetId, std::string instructions);

  void SetHighlightEnabled(bool enabled);         // otherwise it is neither seen nor touched, and forgets nothing
  void SetPointerTarget(Ref<Rect> rectangle);     // points elsewhere; the button stays
  void EmitCallback() const { done.Complete(); }  // as if the player had pressed it

  void Prepare() override;
  void LateTick() override;

 private:
  bool FindTarget();
  bool IsOnButton(const Pointer& pointer) const;
  bool IsReady(const Pointer& pointer) const;
  void Pass(void (Component::*hook)(const Pointer&), const Pointer& pointer) const;
  void Click(const Pointer& pointer) const;

  std::string targetId;
  Ref<Rect> target;
  Ref<Button> button;     // that stands there
  bool wasReady = false;  // when the touch began
  Source<> done{*this};
  Task<> fade;

  Element<HighlightArea> area;
  Element<CanvasGroup> group;
  Element<Rect> spotlight{"Spotlight"}, hand{"Spotlight/Side"}, words{"Words"};
  Element<Animator> host{"Words"};
  Element<Text> text{"Words/Text"};
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::UI
