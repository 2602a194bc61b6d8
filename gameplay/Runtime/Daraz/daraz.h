// The daraz: the launcher that heroes are thrown from. It is pulled back with the aim and snaps forward at the throw.
#pragma once

#include "commons/names.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Daraz/aim-line.h"

namespace Talvero::Ottrel::Gameplay {

class DarazStatusView;

// How it snaps back after a throw: weak pulls follow the first of two curves, full ones the second.
struct DarazCurves {
  Curve PowerToAnimationTimeCurve = Curve::Constant(0.3f);  // seconds; above 0 at every power
  Curve DragMinCurve, DragMaxCurve;                         // which part of the pull it has made up for
  Curve RotationResetCurveMin, RotationResetCurveMax;       // the same for its turn
  DESCRIBE(DarazCurves, (), PowerToAnimationTimeCurve, DragMinCurve, DragMaxCurve, RotationResetCurveMin,
           RotationResetCurveMax)
};

class Daraz : public Component {
 public:
  Ref<SceneObject> firePoint;         // where a hero sits while it is aimed, and where throws start
  Ref<SceneObject> restPoint;         // where it stands until then
  Ref<SceneObject> rotatorTransform;  // turns with the aim
  Ref<SceneObject> dragTransform;     // is pulled back
  Ref<SceneObject> armorPivot;
  Ref<DarazStatusView> status;   // its health, above it
  Ref<Animator> animator;        // "Hit", "Block", "Heal", "Shield", "Revive", "Luck"; "Attack": it grows stronger
  Ref<BoxCollider> boxCollider;  // what enemies hit
  Curve rotatorRotationCurve;    // from the aim's angle, as a part of 90 degrees, to its own in degrees
  Curve dragDistanceCurve;       // from power to units
  Vec3 startPosition{0};         // of what is pulled, at rest
  DarazCurves slingshotCurves;

  void SetPowerAndAim(float power, Vec2 direction, bool aiming);  // no longer aiming lets it go
  void Update() override;
  DESCRIBE(Daraz, (Component), firePoint, restPoint, rotatorTransform, dragTransform, armorPivot, status, animator,
           boxCollider, rotatorRotationCurve, dragDistanceCurve, startPosition, slingshotCurves)

 private:
  void SetDragBasedOnPower(float power);
  void SetAim(float angle);  // a part of 90 degrees

  bool priming = false;
  float lastAimPower = 0, lastAimAngle = 0;
  bool releasing = false;
  float animationTimer = 0, animationTime = 0;
};

class DarazGameplaySettings : public Settings {
 public:
  AssetReference<Daraz> Template, AltTemplate;  // the second one for rooms without a fight
  float Speed = 20;                             // metres a second of a full pull

  // Aiming. Distances are parts of the view's width and height.
  float MaxPullFactorLeft = 0.1f, MaxPullFactorRight = 0.2f;
  float LeftPullThreshold = 0.5f;
  float ShortestPull = 0.015f;  // of the view's width; less is a tap that trembles
  float VerticalAimMultiplierLeft = 0.5f, VerticalAimMultiplierRight = 0.5f;
  Curve PullCurve;            // from the part of a full pull to power
  Curve AngleRemappingCurve;  // degrees to degrees

  // The preview of a throw.
  AssetReference<AimLine> AimLineTemplate, TrajectoryTrackingTemplate, GuideLineTemplate;
  int MaxTickCount = 100;
  float SimulationDeltaTime = 0.02f, TickDeltaTime = 0.02f;  // seconds of a step, and between two points

  FeedbackName ShootFeedback, HitFeedback, PullFeedback;
  Curve PullFeedbackIntensityCurve, PullFeedbackFrequencyCurve, PullFeedbackDistanceCurve;
  Curve PullFeedbackPitchCurve = Curve::Constant(1);  // it creaks higher the farther it is pulled

  float MultishotDelay = 0.5f;  // seconds
  float SplitShotAngle = 15;    // degrees
  DESCRIBE(DarazGameplaySettings, (), Template, AltTemplate, Speed, MaxPullFactorLeft, MaxPullFactorRight,
           LeftPullThreshold, ShortestPull, VerticalAimMultiplierLeft, VerticalAimMultiplierRight, PullCurve,
           AngleRemappingCurve, AimLineTemplate, TrajectoryTrackingTemplate, GuideLineTemplate, MaxTickCount,
           SimulationDeltaTime, TickDeltaTime, ShootFeedback, HitFeedback, PullFeedback, PullFeedbackIntensityCurve,
           PullFeedbackFrequencyCurve, PullFeedbackDistanceCurve, PullFeedbackPitchCurve, MultishotDelay,
           SplitShotAngle)
};

// The room's launcher, and who is on it.
struct DarazContext {
  Ref<Gameplay::Daraz> Daraz;
  Ref<Character> LoadedCharacter;
};

// What the player aims at: a direction as long as the pull is strong.
struct ActiveAimContext {
  std::optional<Vec2> ActiveAim;
};

}  // namespace Talvero::Ottrel::Gameplay
