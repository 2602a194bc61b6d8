// What the player sees of the launcher's health, above it: the run's numbers, always as they are.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

class DarazStatusView : public Component {
 public:
  Ref<RampingBarView> hpBar;  // its first part is low health
  Ref<Text> hpText, maxHpText;
  Ref<RampingText> attackPowerText;
  Ref<Text> shieldText, reviveText;                   // how many, in
  Ref<SceneObject> shieldContainer, reviveContainer;  // what is hidden without any
  Ref<SceneObject> damageTracker;                     // where the launcher's texts appear
  Ref<Animator> animator;                             // "TakingDamage", and "LowHP" while that holds

  void Show(const HealthContext& health);
  void Update() override;
  DESCRIBE(DarazStatusView, (Component), hpBar, hpText, maxHpText, attackPowerText, shieldText, reviveText,
           shieldContainer, reviveContainer, damageTracker, animator)

 private:
  int maxHp = 0, lastSeenHp = -1, shield = -1, revives = -1;
};

class DarazStatusSystem final : public GameplaySystemBase {
 public:
  void Initialize() override;
  void Update(float deltaTime) override;

 private:
  Needs<DarazContext> daraz;
  Needs<ActiveRun> run;
  Needs<IStatProvider> stats;
};

}  // namespace Talvero::Ottrel::Gameplay
