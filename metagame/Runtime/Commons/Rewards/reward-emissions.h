// Icons that fly from where a reward was won to where the player keeps it. They only show it: the caller has given the
// reward before.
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
  std::vector<EmissionName> ids;  // of all that is kept here
  Event<> arrived;                // an icon
  DESCRIBE(RewardAnchor, (Component), ids)
};
// The uppermost one: a screen may show again what lies hidden below it.
Ref<RewardAnchor> FindAnchor(std::string_view resourceId);

// How things fly that aren't resources, such as a hero's new strength, or that look different on their way.
struct RewardEmissionSpriteMapping {
  std::string Id;
  std::shared_ptr<Engine::Sprite> Sprite;
  bool single = false;  // one icon that tells the amount, instead of many
  DESCRIBE(RewardEmissionSpriteMapping, (), Id, Sprite, single)
};
class RewardEmissionSpriteMap : public Settings {
 public:
  std::vector<RewardEmissionSpriteMapping> mappings;
  DESCRIBE(RewardEmissionSpriteMap, (), mappings)
};

// Where icons set out from: any place in the world, or an element of the screen. All together they begin as large as
// that.
struct TransformParams {
  TransformParams() = default;
  TransformParams(Vec3 position) : Position(position) {}
  TransformParams(const SceneObject& element);
  std::optional<Vec3> Position;  // none: the middle of the screen
  float Size = 0;                // in the world; 0: each begins as large as it arrives
};

// Icons that have popped up and wait to be sent off.
struct RewardEmissionTask {
  std::string Id;  // of what they stand for
  std::vector<Ref<RewardEmission>> Emissions;
};

class RewardEmissions final : public virtual Service {
 public:
  // One icon for each of a few, then for heaps of them. Done when the last one has arrived; at once, without telling of
  // a first one, when the screen has no place for the resource. Game time may stand still meanwhile.
  Task<> EmitAsync(std::string resourceId, int amount, TransformParams from,
                   std::function<void()> onFirstArrived = nullptr);
  // The same for what a receipt is for: time without end, say, is a single icon that tells how long.
  Task<> EmitAsync(ResourceReceiptPtr receipt, TransformParams from);
  // A single icon of anything, to a place behind the screen.
  Task<> FlyIntoRoomAsync(std::shared_ptr<Sprite> sprite, Vec3 from, Vec2 place);

  // The two steps of it, for those who show something in between.
  bool CanEmit(std::string_view resourceId) const;
  Task<RewardEmissionTask> SpawnEmissions(std::string resourceId, int amount, TransformParams from);
  Task<> CollectEmissions(RewardEmissionTask emission, std::function<void()> onFirstArrived = nullptr);

 private:
  const RewardEmissionSpriteMapping* FindMapping(std::string_view id) const;  // nullptr: it flies as its own icon
  std::shared_ptr<Sprite> GetSprite(std::string_view id) const;
  RewardEmission& Spawn(std::shared_ptr<Sprite> sprite, const TransformParams& from, int count = 1) const;
  Task<> Fly(Ref<RewardEmission> icon, Ref<RewardAnchor> anchor, float turn);
  Task<> Travel(Ref<RewardEmission> icon, Vec3 to) const;

  NeedsRef<UiRoot> root;
  Needs<RewardEmissionSpriteMap> sprites;
  Needs<ResourceIconLoader> icons;
  Needs<IFeedbackController> feedbacks;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
