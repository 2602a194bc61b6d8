#include "commons/Runtime/Vfx/shader-preload.h"

#include "engine/data/describe.h"
#include "engine/drawing/effects.h"
#include "engine/window.h"

namespace Talvero::Commons::inline Vfx {

void ShaderPreloadSettings::WarmUp() const {
  Window::StartDrawing();
  for (const auto& material : Shaders) Effects::Find(material.get(), false);
  Effects::Find(nullptr, true);  // the ground, once something has cut a hole into it
}

REGISTER(ShaderPreloadSettings)

}  // namespace Talvero::Commons::inline Vfx
