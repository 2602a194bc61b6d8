// When the menu teaches something: conditions that stand in authored files, and services that know whether they hold.
#pragma once

#include "engine/container.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::MainMenu {

class IFtueCondition : public Object {
 public:
  virtual std::string Description() const = 0;
  DESCRIBE(IFtueCondition, ())
};

// What the player has been through, or not yet.
class FtueFlagSetCondition final : public IFtueCondition {
 public:
  TutorialFlag Flag;
  bool CheckSet = true;
  std::string Description() const override { return Flag + (CheckSet ? " is set" : " is not set"); }
  DESCRIBE(FtueFlagSetCondition, (IFtueCondition), Flag, CheckSet)
};
class LockedCharacterStepCondition final : public IFtueCondition {
 public:
  HeroName CharacterId;
  std::string Description() const override { return CharacterId + " locked"; }
  DESCRIBE(LockedCharacterStepCondition, (IFtueCondition), CharacterId)
};
class LockedTalentStepCondition final : public IFtueCondition {
 public:
  TalentName TalentId;
  std::string Description() const override { return TalentId + " locked"; }
  DESCRIBE(LockedTalentStepCondition, (IFtueCondition), TalentId)
};
// The player has come to this world, or is anywhere else.
class WorldProgressCondition final : public IFtueCondition {
 public:
  int WorldNumber = 1;  // from 1
  bool Not = false;
  std::string Description() const override { return fmt::format("World is {} {}", Not ? "Not" : "", WorldNumber); }
  DESCRIBE(WorldProgressCondition, (IFtueCondition), WorldNumber, Not)
};

struct IFtueConditionEvaluator {
  virtual bool CanEvaluate(const IFtueCondition& condition) const = 0;
  virtual bool Evaluate(const IFtueCondition& condition) const = 0;
};

BOOST_DEFINE_ENUM_CLASS(ConditionOperator, All, Any)

struct FtueConditionGroup {
  ConditionOperator GroupOperator = ConditionOperator::All;
  std::vector<std::shared_ptr<IFtueCondition>> Conditions;
  ConditionOperator ConcatOperator = ConditionOperator::All;  // how all groups up to this one join the next
  DESCRIBE(FtueConditionGroup, (), GroupOperator, Conditions, ConcatOperator)
};

class FtueConditions final : public virtual Service {
 public:
  bool Hold(const std::vector<FtueConditionGroup>& groups) const;  // none always do
  bool Holds(const IFtueCondition& condition) const;

 private:
  bool Holds(const FtueConditionGroup& group) const;

  NeedsAll<IFtueConditionEvaluator> evaluators;
};

struct FtueConditionBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
