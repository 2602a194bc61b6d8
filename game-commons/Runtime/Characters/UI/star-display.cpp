#include "game-commons/Runtime/Characters/UI/star-display.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Characters {

void StarDisplay::SetStars(int reached, int maxStars) {
  for (const Ref<SceneObject>& star : stars)
    if (star) Destroy(*star);
  stars.clear();
  for (int i = 0; i < maxStars; ++i) stars.push_back(&Clone(i < reached ? *fullStar : *emptyStar, object));
}

void StarDisplay::PlayStarUpgrade(int star) {
  SceneObject& before = *stars.at(star);
  SceneObject& upgraded = Clone(*upgradeStar, object);
  upgraded.SetSiblingIndex(before.SiblingIndex());
  Destroy(before);
  stars[star] = &upgraded;
}

REGISTER(StarDisplay)

}  // namespace Talvero::Ottrel::Commons::inline Characters
