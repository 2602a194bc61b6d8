/*
 * Turns anchors and layout rules into positions and sizes for the flat element list of a canvas. A
 * Rect marks itself changed and tells its canvas; Settle gathers the marks into one range and
 * repeats two passes over it while sizes still change. Place goes from the outside in, following
 * parents and arranging children; FitContents goes back from the inside out and sizes containers
 * by what they hold. Both work through one shared list of children, so one layout has to be
 * finished before the next begins.
 */
#include <cmath>

#include "engine/data/describe.h"
#include "engine/ui/ui-elements.h"

namespace Engine {

REGISTER(Rect)
REGISTER(Layout)
REGISTER(LayoutElement)

// --- one rectangle

void Rect::OnCreated() {
  object->TellCanvas();
  const SceneObject* above = object->Parent();
  Follow(above ? above->Get<Rect>().TryGet() : nullptr, false);
}

// The local position counts from the parent's pivot: with both anchors at 1, in a parent 200 wide
// with its pivot at 0.5, the anchor is at 100, and a position of -10 puts the object at 90.
void Rect::Follow(const Rect* parent, bool isArranged) {
  parentSize = parent ? parent->Size() : Vec2(0);
  const Vec2 parentPivot = parent ? parent->pivot : Vec2(0);
  const Vec2 anchor = (glm::mix(anchorMin, anchorMax, pivot) - parentPivot) * parentSize;

  const Vec2 now = Flat(object->LocalPosition());
  // Finds out who moved it since the last call. If the object itself was moved, position is worked
  // out backwards from where it stands now; a newly set position, or one given by a layout, wins
  // over that.
  const bool wasTold = placedBy && *placedBy != position;
  if (now != placedAt && !wasTold && !isArranged) position = now - anchor;

  placedBy = position;
  placedAt = anchor + position;
  if (now != placedAt) object->SetLocalPosition(placedAt);
  isChanged = false;
}

void Rect::StandOn(Canvas& place) {
  canvas = &place;
  Changed();
}

void Rect::Changed() {
  isChanged = true;
  if (canvas) canvas->RectChanged();
}

void Ui::Rearrange(const SceneObject& object) {
  if (const Ref<Rect> rect = object.Get<Rect>()) rect->Changed();
}

void Rect::Set(Vec2& field, Vec2 next) {
  // Setting the same value again marks nothing, which keeps the repeated SetAnchors in Put quiet.
  if (std::exchange(field, next) != next) Changed();
}

void Rect::SetAnchors(Vec2 min, Vec2 max) {
  Set(anchorMin, min);
  Set(anchorMax, max);
}

void Rect::StretchToFit() {
  SetAnchors({0, 0}, {1, 1});
  SetPosition({0, 0});
  SetSizeDelta({0, 0});
}

Box Rect::Local() const {
  // The pivot is the origin: 100 by 40 with a pivot of (0.5, 0) reaches from (-50, 0) to (50, 40).
  const Vec2 size = Size();
  return {-pivot * size, (Vec2(1) - pivot) * size};
}

std::array<Vec2, 4> Rect::Corners() const {
  const Box box = Local();
  const Placement& place = object->World();
  return {place.Point(box.min), place.Point({box.min.x, box.max.y}), place.Point(box.max),
          place.Point({box.max.x, box.min.y})};
}

static Camera& SeenBy(const SceneObject& object) {
  const Ref<Canvas> canvas = object.GetInParents<Canvas>();
  return canvas ? *canvas->SeenBy() : *Camera::Main();
}

Vec2 Rect::FromScreen(Vec2 pixels) const { return object->World().InversePoint(SeenBy(*object).ScreenToWorld(pixels)); }

bool Rect::Contains(Vec2 point) const {
  const Placement& place = object->World();
  const bool isSeen = Cross(place.x, place.y) != 0;  // not edge-on, not shrunk to nothing
  return isSeen && Local().Contains(place.InversePoint(point));
}

bool Rect::ContainsScreenPoint(Vec2 pixels) const { return Contains(SeenBy(*object).ScreenToWorld(pixels)); }

// --- rows, columns and grids

static std::vector<UiElement*> children;  // of the layout being worked on
static bool resized;                      // something that others may depend on

static void Resize(Rect& rect, Vec2 size) {
  // Rounding differences must not count as a change, or they could keep Settle going for further
  // rounds.
  if (glm::distance(rect.Size(), size) < 0.01f) return;
  rect.SetSize(size);
  resized = true;
}

static const LayoutWishes& WishesOf(const UiElement& element) {
  static const LayoutWishes none;
  return element.wishes ? element.wishes->Wishes() : none;
}

static void TakeChildren(std::span<UiElement> elements, const UiElement& parent) {
  children.clear();
  const int first = int(&parent - elements.data()) + 1;
  // Jumps from subtree to subtree, so only direct children are taken. An entry for a further
  // renderer has no rect and is left out.
  for (int i = first; i < parent.next; i = elements[i].next) {
    UiElement& child = elements[i];
    child.isArranged = child.rect && !WishesOf(child).ignored;
    if (child.isArranged) children.push_back(&child);
  }
}

void Layout::SetRules(const LayoutRules& rules) {
  static_cast<LayoutRules&>(*this) = rules;
  Ui::Rearrange(*object);
}

void LayoutElement::SetWishes(const LayoutWishes& wishes) {
  static_cast<LayoutWishes&>(*this) = wishes;
  Ui::Rearrange(*object);
}

bool LayoutElement::NoteText(const Text& now) {
  if (!fitsText || (text == now.text && textSize == now.size)) return false;
  text = now.text;
  textSize = now.size;
  textWidth = -1;
  return true;
}

// The width of the whole text in one line, or the height of its lines in their present width.
float LayoutElement::TextLength(Text& text, int axis) {
  if (axis == 1) return text.TextSize().y;
  // Measured in a box so wide that the line doesn't wrap, then the text gets its own box back. The
  // width is kept until NoteText sees another text or size.
  if (textWidth < 0) {
    const float height = text.object->Get<Rect>()->Size().y;
    const Box box = std::exchange(text.box, Box::Around({0, 0}, {1e6f, height}));
    textWidth = text.TextSize().x + 1;  // so that rounding doesn't break the line
    text.box = box;
  }
  return textWidth;
}

static float Length(const UiElement& child, int axis) {
  const LayoutWishes& wishes = WishesOf(child);
  // A flexible child counts with its least length here; ArrangeLine adds its share of the spare
  // room.
  if (wishes.flexible > 0) return wishes.atLeast;
  if (wishes.fitsText && child.text) return std::max(wishes.atLeast, child.wishes->TextLength(*child.text, axis));
  return child.rect->Size()[axis];
}

static float LineLength(const LayoutRules& layout) {
  const int along = layout.direction == Direction::Row ? 0 : 1;
  float length = children.empty() ? 0 : layout.spacing * float(children.size() - 1);
  for (const UiElement* child : children) length += Length(*child, along);
  return length;
}

static int Columns(const LayoutRules& layout, float width) {
  // Cells of 100 with a spacing of 10 in a width of 320 make 330 / 110 = 3 columns. The small
  // addition below keeps a quotient just under a whole number from losing a column; the lower
  // bound here avoids a division by zero.
  const float step = std::max(layout.cell.x + layout.spacing, 0.001f);
  return int(std::clamp((width + layout.spacing) / step + 0.001f, 1.f, std::max(1.f, float(children.size()))));
}

static float GridHeight(const LayoutRules& layout, float width) {
  const int columns = Columns(layout, width), rows = (int(children.size()) + columns - 1) / columns;
  return rows ? float(rows) * (layout.cell.y + layout.spacing) - layout.spacing : 0;
}

static void Put(Rect& rect, Vec2 lowerLeft, Vec2 size) {
  // With these anchors Follow counts from the parent's lower left corner.
  rect.SetAnchors({0, 0});
  Resize(rect, size);
  rect.SetPosition(lowerLeft + rect.Pivot() * size);
}

static void ArrangeLine(const LayoutRules& layout, Box room) {
  const bool isRow = layout.direction == Direction::Row;
  const int along = isRow ? 0 : 1, across = 1 - along;
  float spare = room.Size()[along] - LineLength(layout);
  float flexible = 0;
  for (const UiElement* child : children) flexible += WishesOf(*child).flexible;
  // A spare of 90 with flexible 1 and 2 hands out 30 and 60, and nothing is left to align. When
  // the line is too long the share is 0 and spare stays negative, so align decides on which side
  // it sticks out.
  const float share = flexible > 0 ? std::max(spare, 0.f) / flexible : 0;
  if (share > 0) spare = 0;

  // A row runs to the right from its left end; a column runs down, and at is then the upper edge
  // of the next child.
  float at = isRow ? room.min.x + spare * layout.align.x : room.max.y - spare * (1 - layout.align.y);
  for (const UiElement* child : children) {
    Vec2 size = child->rect->Size(), corner;
    size[along] = Length(*child, along) + WishesOf(*child).flexible * share;
    if (layout.stretchAcross) size[across] = room.Size()[across];
    corner[across] = glm::mix(room.min[across], room.max[across] - size[across], layout.align[across]);
    corner[along] = isRow ? at : at - size.y;
    at += (size[along] + layout.spacing) * (isRow ? 1.f : -1.f);
    Put(*child->rect, corner, size);
  }
}

static void ArrangeGrid(const LayoutRules& layout, Box room) {
  const int columns = Columns(layout, room.Size().x);
  const Vec2 step = layout.cell + layout.spacing;
  const Vec2 block(float(columns) * step.x - layout.spacing, GridHeight(layout, room.Size().x));
  const Vec2 corner = room.min + (room.Size() - block) * layout.align;
  // The lower left corner of the top left cell. Rows go down from there: with 3 columns, i = 4
  // lands in column 1, row 1, both counted from 0.
  const Vec2 first(corner.x, corner.y + block.y - layout.cell.y);
  for (int i = 0; i < int(children.size()); ++i)
    Put(*children[i]->rect, first + Vec2(i % columns, -(i / columns)) * step, layout.cell);
}

static void Arrange(std::span<UiElement> elements, const UiElement& parent) {
  TakeChildren(elements, parent);
  const LayoutRules& layout = *parent.layout;
  const Vec4 padding = layout.padding;
  const Box room{{padding.x, padding.y}, parent.rect->Size() - Vec2(padding.z, padding.w)};
  if (layout.direction == Direction::Grid)
    ArrangeGrid(layout, room);
  else
    ArrangeLine(layout, room);
}

static void FitContent(std::span<UiElement> elements, const UiElement& parent) {
  TakeChildren(elements, parent);
  const LayoutRules& layout = *parent.layout;
  const Vec4 padding = layout.padding;
  Vec2 size = parent.rect->Size();
  // A row fits its width, the others their height. A grid's width is kept, as the number of
  // columns comes from it.
  if (layout.direction == Direction::Row)
    size.x = padding.x + LineLength(layout) + padding.z;
  else if (layout.direction == Direction::Column)
    size.y = padding.y + LineLength(layout) + padding.w;
  else
    size.y = padding.y + GridHeight(layout, size.x - padding.x - padding.z) + padding.w;
  Resize(*parent.rect, size);
}

// --- what has to be arranged anew

// Some that follow each other in the list.
struct UiRange {
  int first = 0, end = 0;
};

// A change reaches what hangs below the element; where a layout arranges it, also all others there.
static void Reach(UiRange& reached, std::span<const UiElement> elements, int changed) {
  // With a row inside a column, a change in the row climbs to the column, since a new size in the
  // row may shift what stands beside it.
  const auto isArranged = [&](int i) { return elements[i].parent >= 0 && elements[elements[i].parent].layout; };
  while (isArranged(changed)) changed = elements[changed].parent;
  const int end = elements[changed].next;
  reached =
      reached.end == 0 ? UiRange{changed, end} : UiRange{std::min(reached.first, changed), std::max(reached.end, end)};
}

static UiRange TakeChanges(std::span<const UiElement> elements) {
  UiRange reached;
  for (int i = 0; i < int(elements.size()); ++i)
    if (elements[i].rect && elements[i].rect->TakeChange()) Reach(reached, elements, i);
  return reached;
}

// --- all of them

static void Place(std::span<UiElement> elements, UiRange among) {
  for (int i = among.first; i < among.end; ++i) {
    UiElement& element = elements[i];
    if (!element.rect) continue;
    // The parent comes earlier in the list, so its size for this pass is known, and Arrange has
    // already put this element in its place if a layout holds it.
    if (element.parent >= 0) element.rect->Follow(elements[element.parent].rect, element.isArranged);
    if (element.layout) Arrange(elements, element);
    if (element.text) element.text->box = element.rect->Local();
  }
}

static void FitContents(std::span<UiElement> elements, UiRange among) {
  for (int i = among.end; i-- > among.first;) {  // the innermost first
    const UiElement& element = elements[i];
    if (element.rect && element.layout && element.layout->fitsContent) FitContent(elements, element);
  }
}

void Settle(std::span<UiElement> elements) {
  const UiRange among = TakeChanges(elements);
  // What grows may make others grow in turn; ten levels of that are plenty.
  for (int round = 0; round < 10; ++round) {
    // A size changed in FitContents is placed by the next round, and a text that got another width
    // can have its height measured anew there. A round without a resize is the last.
    resized = false;
    Place(elements, among);
    FitContents(elements, among);
    if (!resized) return;
  }
}

}  // namespace Engine
