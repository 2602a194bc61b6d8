// What materials do to the pixels they cover: small shader functions, by name.
#pragma once

#include "engine/drawing/render.h"

namespace Engine::Effects {

struct Program {
  struct Number {  // that a material gives
    std::string name;
    uint32_t type;
    int place, count;
  };
  uint32_t handle = 0;
  int view = -1;    // from the world to the screen: scale and offset
  int screen = -1;  // the size of what is drawn into, in pixels
  int seconds = -1;
  int fog = -1;
  int light = -1;          // from above, the sides and below
  bool usesFrame = false;  // needs a copy of what was drawn so far
  std::vector<Number> numbers;
};

// Where shaders find their textures.
enum Unit { PictureUnit, FrameUnit, CutUnit };

const Program& Find(const Material* material, bool cut, bool fog = false, bool plain = false);
void SetNumbers(const Program& program, const Material& material);

}  // namespace Engine::Effects
