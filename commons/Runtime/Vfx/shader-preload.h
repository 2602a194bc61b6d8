// Looks that are made ready as the game starts: preparing one takes a moment, in which a room would stand still.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/drawing/render.h"

namespace Talvero::Commons::inline Vfx {

class ShaderPreloadSettings : public Settings {
 public:
  std::vector<std::shared_ptr<Material>> Shaders;
  void WarmUp() const;
  DESCRIBE(ShaderPreloadSettings, (), Shaders)
};

}  // namespace Talvero::Commons::inline Vfx
