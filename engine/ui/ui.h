// The user interface: scene objects with a rectangle, laid out within their parents and drawn in hierarchy order.
//
// Every screen hangs below a canvas. Its elements keep true world positions, so that icons can fly from the room to a
// widget. Later siblings are drawn above earlier ones and take pointers first. Fields may be changed at any time; the
// rectangles follow before the frame is drawn, or at once with Ui::LayoutNow().
#pragma once

#include <array>
#include <optional>

#include "engine/drawing/render.h"
#include "engine/event.h"
#include "engine/input.h"

namespace Engine {

struct UiElement;
class Canvas;

// The place of an element: anchored to the rectangle of its parent object. A parent without one counts as a point.
// Its canvas hears of every change, and arranges nothing while there is none.
class Rect : public Component {
 public:
  Vec2 AnchorMin() const { return anchorMin; }  // 0..1 of the parent, from its lower left
  Vec2 AnchorMax() const { return anchorMax; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchors(Vec2 both) { SetAnchors(both, both); }
  void SetAnchorsX(float min, float max) { SetAnchors({min, anchorMin.y}, {max, anchorMax.y}); }
  Vec2 Pivot() const { return pivot; }  // where its object stands in it, 0..1
  void SetPivot(Vec2 next) { Set(pivot, next); }
  Vec2 Position() const { return position; }  // of the pivot, from the anchors; follows when the object is moved
  void SetPosition(Vec2 next) { Set(position, next); }
  Vec2 SizeDelta() const { return sizeDelta; }  // how much larger it is than the space between its anchors
  void SetSizeDelta(Vec2 next) { Set(sizeDelta, next); }

  Vec2 Size() const { return (anchorMax - anchorMin) * parentSize + sizeDelta; }
  void SetSize(Vec2 size) { SetSizeDelta(size - (anchorMax - anchorMin) * parentSize); }
  void StretchToFit();                  // fills the parent
  Box Local() const;                    // its rectangle in its object's space
  std::array<Vec2, 4> Corners() const;  // in the world: lower left, upper left, upper right, lower right
  Vec2 FromScreen(Vec2 pixels) const;   // a point of the window in its object's space
  bool Contains(Vec2 point) const;      // in the world
  bool ContainsScreenPoint(Vec2 pixels) const;

  void OnCreated() override;

  // For the layout.
  void StandOn(Canvas& canvas);
  void Changed();                                    // or what it follows from
  void Follow(const Rect* parent, bool isArranged);  // gives its object the place that the fields tell
  bool TakeChange() { return std::exchange(isChanged, false); }

 private:
  void Set(Vec2& field, Vec2 next);

  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, position{0, 0}, sizeDelta{100, 100};
  Ref<Canvas> canvas;      // that arranged it last
  bool isChanged = false;  // since then

  // What layout last made of it. When its object stands elsewhere since, other code has moved the object.
  Vec2 placedAt{0, 0};
  std::optional<Vec2> placedBy;  // the position that led there
  Vec2 parentSize{0, 0};

  DESCRIBE(Rect, (Component), anchorMin, anchorMax, pivot, position, sizeDelta, placedAt, placedBy)
};

// The root of a screen; its object has a Rect too. It fills its camera's view and measures it in units, of which at
// least 1920 x 1080 are seen: wide windows show more at the sides, squarer ones above and below. Without a camera it
// stands in the room, at its own place and size.
class Canvas : public Renderer {
 public:
  static constexpr Vec2 Design{1920, 1080};

  Ref<Camera> camera;

  Ref<Camera> SeenBy() const;                // its camera, or the main one
  float ScaleFactor() const;                 // window pixels per unit
  void Settle();                             // layout of what changed on it
  void Changed() { isCollected = false; }    // something on it came, went or was switched
  void RectChanged() { isSettled = false; }  // the same for a rectangle, or what its place and size follow from
  SceneObject* Under(Vec2 pixels);  // the topmost element that takes pointers there; nullptr when there is none

  Box LocalBounds() const override;
  void Draw(DrawList& list) override;
  bool DrawsChildren() const override { return true; }
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  Canvas();
  ~Canvas() override;
  DESCRIBE(Canvas, (Renderer), camera)

 private:
  void Collect(SceneObject& object, int parent);
  void FillView();

