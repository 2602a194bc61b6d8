/*
 * Times the load of a scene: the token from StartTracking ties the finish after the wait to this
 * load.
 */
#include "commons/Runtime/Engine/scene-loader.h"

#include "engine/scene/scene.h"

namespace Talvero::Commons {

Task<> AddressableSceneLoader::LoadSceneAsync(std::string sceneAddress) {
  const Task<> load = Scenes::Load(sceneAddress);
  const int token = loadingTimer->StartTracking();
  co_await load;
  loadingTimer->FinishTracking("Load time for scene " + sceneAddress, token);
}

}  // namespace Talvero::Commons
