// The board of the ball event: what stands on it, and the systems that build it. Whatever falls, hits or pays has a
// file of its own beside this one.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/sound/sound.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "gameplay/Runtime/Plinko/plinko-balls.h"
#include "gameplay/Runtime/Plinko/plinko-bumper.h"
#include "gameplay/Runtime/Plinko/plinko-slot.h"

namespace Talvero::Ottrel::Gameplay {

using Events::BumperSize;
using Events::PlinkoLayoutConfiguration;

// One row of pegs, all of one note. The lower the row, the higher its note: a ball plays a scale on its way down, and
// one that is thrown back up begins anew.
class ChimeRow : public Component {
 public:
  Ref<SceneObject> peg;
  std::vector<float> pegs;  // where they stand along the row
  int note = 0;             // semitones above the lowest one
  Color light;

  void OnCreated() override;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(ChimeRow, (Component), peg, pegs, note, light)

 private:
  static inline float sounded = -1;  // when any of them did: of many notes at once one hears only noise
};

// Where a bumper stands.
class PlinkoBumperSlot : public Component {
 public:
  BumperSize bumperSize{};
  std::string bumperId;  // of a large one: its cracks and prizes are kept under it
  DESCRIBE(PlinkoBumperSlot, (Component), bumperSize, bumperId)
};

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
