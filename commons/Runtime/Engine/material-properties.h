// Numbers of a renderer's material that an animation can change: its track names the component's field, such as
// "SetMaterialFloat.value".
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Commons {

// Of the renderer's own copy of the material, from which the value starts.
class MaterialProperty : public Component {
 public:
  Ref<Renderer> targetRenderer;
  std::string propertyName = "_Property";
  DESCRIBE(MaterialProperty, (Component), targetRenderer, propertyName)
};

class SetMaterialFloat : public MaterialProperty {
 public:
  float value = 0;
  void OnCreated() override;
  void Update() override;
  DESCRIBE(SetMaterialFloat, (MaterialProperty), value)
};

class SetMaterialColor : public MaterialProperty {
 public:
  Color value;
  void OnCreated() override;
  void Update() override;
  DESCRIBE(SetMaterialColor, (MaterialProperty), value)
};

// Swings by itself, between the amplitude and its negative.
class SetMaterialPropertySine : public MaterialProperty {
 public:
  float frequency = 1, amplitude = 1;  // radians a second
  void Update() override;
  DESCRIBE(SetMaterialPropertySine, (MaterialProperty), frequency, amplitude)
};

}  // namespace Talvero::Commons
