/*
 * Writes a number or colour to the renderer's material in each update, so that a change to the
 * component's field shows there. The float and colour kinds first read their field from the
 * material, in OnCreated, while the sine kind works its value out from the time.
 */
#include "commons/Runtime/Engine/material-properties.h"

#include "engine/data/describe.h"
#include "engine/time.h"

namespace Talvero::Commons {

REGISTER(MaterialProperty)
REGISTER(SetMaterialFloat)
REGISTER(SetMaterialColor)
REGISTER(SetMaterialPropertySine)

void SetMaterialFloat::OnCreated() { value = targetRenderer->OwnMaterial().GetFloat(propertyName); }
void SetMaterialFloat::Update() { targetRenderer->OwnMaterial().SetFloat(propertyName, value); }

void SetMaterialColor::OnCreated() { value = targetRenderer->OwnMaterial().GetColor(propertyName); }
void SetMaterialColor::Update() { targetRenderer->OwnMaterial().SetColor(propertyName, value); }

void SetMaterialPropertySine::Update() {
  if (targetRenderer)
    targetRenderer->OwnMaterial().SetFloat(propertyName, amplitude * std::sin(Time::Now() * frequency));
}

}  // namespace Talvero::Commons
