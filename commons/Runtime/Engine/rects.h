// Places and sizes on a canvas.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::Commons {

// Scrolls at once until a child stands at the view's pivot, or as near as the content's ends allow.
void SnapToChild(ScrollView& view, const SceneObject& target);

// Lays an element over another one, wherever either of them hangs.
void MatchRect(const Rect& source, Rect& target);

Box GetScreenSpaceRect(const Rect& rect, const Camera& camera);  // around it, in window pixels
float WorldUnitsToCanvasUnits(const Canvas& canvas, const Camera& room, float worldUnits);

// --- elements that follow others, or numbers that an animation changes

class MatchRectTransform : public Component {
 public:
  Ref<Rect> source;
  bool ignorePosition = false;  // takes its size only
  void OnCreated() override { Update(); }
  void Update() override;
  DESCRIBE(MatchRectTransform, (Component), source, ignorePosition)
};

// Anchored to a part of its parent, 0..1 from the lower left.
class RelativeRectTransform : public Component {
 public:
  float OriginX = 0, OriginY = 0, SizeX = 1, SizeY = 1;
  void Update() override;
  DESCRIBE(RelativeRectTransform, (Component), OriginX, OriginY, SizeX, SizeY)
};

// As large as a part of its parent.
class RelativeSizeTransform : public Component {
 public:
  float SizeX = 1, SizeY = 1;
  void Update() override;
  DESCRIBE(RelativeSizeTransform, (Component), SizeX, SizeY)
};

// Stays above its siblings when others join them.
class SetAsLastSibling : public Component {
 public:
  bool alwaysUpdate = false;  // also when they only change places
  void LateUpdate() override;
  DESCRIBE(SetAsLastSibling, (Component), alwaysUpdate)

 private:
  size_t lastSeenCount = 0;
};

}  // namespace Talvero::Commons
