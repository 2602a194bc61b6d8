/*
 * Places and sizes elements by those of others. The free functions do it once when called, and the
 * components repeat it in each update, so that they follow a source, a parent or their own
 * animated numbers.
 */
#include "commons/Runtime/Engine/rects.h"

#include "engine/data/describe.h"
#include "engine/window.h"

namespace Talvero::Commons {

REGISTER(MatchRectTransform)
REGISTER(RelativeRectTransform)
REGISTER(RelativeSizeTransform)
REGISTER(SetAsLastSibling)

void SnapToChild(ScrollView& view, const SceneObject& target) {
  // The positions read below must be those of a finished layout.
  Ui::LayoutNow();
  const Vec2 away = Flat(view.object->ToLocal(target.Position()));
  SceneObject& content = *view.content->object;
  // Moves the content against the child's distance from the view, and only along the axes that
  // scroll.
  content.SetLocalPosition(Flat(content.LocalPosition()) -
                           Vec2(view.horizontal ? away.x : 0, view.vertical ? away.y : 0));
  view.SetNormalized(view.Normalized());  // not beyond the ends, and at rest
}

// Takes the smallest upright box around the four placed corners, so a rect that is turned gets a
// box larger than itself.
static Box Around(const Rect& rect, const std::function<Vec2(Vec2)>& place) {
  const auto corners = rect.Corners();
  Box box{place(corners[0]), place(corners[0])};
  for (const Vec2 corner : corners) box.Include(place(corner));
  return box;
}

void MatchRect(const Rect& source, Rect& target) {
  const SceneObject& parent = *target.object->Parent();
  const Box box = Around(source, [&](Vec2 corner) { return Flat(parent.ToLocal(Vec3(corner, 0))); });
  // With both anchors at one point the size delta is the whole size, whatever the size of the
  // parent.
  target.SetAnchors({0.5f, 0.5f});
  target.SetPivot({0.5f, 0.5f});
  target.SetSizeDelta(box.Size());
  target.object->SetLocalPosition(box.Center());
}

Box GetScreenSpaceRect(const Rect& rect, const Camera& camera) {
  return Around(rect, [&](Vec2 corner) { return camera.WorldToScreen(corner); });
}

float WorldUnitsToCanvasUnits(const Canvas& canvas, const Camera& room, float worldUnits) {
  // Half the camera's height is known, hence the 2: with a window 1080 high, a half height of 5
  // and a scale factor of 2, 3 units give 3 * 1080 / 10 / 2 = 162.
  return worldUnits * Window::Size().y / (2 * room.halfHeight) / canvas.ScaleFactor();
}

void MatchRectTransform::Update() {
  if (!source) return;
  object->Get<Rect>()->SetSizeDelta(source->Size());
  if (!ignorePosition) object->SetPosition(source->object->World().Point(source->Local().Center()));
}

void RelativeRectTransform::Update() {
  const Vec2 origin(OriginX, OriginY);
  object->Get<Rect>()->SetAnchors(origin, origin + Vec2(SizeX, SizeY));
}

void RelativeSizeTransform::Update() {
  object->Get<Rect>()->SetSizeDelta(object->Parent()->Get<Rect>()->Size() * Vec2(SizeX, SizeY));
}

void SetAsLastSibling::LateUpdate() {
  const SceneObject* parent = object->Parent();
  const size_t count = parent ? parent->Children().size() : Scenes::Roots().size();
  // The last seen count starts at 0, so the first call moves the object to the end even if nothing
  // has joined.
  if (alwaysUpdate || count != lastSeenCount) object->MoveToLast();
  lastSeenCount = count;
}

}  // namespace Talvero::Commons
