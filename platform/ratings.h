// Where there is no store, nobody asks for a rating.
#pragma once

#include "metagame/Runtime/Ratings/ratings.h"

namespace Talvero::Platform {

class NoRatings final : public virtual Service, public Metagame::IRatingsController {
 public:
  Task<> ShowRateUs() override { co_return; }
};

}  // namespace Talvero::Platform
