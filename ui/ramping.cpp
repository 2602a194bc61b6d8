#include "ui/ramping.h"

#include "engine/data/describe.h"
#include "engine/time.h"
#include "ui/display-texts.h"

namespace Talvero::UI {

void Ramping::SetValue(float value, bool instantly) {
  if (!IsAnimating()) ResetUpdateRate();
  target = value;
  if (!instantly) return;
  current = target;
  Show();
}

void Ramping::Update() {
  if (!IsAnimating()) return;
  const float seconds = Time::UnscaledDelta();
  current = MoveTowards(current, target, rate * seconds);
  rate = Faster(rate, seconds);
  Show();
  OnValueChanged.Raise();
}

void RampingBarView::SetMaxValue(float value) {
  maxValue = value;
  Show();
}

void RampingBarView::Update() {
  if (maxValue > 0) Ramping::Update();
}

void RampingBarView::Show() {
  if (maxValue <= 0) return;
  const float part = Clamp01(CurrentValue() / maxValue);  // above its maximum it stays full
  float from = 0;
  for (size_t i = 0; i < barImages.size(); ++i) {
    barImages[i]->object->SetActive(from < part && part <= normalizedCutoffs[i]);
    barImages[i]->fillAmount = part;
    from = normalizedCutoffs[i];
  }
  if (barTracker) barTracker->SetPosition(TargetPosition());
}

Vec3 RampingBarView::TargetPosition() const {
  return barImages.empty() ? object->Position() : barImages.front()->FillEdge();
}

void RampingText::Show() {
  const long value = std::lround(CurrentValue());
  text->text = isGrouped ? ToDisplayString(value) : std::to_string(value);
}

float RampingText::Faster(float rate, float seconds) const { return rate * std::pow(1 + ramp, seconds * 60); }

REGISTER(RampingBarView)
REGISTER(RampingText)

}  // namespace Talvero::UI