  std::vector<UiElement> elements;  // everything active on it, in hierarchy order
  std::vector<int> texts;           // the places there of those whose length a layout may ask for
  bool isCollected = false;         // otherwise something is missing there, or gone
  bool isSettled = false;           // otherwise a rectangle may have another place or size
};

// Opacity and touch for everything below it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true;   // whether buttons and the like react
  bool blocksPointer = true;  // otherwise pointers reach what lies behind
  DESCRIBE(CanvasGroup, (Component), alpha, interactable, blocksPointer)
};

// What fills a rectangle and takes the pointers that hit it. On its own it is an invisible area to touch.
class Graphic : public Renderer {
 public:
  bool touchable = true;
  Box LocalBounds() const override;  // its rectangle
  void Draw(DrawList& list) override {}
  DESCRIBE(Graphic, (Renderer), touchable)
};

// Horizontal fills from the left, vertical from below, radial clockwise from the top.
BOOST_DEFINE_ENUM_CLASS(Fill, None, Horizontal, Vertical, Radial)

class Image : public Graphic {
 public:
  std::shared_ptr<Sprite> sprite;  // none: a plain rectangle
  DrawMode mode = DrawMode::Sliced;
  bool keepShape = false;  // the sprite's own width by height, within the rectangle
  Fill fill = Fill::None;
  float fillAmount = 1;   // held in 0..1
  Vec3 FillEdge() const;  // world position of the middle of a horizontal fill's edge
  void Draw(DrawList& list) override;
  DESCRIBE(Image, (Graphic), sprite, mode, keepShape, fill, fillAmount)
};

// A rectangle that goes from one colour above to another below: light over a whole screen.
class Shade : public Graphic {
 public:
  Color top, bottom;
  void Draw(DrawList& list) override;
  DESCRIBE(Shade, (Graphic), top, bottom)
};

// A part of any texture, such as one of many portraits drawn by a camera.
class TextureImage : public Graphic {
 public:
  std::shared_ptr<Texture> texture;
  Box area{{0, 0}, {1, 1}};
  void Draw(DrawList& list) override;
  DESCRIBE(TextureImage, (Graphic), area)
};

// An animator on its object plays "Pressed", "Normal" and "Disabled". A touch counts when the button could be tapped
// all the time, from its beginning to its end, and nothing has opened meanwhile.
class Button : public Component {
 public:
  static bool IsAnswering();  // right now one tells its listeners of a tap
  static void DropTouches();  // something opens: what other fingers still press was meant for what was seen before
  void Click();               // does what a tap does, even where none could reach it
  bool interactable = true;
  std::string key;  // does the same as a tap, whenever a tap would reach it: "Escape"
  Event<> clicked;
  bool Interactable() const;  // also by its groups
  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerUp(const Pointer& pointer) override;
  void OnPointerClick(const Pointer& pointer) override;
  void Update() override;
  void OnDisabled() override;
  DESCRIBE(Button, (Component), interactable, key)

 private:
  void Show();
  bool held = false;
  int dropsBefore = 0;  // calls of DropTouches when the touch began, and 1; 0: the button couldn't be tapped then
  std::string_view shown = "Normal";
};

class Toggle : public Component {
 public:
  Ref<SceneObject> mark, offMark;  // shown while on, and while off
  bool interactable = true;
  Event<bool> changed;
  bool IsOn() const { return on; }
  void Set(bool on, bool tell = true);
  void OnCreated() override;
  void OnPointerClick(const Pointer& pointer) override;

 private:
  void Show();
  bool on = false;
  DESCRIBE(Toggle, (Component), mark, offMark, interactable, on)
};

// Of the toggles below it one is on; when another is chosen, the old one reports off first.
class ToggleGroup : public Component {
 public:
  bool mayBeEmpty = false;
  DESCRIBE(ToggleGroup, (Component), mayBeEmpty)
};

class Slider : public Component {
 public:
  float min = 0, max = 1;
  bool whole = false;  // whole numbers only
  Ref<Image> bar;      // filled up to the value
  Ref<Rect> knob;      // anchored within its parent at the value
  bool interactable = true;
  Event<float> changed;
  float Value() const { return value; }
  void Set(float value, bool tell = true);
  void OnCreated() override;
  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerDrag(const Pointer& pointer) override;

 private:
  void Show();
  float value = 0;
  DESCRIBE(Slider, (Component), min, max, whole, bar, knob, interactable, value)
};

// One line of text, typed after a click on it until Return or a click elsewhere.
class TextInput : public Component {
 public:
  Ref<Text> label;
  std::string value;
  Event<std::string> changed;
  bool IsFocused() const;
  void OnPointerClick(const Pointer& pointer) override;
  void Update() override;
  void OnDisabled() override;
  DESCRIBE(TextInput, (Component), label, value)

