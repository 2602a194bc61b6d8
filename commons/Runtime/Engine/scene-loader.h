// How services go from one scene to another.
#pragma once

#include "commons/Runtime/Utilities/loading-timer.h"

namespace Talvero::Commons {

struct ISceneLoader {
  // Done when the scene has taken the place of the present one, between two frames.
  virtual Task<> LoadSceneAsync(std::string sceneAddress) = 0;
};

class AddressableSceneLoader final : public virtual Service, public ISceneLoader {
 public:
  Task<> LoadSceneAsync(std::string sceneAddress) override;

 private:
  Needs<Utilities::LoadingTimer> loadingTimer;
};

}  // namespace Talvero::Commons
