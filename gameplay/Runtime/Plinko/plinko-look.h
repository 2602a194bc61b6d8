// The event's board, to be looked at: the scene PlinkoLook. Balls, pegs, bumpers and slots are real; what they win goes
// nowhere.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "commons/names.h"
#include "engine/scene/scene-scope.h"
#include "engine/sound/sound.h"
#include "gameplay/Runtime/Plinko/plinko-bumper.h"
#include "gameplay/Runtime/Plinko/plinko-slot.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoBall : public Component {
 public:
  Ref<Body> ballBody;
  Ref<SpriteRenderer> paint;
  Ref<TrailRenderer> trail;
  float seconds = 0;  // since it was launched
  int pushes = 0;     // because it lay still

  void FixedUpdate() override;
  DESCRIBE(PlinkoBall, (Component), ballBody, paint, trail)

 private:
  float still = 0;  // seconds
};

// A row of pegs, all of one note. The lower the row, the higher its note: a ball plays a scale on its way down, and one
// that is thrown back up begins anew.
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

// Where a bumper stands on a board.
class PlinkoBumperSlot : public Component {
 public:
  Ref<PlinkoBumper> bumper;             // a template
  std::vector<ResourceAmount> rewards;  // one after the other, each time it bursts
  DESCRIBE(PlinkoBumperSlot, (Component), bumper, rewards)

  Ref<PlinkoBumper> standing;
  size_t bursts = 0;
};

class PlinkoLaunchArea : public Component {
 public:
  Ref<SceneObject> launcherVisuals;
  Ref<Animator> animator;  // "Shoot"
  float angleRange = 150, angularSpeed = 90;
  float radius = 2;  // from its middle, where balls appear
  bool AllowMovement = true;

  void SetActive(bool on);  // otherwise it points straight down, and isn't seen
  Vec2 GetLaunchDirection() const { return Rotated({0, -1}, angle); }
  void LateUpdate() override;
  DESCRIBE(PlinkoLaunchArea, (Component), launcherVisuals, animator, angleRange, angularSpeed, radius)

 private:
  bool active = true;
  float angle = 0, direction = 1;  // 0: straight down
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

struct PlinkoLookTube {
  ResourceAmount reward;
  float weight = 1;
  Color color;
  DESCRIBE(PlinkoLookTube, (), reward, weight, color)
};

class PlinkoLook : public SceneScope {
 public:
  std::vector<Ref<PlinkoShape>> shapes;  // one is drawn by lot
  Ref<PlinkoBall> ball;
  std::vector<Color> ballColors;
  Ref<PlinkoSlot> slot;
  Ref<SceneObject> post;
  std::vector<PlinkoLookTube> tubes;
  int balls = 5;  // of one wave
  float ballLaunchSpeed = 20, ballLaunchInterval = 0.25f, anchorYOffset = -2.5f;

  std::shared_ptr<Sound> tune;

  Ref<Button> launchButton, pauseButton, resumeButton;
  Ref<Text> loadedCount;
  Ref<SceneObject> counters;  // one for each resource, switched on when it is won first
  Ref<Animator> consumeText, consumeTextAlt;
  Ref<SceneObject> runComplete, runRewards;

  void Configure(Builder& builder) override;
  void OnStart() override;
  void Update() override;

  void UseShape(size_t index);
  void Launch();  // nothing while balls are on their way
  bool CanLaunch() const { return queue.empty() && inPlay == 0 && !consuming; }
  Event<const PlinkoBall&, int> landed;  // in which slot
  DESCRIBE(PlinkoLook, (SceneScope), shapes, ball, ballColors, slot, post, tubes, balls, ballLaunchSpeed,
           ballLaunchInterval, anchorYOffset, tune, launchButton, pauseButton, resumeButton, loadedCount, counters,
           consumeText, consumeTextAlt, runComplete, runRewards)

 private:
  void FitCamera();
  void PlaceSlots();
  void PlaceBumpers();
  void Shoot();
  void Take(const PlinkoSlotTriggerContext& fallen);
  Task<> EndWave();
  void Win(const ResourceAmount& reward, Vec2 place);
  void ShowRunComplete();

  Ref<PlinkoShape> shape;
  std::vector<float> queue;  // seconds until each ball is launched
  std::map<std::string, int> won;
  int inPlay = 0, launched = 0;
  float shake = 0;
  bool consuming = false;
};

}  // namespace Talvero::Ottrel::Gameplay
