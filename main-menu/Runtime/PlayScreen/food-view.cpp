#include "main-menu/Runtime/PlayScreen/food-view.h"

#include "engine/data/describe.h"
#include "engine/scene/animation.h"

namespace Talvero::Ottrel::MainMenu {

void PlayScreenFoodView::OnCreated() {
  for (const Ref<SceneObject>& layer : layers) layer->SetActive(false);
}

Task<> PlayScreenFoodView::PlayDrop(int count) {
  if (count == 0) co_return;
  for (int i = 0; i < std::min(count, TopLayer()); ++i) layers[i]->SetActive(true);
  co_await object->Get<Animator>()->PlayAndWait("Drop");
}

void PlayScreenFoodView::PlayFinished() { object->Get<Animator>()->Play("Finished"); }

REGISTER(PlayScreenFoodView)

}  // namespace Talvero::Ottrel::MainMenu
