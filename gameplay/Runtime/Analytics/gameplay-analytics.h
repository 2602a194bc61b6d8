// What the makers want to know of a room.
#pragma once

#include "engine/container.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

class Block;

struct IGameplayAnalyticsCollector {
  virtual void TrackShot(std::string_view hero) {}
  virtual void TrackShotPull(bool fromLeft) {}
  virtual void TrackAttempt() {}  // an aim that was given up
  virtual void TrackActivation(bool byTap) {}
  virtual void TrackBlockDestroyed(const Block& block) {}
};

// Nobody listens yet.
class SilentGameplayAnalytics final : public virtual Service, public IGameplayAnalyticsCollector {};

}  // namespace Talvero::Ottrel::Gameplay
