#include "metagame/Runtime/Ratings/ratings.h"

#include "engine/data/describe.h"
#include "engine/window.h"

namespace Talvero::Metagame::inline Ratings {

Task<> RatingsController::ShowRateUs() {
  if (!co_await store->RequestReviewFlowAsync()) co_return;
  const std::string problem = co_await store->LaunchReviewFlowAsync();
  if (problem.empty()) co_return;
  Log::Error("Error launching review flow: {}", problem);
  Window::OpenUrl(store->ProductPage());
}

// The same by a popup of the game.
class RateUsPresenter final : public Presenter {
 public:
  void Prepare() override {
    rate->clicked.Add(*this, [this] { Rate(); });
  }

 private:
  Task<> Rate() {
    loading->SetActive(true);
    container->SetActive(false);
    co_await ratings->ShowRateUs();
    if (view) Hide();
  }

  Element<Button> rate{"Rate"};
  Element<SceneObject> loading{"Loading"}, container{"Container"};
  Needs<RatingsController> ratings;
};

void RatingsBindings::Configure(Builder& builder) {
  builder.Register<RatingsController>();
  builder.Register<RatingSettingsProvider>();
}

REGISTER(RatingSettings)
PRESENTER(RateUsPresenter, "rate-us")

}  // namespace Talvero::Metagame::inline Ratings
