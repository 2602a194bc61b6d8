#include "game-commons/Runtime/Characters/character-bindings.h"

#include "commons/Runtime/Bootstrap/data-migration.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/describe.h"
#include "engine/log.h"
#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Characters/UI/hero-pull.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Characters/character-portraits.h"
#include "game-commons/Runtime/Configs/versioned-config.h"
#include "game-commons/Runtime/Stats/stat-provider.h"

namespace Talvero::Ottrel::Commons::inline Characters {

using FeatureAccessConstants::FirstPlay;

// Since this version heroes have shards; before, they had stars alone.
static constexpr Version firstWithShards{1, 5, 0};

static bool BeganBeforeShards(const FeatureAccessTracker& features) {
  const auto* firstPlay = features.TryGetFirstAccess(FirstPlay);
  try {
    return firstPlay && Engine::TextForm<Version>::Read(firstPlay->ApplicationVersion) < firstWithShards;
  } catch (const std::invalid_argument&) {  // its file was damaged, so its version isn't known
    return false;
  }
}

// What a new player begins with: shards by hero.
class HeroTokenDefaults : public Object {
 public:
  std::map<std::string, int> tokenAmounts;
  DESCRIBE(HeroTokenDefaults, (), tokenAmounts)
};

// Also gives what a later version adds to them. A hero who gets enough of them is unlocked without a welcome.
class HeroTokenInitializer final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    if (BeganBeforeShards(*features)) return;
    for (const auto& [id, amount] : defaults->tokenAmounts) {
      if (tokens->Get(id)) continue;
      if (!catalogue->TryGetCharacter(id)) {
        Log::Error("A new player can't have shards of {}: there is no such hero", id);
        continue;
      }
      const auto token = std::make_shared<HeroToken>();
      token->Id = id;
      token->Amount = amount;
      tokens->Create(token);
      Unlock(id, amount);
    }
  }

 private:
  // A new player's heroes have no records yet: PlayerCharacterProvider makes them, unlocked where there are shards
  // enough.
  void Unlock(const std::string& id, int amount) {
    const auto hero = characters->Get(id);
    if (!hero || hero->ConfirmedStars > 0) return;
    if (!shards->CanUnlock(catalogue->TryGetCharacter(id)->rarity, amount)) return;
    hero->ConfirmedStars = 1;
    characters->Update(hero);
  }

  Needs<HeroPullDefaults> shards;
  Needs<PlayerCharacterRepository> characters;
  Needs<HeroTokenDefaults> defaults;
  Needs<CharacterCollection> catalogue;
  Needs<HeroTokenRepository> tokens;
  Needs<FeatureAccessTracker> features;
};

// Heroes had stars before there were shards. Players get the shards that those stars cost now.
class MigratePlayerCharacterStarsToCharacterShards final : public virtual Service, public IDataMigrationStep {
 public:
  std::string Description() const override { return "Migrating character levels to separate shards repository"; }
  bool IsNecessary() const override { return BeganBeforeShards(*features) && !features->HasAccessedFeature(done); }
  void MigrateData() override {
    for (const auto& hero : catalogue->characters) {
      const auto character = characters->Get(hero->id);
      if (!character) continue;
      const int owed = shards->upgradeCosts.at(hero->rarity).at(std::max(0, character->Stars - 1));
      auto token = tokens->Get(hero->id);
      if (token && token->Amount > owed) continue;
      character->ConfirmedStars = character->Stars;
      characters->Update(character);
      if (!token) token = std::make_shared<HeroToken>();
      token->Id = hero->id;
      token->Amount = owed;
      tokens->Update(token);
    }
    features->RecordAccessedFeature(done);
  }

 private:
  static constexpr std::string_view done = "migrated_character_shards";
  Needs<FeatureAccessTracker> features;
  Needs<CharacterCollection> catalogue;
  Needs<HeroPullDefaults> shards;
  Needs<PlayerCharacterRepository> characters;
  Needs<HeroTokenRepository> tokens;
};

// Every unlocked hero makes the player stronger.
class CharacterMetaStatModifierProvider final : public virtual Service, public IStatModifierProvider {
 public:
  StatModifierList Get() const override {
    int health = 0, attack = 0;
    for (const auto& hero : catalogue->characters) {
      if (!heroes->HasUnlockedCharacter(hero->id)) continue;
      const CharacterStats& stats = heroes->GetStats(hero->id);
      health += stats.TotalHealth;
      attack += stats.TotalAttack;
    }
    return {std::make_shared<IntStatModifier>(StatIds::MAX_HEALTH, health),
            std::make_shared<IntStatModifier>(StatIds::ATTACK_POWER, attack)};
  }

 private:
  Needs<CharacterCollection> catalogue;
  Needs<PlayerCharacterProvider> heroes;
};

void RootCharacterBindings::Configure(Builder& builder) {
  builder.RegisterFactory([](Scope&) {
    return std::make_shared<CharacterUpgrades>(
        AddressableVersionedConfigProvider<CharacterUpgrades>("character_upgrades")
            .Get(VersionUtility::GetVersion())
            .at(0));
  });
  RegisterPrivateRepository<PlayerCharacterRepository>(builder);
  RegisterPrivateRepository<HeroTokenRepository>(builder);
  RegisterJsonConfig<HeroPullDefaults>(builder);
  RegisterJsonConfig<HeroTokenDefaults>(builder);
  builder.Register<CharacterUpgradeAvailability>();
  builder.Register<HeroTokenInitializer>();
  builder.Register<PlayerCharacterProvider>();
  builder.Register<CharacterMetaStatModifierProvider>();
  builder.Register<MigratePlayerCharacterStarsToCharacterShards>();
}

void ScopedCharacterBindings::Configure(Builder& builder) {
  builder.Register<CharacterController>();
  builder.Register<HeroGachaController>();
  builder.Register<CharacterRenderDataProvider>();
  builder.Register<HeroGachaFlow>();
  builder.Register<CharacterPreviews>();
}

REGISTER(HeroTokenDefaults)

}  // namespace Talvero::Ottrel::Commons::inline Characters
