// A skill as players see it. The template "skill-card" is one.
#pragma once

#include "commons/Runtime/Resources/resources.h"
#include "engine/ui/ui.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Skills/skill.h"

namespace Talvero::Ottrel::Gameplay {

class SkillCard : public Component {
 public:
  Ref<Text> title, description, rarityName;
  Ref<Image> icon, hero;  // the second: whom it is for
  Ref<Image> light;       // behind the icon
  DESCRIBE(SkillCard, (Component), title, description, rarityName, icon, hero, light)
};

class SkillCardPainter final : public virtual Service {
 public:
  void Show(SkillCard& card, const Skill& skill) const;
  void ShowCovered(SkillCard& card, const Skill& skill) const;  // before the player may know how rare it is

 private:
  void ShowText(SkillCard& card, const Skill& skill) const;

  Needs<CharacterCollection> characters;
  Needs<ResourceIconLoader> icons;
};

}  // namespace Talvero::Ottrel::Gameplay
