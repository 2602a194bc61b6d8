// Whether the player's shot is still going on.
#pragma once

#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/shots.h"

namespace Talvero::Ottrel::Gameplay {

class TurnEvaluator final : public virtual Service {
 public:
  bool IsTurnActive() const { return shots->Any() || inFlight->Any() || multishots->Any(); }

 private:
  Needs<DarazShootQueue> shots;
  Needs<MultishotQueue> multishots;
  Needs<InFlightCharacterQueue> inFlight;
};

}  // namespace Talvero::Ottrel::Gameplay
