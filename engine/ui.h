// The user interface: scene objects with a rectangle, laid out within their parents and drawn over the room.
//
// A canvas fills its camera's view and measures it in units of its own (1080 high). Elements keep true world positions,
// so that icons can fly from the room to a widget. Later siblings are drawn above earlier ones and take input first.
#pragma once

#include "engine/event.h"
#include "engine/input.h"
#include "engine/render.h"

namespace Engine {

class Canvas : public Component {
 public:
  Ref<Camera> camera;
  float height = 1080;       // units from the lower to the upper edge
  float ScaleFactor() const; // window pixels per unit
  DESCRIBE(Canvas, (Component), camera, height)
};

// The place of an element: anchored to its parent's rectangle.
class Rect : public Component {
 public:
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};  // 0..1 of the parent
  Vec2 pivot{0.5f, 0.5f};
  Vec2 position{0, 0};     // of the pivot, from the anchors
  Vec2 sizeDelta{100, 100};// size beyond the anchors
  DESCRIBE(Rect, (Component), anchorMin, anchorMax, pivot, position, sizeDelta)

  Vec2 Size() const;
  void SetSize(Vec2 size);           // keeps the anchors
  Box Local() const;                 // its rectangle in its own space
  std::array<Vec2, 4> Corners() const;  // in the world: lower left, upper left, upper right, lower right
  bool ContainsScreenPoint(Vec2 pixels) const;
  void Stretch();                    // fills the parent
};

// Opacity and touch for everything below it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true, blocksPointer = true;
  DESCRIBE(CanvasGroup, (Component), alpha, interactable, blocksPointer)
};

// The base of what is drawn in a rectangle.
class Graphic : public Renderer {
 public:
  bool touchable = true;  // takes pointers that hit it, seen or not
  Box LocalBounds() const override;
  DESCRIBE(Graphic, (Renderer), touchable)
};

enum class Fill { None, Horizontal, Vertical, Radial };
BOOST_DESCRIBE_ENUM(Fill, None, Horizontal, Vertical, Radial)

class Image : public Graphic {
 public:
  std::shared_ptr<Sprite> sprite;  // none: a plain rectangle
  DrawMode mode = DrawMode::Sliced;
  bool keepShape = false;          // the sprite's own width by height, within the rectangle
  Fill fill = Fill::None;
  float fillAmount = 1;            // held in 0..1
  Vec3 FillEdge() const;           // world position of the edge of a horizontal fill
  void Draw(DrawList& list) override;
  DESCRIBE(Image, (Graphic), sprite, mode, keepShape, fill, fillAmount)
};

class TextureImage : public Graphic {  // part of any texture, as one of many portraits
 public:
  std::shared_ptr<Texture> texture;
  Box area{{0, 0}, {1, 1}};
  void Draw(DrawList& list) override;
  DESCRIBE(TextureImage, (Graphic), area)
};

class Button : public Component {
 public:
  bool interactable = true;
  Event<> clicked;
  bool Interactable() const;  // also by its groups
  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerUp(const Pointer& pointer) override;
  void OnPointerClick(const Pointer& pointer) override;
  DESCRIBE(Button, (Component), interactable)
};

class Toggle : public Component {
 public:
  Ref<Component> mark;   // shown while on
  bool interactable = true;
  Event<bool> changed;
  bool IsOn() const { return on; }
  void Set(bool on, bool tell = true);
  void OnPointerClick(const Pointer& pointer) override;
  DESCRIBE(Toggle, (Component), on, mark, interactable)
 private:
  bool on = false;
};

class ToggleGroup : public Component {  // of the toggles below it one is on; the old one reports off first
 public:
  bool mayBeEmpty = false;
  DESCRIBE(ToggleGroup, (Component), mayBeEmpty)
};

class Slider : public Component {
 public:
  float min = 0, max = 1;
  bool whole = false;  // whole numbers only
  Ref<Image> bar;      // filled up to the value
  Ref<Rect> knob;
  Event<float> changed;
  float Value() const { return value; }
  void Set(float value, bool tell = true);
  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerDrag(const Pointer& pointer) override;
  DESCRIBE(Slider, (Component), min, max, whole, value, bar, knob)
 private:
  float value = 0;
};

class TextInput : public Component {
 public:
  Ref<Text> label;
  Event<const std::string&> changed;
  std::string value;
  void OnPointerClick(const Pointer& pointer) override;
  void Update() override;
  DESCRIBE(TextInput, (Component), label, value)
};

// Shows a part of a larger content, dragged, flung and clipped.
class ScrollView : public Component {
 public:
  Ref<Rect> content, viewport;
  bool horizontal = false, vertical = true;
  bool interactable = true;
  int pages = 0;  // beyond 0: rests on whole pages
  Vec2 velocity{0};
  Event<int> pageReached;
  Vec2 Normalized() const;            // 0..1 of the way; (0, 1) is the start of a vertical one
  void SetNormalized(Vec2 position);
  void JumpToPage(int page);
  Task<> ScrollToPage(int page, float seconds = 0.3f);
  bool InTransition() const;
  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerDrag(const Pointer& pointer) override;
  void OnPointerUp(const Pointer& pointer) override;
  void LateUpdate() override;
  DESCRIBE(ScrollView, (Component), content, viewport, horizontal, vertical, interactable, pages)
};

enum class Direction { Row, Column, Grid };
BOOST_DESCRIBE_ENUM(Direction, Row, Column, Grid)

// Places the active children of its rectangle one after the other.
class Layout : public Component {
 public:
  Direction direction = Direction::Column;
  float spacing = 0;
  Vec4 padding{0};         // left, bottom, right, top
  Vec2 align{0.5f, 0.5f};  // where the children stand in spare room
  Vec2 cell{100, 100};     // of a grid
  bool stretchAcross = false;   // children fill the other direction
  bool fitsContent = false;     // its own rectangle grows with the children
  DESCRIBE(Layout, (Component), direction, spacing, padding, align, cell, stretchAcross, fitsContent)
};

class LayoutElement : public Component {  // what an element asks of the layout above it
 public:
  bool ignored = false;
  Vec2 preferred{-1, -1};  // below 0: its own size
  float flexible = 0;      // share of spare room along the direction
  DESCRIBE(LayoutElement, (Component), ignored, preferred, flexible)
};

namespace Ui {

void LayoutNow();         // everything changed since the last time; code that needs sizes at once calls it
void DispatchPointers();  // gives the frame's pointer changes to the elements under them; for the main loop
Ref<SceneObject> Under(Vec2 pixels);  // the topmost element that takes pointers there
// Hands a pointer event to an element as if it had been hit (a highlight does this for one button).
void Forward(SceneObject& element, const Pointer& pointer);

}  // namespace Ui
}  // namespace Engine
