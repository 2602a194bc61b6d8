// Sixty days of someone who plays every day, in a second or two: what costs and packs are tuned with.
//
//   tools/build dev sixty-days && build/dev/sixty-days [player]
//
// It opens packs, buys levels and confirms stars by the game's own tables. Runs are won as often as those that
// many-runs has played: measure again when worlds change.
#include <fmt/color.h>

#include "engine/application.h"
#include "engine/random.h"
#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "game-commons/Runtime/Worlds/world-provider.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "metagame/Runtime/Deals/deals.h"
#include "tests/collection.h"

namespace Talvero::Ottrel::Commons {

constexpr int days = 60, runsEachDay = 5, bosslets = 5;

// The part of runs that are won in each world, by the player's health: measured with "many-runs 270 LEVELS". Who plays
// every day isn't always at his best: this lies midway between a careless player and a fair one.
static const Curve wonRuns[] = {{{{100, 0.33f}, {115, 0.6f}, {130, 0.81f}, {145, 0.92f}, {180, 0.97f}}},
                                {{{115, 0.1f}, {130, 0.13f}, {145, 0.3f}, {180, 0.5f}, {250, 0.78f}, {350, 0.95f}}},
                                {{{115, 0.07f}, {145, 0.15f}, {180, 0.33f}, {250, 0.45f}, {350, 0.6f}}}};

class SimulatedPlayer : Collection {
 public:
  void PlayADay() {
    for (int i = 0; i < runsEachDay; ++i) {
      PlayARun();
      ++runs;
      if (Spend()) ++runsWithSomethingNew;
    }
  }

  void Print(int day) const {
    std::string heroes;
    for (const auto& hero : catalogue->Characters()) {
      const PlayerCharacter& record = *characters->Get(hero->id);
      heroes += record.ConfirmedStars ? fmt::format(" {:2}*{}", record.Level + 1, record.ConfirmedStars) : "    -";
    }
    int talentLevels = 0;
    for (const TalentCard& card : root->Get<TalentCards>()->configurations) talentLevels += talents->GetLevel(card.Id);
    int blueprints = 0;  // of those that he has most of
    for (const auto& hero : catalogue->Characters()) blueprints = std::max(blueprints, Amount(hero->upgradeCurrency));
    fmt::print("{:3} {:5} {:6} {:6}  {} {:7} {:6} {:10} {:5} {:5} {:9.0f}%\n", day, world + 1,
               Stat(StatIds::ATTACK_POWER), Stat(StatIds::MAX_HEALTH), heroes, talentLevels, Amount("gold"), blueprints,
               Amount("gems"), Amount("hero_keys") + Amount("talent_keys"), 100.0 * runsWithSomethingNew / runs);
  }

 private:
  int Stat(std::string_view id) const { return menu->Get<IStatProvider>()->Get<int>(id); }

