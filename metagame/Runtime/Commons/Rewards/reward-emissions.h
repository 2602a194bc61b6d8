// Icons that fly from where a reward was won to where the player keeps it.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "ui/ui-root.h"

namespace Talvero::Metagame::Commons::inline Rewards {

// Where a resource is kept on the screen: on a purse, for example.
class RewardAnchor : public Component {
 public:
  std::string resourceId;
  Event<> arrived;  // an icon
  DESCRIBE(RewardAnchor, (Component), resourceId)
};

class RewardEmissions final : public virtual Service {
 public:
  // Done when the last icon has arrived; at once when the screen has no place for the resource. Game time may stand
  // still meanwhile.
  Task<> EmitAsync(std::string resourceId, int amount, Vec3 from);

 private:
  Task<> Fly(Ref<SceneObject> icon, Ref<RewardAnchor> anchor, float wait);

  NeedsRef<Talvero::UI::UiRoot> root;
  Needs<Talvero::Commons::IResourceIconLoader> icons;
  Needs<Talvero::Commons::IFeedbackController> feedbacks;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
