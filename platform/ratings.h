// Where there is no store, nobody asks for a rating.
#pragma once

#include "metagame/Runtime/Ratings/ratings.h"
#include "ui/presenter.h"

namespace Talvero::Platform {

class NoRatings final : public virtual Service, public Metagame::IRatingsController, public UI::IScreenShownCallback {
 public:
  Task<> ShowRateUs() override { co_return; }
  Task<> OnScreenShown() override { return ShowRateUs(); }
  bool CanSkip() const override { return true; }
};

}  // namespace Talvero::Platform