 private:
  void TakeKeys();
};

// Shows a part of a larger content in its own rectangle, dragged, flung and clipped. It takes a pointer over from the
// element that was pressed as soon as the pointer moves along it.
class ScrollView : public Component {
 public:
  Ref<Rect> content;  // a child of its object
  bool horizontal = false, vertical = true;
  bool paged = false;  // each child of the content is made as large as the view, and it rests on one
  bool interactable = true;
  Vec2 velocity{0, 0};  // units a second

  // How far along it is, 0..1 from the lower left: a vertical one starts at 1. Never more, even when it is dragged out.
  Vec2 Normalized() const;
  void SetNormalized(Vec2 part);  // at once

  // Pages are the active children of the content. One comes to the middle, as far as the edges of the content allow.
  Event<int> pageReached;  // at the end of every way to a page, even if it was there already
  int Page() const;        // the one nearest to the middle
  void JumpToPage(int page);
  void ScrollToPage(int page);
  bool InTransition() const { return goal >= 0; }

  bool Takes(Vec2 drag) const;  // whether it scrolls in that direction
  void TurnWheel(float turns);
  void OnPointerDown(const Pointer& pointer) override;  // once it has taken the pointer over
  void OnPointerDrag(const Pointer& pointer) override;
  void OnPointerUp(const Pointer& pointer) override;
  void LateUpdate() override;
  DESCRIBE(ScrollView, (Component), content, horizontal, vertical, paged, interactable)

 private:
  Box View() const;
  Box Content() const;  // in its object's space
  Vec2 Beyond(Vec2 way = Vec2(0)) const;
  void Move(Vec2 way);
  void Glide(float seconds);
  void FitPages();
  Vec2 WayTo(int page) const;
  Vec2 WayTo(const Rect& page) const;
  int PageAfter(Vec2 way) const;
  void TurnPage(float seconds);

  int finger = -1;    // that drags it
  Vec2 grip{0, 0};    // from the finger to the content
  Vec2 before{0, 0};  // where the content was in the last frame
  int goal = -1;      // the page it is on its way to
};

BOOST_DEFINE_ENUM_CLASS(Direction, Row, Column, Grid)

struct LayoutRules {
  Direction direction = Direction::Column;
  float spacing = 0;
  Vec4 padding{0, 0, 0, 0};    // left, bottom, right, top
  Vec2 align{0.5f, 0.5f};      // where the children stand in spare room, 0..1
  Vec2 cell{100, 100};         // of a grid
  bool stretchAcross = false;  // children of a row are as high as it, of a column as wide
  bool fitsContent = false;    // its rectangle grows with the children: a row to the side, others in height
  DESCRIBE(LayoutRules, (), direction, spacing, padding, align, cell, stretchAcross, fitsContent)
};

// Places the active children of its rectangle one after the other: from the left, from the top, or in rows of cells.
class Layout : public Component, LayoutRules {
 public:
  const LayoutRules& Rules() const { return *this; }
  void SetRules(const LayoutRules& rules);
  DESCRIBE(Layout, (Component, LayoutRules))
};

struct LayoutWishes {
  bool ignored = false;   // stands where it likes
  bool fitsText = false;  // as long as the text on its object
  float flexible = 0;     // its share of the spare room along the direction
  float atLeast = 0;      // its length when it is flexible or fits its text
  DESCRIBE(LayoutWishes, (), ignored, fitsText, flexible, atLeast)
};

// What an element asks of the layout above it.
class LayoutElement : public Component, LayoutWishes {
 public:
  const LayoutWishes& Wishes() const { return *this; }
  void SetWishes(const LayoutWishes& wishes);

  // For the layout.
  bool NoteText(const Text& text);  // whether it changed since this was called last
  float TextLength(Text& text, int axis);
  DESCRIBE(LayoutElement, (Component, LayoutWishes))

 private:
  std::string text;
  float textSize = 0, textWidth = -1;  // in one line; -1: not measured yet
};

namespace Ui {

void LayoutNow();  // for code that needs new sizes and places at once, and for the main loop before drawing
void Rearrange(const SceneObject& object);  // what the place or size of its rectangle may follow from has changed

// Gives the frame's pointer changes to the elements under them; for the main loop. An element that gets one may hand it
// on:
//   Send(*button->object, &Component::OnPointerDown, pointer);
void DispatchPointers();
SceneObject* Under(Vec2 pixels);  // the topmost element that takes pointers there

}  // namespace Ui
}  // namespace Engine
