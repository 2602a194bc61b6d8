// Drawers side by side that slide in and out, and are switched off while they are out of sight. They never cross: first
// some leave, then those behind them move up, then new ones come in.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class SlidingDrawerContainerView : public Component {
 public:
  Ref<Rect> container;
  bool isHorizontal = true;  // otherwise drawers stand above each other
  Vec2 firstPosition{0};     // of the first one
  Vec2 hiddenPosition{0};    // the line behind which drawers wait: its y when they stand side by side, else its x
  float spacing = 0;         // from one to the next
  float moveSpeed = 2000;    // units a second

  void AddDrawer(Ref<Rect> drawer, bool startVisible);
  void ShowDrawer(Ref<Rect> drawer);
  void HideDrawer(const Ref<Rect>& drawer);
  void HideAll();
  void Sort(const std::vector<Ref<Rect>>& order);  // others come behind these
  void Update() override;
  DESCRIBE(SlidingDrawerContainerView, (Component), container, isHorizontal, firstPosition, hiddenPosition, spacing,
           moveSpeed)

 private:
  struct Drawer {
    Ref<Rect> rect;
    bool exiting = false;
  };

  enum class Turn { Leave, MoveUp, Enter };  // the first that any drawer is at is everyone's

  Vec2 ShownPosition(size_t slot) const;
  Vec2 EntryPosition(size_t slot) const;
  Drawer* Find(const Ref<Rect>& rect);
  bool IsOutside(const Rect& rect) const;
  Turn TurnOf(size_t slot) const;
  void Slide(size_t slot);

  std::vector<Drawer> visible;  // by their slots; those on their way out too
};

}  // namespace Talvero::UI
