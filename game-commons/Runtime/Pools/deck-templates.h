// Templates that the abilities of a run's heroes name, so that their copies are there before the first throw.
#pragma once

#include "game-commons/Runtime/Pools/scene-object-pool.h"
#include "game-commons/Runtime/Runs/active-run.h"

namespace Talvero::Ottrel::Commons::inline Pools {

template <class T>
class DeckPoolableTemplateProvider : public virtual Service, public IPoolableTemplateProvider<T> {
 public:
  std::vector<T*> GetTemplates() override {
    std::vector<T*> templates;
    for (const Card& card : run->Deck.Cards)
      if (const CharacterConfiguration* hero = characters->TryGetCharacter(card.CharacterId))
        for (const AbilityEffect& entry : hero->ability->abilityEffects.effects)
          for (T* named : TemplatesIn(*entry.effect)) templates.push_back(named);
    return templates;
  }

 protected:
  virtual std::vector<T*> TemplatesIn(const EffectConfigurationBase& effect) const = 0;

 private:
  Needs<CharacterCollection> characters;
  Needs<ActiveRun> run;
};

}  // namespace Talvero::Ottrel::Commons::inline Pools
