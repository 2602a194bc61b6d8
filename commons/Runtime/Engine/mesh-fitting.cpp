/*
 * Turns a box collider into paths that can be drawn, either on the shape renderer of the same
 * object or in a new mesh that the caller gets.
 */
#include "commons/Runtime/Engine/mesh-fitting.h"

#include "commons/Runtime/Geometry/colliders.h"

namespace Talvero::Commons {

void MeshUtilities::FitMeshToBox(SceneObject& object) {
  const Ref<BoxCollider> box = object.Get<BoxCollider>();
  const Ref<ShapeRenderer> shape = object.Get<ShapeRenderer>();
  if (!box || !shape) return;
  shape->mesh = nullptr;  // others may share it
  shape->paths = box->Outline();
}

std::shared_ptr<Mesh> MeshUtilities::GenerateMeshFromCollider(const BoxCollider& box) {
  const auto mesh = std::make_shared<Mesh>();
  mesh->paths = {GetPolygon(box)};
  return mesh;
}

}  // namespace Talvero::Commons
