// Where picked skills fly to, and what happens there as they arrive.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/scene/animation.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Skills {

// On what some skills make better: the launcher's heart, for example.
class SkillEmissionAttractorBase : public Component {
 public:
  FeedbackName hitFeedbacks;
  virtual const std::vector<SkillName>& SkillIds() const = 0;
  void OnCollect();
  DESCRIBE(SkillEmissionAttractorBase, (Component), hitFeedbacks)
};

class SkillEmissionAttractor : public SkillEmissionAttractorBase {
 public:
  std::vector<SkillName> staticSkillIds;
  const std::vector<SkillName>& SkillIds() const override { return staticSkillIds; }
  void AddSkills(const std::vector<SkillName>& skillIds);  // those that it doesn't have yet
  DESCRIBE(SkillEmissionAttractor, (SkillEmissionAttractorBase), staticSkillIds)
};

// Its skills come and go while the game runs.
class DynamicSkillEmissionAttractor : public SkillEmissionAttractorBase {
 public:
  const std::vector<SkillName>& SkillIds() const override { return skillIds; }
  void AddSkillIds(const std::vector<SkillName>& added);
  void RemoveSkillIds(const std::vector<SkillName>& removed);
  DESCRIBE(DynamicSkillEmissionAttractor, (SkillEmissionAttractorBase))

 private:
  std::vector<SkillName> skillIds;
};

struct EffectMapping {
  std::vector<SkillName> skills;
  std::string feedbackName;  // of a feedback, a visual effect, a state of the animator: all that there are
  std::string metaInfo;      // empty: whatever the skill comes with
  DESCRIBE(EffectMapping, (), skills, feedbackName, metaInfo)
};

class SkillCollectionEffectPlayer : public Component {
 public:
  Ref<Animator> animator;                     // may be none
  std::vector<EffectMapping> effectMappings;  // of several with one name, a skill has the first
  bool TryPlay(std::string_view skillId, std::string_view metaInfo = "");  // false: nothing is meant for the skill
  bool Knows(std::string_view skillId) const;
  bool IsStandalone() const;  // skills fly right here
  void OnEnabled() override;
  void OnDisabled() override;
  DESCRIBE(SkillCollectionEffectPlayer, (Component), animator, effectMappings)
};

// Tells that an effect player has come or gone.
struct SkillEmissionPlayerActivationContext {
  Ref<SkillCollectionEffectPlayer> EffectPlayer;
  bool Activated = false;
};

class SkillEmissionEffectPlayerProvider final : public virtual Service {
 public:
  SkillEmissionEffectPlayerProvider();
  std::vector<Ref<SkillCollectionEffectPlayer>> FindPlayers(std::string_view skillId) const;

 private:
  std::vector<Ref<SkillCollectionEffectPlayer>> players;  // in the scene now
};

}  // namespace Talvero::Ottrel::Commons::inline Skills
