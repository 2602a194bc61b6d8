// A row of stars: so many reached, of so many. The template "star-row" is one.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::Ottrel::Commons::inline Characters {

class StarDisplay : public Component {
 public:
  Ref<SceneObject> fullStar, emptyStar, upgradeStar;  // templates; the last one comes in with a show
  void SetStars(int reached, int maxStars);
  void PlayStarUpgrade(int star);  // from 0: it becomes a full one
  DESCRIBE(StarDisplay, (Component), fullStar, emptyStar, upgradeStar)

 private:
  std::vector<Ref<SceneObject>> stars;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
