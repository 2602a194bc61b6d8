// Whether the player's shot is still going on.
#pragma once

#include "engine/container.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/shots.h"

namespace Talvero::Ottrel::Gameplay {

struct ITurnEvaluator {
  virtual bool IsTurnActive() const = 0;
};

class TurnEvaluator final : public virtual Service, public ITurnEvaluator {
 public:
  TurnEvaluator(std::shared_ptr<DarazShootQueue> shots, std::shared_ptr<MultishotQueue> multishots,
                std::shared_ptr<InFlightCharacterQueue> inFlight)
      : shots(std::move(shots)), multishots(std::move(multishots)), inFlight(std::move(inFlight)) {}
  bool IsTurnActive() const override { return shots->Any() || inFlight->Any() || multishots->Any(); }

 private:
  const std::shared_ptr<DarazShootQueue> shots;
  const std::shared_ptr<MultishotQueue> multishots;
  const std::shared_ptr<InFlightCharacterQueue> inFlight;
};

}  // namespace Talvero::Ottrel::Gameplay
