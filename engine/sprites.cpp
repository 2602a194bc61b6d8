// Renderers of single pictures and of meshes.
#include "engine/describe.h"
#include "engine/draw-list.h"

namespace Engine {

Box Renderer::Bounds() const {
  const Box local = LocalBounds();
  const Placement& world = object->World();
  Box box{world.Point(local.min), world.Point(local.min)};
  box.Include(world.Point(local.max));
  box.Include(world.Point({local.min.x, local.max.y}));
  box.Include(world.Point({local.max.x, local.min.y}));
  return box;
}

Material& Renderer::OwnMaterial() {
  if (!own || own != material)
    own = material = material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
  return *own;
}

Box SpriteRenderer::LocalBounds() const {
  if (!sprite) return {};
  const Vec2 whole = mode == DrawMode::Simple ? sprite->size : size;
  return {-sprite->pivot * whole, (Vec2(1) - sprite->pivot) * whole};
}

void SpriteRenderer::Draw(DrawList& list) {
  if (!sprite) return;
  if (flipX) list.place.x = -list.place.x;
  if (flipY) list.place.y = -list.place.y;
  list.AddSprite(*sprite, LocalBounds(), mode);
}

Box MeshRenderer::LocalBounds() const {
  if (!mesh || mesh->points.empty()) return {};
  Box box{mesh->points[0], mesh->points[0]};
  for (const Vec3 point : mesh->points) box.Include(Flat(point));
  return box;
}

void MeshRenderer::Draw(DrawList& list) {
  if (!mesh) return;
  static std::vector<Corner> corners;
  corners.clear();
  for (size_t i = 0; i < mesh->points.size(); ++i) {
    Corner& corner = corners.emplace_back(Corner{Flat(mesh->points[i]), {}, {}});
    if (i < mesh->texturePoints.size()) corner.texturePoint = mesh->texturePoints[i];
    if (i < mesh->colors.size()) corner.color = mesh->colors[i];
  }
  const Picture picture = sprite ? list.PictureOf(*sprite, LocalBounds().Size()) : Picture{};
  list.AddTriangles(picture, corners, mesh->triangles);
}

REGISTER(Renderer)
REGISTER(SortingGroup)
REGISTER(SpriteRenderer)
REGISTER(Mesh)
REGISTER(MeshRenderer)
REGISTER(CutMask)

}  // namespace Engine
