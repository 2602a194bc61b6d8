// Reports of how far a new player has come, from the first throw to the end of the first run.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"

namespace Talvero::Ottrel::Gameplay {

class GameplayFtueAnalyticsHandler final : public virtual Service, public IFtueAnalyticsHandler {
 public:
  void SendStep(FtueDispatchReason reason, const Formatter& formatter = nullptr) override;
  void SendStep(const std::string& description);
  void SendShot() { SendCounted("shots", "ftue_shot_{}"); }
  void SendAttack() { SendCounted("attacks", "ftue_attack_{}"); }
  void SendRunEnd();  // the last report of all

 private:
  bool Reports() const;
  std::string NameOfStep(FtueDispatchReason reason) const;  // empty: this room doesn't report it
  void SendCounted(const char* preference, const char* name);

  Needs<News> news;
  Needs<IFtueStepProvider> steps;
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<IRoomConfiguration> room;
  Needs<FeatureAccessTracker> features;
};

}  // namespace Talvero::Ottrel::Gameplay
