// Animators play clips by state: a trigger and the state it leads to share one name.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/curve.h"
#include "engine/event.h"
#include "engine/scene.h"

namespace Engine {

// One number of one object over time: "Arm/Hand", "rotation".
struct Track {
  std::string path;      // from the animator's object; empty: itself
  std::string property;  // "x", "y", "rotation", "tilt", "scale", "scaleX", "scaleY", "alpha", "active", "Image.color.r" ...
  Curve curve;
  DESCRIBE(Track, (), path, property, curve)
};

struct Mark {
  float time = 0;
  std::string event;  // told to every component of the animator's object: OnAnimationEvent
  DESCRIBE(Mark, (), time, event)
};

struct AnimationState {
  std::string name;
  float seconds = 0;          // 0: as long as its longest track
  bool loops = false;
  std::string next;           // after it has played; empty: stays at its end
  std::string speed;          // a float parameter that scales its speed; empty: 1
  std::vector<Track> tracks;
  std::vector<Mark> marks;
  DESCRIBE(AnimationState, (), name, seconds, loops, next, speed, tracks, marks)
};

// What an animator can do; an asset shared by many.
class AnimationSet : public Asset {
 public:
  std::vector<AnimationState> states;  // the first one plays at the start
  // Bool parameters that switch to a state while true and to another when false again.
  struct Switch {
    std::string parameter, whenTrue, whenFalse;
    DESCRIBE(Switch, (), parameter, whenTrue, whenFalse)
  };
  std::vector<Switch> switches;
  DESCRIBE(AnimationSet, (), states, switches)
};

class Animator : public Component {
 public:
  std::shared_ptr<AnimationSet> set;
  bool unscaled = false;  // goes on while game time stands still; always so on a canvas
  DESCRIBE(Animator, (Component), set, unscaled)

  Event<std::string_view> entered, left;  // a state began; ended, was interrupted, or has played through

  void Trigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  void SetBool(std::string_view name, bool value);
  void SetFloat(std::string_view name, float value);
  float GetFloat(std::string_view name) const;
  bool HasState(std::string_view name) const;
  const std::string& State() const;
  float StateTime() const;             // 0..1, beyond 1 while looping
  void Play(std::string_view state, float from = 0);

  // Triggers and waits until that state is left; at once when there is no such state; at most `longest` seconds.
  Task<> PlayAndWait(std::string_view name, float longest = 5);

  void OnEnabled() override;
  void Update() override;
};

enum class Ease { Linear, OutQuad, OutExpo, InOutQuad, OutBack, OutElastic };
float Eased(Ease ease, float t);

}  // namespace Engine
