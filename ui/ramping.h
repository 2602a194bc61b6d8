// Bars and numbers that run to a new value, faster and faster, instead of jumping there. They run while game time
// stands still, too.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class Ramping : public Component {
 public:
  float updateRate = 50;  // units a second, when it sets off

  void SetValue(float value, bool instantly);
  float TargetValue() const { return target; }
  float CurrentValue() const { return current; }  // what is seen now
  bool IsAnimating() const { return current != target; }
  void ResetUpdateRate() { rate = updateRate; }
  Event<> OnValueChanged;  // it has run a bit

  void Update() override;
  DESCRIBE(Ramping, (Component), updateRate)

 protected:
  virtual void Show() = 0;
  virtual float Faster(float rate, float seconds) const = 0;

 private:
  float current = 0, target = 0;
  float rate = 0;  // while it runs
};

// Has an image for each part of its way: red while it is low, green while it is high.
class RampingBarView : public Ramping {
 public:
  float ramp = 1.1f;  // units a second more, each second
  std::vector<Ref<Image>> barImages;
  std::vector<float> normalizedCutoffs{1};  // up to where each is seen, as parts of the whole
  Ref<SceneObject> barTracker;              // goes along with the edge

  void SetMaxValue(float value);  // 0: it stands still and shows nothing new
  float MaxValue() const { return maxValue; }
  Vec3 TargetPosition() const;  // of the edge, in the world
  void Update() override;

 protected:
  void Show() override;
  float Faster(float rate, float seconds) const override { return rate + ramp * seconds; }

 private:
  float maxValue = 1;
  DESCRIBE(RampingBarView, (Ramping), maxValue, ramp, barImages, normalizedCutoffs, barTracker)
};

class RampingText : public Ramping {
 public:
  float ramp = 1.1f;      // how much faster it gets with each 60th of a second, as a part of its speed
  bool isGrouped = true;  // "1,250" instead of "1250"
  Ref<Text> text;
  RampingText() { updateRate = 15; }
  DESCRIBE(RampingText, (Ramping), ramp, isGrouped, text)

 protected:
  void Show() override;
  float Faster(float rate, float seconds) const override;
};

}  // namespace Talvero::UI
