#include "ui/ramping.h"

#include "engine/describe.h"
#include "engine/format.h"

namespace Talvero::UI {

void Ramping::SetValue(float value, bool instantly) {
  if (current == target) rate = updateRate;
  target = value;
  if (!instantly) return;
  current = target;
  Show();
}

void Ramping::Update() {
  if (current == target) return;
  current = MoveTowards(current, target, rate * Time::Delta());
  rate = Faster(rate, Time::Delta());
  Show();
}

void RampingBarView::Show() {
  const float part = maxValue > 0 ? CurrentValue() / maxValue : 0;
  float from = 0;
  for (size_t i = 0; i < barImages.size(); ++i) {
    barImages[i]->object->SetActive(from < part && part <= normalizedCutoffs[i]);
    barImages[i]->fillAmount = part;
    from = normalizedCutoffs[i];
  }
}

void RampingText::Show() { text->text = FormatText("{0:n0}", {CurrentValue()}); }

float RampingText::Faster(float rate, float seconds) const { return rate * std::pow(1 + ramp, seconds * 60); }

REGISTER(RampingBarView)
REGISTER(RampingText)

}  // namespace Talvero::UI
