// A path that the player sees: where a throw will go, or where the last one went.
#pragma once

#include <map>

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay {

// Expected: as the tutorial wants it. Invalid: no hero would be thrown.
BOOST_DEFINE_ENUM_CLASS(AimLineStatus, Normal, Expected, Invalid)

class AimLine : public Component {
 public:
  Ref<LineRenderer> lineRenderer;
  Ref<SceneObject> end;  // marks where it ends; may be none
  float lerpSpeed = 10;  // it glides to its new place
  std::map<AimLineStatus, Color> statusColors;

  void Initialize(int count);  // so many points are likely
  void SetEnabled(bool on);    // one that appears is at its place at once
  void SetStatus(AimLineStatus status);
  void SetPositions(std::span<const Vec2> positions, int lastIndex);  // ends there
  void LateUpdate() override;
  DESCRIBE(AimLine, (Component), lineRenderer, end, lerpSpeed, statusColors)

 private:
  std::vector<Vec2> wanted;
  bool drawsInstantly = true;
};

}  // namespace Talvero::Ottrel::Gameplay
