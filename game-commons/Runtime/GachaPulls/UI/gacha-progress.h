// A bar that fills with shards or copies until they make the next step. The template "gacha-progress" is one.
#pragma once

#include "commons/names.h"
#include "engine/data/curve.h"
#include "engine/drawing/particles.h"
#include "engine/ui/ui.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

class GachaProgress : public Component {
 public:
  Ref<Image> fill;
  Ref<Text> label;
  Ref<ParticleSystem> sparks;             // at the edge of what fills
  Ref<SceneObject> upgradable;            // seen once the next step can be made
  Color upgradableColor;                  // of the bar then
  FeedbackName upgradeAvailableFeedback;  // heard at that moment; empty: nothing
  Curve fillCurve = Curve::EaseInOut();   // how the whole bar would fill, and in how many seconds

  void SetProgress(int amount, int limit);  // there may be more than the next step takes
  void SetUpgradeAvailable(bool available);
  Task<> FillAsync(int from, int to, int limit, float speed = 1);  // the number runs along, heard
  DESCRIBE(GachaProgress, (Component), fill, label, sparks, upgradable, upgradableColor, upgradeAvailableFeedback,
           fillCurve)

 private:
  std::optional<Color> usualColor;
};

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
