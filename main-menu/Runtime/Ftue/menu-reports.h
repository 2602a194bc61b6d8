// Reports of a new player's first steps around the runs, as long as he learns.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"

namespace Talvero::Ottrel::MainMenu {

// The rooms themselves teach how to play: nothing has to be shown before.
class FtueController final : public virtual Service, public IFtueController {
 public:
  bool HasBeenShown() const override { return true; }
  Task<> ShowFtueAsync() override { co_return; }
};

class MetaFtueAnalyticsHandler final : public virtual Service, public IFtueAnalyticsHandler {
 public:
  void SendStep(FtueDispatchReason reason, const Formatter& formatter = nullptr) override {
    const auto send = [&](const std::string& name) { SendStep(formatter ? formatter(name) : name); };
    if (reason == FtueDispatchReason::HeroCollected) send("hero_claimed");
    if (reason == FtueDispatchReason::TalentCollected) send("talent_claimed");
  }
  void SendStep(const std::string& description) {
    if (!features->HasSeenFtue("gameplay_ftue_completed")) news->Tell(FtueStep{steps->Progress(), description});
  }

 private:
  Needs<News> news;
  Needs<IFtueStepProvider> steps;
  Needs<FeatureAccessTracker> features;
};

}  // namespace Talvero::Ottrel::MainMenu
