#include "gameplay/Runtime/Skills/UI/skill-card.h"

#include "game-commons/Runtime/Skills/rarity-tag.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

static void ShowPicture(const Ref<Image>& image, std::shared_ptr<Sprite> picture) {
  image->object->Parent()->SetActive(picture != nullptr);
  image->sprite = std::move(picture);
}

void SkillCardPainter::Show(SkillCard& card, const Skill& skill) const {
  ShowText(card, skill);
  const Rarity rarity = skill.Metadata.Rarity;
  card.rarityName->text = NameOf(rarity);
  card.light->color = GetColor(rarity);
  SetRarity(*card.object, rarity);
  const CharacterConfiguration* hero = characters->TryGetCharacter(skill.CharacterId());
  ShowPicture(card.hero, hero ? icons->LoadSprite(hero->shardCurrency) : nullptr);
}

void SkillCardPainter::ShowCovered(SkillCard& card, const Skill& skill) const {
  ShowText(card, skill);
  card.rarityName->text = "?";
  SetRarity(*card.object, Rarity::Common);
  ShowPicture(card.hero, nullptr);
}

void SkillCardPainter::ShowText(SkillCard& card, const Skill& skill) const {
  card.title->text = skill.Metadata.Name;
  card.description->text = skill.Metadata.Description;
  ShowPicture(card.icon, skill.IconAddress ? skill.IconAddress.Get() : nullptr);
}

REGISTER(SkillCard)
ROOM_SERVICES(SkillCardPainter)

}  // namespace Talvero::Ottrel::Gameplay
