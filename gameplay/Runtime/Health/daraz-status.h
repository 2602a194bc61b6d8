// What the player sees of the launcher's health, above it: the run's numbers, always as they are.
#pragma once

#include "engine/scene/animation.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/UI/shots-left.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

class DarazStatusView : public Component {
 public:
  Ref<RampingBarView> hpBar;  // its first part is low health
  Ref<Rect> lostPart;         // of the bar: "Lose" keeps it white for a moment, then it falls
  Ref<Text> hpText, maxHpText;
  Ref<RampingText> attackPowerText;
  Ref<Text> shieldText, reviveText;                    // how many, in
  Ref<SceneObject> shieldContainer, reviveContainer;   // what is hidden without any
  std::vector<Ref<SceneObject>> oneTimeShieldObjects;  // seen until the room's first hit, which a skill takes
  Ref<ShotsLeftView> shotsLeft;
  Ref<SceneObject> damageTracker;  // where the launcher's texts appear
  Ref<Animator> animator;          // "TakingDamage", and "LowHP" while that holds

  void Show(const HealthContext& health, bool hasOneTimeShield);
  void Update() override;
  DESCRIBE(DarazStatusView, (Component), hpBar, lostPart, hpText, maxHpText, attackPowerText, shieldText, reviveText,
           shieldContainer, reviveContainer, oneTimeShieldObjects, shotsLeft, damageTracker, animator)

 private:
  void Lose(float from, float to);
  int maxHp = 0, lastSeenHp = -1, shield = -1, revives = -1;
};

}  // namespace Talvero::Ottrel::Gameplay
