// What makes the launcher's health grow: abilities, pickups, skills.
#pragma once

#include "gameplay/Runtime/Health/daraz-status.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/floating-texts.h"

namespace Talvero::Ottrel::Gameplay {

struct IDarazHealing {
  virtual void HealRelative(float factor) = 0;  // by this part of the most health
  virtual void AddShield(int amount) = 0;       // so many hits cost nothing
};

// Also keeps the most health as the stat says; the launcher stays as healthy as it was, in parts of it.
class DarazHealing final : public virtual Service, public IDarazHealing, public IInitializable {
 public:
  void Initialize() override;
  void HealRelative(float factor) override;
  void AddShield(int amount) override;

 private:
  bool AdoptMaxHealth();  // whether it changed

  Needs<ActiveRun> run;
  Needs<DarazContext> daraz;
  Needs<IModifierProvider> modifiers;
  Needs<IStatProvider> stats;
  Needs<IStatModifierMessageBus> statChanges;
  Needs<FloatingTextRequests> texts;
};

// Some skills heal when something happens.
class DarazHealOnEventListener final : public virtual Service, public IGameplayEventListener {
 public:
  void OnGameplayEvent(GameplayEvent event, const std::string& context) override;

 private:
  Needs<IModifierProvider> modifiers;
  Needs<IDarazHealing> healing;
};

}  // namespace Talvero::Ottrel::Gameplay
