// Animators play states, each started by its name. What they can do is a set, written like this:
//
//   { "$type": "AnimationSet", "states": [
//     { "name": "Idle" },
//     { "name": "PopupEnter", "next": "Idle", "tracks": [
//       { "property": "scale", "ease": "OutBack", "keys": [[0, 0.5], [0.3, 1]] },
//       { "property": "alpha", "keys": [[0, 0], [0.15, 1]] } ] } ] }
//
// Tracks speak relative to how an object was authored, so that one set fits many: places and angles are added, scale
// and alpha multiplied. What a state doesn't name is as authored, whatever played before.
#pragma once

#include <functional>
#include <map>

#include "engine/event.h"
#include "engine/scene/scene.h"

namespace Engine {

BOOST_DEFINE_ENUM_CLASS(Ease, Linear, InQuad, OutQuad, InOutQuad, OutExpo, InBack, OutBack, OutElastic, OutBounce, Step)

float Eased(Ease ease, float t);  // t from 0 to 1; Back and Elastic overshoot on their way

// Calls `step` with 0..1 every frame, and with exactly 1 at the end. Ends with its owner, or with Stop() of the task.
// On a canvas it goes on while game time stands still.
Task<> Animate(Component& owner, float seconds, Ease ease, std::function<void(float)> step);

// One number of one object over time.
struct Track {
  std::string path;  // name of an object below the animator's; empty: that itself
  // x, y (not of what a layout places), rotation, tilt (turns it like a card), scale, scaleX, scaleY, alpha (with all
  // below it), active, or a component's field: "Image.fillAmount", "SpriteRenderer.color.r".
  std::string property;
  Ease ease = Ease::InOutQuad;
  std::vector<Vec2> keys;  // seconds and value. When the first is later than 0, it starts from the present value
  DESCRIBE(Track, (), path, property, ease, keys)
};

// Tells every component on the animator's object: OnAnimationEvent.
struct Mark {
  float time = 0;
  std::string event;
  DESCRIBE(Mark, (), time, event)
};

struct AnimationState {
  std::string name;
  float seconds = 0;  // 0: as long as its tracks and marks
  bool loops = false;
  std::string next;   // the state that follows; empty: it stays at its end
  std::string speed;  // a float parameter that scales its speed; until it is set: 1
  std::vector<Track> tracks;
  std::vector<Mark> marks;
  DESCRIBE(AnimationState, (), name, seconds, loops, next, speed, tracks, marks)
};

// While a bool parameter is true, one state stands in for another.
struct AnimationSwitch {
  std::string when, play, insteadOf;
  DESCRIBE(AnimationSwitch, (), when, play, insteadOf)
};

struct AnimationPlan;
struct AnimationChannel;

class AnimationSet : public Asset {
 public:
  std::vector<AnimationState> states;  // the first one plays from the start
  std::vector<AnimationSwitch> switches;
  std::vector<std::shared_ptr<AnimationSet>> includes;  // their states too, where it has none of that name
  DESCRIBE(AnimationSet, (), states, switches, includes)

  const AnimationState* Find(std::string_view name) const;  // nullptr when there is none
  const AnimationPlan& Plan() const;                        // for its animators

 private:
  mutable std::shared_ptr<const AnimationPlan> plan;
};

class Animator : public Component {
 public:
  std::shared_ptr<AnimationSet> set;  // none: nothing plays, and flows that wait for a state go on at once
  bool unscaled = false;              // goes on while game time stands still; always so on a canvas
  DESCRIBE(Animator, (Component), set, unscaled)

  // For each state that began, all three come, in this order and once. When the animator is switched off or destroyed,
  // the last two come then.
  Event<std::string_view> entered;
  Event<std::string_view> played;  // it has played through for the first time, or was cut short
  Event<std::string_view> left;    // another state begins

  // Starts a state at once; nothing when there is no such state. While switched off it only notes the last one that it
  // was asked for, and begins with that later.
  void Play(std::string_view state, float from = 0);  // from 0..1 of its length
  // Done when the state has played through or was cut short, or after so many seconds; at once when it can't play. Who
  // waits for an animator that is destroyed is dropped.
  Task<> PlayAndWait(std::string_view name, float longest = 5);

  void SetBool(std::string_view name, bool value);
  void SetFloat(std::string_view name, float value);

  bool HasState(std::string_view name) const { return set && set->Find(name); }
  std::string_view State() const;  // empty when none plays
  float StateTime() const;         // 0..1; beyond 1 while looping

  Animator();
  ~Animator() override;
  void OnEnabled() override;
  void Update() override;
  void OnDisabled() override;

 private:
  struct Value;
  struct Wait;

  const AnimationState& StandIn(const AnimationState& wanted) const;
  float& Parameter(std::string_view name);
  float Speed() const;
  void Bind();
  void Begin(const AnimationState& next, float from);
  void Apply();
  void TellMarks(float from, float to);
  void TellPlayed(const AnimationState& ended);
  void End();
  void CountDown(float seconds);

  const AnimationState* state = nullptr;  // in the set that is bound
  float time = 0, length = 0;
  int begun = 0;  // how many states: a listener may begin another one
  bool toldPlayed = false;
  bool on = false, onCanvas = false;
  std::string noted;  // the state to begin with once switched on
  std::map<std::string, float, std::less<>> parameters;

  std::shared_ptr<AnimationSet> bound;
  std::vector<Value> values;                                // everything that its states change
  const std::vector<AnimationChannel>* channels = nullptr;  // of the running state
  std::vector<Wait> waits;
};

}  // namespace Engine
