// Objects that keep to a camera: their size, or their distance.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Commons {

// A picture of size 1 on its object fills the camera's view.
class FitOrthographicCameraPlane : public Component {
 public:
  Ref<Camera> targetCamera;
  void Update() override;
  DESCRIBE(FitOrthographicCameraPlane, (Component), targetCamera)
};

class ScaleToCameraSize : public Component {  // the same
 public:
  Ref<Camera> parentCamera;
  void Update() override;
  DESCRIBE(ScaleToCameraSize, (Component), parentCamera)
};

// What is so large on its object stays whole in the camera's view, as large as can be.
class FitToReferenceSize : public Component {
 public:
  Ref<Camera> targetCamera;
  Vec2 size{1, 1};
  void Update() override;
  DESCRIBE(FitToReferenceSize, (Component), targetCamera, size)
};

// The camera on its object sees as much as another one.
class MatchCameraSize : public Component {
 public:
  Ref<Camera> parentCamera;
  void Update() override;
  DESCRIBE(MatchCameraSize, (Component), parentCamera)
};

// Its object stands in the middle of the view, so far behind the camera's own object.
class PlanarDistanceFromCamera : public Component {
 public:
  Ref<Camera> targetCamera;
  float distance = 1;
  void Update() override;
  DESCRIBE(PlanarDistanceFromCamera, (Component), targetCamera, distance)
};

// Its object stays upright and faces the viewer, however its parents turn and tilt.
class Billboard : public Component {
 public:
  Vec2 leftByParents{1};  // of its width and height, by their tilt; its scale makes up for it
  void LateUpdate() override;
  DESCRIBE(Billboard, (Component), leftByParents)
};

}  // namespace Talvero::Commons
