#include "game-commons/Runtime/Characters/UI/character-unlocked.h"

#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Commons::inline Characters {

void CharacterUnlockedPresenter::Prepare() {
  const CharacterConfiguration& hero = *characters->TryGetCharacter(unlocked->CharacterId);
  const CharacterStats& stats = heroes->GetStats(hero.id);
  title->text = "New: " + hero.characterName;
  description->text = hero.description;
  attack->text = fmt::format("+{}", stats.BaseAttack);
  health->text = fmt::format("+{}", stats.BaseHealth);
  portraits->GetRenderData(hero.id).ShowIn(*portrait);
  portraits->Play(hero.id, "Bounce");
  feedbacks->PlayFeedback("room_cleared");
  SetRarity(*view->object, hero.rarity);

  const ShardProgress way = costs->GetCost(hero.rarity, 0, ShardsOf(*tokens, hero.id));
  stars->SetStars(1, way.maxLevel);
  progress->fillAmount = static_cast<float>(way.remainder) / static_cast<float>(way.tokensInLevel);
  shardCount->text = fmt::format("{}/{}", way.remainder, way.tokensInLevel);
  info->clicked.Add(*this, [this] { previews->ShowAsync(unlocked->CharacterId); });
  fine->clicked.Add(*this, [this] { Hide(); });
}

PRESENTER(CharacterUnlockedPresenter, "hero-unlocked")

}  // namespace Talvero::Ottrel::Commons::inline Characters