  void PlayARun() {
    const int rooms = worlds->worlds[world].Get()->RoomCount();
    const WorldRewardConfiguration& rewards = worldRewards->GetRewards(world);
    const bool won = Random::Value() < wonRuns[world](static_cast<float>(Stat(StatIds::MAX_HEALTH)));
    const int room = won ? rooms : Random::Range(rooms / 2, rooms);
    Give("gold", Gameplay::CalculateGold(rewards, world, room));
    if (!won) return;
    for (const Talvero::Commons::ResourceReward& reward : rewards.winResources) Give(reward.ResourceId, reward.Amount);
    for (const auto& place : worlds->worlds[world].Get()->rooms)
      if (const auto* boss = dynamic_cast<const BossRoomConfiguration*>(place.get())) BreakOpen(*boss);
    world = std::min(world + 1, static_cast<int>(worlds->worlds.size()) - 1);
  }
  // What breaks out of him may fall into any slot.
  void BreakOpen(const BossRoomConfiguration& boss) {
    for (int i = 0; i < bosslets; ++i) {
      const Talvero::Commons::ResourceAmount& prize = boss.RewardOf(Random::Range(0, boss.numberOfPlinkoSlots)).reward;
      Give(prize.ResourceId, prize.Amount);
    }
  }
  // Whether there was anything to buy or to open.
  bool Spend() {
    bool any = false;
    BuyKeys();
    while (Amount("hero_keys") > 0 && PullHero()) any = true;
    while (Amount("talent_keys") > 0 && PullTalent()) any = true;
    for (const auto& hero : root->Get<PlayerCharacterProvider>()->GetSorted()) {
      if (hero->ConfirmedStars == 0) continue;
      while (heroes->PurchaseCharacterStar(hero->Id) || heroes->PurchaseCharacterLevel(hero->Id)) any = true;
    }
    return any;
  }
  // As many at once as there are gems for, and now and then some for talents.
  void BuyKeys() {
    const bool forTalents = runs % 3 == 0 && menu->Get<TalentGachaController>()->CanPull();
    if (!forTalents && !menu->Get<HeroGachaController>()->CanPull()) return;
    for (const char* name : {forTalents ? "talent_keys" : "hero_keys", forTalents ? "talent_key" : "hero_key"}) {
      const Metagame::Deal& deal = deals->Get(name);
      const auto& price = dynamic_cast<const Talvero::Commons::CurrencyCost&>(*deal.DefaultCost());
      for (; Amount(price.ResourceId) >= price.Amount; Give(deal.Rewards[0].ResourceId, deal.Rewards[0].Amount))
        Give(price.ResourceId, -price.Amount);
    }
  }
  bool PullHero() {
    const auto pull = menu->Get<HeroGachaController>()->Pull();
    if (!pull) return false;
    Give("hero_keys", -1);
    auto token = tokens->Get(pull->Id);
    if (!token) token = std::make_shared<HeroToken>();
    token->Id = pull->Id;
    token->Amount += pull->Amount;
    tokens->Update(token);
    if (characters->Get(pull->Id)->ConfirmedStars == 0 &&
        root->Get<CharacterUpgradeAvailability>()->CanAffordStar(pull->Id))
      heroes->UnlockCharacter(pull->Id);
    return true;
  }
  bool PullTalent() {
    const auto pull = menu->Get<TalentGachaController>()->Pull();
    if (!pull) return false;
    Give("talent_keys", -1);
    talents->AddTalentCount(pull->Id, pull->Amount);
    return true;
  }

  const std::shared_ptr<WorldCollection> worlds = Assets::Load<WorldCollection>("worlds");
  const std::shared_ptr<WorldRewardConfigurations> worldRewards =
      Assets::Load<WorldRewardConfigurations>("world-rewards");
  const std::shared_ptr<Metagame::DealCollection> deals =
      Talvero::Commons::ReadConfig<Metagame::DealCollection>("DealCollection");
  const std::shared_ptr<ICharacterCollection> catalogue = root->Get<ICharacterCollection>();
  const std::shared_ptr<PlayerCharacterRepository> characters = root->Get<PlayerCharacterRepository>();
  const std::shared_ptr<HeroTokenRepository> tokens = root->Get<HeroTokenRepository>();
  const std::shared_ptr<CharacterController> heroes = menu->Get<CharacterController>();
  const std::shared_ptr<PlayerTalentController> talents = menu->Get<PlayerTalentController>();
  int world = 0, runs = 0, runsWithSomethingNew = 0;
};

}  // namespace Talvero::Ottrel::Commons

// Each number is another player.
int main(int count, char** arguments) {
  using namespace Talvero::Ottrel::Commons;
  Engine::Application::StartHeadless();
  if (count > 1) Engine::Random::Seed(std::stoul(arguments[1]));
  {
    SimulatedPlayer player;
    fmt::print("day world attack health  {:35} talents   gold blueprints  gems  keys  news after runs\n",
               "heroes (level*stars)");
    for (int day = 1; day <= days; ++day) {
      player.PlayADay();
      player.Print(day);
    }
  }
  Engine::Application::Close();
}
