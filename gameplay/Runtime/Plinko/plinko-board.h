// The board of the ball event: what stands on it, and the systems that build it. Whatever falls, hits or pays has a
// file of its own beside this one.
#pragma once

#include "engine/sound/sound.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "gameplay/Runtime/Plinko/plinko-balls.h"
#include "gameplay/Runtime/Plinko/plinko-bumper.h"
#include "gameplay/Runtime/Plinko/plinko-slot.h"

namespace Talvero::Ottrel::Gameplay {

using Events::BumperSize;
using Events::PlinkoLayoutConfiguration;

class PlinkoShape : public Component {
 public:
  Ref<BoxCollider> focusArea, focusAreaTablets;  // what wide screens show, and squarer ones
  Ref<PlinkoLaunchArea> launchArea;
  Ref<SceneObject> slotAnchor;  // the middle of the row of slots
  float slotWidth = 18;         // of all of them
  Ref<Animator> bulbs;          // "Party", when a prize is free
  DESCRIBE(PlinkoShape, (Component), focusArea, focusAreaTablets, launchArea, slotAnchor, slotWidth, bulbs)
};

class PlinkoGameplaySettings : public Settings {
 public:
  std::vector<Ref<PlinkoBumper>> bumpers;                // one for each size
  std::vector<AssetReference<SceneObject>> backgrounds;  // one is drawn by lot
  float ballLaunchSpeed = 20, ballLaunchInterval = 0.25f;
  Ref<PlinkoBall> ballTemplate;
  std::vector<Color> ballColors;  // take turns
  ResourceName ballResourceType;  // what a ball costs; the event's entry names the same
  PlinkoSlotLooks slots;
  float anchorYOffset = 0;  // of the lower edge of the picture, above the row of slots
  std::shared_ptr<Sound> tune;

  const PlinkoBumper& GetTemplate(BumperSize size) const;
  DESCRIBE(PlinkoGameplaySettings, (), bumpers, backgrounds, ballLaunchSpeed, ballLaunchInterval, ballTemplate,
           ballColors, ballResourceType, slots, anchorYOffset, tune)
};

// What stands there now.
struct PlinkoShapeContext {
  Ref<PlinkoShape> Shape;
  std::vector<Ref<PlinkoSlot>> Slots;
  Ref<PlinkoBall> Watched;  // the camera comes near it
};

}  // namespace Talvero::Ottrel::Gameplay
