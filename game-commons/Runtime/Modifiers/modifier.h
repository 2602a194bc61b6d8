// What a skill grants for the rest of a run. The run holds each modifier once; an equal one stacks onto it.
#pragma once

#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Modifiers {

class IModifier : public Object {
 public:
  virtual std::string GetDescription() const;
  virtual bool IsEqual(const IModifier& other) const;
  DESCRIBE(IModifier, ())
};

// Bound to one hero.
class ICharacterModifier : public IModifier {
 public:
  HeroName Character;  // hero id
  bool IsEqual(const IModifier& other) const override;
  DESCRIBE(ICharacterModifier, (IModifier), Character)
};

BOOST_DEFINE_ENUM_CLASS(GameplayEvent, RoomStart, Throw, CardDraw)

// One number that grows each time the same modifier is granted. For a boost, 0.5 gives half as much again.
class IStackableModifier : public IModifier {
 public:
  static constexpr float MinimumStackViability = 0.5f;
  float Value = 0;

  // Both as one; neither changes. Everything but the value comes from this one. Fails for another kind.
  std::shared_ptr<IStackableModifier> Stack(const IModifier& modifier) const;
  // Whether at least half of it still fits under the limit.
  bool CanStack(float current, float limit) const { return limit - current >= Value * MinimumStackViability; }
  std::string GetDescription() const override;
  DESCRIBE(IStackableModifier, (IModifier), Value)
};

}  // namespace Talvero::Ottrel::Commons::inline Modifiers
