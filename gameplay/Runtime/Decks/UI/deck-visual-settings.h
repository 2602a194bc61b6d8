// How cards move in a hand that is dealt anew for each throw. No hand reads this yet: the game's own keeps its cards.
#pragma once

#include "commons/Runtime/Trajectories/trajectories.h"
#include "engine/data/assets.h"

namespace Talvero::Ottrel::Gameplay {

class DeckVisualSettings : public Settings {
 public:
  // Seconds, for a slow hand: InFlow makes them what they are.
  float cardReturnDuration = 1, deckHideDuration = 0, cardDrawDuration = 0, cardDrawInitialDelay = 0;
  float cardDrawCompactDelay = 0, cardDrawCompactDuration = 0;
  float drawFlowMultiplier = 0.33f;
  float InFlow(float seconds) const { return seconds * drawFlowMultiplier; }

  float handHideRelativeDistance = 0.25f;  // of its height
  Curve cardCompactCurve;
  RandomQuadraticBezierParameters drawParams, returnParams;
  DESCRIBE(DeckVisualSettings, (), cardReturnDuration, deckHideDuration, cardDrawDuration, cardDrawInitialDelay,
           cardDrawCompactDelay, cardDrawCompactDuration, drawFlowMultiplier, handHideRelativeDistance,
           cardCompactCurve, drawParams, returnParams)
};

}  // namespace Talvero::Ottrel::Gameplay
