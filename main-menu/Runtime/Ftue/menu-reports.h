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
  void SendStep(FtueDispatchReason reason, std::optional<int> number = std::nullopt) override {
    if (reason == FtueDispatchReason::HeroCollected) SendStep("hero_claimed");
    if (reason == FtueDispatchReason::TalentCollected) SendStep("talent_claimed");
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
