#include "gameplay/Runtime/Daraz/aim-line.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

void AimLine::Initialize(int count) {
  wanted.reserve(count);
  lineRenderer->points.reserve(count);
}

void AimLine::SetEnabled(bool on) {
  if (on && !object->ActiveSelf()) drawsInstantly = true;
  object->SetActive(on);
}

void AimLine::SetStatus(AimLineStatus status) {
  const auto found = statusColors.find(status);
  lineRenderer->color = found == statusColors.end() ? Color() : found->second;
}

void AimLine::SetPositions(std::span<const Vec2> positions, int lastIndex) {
  const size_t count = std::min(positions.size(), static_cast<size_t>(std::max(lastIndex, -1) + 1));
  wanted.assign(positions.begin(), positions.begin() + static_cast<std::ptrdiff_t>(count));
  if (std::exchange(drawsInstantly, false)) lineRenderer->points = wanted;
}

void AimLine::LateUpdate() {
  std::vector<Vec2>& shown = lineRenderer->points;
  for (size_t i = shown.size(); i < wanted.size(); ++i) shown.push_back(wanted[i]);
  shown.resize(wanted.size());
  const float part = Clamp01(Time::Delta() * lerpSpeed);
  for (size_t i = 0; i < shown.size(); ++i) shown[i] = Lerp(shown[i], wanted[i], part);
  if (!end) return;
  end->SetActive(!shown.empty());
  if (!shown.empty()) end->SetPosition(Vec3(shown.back(), end->Position().z));
}

REGISTER(AimLine)

}  // namespace Talvero::Ottrel::Gameplay
