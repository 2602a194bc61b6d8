#pragma once

#include "commons/names.h"
#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/curve.h"

namespace Talvero::Ottrel::Commons {

class ScoreConfiguration : public Settings {
 public:
  int bonusScorePerBlock = 0, scorePerBlock = 0;
  EffectName scoreVfxVisual;
  Curve scoreDrawerEntryXCurve, scoreDrawerEntryYCurve, scoreDrawerExitXCurve;
  float scoreDrawerXSpeed = 0, scoreDrawerYSpeed = 0, scoreDrawerLifetime = 2;
  DESCRIBE(ScoreConfiguration, (), bonusScorePerBlock, scorePerBlock, scoreVfxVisual, scoreDrawerEntryXCurve,
           scoreDrawerEntryYCurve, scoreDrawerExitXCurve, scoreDrawerXSpeed, scoreDrawerYSpeed, scoreDrawerLifetime)
};

}  // namespace Talvero::Ottrel::Commons
