// Icons that fly from where a reward was won to where the player keeps it. They only show it: whoever sends them has
// given the reward before.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/PlayerResources/receipts.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/names.h"
#include "ui/ui-root.h"

namespace Talvero::Metagame::Commons::inline Rewards {

class RewardEmission;

// Where something is kept on the screen: a resource on a purse, for example, or the heroes' strength.
class RewardAnchor : public Component {
 public:
  EmissionName resourceId;
  Event<> arrived;  // an icon
  DESCRIBE(RewardAnchor, (Component), resourceId)
};

// How things fly that aren't resources, such as a hero's new strength, or that look different on their way.
struct RewardEmissionSpriteMapping {
  std::string Id;
  std::shared_ptr<Engine::Sprite> Sprite;
  DESCRIBE(RewardEmissionSpriteMapping, (), Id, Sprite)
};
class RewardEmissionSpriteMap : public Settings {
 public:
  std::vector<RewardEmissionSpriteMapping> mappings;
  DESCRIBE(RewardEmissionSpriteMap, (), mappings)
};

class RewardEmissions final : public virtual Service {
 public:
  // One icon for each of a few, then for heaps of them. Done when the last one has arrived; at once, without telling of
  // a first one, when the screen has no place for the resource. Game time may stand still meanwhile.
  Task<> EmitAsync(std::string resourceId, int amount, Vec3 from, std::function<void()> onFirstArrived = nullptr);
  // The same for what a receipt is for: time without end, say, is a single icon that tells how long.
  Task<> EmitAsync(Talvero::Commons::ResourceReceiptPtr receipt, Vec3 from);
  // A single icon of anything, to a place behind the screen.
  Task<> FlyIntoRoomAsync(std::shared_ptr<Sprite> sprite, Vec3 from, Vec2 place);

 private:
  std::shared_ptr<Sprite> GetSprite(std::string_view id) const;
  RewardEmission& Spawn(std::shared_ptr<Sprite> sprite, Vec3 at) const;
  Task<> Fly(Ref<RewardEmission> icon, Ref<RewardAnchor> anchor, float radius, float wait);
  Task<> Travel(Ref<RewardEmission> icon, Vec3 to) const;

  NeedsRef<Talvero::UI::UiRoot> root;
  Needs<RewardEmissionSpriteMap> sprites;
  Needs<Talvero::Commons::IResourceIconLoader> icons;
  Needs<Talvero::Commons::IFeedbackController> feedbacks;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
