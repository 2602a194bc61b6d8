/*
 * These components read their camera or parents anew at each update and write the result to their
 * own object, so they follow every change. Those with a camera to follow do nothing while it isn't
 * set. Sizes are written as local scale, so a scaled parent multiplies them.
 */
#include "commons/Runtime/Engine/camera-fitting.h"

#include "engine/data/describe.h"

namespace Talvero::Commons {

REGISTER(FitOrthographicCameraPlane)
REGISTER(FitToReferenceSize)
REGISTER(MatchCameraSize)
REGISTER(PlanarDistanceFromCamera)
REGISTER(ScaleToCameraSize)
REGISTER(Billboard)

static void FillView(SceneObject& object, const Ref<Camera>& camera) {
  if (camera) object.SetLocalScale(Vec3(camera->View().Size(), 1));
}

void FitOrthographicCameraPlane::Update() { FillView(*object, targetCamera); }
void ScaleToCameraSize::Update() { FillView(*object, parentCamera); }

void FitToReferenceSize::Update() {
  if (!targetCamera) return;
  // A view of 16 by 9 and a size of 4 by 3 give 4 and 3. The smaller one makes it 12 by 9, which
  // fits; the larger would make it 16 by 12.
  const Vec2 parts = targetCamera->View().Size() / size;
  object->SetLocalScale(Vec3(Vec2(std::min(parts.x, parts.y)), 1));
}

void MatchCameraSize::Update() {
  const Ref<Camera> own = object->Get<Camera>();
  if (!own || !parentCamera) return;
  own->halfHeight = parentCamera->halfHeight;
  own->aspect = parentCamera->Aspect();
}

void PlanarDistanceFromCamera::Update() {
  if (targetCamera) object->SetPosition(targetCamera->object->Position() + Vec3(0, 0, distance));
}

void Billboard::LateUpdate() {
  object->SetLocalEulerAngles(Vec3(0));
  object->SetRotation(0);

  // What the parents' tilt leaves of width and height: one turned by 60 degrees about y leaves cos
  // 60 = 0.5 of the width.
  Vec2 left(1);
  for (const SceneObject* parent = object->Parent(); parent; parent = parent->Parent()) {
    const Vec3 tilt = parent->LocalEulerAngles() * ToRadians;
    left *= Vec2(std::cos(tilt.y), std::cos(tilt.x));
  }
  // Scale and leftByParents both stay as they were, so the next ratio is right once the object can
  // be seen again.
  const bool edgeOn = std::abs(left.x * left.y) < 1e-3f;  // then it isn't seen at any scale
  if (left == leftByParents || edgeOn) return;
  // Only the change is applied, which keeps a scale set elsewhere: from 1 to 0.5 doubles the
  // width, and back to 1 halves it.
  object->SetLocalScale(object->LocalScale() * Vec3(leftByParents / left, 1));
  leftByParents = left;
}

}  // namespace Talvero::Commons
