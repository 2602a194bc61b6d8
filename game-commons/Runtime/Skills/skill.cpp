/*
 * Answers questions about skill records and hands out the collection for the running version.
 * SkillCollectionProvider takes that collection once, when it is constructed, and Find then
 * searches it by id. Pool categories and rarity colours are look-ups of their own and share no
 * state with it.
 */
#include "game-commons/Runtime/Skills/skill.h"

#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Skills {

// The hero of the ability changes goes first, then the first stat modifier with an owner.
// Modifiers for two different heroes still give just the first one's id.
std::string Skill::CharacterId() const {
  if (!CharacterOperations.CharacterId.empty()) return CharacterOperations.CharacterId;
  for (const auto& modifier : StatModifiers.Modifiers)
    if (!modifier->OwnerId.empty()) return modifier->OwnerId;
  return "";
}

// Searches from the back, so of two skills with the same id the later one is found. The pointer
// leads into Skills and dangles once that vector grows or goes away.
const Skill* SkillCollection::Find(std::string_view id) const {
  const auto found = std::find_if(Skills.rbegin(), Skills.rend(), [&](const Skill& skill) { return skill.Id == id; });
  return found == Skills.rend() ? nullptr : &*found;
}

SkillCollectionProvider::SkillCollectionProvider(
    std::shared_ptr<IVersionedConfigProvider<SkillCollection>> collections) {
  auto fitting = collections->Get(VersionUtility::GetVersion());
  if (fitting.empty()) throw std::runtime_error("there are no skills for this version of the game");
  // Only the first fitting collection is used; unlike the base stat modifiers, later ones aren't
  // merged in.
  skills = std::move(fitting.front());
}

// The first entry that lists the pool decides, should several do so.
SkillPoolCategory SkillPoolCategorizations::GetCategoryForPool(SkillPool pool) const {
  for (const SkillPoolCategorization& entry : categorizations)
    if (IsIn(pool, entry.skillPools)) return entry.category;
  throw std::logic_error("No categorization found for skill pool: " + NameOf(pool) +
                         ", check the SkillPoolCategorizations scriptable object.");
}

Color GetColor(Rarity rarity) {
  // Scales parts from 0 to 255 down to 0 to 1: 100 becomes about 0.39.
  const auto of = [](float red, float green, float blue) { return Color{red / 255, green / 255, blue / 255}; };
  switch (rarity) {
    case Rarity::Common:
      return of(100, 255, 100);
    case Rarity::Rare:
      return of(80, 214, 255);
    case Rarity::Epic:
      return of(180, 100, 255);
    case Rarity::Legendary:
      return of(255, 226, 80);
    // Mythical ends up here and is white.
    default:
      return of(255, 255, 255);
  }
}

void RootSkillBindings::Configure(Builder& builder) {
  builder.Register<AddressableVersionedConfigProvider<SkillCollection>>().With("skill_collection");
  builder.Register<SkillCollectionProvider>();
}

REGISTER(SkillPoolCategorization)
REGISTER(SkillPoolCategorizations)
REGISTER(SkillPoolWeight)
REGISTER(SkillConstraints)
REGISTER(SkillMetadata)
REGISTER(CharacterOperations)
REGISTER(Skill)
REGISTER(SkillCollection)

}  // namespace Talvero::Ottrel::Commons::inline Skills
