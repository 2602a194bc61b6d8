#include "gameplay/Runtime/Skills/skill-draw.h"

#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/lists.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

std::vector<OfferedSkill> SkillSelectionProvider::GetNextSkillSelection(
    SkillPool pool, int drawCount, const std::vector<OfferedSkill>& refused) const {
  for (const CuratedWorldSkills& planned : world->curatedSkills)
    if (planned.Pool == pool && drawCount < static_cast<int>(planned.Draws.size()))
      return Resolve(planned.Draws[drawCount]);

  const auto* weights = FindBy(&SkillPoolRarityWeights::Pool, pool, world->poolWeights.PoolWeights);
  if (!weights) throw std::logic_error("the world offers no skills of the pool " + NameOf(pool));
  std::vector<OfferedSkill> offer, known = refused;
  for (int i = 0; i < weights->DrawCount; ++i) {
    const Rarity rarity = DrawRarity(*weights);
    const Skill* skill = DrawSkill(pool, rarity, known);
    if (!skill) skill = DrawSkill(pool, rarity, offer);  // only refused ones are left
    if (!skill) continue;
    offer.push_back({skill});
    known.push_back({skill});
  }
  return offer;
}

std::vector<OfferedSkill> SkillSelectionProvider::Resolve(const CuratedSkillDraw& draw) const {
  std::vector<OfferedSkill> offer;
  for (const std::string& id : draw.SkillIds)
    if (const Skill* skill = collection->Get().Find(id)) offer.push_back({skill, id == draw.RecommendedSkill});
  Shuffle(offer, *random->UnseededRng);
  return offer;
}

Rarity SkillSelectionProvider::DrawRarity(const SkillPoolRarityWeights& weights) const {
  const auto* drawn = WeightedChoice(*random->UnseededRng, weights.RarityWeights,
                                     [](const SkillRarityWeight& entry) { return entry.Weight; });
  return drawn ? drawn->Rarity : Rarity::Common;
}

// When nothing of the wanted rarity is left, a lower one will do.
const Skill* SkillSelectionProvider::DrawSkill(SkillPool pool, Rarity wanted,
                                               const std::vector<OfferedSkill>& onTable) const {
  for (int rarity = int(wanted); rarity >= int(Rarity::Common); --rarity)
    if (const Skill* skill = DrawSkillOf(Rarity(rarity), pool, onTable)) return skill;
  return nullptr;
}

const Skill* SkillSelectionProvider::DrawSkillOf(Rarity rarity, SkillPool pool,
                                                 const std::vector<OfferedSkill>& onTable) const {
  struct Candidate {
    const Skill* skill;
    float weight;
  };
  std::vector<Candidate> guaranteed, others;
  for (const Skill& skill : collection->Get().Skills) {
    const SkillPoolWeight* entry = FindBy(&SkillPoolWeight::Pool, pool, skill.Metadata.PoolWeights);
    const bool isOnTable = FindBy(&OfferedSkill::Skill, &skill, onTable);
    if (!skill.Enabled || skill.Metadata.Rarity != rarity || !entry || isOnTable || !IsForHeroesAtHand(skill) ||
        !MayBePicked(skill))
      continue;
    if (entry->Guaranteed)
      guaranteed.push_back({&skill, 1});
    else if (entry->Weight > 0)
      others.push_back({&skill, entry->Weight});
  }
  const auto* drawn = WeightedChoice(*random->UnseededRng, guaranteed.empty() ? others : guaranteed,
                                     [](const Candidate& candidate) { return candidate.weight; });
  return drawn ? drawn->skill : nullptr;
}

bool SkillSelectionProvider::IsForHeroesAtHand(const Skill& skill) const {
  const std::string hero = skill.CharacterId();
  if (hero.empty()) return true;
  const std::vector<std::string> forced = forcedCharacters->GetForcedCharacters();
  return forced.empty() ? FindBy(&Card::CharacterId, hero, run->Deck.Cards) != nullptr : IsIn(hero, forced);
}

bool SkillSelectionProvider::MayBePicked(const Skill& skill) const {
  const auto isPicked = [this](const std::string& id) { return tracker->HasSelectedSkill(id); };
  const auto& [required, blocking] = skill.Metadata.Constraints;
  const int limit = skill.Metadata.DrawCount;
  return std::ranges::all_of(required, isPicked) && std::ranges::none_of(blocking, isPicked) &&
         (limit < 0 || tracker->GetDrawCount(skill.Id) < limit);
}

ROOM_SERVICES(SkillSelectionProvider)

}  // namespace Talvero::Ottrel::Gameplay
