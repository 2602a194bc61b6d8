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
  DarazHealing(std::shared_ptr<ActiveRun> run, std::shared_ptr<DarazContext> daraz,
               std::shared_ptr<IModifierProvider> modifiers, std::shared_ptr<IStatProvider> stats,
               std::shared_ptr<IStatModifierMessageBus> statChanges, std::shared_ptr<FloatingTextRequests> texts)
      : run(std::move(run)),
        daraz(std::move(daraz)),
        modifiers(std::move(modifiers)),
        stats(std::move(stats)),
        statChanges(std::move(statChanges)),
        texts(std::move(texts)) {}
  void Initialize() override;
  void HealRelative(float factor) override;
  void AddShield(int amount) override;

 private:
  bool AdoptMaxHealth();  // whether it changed

  const std::shared_ptr<ActiveRun> run;
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<IStatProvider> stats;
  const std::shared_ptr<IStatModifierMessageBus> statChanges;
  const std::shared_ptr<FloatingTextRequests> texts;
};

// Some skills heal when something happens.
class DarazHealOnEventListener final : public virtual Service, public IGameplayEventListener {
 public:
  DarazHealOnEventListener(std::shared_ptr<IModifierProvider> modifiers, std::shared_ptr<IDarazHealing> healing)
      : modifiers(std::move(modifiers)), healing(std::move(healing)) {}
  void OnGameplayEvent(GameplayEvent event, const std::string& context) override;

 private:
  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<IDarazHealing> healing;
};

}  // namespace Talvero::Ottrel::Gameplay
