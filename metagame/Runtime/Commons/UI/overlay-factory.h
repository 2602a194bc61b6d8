// Opens the screens and popups of the game around the runs, and tells the makers which ones are looked at.
#pragma once

#include "commons/Runtime/Analytics/analytics-service.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame::Commons::inline UI {

// The names by which the makers know them.
namespace OverlayConstants {
constexpr std::string_view CharacterSelectScreen = "heroes_screen", CharacterStatusScreen = "hero_upgrades",
                           SettingsScreen = "settings_screen", ShopScreen = "shop", ClubCardsScreen = "club",
                           RevivePopup = "revive", ReviveConfirmPopup = "revive_confirm",
                           ResumeBattle = "resume_battle", HeroSelection = "hero_draft",
                           TalentScreen = "talents_screen";
}

class OverlayFactory final : public virtual Service {
 public:
  template <class TPresenter, class... Value>
  std::shared_ptr<TPresenter> CreateOverlay(std::string_view presenterName, Value... values) {
    analytics->TrackScreenPresented(presenterName);
    return ui->CreateOverlay<TPresenter>(std::move(values)...);
  }
  template <class TPresenter, class... Value>
  std::shared_ptr<TPresenter> CreateOverlayFromAddress(std::string_view address, std::string_view presenterName,
                                                       Value... values) {
    analytics->TrackScreenPresented(presenterName);
    return ui->CreateFromAddress<TPresenter>(address, root->OverlayRoot, std::move(values)...);
  }
  template <class TPresenter, class... Value>
  std::shared_ptr<TPresenter> CreatePopup(std::string_view popupName, Value... values) {
    analytics->TrackPopupOpened(popupName);
    return ui->CreateOverlay<TPresenter>(std::move(values)...);
  }

 private:
  Needs<Talvero::UI::UiFactory> ui;
  Needs<Talvero::Commons::IUIAnalyticsService> analytics;
  NeedsRef<Talvero::UI::UiRoot> root;
};

}  // namespace Talvero::Metagame::Commons::inline UI
