// Where there is no store, nobody asks what players think of the game.
#pragma once

#include "metagame/Runtime/Ratings/ratings.h"

namespace Talvero::Platform {

class NoReviews final : public virtual Service, public IReviewManager {
 public:
  Task<bool> RequestReviewFlowAsync() override { co_return false; }
  Task<std::string> LaunchReviewFlowAsync() override { co_return "there is no store"; }
  std::string ProductPage() const override { return ""; }
};

}  // namespace Talvero::Platform
