// Decides what a pack gives: what was promised for the first pulls, then a rarity that is long overdue, otherwise
// chance.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/Utilities/Numerics/random.h"
#include "game-commons/Runtime/GachaPulls/gacha-pull-defaults.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

BOOST_DEFINE_ENUM_CLASS(GachaType, Hero, Talent)

struct GachaPullResult {
  std::string Id;  // a hero, who gets shards, or a talent card
  int Amount = 0;
  DESCRIBE(GachaPullResult, (), Id, Amount)
};

// What can be drawn now. An amount that begins at 0 stands for that of its rarity.
struct GachaPullOption {
  std::string_view Id;
  float DrawWeight = 1;
  IntRange DrawRange;
};

// The first pulls of a player. Add new ones at the end only: the place of a pull tells whether it was given.
struct ForcedPull {
  std::string id;
  IntRange drawRange;
  DESCRIBE(ForcedPull, (), id, drawRange)
};
class ForcedGachaPulls : public Object {
 public:
  std::vector<ForcedPull> pulls;
  DESCRIBE(ForcedGachaPulls, (), pulls)
};

class TrackedGachaPulls : public StringIdEntityBase {
 public:
  int Amount = 0;
  std::optional<GachaPullResult> Drawn;  // and on its way to the player
  DESCRIBE(TrackedGachaPulls, (StringIdEntityBase), Amount, Drawn)
};
using GachaPullTrackingRepository = JsonFileRepository<std::string, TrackedGachaPulls>;

class GachaPityEntity : public StringIdEntityBase {
 public:
  float Amount = 0;  // the chance that has gathered
  DESCRIBE(GachaPityEntity, (StringIdEntityBase), Amount)
};
using GachaPityRepository = JsonFileRepository<std::string, GachaPityEntity>;

// Remembers how long a player has waited for each rarity that has a pity counter.
class GachaPityTracker {
 public:
  GachaPityTracker(std::string_view prefix, std::shared_ptr<const GachaPullDefaults> defaults)
      : prefix(prefix), defaults(std::move(defaults)) {}

  float GetChance(Rarity rarity) const;             // from 1 on it must come
  int RemainingTurns(Rarity rarity) const;          // until it must; -1 when it never has to
  bool CanBeDueIn(Rarity rarity, int turns) const;  // if chance wants it so
  void Increase(Rarity rarity);
  void Reset(Rarity rarity);
  void Store() { chances->PersistChanges(); }

 private:
  std::string Key(Rarity rarity) const { return prefix + NameOf(rarity); }
  float Increment(Rarity rarity) const;  // 0: none
  int AllTurns(Rarity rarity) const;     // from one time to the next

  const std::string prefix;
  const std::shared_ptr<const GachaPullDefaults> defaults;
  const Needs<GachaPityRepository> chances;
};

class GachaPullController : public virtual Service {
 public:
  std::optional<GachaPullResult> Pull();  // nothing when the player has everything already

  bool CanPull();
  // The pull that brings this rarity at the latest: 1 is the next one. None when it never has to come.
  std::optional<int> GuaranteedIn(Rarity rarity);

  // For those who show what they draw before the player gets it: until they say so, it stays the same, even when the
  // game ends meanwhile.
  std::optional<GachaPullResult> Draw();
  void Given();

 protected:
  GachaPullController(GachaType type, std::string_view pityPrefix, std::shared_ptr<const GachaPullDefaults> defaults)
      : defaults(defaults), type(type), pity(pityPrefix, defaults) {}

  virtual bool ValidatePriority(std::string_view id) const = 0;  // whether it is of this kind and still of use
  virtual void AddOptions(int pullsBefore) = 0;                  // calls AddOption
  void AddOption(Rarity rarity, const GachaPullOption& option) { options[rarity].push_back(option); }

  const std::shared_ptr<const GachaPullDefaults> defaults;

 private:
  void FindOptions();
  std::vector<size_t> PromisedPulls() const;  // that are still to be given, by their place in the list
  std::optional<GachaPullResult> PullForced();
  std::optional<GachaPullResult> PullOverdue();
  std::optional<GachaPullResult> PullByChance();
  GachaPullResult Choose(Rarity rarity);
  TrackedGachaPulls& Pulls();  // so far

  const GachaType type;
  GachaPityTracker pity;
  std::map<Rarity, std::vector<GachaPullOption>> options;  // of this pull
  Needs<GachaPullTrackingRepository> tracked;
  Needs<ForcedGachaPulls> forced;
  Needs<FeatureAccessTracker> features;
  const std::shared_ptr<IRandom> random = Needs<RandomFactory>()->Create();
};

struct RootGachaPullBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
