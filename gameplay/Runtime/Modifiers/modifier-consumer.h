// How modifiers come into a room. Most hold until its end; some do one thing and are gone.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Modifiers/modifier.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

struct IModifierConsumer {
  virtual void ConsumeModifier(std::shared_ptr<const IModifier> modifier) = 0;
};

// What shows on the screen where such a thing comes from, as a spark on its way from a card. It may hold back the
// system that acts on it, and lets it go when it has arrived.
struct IEmissionAttractorSelector {
  virtual bool SelectsFor(const IModifier& modifier) const = 0;
  virtual void BlockRelevantSystem() = 0;
};

// While it is set, those whose time has come live on.
class InstaKillSystem;
class InstaKillSystemBlocker final : public GameplaySystemBlocker<InstaKillSystem> {};

}  // namespace Talvero::Ottrel::Gameplay
