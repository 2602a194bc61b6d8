#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/curve.h"

namespace Talvero::Ottrel::Commons {

// From the launcher's attack power, as a part of what the world recommends, to how much stronger everything is.
class PowerScaleConfiguration : public Settings {
 public:
  Curve attackPowerToScaleCurve;
  DESCRIBE(PowerScaleConfiguration, (), attackPowerToScaleCurve)
};

}  // namespace Talvero::Ottrel::Commons
