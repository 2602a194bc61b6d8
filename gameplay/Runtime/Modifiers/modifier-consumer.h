// How modifiers come into a room. Most hold until its end; some do one thing and are gone.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Modifiers/modifier.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"

namespace Talvero::Ottrel::Gameplay {

struct IModifierConsumer {
  virtual void ConsumeModifier(std::shared_ptr<const IModifier> modifier) = 0;
};

// Does what one kind of modifier is for, once.
struct ISpecializedModifierConsumer {
  virtual bool CanHandleModifier(const IModifier& modifier) const = 0;
  virtual void ConsumeModifier(const IModifier& modifier) = 0;
  virtual bool ConsumesDestructively() const { return true; }  // false: it is left to those who ask for it
  virtual bool AffectsPhysics() const { return false; }        // true: it has to wait for a physics step
};
template <class TModifier>
class SpecializedModifierConsumer : public virtual Service, public ISpecializedModifierConsumer {
 public:
  bool CanHandleModifier(const IModifier& modifier) const override { return dynamic_cast<const TModifier*>(&modifier); }
  void ConsumeModifier(const IModifier& modifier) override { Consume(dynamic_cast<const TModifier&>(modifier)); }

 protected:
  virtual void Consume(const TModifier& modifier) = 0;
};

struct ConsumeModifierContext {
  std::shared_ptr<const IModifier> Modifier;
  std::shared_ptr<ISpecializedModifierConsumer> Consumer;
};
using ConsumeModifiers = ReferenceContextCollectionBase<ConsumeModifierContext>;

class ModifierConsumer final : public virtual Service, public IModifierConsumer {
 public:
  void ConsumeModifier(std::shared_ptr<const IModifier> modifier) override;

 private:
  Needs<ModifierCache> cache;
  Needs<ConsumeModifiers> pending;
  NeedsAll<ISpecializedModifierConsumer> consumers;
};

class ConsumeModifiersSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override { Consume(false); }
  void FixedUpdate(float fixedDeltaTime) override { Consume(true); }

 private:
  void Consume(bool ofPhysics);

  Needs<ConsumeModifiers> pending;
};

// What shows on the screen where such a thing comes from, as a spark on its way from a card. It may hold back the
// system that acts on it, and lets it go when it has arrived.
struct IEmissionAttractorSelector {
  virtual bool SelectsFor(const IModifier& modifier) const = 0;
  virtual void BlockRelevantSystem() = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
