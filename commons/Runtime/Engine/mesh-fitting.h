// Shapes that look like the box that they collide with.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Commons::MeshUtilities {

void FitMeshToBox(SceneObject& object);  // its shape; nothing when there is no shape or box on it

std::shared_ptr<Mesh> GenerateMeshFromCollider(const BoxCollider& box);  // as it stands in the world

}  // namespace Talvero::Commons::MeshUtilities
