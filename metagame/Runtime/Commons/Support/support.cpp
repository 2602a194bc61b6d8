#include "metagame/Runtime/Commons/Support/support.h"

#include "commons/Runtime/Engine/urls.h"
#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/window.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "ui/presenter.h"

namespace Talvero::Metagame::Commons {

void OpenAddress(const std::string& address) {
  const bool comesWithTheGame = address.find(':') == address.npos;
  Window::OpenUrl(comesWithTheGame ? "file://" + EscapePath((Files::Content() / address).string()) : address);
}

// --- letters

std::string BasicEmailSupportManager::Letter() const {
  const std::string body =
      fmt::format("{}DO NOT DELETE BELOW THIS LINE\n{}\nUser State: {} \nDate: {} \nVersion: {}", std::string(8, '\n'),
                  std::string(62, '-'), ids->Get(), ToText(clock->UtcNow()), Application::Version());
  return fmt::format("mailto:{}?subject={}&body={}", EscapeString(settings->supportAddress),
                     EscapeString("Drenwick! Support"), EscapeString(body));
}

// --- the page about the game

// The first visit pays.
class SocialButtonPresenter final : public Presenter {
 public:
  void Prepare() override {
    view->object->SetActive(!settings->socialPageUrl.empty());
    badge->SetActive(!features->HasAccessedFeature(Feature));
    if (badge->ActiveSelf()) previews->Create({settings->firstClickReward}, {}, {.ShowAmounts = true}, *reward);
    button->clicked.Add(*this, [this] { Visit(); });
  }

 private:
  static constexpr std::string_view Feature = "SocialButtonClicked";

  Task<> Visit() {
    OpenAddress(settings->socialPageUrl);
    if (features->HasAccessedFeature(Feature)) co_return;
    features->RecordAccessedFeature(Feature);
    co_await claimer->ClaimRewardsAsync({.ResourceRewards = {settings->firstClickReward}});
    if (view) badge->SetActive(false);
  }

  Element<Button> button;
  Element<SceneObject> badge{"Badge"}, reward{"Badge/Reward"};
  Needs<SocialSettings> settings;
  Needs<FeatureAccessTracker> features;
  Needs<CombinedResourceRewardViewFactory> previews;
  Needs<RewardClaimer> claimer;
};

REGISTER(SocialSettings)
PRESENTER(SocialButtonPresenter, "social-button")

}  // namespace Talvero::Metagame::Commons
