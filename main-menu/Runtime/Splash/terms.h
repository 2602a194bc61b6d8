// What a new player agrees to before anything else, where he lives in a country that has him asked. Elsewhere it counts
// as accepted at the first start.
#pragma once

#include "commons/Runtime/Bootstrap/loading-steps.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "engine/data/assets.h"
#include "game-commons/Runtime/Analytics/standard-parameters.h"
#include "metagame/Runtime/Ads/ads.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

class TermsSettings final : public Settings {
 public:
  std::string ToSLink, PrivacyPolicyLink;  // addresses of pages, as OpenAddress takes them
  std::string BodyText;                    // with links called "tos" and "privacy"
  DESCRIBE(TermsSettings, (), ToSLink, PrivacyPolicyLink, BodyText)
};

class TermsAcceptance final : public virtual Service, public IPreloadStep {
 public:
  std::string Description() const override { return "Presenting Terms of Service and Privacy Policy"; }
  Task<> ProcessAsync() override;

 private:
  Needs<RegistrationDateProvider> registration;
  Needs<UiFactory> ui;
  Needs<IDateTimeProvider> clock;
  Needs<IGdprRegionRetriever> region;
  Needs<News> news;
};

}  // namespace Talvero::Ottrel::MainMenu
