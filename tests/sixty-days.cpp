// Sixty days of somebody who plays every day, in a second or two: what costs, packs and gifts are tuned with.
//
// Packs are opened, levels bought, stars confirmed, quests claimed and carts emptied by the game itself. Runs are won
// as often as those that many-runs has played: measure again when worlds change.
#include <fmt/color.h>

#include <numeric>

#include "commons/Runtime/Engine/config-documents.h"
#include "engine/application.h"
#include "engine/random.h"
#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "game-commons/Runtime/Events/gameplay-events.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "game-commons/Runtime/Idle/idle-harvest.h"
#include "game-commons/Runtime/Quests/achievements.h"
#include "game-commons/Runtime/Quests/login-quests.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "game-commons/Runtime/Roulette/roulette-rewards.h"
#include "game-commons/Runtime/Worlds/world-provider.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "main-menu/Runtime/ClubCards/club-cards.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"
#include "metagame/Runtime/Deals/deals.h"
#include "tests/collection.h"
#include "tests/command-line.h"
#include "tests/hand-clock.h"
#include "tests/hand-progress.h"

namespace Talvero::Ottrel::Commons {

using Talvero::Commons::GachaReward;
using Talvero::Commons::ReadConfig;
using Talvero::Commons::ResourceReward;

constexpr int days = 60, bosslets = 5, worldCount = 6;

// The part of runs that are won in each world, by the player's health: measured with "many-runs 2 Fair 1-40 4", and so
// on. A player who plays every day isn't always at his best: this lies midway between a careless player and a fair one.
static const Curve wonRuns[worldCount] = {
    {{{100, 0.42f}, {115, 0.6f}, {130, 0.77f}, {165, 0.93f}, {225, 0.98f}}},
    {{{70, 0}, {100, 0.05f}, {130, 0.1f}, {165, 0.32f}, {205, 0.58f}, {275, 0.82f}, {331, 0.88f}, {450, 0.97f}}},
    {{{100, 0}, {165, 0.12f}, {205, 0.25f}, {250, 0.36f}, {331, 0.6f}, {431, 0.85f}, {600, 0.97f}}},
    {{{220, 0}, {362, 0.23f}, {431, 0.4f}, {506, 0.58f}, {753, 0.97f}}},
    {{{400, 0}, {690, 0.13f}, {880, 0.38f}, {1026, 0.58f}, {1254, 0.72f}, {1700, 0.95f}}},
    {{{700, 0}, {880, 0.05f}, {1254, 0.22f}, {1660, 0.37f}, {1884, 0.43f}, {2342, 0.52f}, {4000, 0.9f}}}};
static const Curve wonStages[] = {  // of Zovez Iduza
    {{{200, 0.9f}, {250, 0.97f}, {506, 1}}},
    {{{250, 0.4f}, {362, 0.65f}, {506, 0.87f}, {690, 0.97f}}},
    {{{350, 0.2f}, {506, 0.45f}, {690, 0.62f}, {953, 0.92f}, {1200, 1}}},
    {{{500, 0.05f}, {690, 0.17f}, {953, 0.42f}, {1254, 0.72f}, {1700, 0.95f}}},
    {{{700, 0.08f}, {953, 0.2f}, {1254, 0.28f}, {1548, 0.42f}, {2200, 0.75f}}},
    {{{1000, 0.03f}, {1254, 0.08f}, {1548, 0.18f}, {2342, 0.5f}, {3500, 0.8f}}}};
constexpr float enemiesInRoom = 2.2f;  // of any world
constexpr float healthLost = 0.6f;     // of all, in a run that is won or not

// What came from where on each day, and where it went.
using Ledger = std::map<std::string, std::map<std::string, std::array<int64_t, days + 1>>>;  // by resource and reason

struct Documents {
  const std::shared_ptr<WorldCollection> worlds = Assets::Load<WorldCollection>("worlds");
  const std::shared_ptr<WorldRewardConfigurations> worldRewards =
      Assets::Load<WorldRewardConfigurations>("world-rewards");
  const std::shared_ptr<WorldRouletteMultipliers> wheelMultipliers =
      Assets::Load<WorldRouletteMultipliers>("roulette-multipliers");
  const std::shared_ptr<MainMenu::PlayScreenSettings> menu =
      Assets::Load<MainMenu::PlayScreenSettings>("play-screen-settings");
  const std::shared_ptr<BaseWorldRouletteRewards> wheel =
      ReadConfig<BaseWorldRouletteRewards>("BaseWorldRouletteRewards");
  const std::shared_ptr<Metagame::DealCollection> deals = ReadConfig<Metagame::DealCollection>("DealCollection");
  const std::shared_ptr<Metagame::Commons::ResourceGachaConfigurations> surprises =
      ReadConfig<Metagame::Commons::ResourceGachaConfigurations>("ResourceGachaConfigurations");
  const std::shared_ptr<TimedQuestSettings> quests = ReadConfig<TimedQuestSettings>("TimedQuestSettings");
  const std::shared_ptr<IdleHarvestFeatureConfiguration> harvest =
      ReadConfig<IdleHarvestFeatureConfiguration>("IdleHarvestFeatureConfiguration");
  const std::shared_ptr<MainMenu::ClubCardSettings> cards = ReadConfig<MainMenu::ClubCardSettings>("ClubCardSettings");
  const std::shared_ptr<Events::EventCollection> events = ReadConfig<Events::EventCollection>("EventCollection");
  const std::shared_ptr<Events::DeathAlleyStages> stages = ReadConfig<Events::DeathAlleyStages>("zovez-iduza-stages");
  const std::shared_ptr<Events::PlinkoLayoutConfiguration> board =
      ReadConfig<Events::PlinkoLayoutConfiguration>("dozovuvi-board");

  const Events::Event& Event(std::string_view id) const {
    return *std::ranges::find_if(events->Events, [&](auto& event) { return event.Id == id; });
  }
};

// What pays him each day, whether he plays or not.
static void InstallGifts(Builder& builder) {
  builder.RegisterInstance(std::make_shared<HandClock>(MakeDate(2026, 1, 5, std::chrono::hours(18))));
  builder.Register<HandProgress>();
  Talvero::Commons::CommonCostBindings::Configure(builder);
  Talvero::Commons::RegisterJsonConfig<Talvero::Commons::ShopItemCollection>(builder);
  builder.Register<Talvero::Commons::InAppPurchaseRepository>().With(Files::Path());
  builder.Register<Talvero::Commons::InAppPurchaseHistoryProvider>();
  RootRewardBindings::Configure(builder);
  RootIdleBindings::Configure(builder);
  MainMenu::RootClubCardBindings::Configure(builder);
}

class SimulatedPlayer : Collection {
 public:
  SimulatedPlayer(const Documents& content, int runsEachDay)
      : Collection([](Scope&) {}, InstallGifts), content(content), runsEachDay(runsEachDay) {
    root->Get<Talvero::Commons::PlayerResourceHandler>()->PlayerResourceUpdated.Add(
        *heroes,
        [this](const Talvero::Commons::PlayerResourceUpdate& change) { Note(change.ResourceId, change.Delta); });
  }

  void PlayADay() {
    ++day;
    root->Get<HandClock>()->now += std::chrono::days(1);
    quests->Refresh();
    Count(QuestType::Login, 1);
    const bool hasGift = ClaimCalendar();
    bool hasClaimed = false;
    challengePlayed = false;
    if (day % 7 == 1) stage = 0;
    TakeGifts();
    Because("time", [&] { Give("balls", std::max(0, 3 - Amount("balls"))); });
    for (int i = 0; i < runsEachDay; ++i) {
      // Six runs are in a full store of energy. For more runs he comes twice a day.
      if (i % 6 == 0) Because("time", [&] { Give("energy", std::max(0, 30 - Amount("energy"))); });
      PlayARun();
      ++runs;
      const bool claimed = Claim(), bought = Spend();
      hasClaimed |= claimed;
      runsWithSomethingToClaim += claimed;
      runsWithSomethingNew += bought;
      runsWithEither += claimed || bought;
    }
    PlayBalls();
    hasClaimed |= Claim();
    Spend();
    emptyDays += !hasGift && !hasClaimed;
    idleDays += hasGift && !hasClaimed;
    health[day] = Stat(StatIds::MAX_HEALTH);
  }

  void Print() const {
    std::string heroLevels;
    for (const auto& hero : catalogue->characters) {
      const PlayerCharacter& record = *characters->Get(hero->id);
      heroLevels += record.ConfirmedStars ? fmt::format(" {:2}*{}", record.Level + 1, record.ConfirmedStars) : "    -";
    }
    int talentLevels = 0;
    for (const TalentCard& card : root->Get<TalentCards>()->configurations) talentLevels += talents->GetLevel(card.Id);
    int blueprints = 0;  // of those that he has most of
    for (const auto& hero : catalogue->characters) blueprints = std::max(blueprints, Amount(hero->upgradeCurrency));
    fmt::print("{:3} {:5} {:6} {:6}  {} {:7} {:6} {:10} {:5} {:5} {:9.0f}%\n", day, world + 1,
               Stat(StatIds::ATTACK_POWER), Stat(StatIds::MAX_HEALTH), heroLevels, talentLevels, Amount("gold"),
               blueprints, Amount("gems"), Amount("hero_keys") + Amount("talent_keys"),
               100.0 * runsWithSomethingNew / runs);
  }

  static double TreasureInGold(const WorldConfiguration& place) {
    double gold = 0;
    for (const auto& each : place.rooms)
      if (const auto* boss = dynamic_cast<const BossRoomConfiguration*>(each.get()))
        for (int slot = 0; slot < boss->numberOfPlinkoSlots; ++slot)
          if (const auto& prize = boss->RewardOf(slot).reward; prize.ResourceId == "gold")
            gold += static_cast<double>(bosslets * prize.Amount) / boss->numberOfPlinkoSlots;
    return gold;
  }
  // What a won run brings in gold, and what a day away. The wheel comes on top.
  static std::pair<double, double> GoldOfRunAndDay(const Documents& content, int world) {
    const WorldRewardConfiguration& rewards = content.worldRewards->GetRewards(world);
    const WorldConfiguration& place = *content.worlds->worlds[world].Get();
    double run = Gameplay::CalculateGold(rewards, world, place.RoomCount()), away = 0;
    for (const ResourceReward& reward : rewards.winResources) run += reward.ResourceId == "gold" ? reward.Amount : 0;
    run += TreasureInGold(place);
    const IdleIntervalSettings& intervals = content.harvest->IntervalSettings;
    for (const auto& formula : intervals.RewardFormulas)
      if (const auto* gold = dynamic_cast<const WorldProgressRewardFormula*>(formula.get()); gold->ResourceId == "gold")
        away += gold->Amount(world) * 24 * 3600 / ToSeconds(intervals.Interval);
    return {run, away};
  }

  Ledger ledger;
  std::array<int, days + 1> health{};
  std::array<int, worldCount> won{};  // the day on which each world was won first
  int runs = 0, runsWithSomethingNew = 0, runsWithSomethingToClaim = 0, runsWithEither = 0;
  int emptyDays = 0, idleDays = 0;  // on which there was nothing to claim, and nothing but the calendar's gift

 private:
  // --- bookkeeping

  template <class Action>
  void Because(const char* why, Action action) {
    const char* const before = std::exchange(reason, why);
    action();
    reason = before;
  }
  void Note(std::string_view resource, int delta) {
    const bool isBlueprint = resource.ends_with("_blueprint");
    ledger[isBlueprint ? "blueprints" : std::string(resource)][reason][day] += delta;
  }
  void Give(const std::vector<ResourceReward>& rewards, int times = 1) {
    for (const ResourceReward& reward : rewards) Collection::Give(reward.ResourceId, reward.Amount * times);
  }
  void Give(const GachaReward& surprise, int times = 1) {
    const auto& tables = content.surprises->Configurations;
    const auto table = std::ranges::find_if(tables, [&](auto& each) { return each.TableId == surprise.TableId; });
    for (int i = 0; i < surprise.Pulls * times; ++i)
      Give(Draw(table->Weights, &Metagame::Commons::ResourceWeight::Weight).ResourceId, 1);
  }
  void Give(const std::vector<GachaReward>& surprises, int times = 1) {
    for (const GachaReward& surprise : surprises) Give(surprise, times);
  }
  using Collection::Give;

  template <class T>
  static const T& Draw(const std::vector<T>& all, float T::*weight) {
    float sum = 0;
    for (const T& one : all) sum += one.*weight;
    float left = Random::Value() * sum;
    for (const T& one : all)
      if ((left -= one.*weight) < 0) return one;
    return all.back();
  }

  int Stat(std::string_view id) const { return menu->Get<IStatProvider>()->Get<int>(id); }
  bool IsOpen(std::string_view feature) const {
    for (const GameFeatureUnlock& unlock : content.menu->featureUnlocks)
      if (unlock.Id == feature) return world + 1 >= unlock.UnlocksAtWorld;
    return true;
  }

  // --- what a day brings by itself

  void TakeGifts() {
    if (IsOpen("privilege_cards")) Because("club card", [&] { TakeGems(); });
    if (IsOpen("idle_harvest")) Because("harvest", [&] { Harvest(); });
  }
  void TakeGems() {
    for (const MainMenu::ClubCardConfig& card : content.cards->cards) {
      if (cards->GetClaimStatus(card.id) != MainMenu::DailyGemsClaimStatus::Claimable) continue;
      Give("gems", card.dailyGems);
      const auto claim = std::make_shared<MainMenu::DailyGemsHistory>();
      claim->Id = card.id;
      claim->LastClaimed = root->Get<HandClock>()->now;
      root->Get<MainMenu::DailyGemsHistoryRepository>()->Update(claim);
    }
  }
  // On the first day the cart only begins to fill.
  void Harvest() {
    harvest->OnFeatureActivated("idle_harvest");
    if (harvest->GetAccumulatedCount() == 0) return;
    Count(QuestType::ClaimHarvestRewards, 1);
    GiveAll(std::vector{harvest->ClaimAccumulatedRewards()});
  }
  void QuickHarvest() {
    Count(QuestType::ClaimHarvestRewards, 1);
    Count(QuestType::QuickHarvestRewards, 1);
    GiveAll(std::vector{harvest->GetQuickHarvestRewards()});
  }

  // --- runs

  void PlayARun() {
    if (IsOpen("daily_challenge") && !challengePlayed) return PlayChallenge();
    if (IsOpen("zovez_iduza") && Amount("event_pass") > 0 && stage < static_cast<int>(content.stages->Stages.size()))
      return PlayStage();
    Because("runs", [&] { Give("energy", -std::min(5, Amount("energy"))); });
    PlayMainRun();
  }
  void CountFights(int rooms) {
    Count(QuestType::KillTomatoes, static_cast<int>(enemiesInRoom * static_cast<float>(rooms)));
    Count(QuestType::TakeDamage, static_cast<int>(healthLost * static_cast<float>(Stat(StatIds::MAX_HEALTH))));
  }
  void PlayMainRun() {
    const WorldConfiguration& place = *content.worlds->worlds[world].Get();
    const WorldRewardConfiguration& rewards = content.worldRewards->GetRewards(world);
    const int rooms = place.RoomCount();
    const bool isWon = Random::Value() < wonRuns[world](static_cast<float>(Stat(StatIds::MAX_HEALTH)));
    const int room = isWon ? rooms : Random::Range(rooms / 2, rooms);
    Because("wheel", [&] { SpinTheWheel(); });
    Because("rooms", [&] { Give("gold", Gameplay::CalculateGold(rewards, world, room)); });
    CountFights(room);
    Count(QuestType::PlayMainGameMode, 1);
    if (!isWon) return;
    Count(QuestType::KillBosses, 1);
    Because("won runs", [&] { Give(rewards.winResources); });
    Because("boss's treasure", [&] {
      for (const auto& each : place.rooms)
        if (const auto* boss = dynamic_cast<const BossRoomConfiguration*>(each.get())) BreakOpen(*boss);
    });
    if (!won[world]) won[world] = day;
    world = std::min(world + 1, worldCount - 1);
    root->Get<HandProgress>()->world = world;
  }
  void SpinTheWheel() {
    for (const WorldRouletteMultiplier& here : content.wheelMultipliers->multipliers) {
      if (here.WorldNumber != world + 1) continue;
      const BaseWorldRouletteReward& slice = Draw(content.wheel->rewards, &BaseWorldRouletteReward::weight);
      Give(slice.resourceRewards, here.Multiplier);
      Give(slice.gachaRewards, here.Multiplier);
    }
  }
  // What breaks out of him may fall into any slot.
  void BreakOpen(const BossRoomConfiguration& boss) {
    for (int i = 0; i < bosslets; ++i) {
      const Talvero::Commons::ResourceAmount& prize = boss.RewardOf(Random::Range(0, boss.numberOfPlinkoSlots)).reward;
      Give(prize.ResourceId, prize.Amount);
    }
  }

  // As hard as the player's own world, but for weaker blows.
  void PlayChallenge() {
    challengePlayed = true;
    const auto& challenge =
        dynamic_cast<const Events::DailyGameplayEventConfiguration&>(*content.Event("daily_challenge").Configuration);
    const float health = static_cast<float>(Stat(StatIds::MAX_HEALTH)) / challenge.Scaling.DamageScale;
    CountFights(7);
    if (Random::Value() > wonRuns[world](health)) return;
    Count(QuestType::ClearDailyChallenge, 1);
    Because("challenge", [&] {
      Give(challenge.Rewards.ResourceRewards);
      Give(challenge.Rewards.GachaRewards);
      for (const auto& formula : challenge.Rewards.RewardFormulae)
        if (const auto* growing = dynamic_cast<const WorldProgressRewardFormula*>(formula.get()))
          Give(growing->ResourceId, growing->Amount(world));
    });
  }
  void PlayStage() {
    const Events::DeathAlleyStage& next = content.stages->Stages[stage];
    Because("Zovez Iduza", [&] {
      Give("event_pass", -1);
      CountFights(7);
      if (Random::Value() > wonStages[stage](static_cast<float>(Stat(StatIds::MAX_HEALTH)))) return;
      Count(QuestType::ClearDeathAlley, 1);
      Give(next.Rewards.ResourceRewards);
      Give(next.Rewards.GachaRewards);
      ++stage;
    });
  }

  // --- balls: where one falls is chance; on its way it hits small bumpers one and a half times, a large one once

  void PlayBalls() {
    if (!IsOpen("dozovuvi") || Amount("balls") == 0) return;
    Count(QuestType::PlayDozovuvi, 1);
    Because("Dozovuvi", [&] {
      for (int balls = Amount("balls"); balls > 0; --balls) PlayBall();
    });
  }
  void PlayBall() {
    Give("balls", -1);
    const float value = menu->Get<IStatProvider>()->Get<float>(StatIds::CACHINKO_BALL_VALUE);
    const Events::PlinkoTubeConfiguration& tube = Draw(content.board->Tubes, &Events::PlinkoTubeConfiguration::Weight);
    Give(tube.ResourceId, tube.ResourceId == "gold" ? static_cast<int>(value) * tube.Multiplier : tube.Multiplier);
    const auto& bumpers = content.board->SmallBumpers;
    for (const Events::SmallBumperRewardConfiguration& bumper : bumpers)
      if (Random::Value() < 1.5f / static_cast<float>(bumpers.size()) / static_cast<float>(bumper.Hp))
        Give("gold", static_cast<int>(value) * bumper.CashMultiplier);
    const auto& large = content.board->LargeBumpers;
    hits.resize(large.size());
    const int which = Random::Range(0, static_cast<int>(large.size()));
    auto& [table, hit] = hits[which];
    const Events::BumperRewardEntry& entry = large[which].RewardTable[table % large[which].RewardTable.size()];
    if (++hit < entry.Hp) return;
    hit = 0;
    ++table;
    if (entry.ResourceReward) Give(entry.ResourceReward->ResourceId, entry.ResourceReward->Amount);
    if (entry.GachaReward) Give(*entry.GachaReward);
  }

  // --- quests

  void Count(QuestType type, int amount) { root->Get<QuestMessageBus>()->SendProgress(type, amount); }
  template <class TReward>
  void GiveAll(const std::vector<TReward>& claimed) {
    for (const TReward& each : claimed) {
      Give(each.ResourceRewards);
      Give(each.GachaRewards);
    }
  }

  // Each tells whether there was anything to claim.
  bool ClaimCalendar() {
    if (!calendars->AreRewardsClaimable()) return false;
    Because("calendar", [&] { GiveAll(calendars->ClaimRewards("login_calendar")); });
    return true;
  }
  bool Claim() {
    const bool any = quests->AreQuestsActionable() || achievements->IsAnyAchievementClaimable();
    Because("quests", [&] {
      for (const TimedQuestsConfiguration& set : content.quests->TimedQuests) Claim(set.Id);
    });
    Because("achievements", [&] {
      for (const AchievementContext& achievement : achievements->GetAchievements())
        while (achievements->GetAchievement(achievement.Type).State == QuestState::Claimable)
          Give({*achievements->ClaimAchievementReward(achievement.Type)});
    });
    return any;
  }
  void Claim(const std::string& set) {
    for (const TimedQuestProgressContext& task : quests->GetProgress(set))
      if (task.State == QuestState::Claimable) quests->ClaimQuestProgress(set, task.Type);
    GiveAll(quests->ClaimRewards(set));
  }

  // --- spending

  // Whether there was anything to buy or to open.
  bool Spend() {
    bool any = false;
    SpendGems();
    Because("packs", [&] {
      while (Amount("hero_keys") > 0 && PullHero()) any = true;
      while (Amount("talent_keys") > 0 && PullTalent()) any = true;
    });
    Because("heroes", [&] {
      for (const auto& hero : root->Get<PlayerCharacterProvider>()->GetSorted()) {
        if (hero->ConfirmedStars == 0) continue;
        while (heroes->PurchaseCharacterStar(hero->Id) || heroes->PurchaseCharacterLevel(hero->Id)) any = true;
      }
    });
    return any;
  }
  // Each day something else is wished for, and saved for while there are too few.
  void SpendGems() {
    const int wish = day % 7;
    if (wish < 3 && menu->Get<HeroGachaController>()->CanPull()) {
      Buy("hero_keys");
      Buy("hero_key");
    } else if (wish < 5 && menu->Get<TalentGachaController>()->CanPull()) {
      Buy("talent_keys");
      Buy("talent_key");
    } else if (wish == 5 && IsOpen("idle_harvest") && quickHarvested != day) {
      const auto* price =
          dynamic_cast<const Talvero::Commons::CurrencyCost*>(content.harvest->QuickHarvestSettings.Costs.back().get());
      if (Amount("gems") < price->Amount) return;
      quickHarvested = day;
      Because("harvest", [&] {
        Give("gems", -price->Amount);
        QuickHarvest();
      });
    } else if (wish == 6 && IsOpen("zovez_iduza") && Amount("event_pass") == 0) {
      Buy("event_pass", 1);
    }
  }
  void Buy(std::string_view name, int most = 100) {
    const Metagame::Deal& deal = content.deals->Get(name);
    const auto& price = dynamic_cast<const Talvero::Commons::CurrencyCost&>(*deal.DefaultCost());
    Because("shop", [&] {
      for (int i = 0; i < most && Amount(price.ResourceId) >= price.Amount; ++i) {
        Give(price.ResourceId, -price.Amount);
        Give(deal.Rewards);
      }
    });
  }
  bool PullHero() {
    const auto pull = menu->Get<HeroGachaController>()->Pull();
    if (!pull) return false;
    Give("hero_keys", -1);
    Count(QuestType::OpenGacha, 1);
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
    Count(QuestType::OpenGacha, 1);
    talents->AddTalentCount(pull->Id, pull->Amount);
    return true;
  }

  const Documents& content;
  const int runsEachDay;
  const std::shared_ptr<CharacterCollection> catalogue = root->Get<CharacterCollection>();
  const std::shared_ptr<PlayerCharacterRepository> characters = root->Get<PlayerCharacterRepository>();
  const std::shared_ptr<HeroTokenRepository> tokens = root->Get<HeroTokenRepository>();
  const std::shared_ptr<TimedQuestsController> quests = root->Get<TimedQuestsController>();
  const std::shared_ptr<LoginQuestsController> calendars = root->Get<LoginQuestsController>();
  const std::shared_ptr<AchievementController> achievements = root->Get<AchievementController>();
  const std::shared_ptr<IdleHarvestController> harvest = root->Get<IdleHarvestController>();
  const std::shared_ptr<MainMenu::ClubCardsStatusProvider> cards = root->Get<MainMenu::ClubCardsStatusProvider>();
  const std::shared_ptr<CharacterController> heroes = menu->Get<CharacterController>();
  const std::shared_ptr<PlayerTalentController> talents = menu->Get<PlayerTalentController>();
  const char* reason = "start";
  int day = 0, world = 0, stage = 0, quickHarvested = 0;
  bool challengePlayed = false;
  std::vector<std::pair<int, int>> hits;  // of each large bumper: its place in the table, and hits so far
};

// --- many players

struct Sum {
  int players = 0;
  std::array<int64_t, days + 1> health{};
  Ledger ledger;
  std::array<std::vector<int>, worldCount> won;
  double runs = 0, buys = 0, claims = 0, either = 0;
  int emptyDays = 0, idleDays = 0;

  void Add(const SimulatedPlayer& player) {
    ++players;
    for (int day = 1; day <= days; ++day) health[day] += player.health[day];
    for (const auto& [resource, reasons] : player.ledger)
      for (const auto& [reason, amounts] : reasons)
        for (int day = 1; day <= days; ++day) ledger[resource][reason][day] += amounts[day];
    for (int world = 0; world < worldCount; ++world) won[world].push_back(player.won[world] ? player.won[world] : 99);
    runs += player.runs;
    buys += player.runsWithSomethingNew;
    claims += player.runsWithSomethingToClaim;
    either += player.runsWithEither;
    emptyDays += player.emptyDays;
    idleDays += player.idleDays;
  }

  // Of each day, or on average of the week that ends with it.
  double Daily(const std::array<int64_t, days + 1>& amounts, int day) const {
    const int first = day < 7 ? day : day - 6;
    return static_cast<double>(std::accumulate(&amounts[first], &amounts[day] + 1, int64_t{})) / (day - first + 1) /
           players;
  }

  int64_t All(const std::string& resource, const char* reason) const {
    const auto& amounts = ledger.at(resource).at(reason);
    return std::accumulate(amounts.begin(), amounts.end(), int64_t{});
  }

  void Print(const Documents& content) {
    constexpr int shown[] = {1, 3, 7, 14, 30, 60};
    for (const char* resource :
         {"gold", "gems", "hero_keys", "talent_keys", "blueprints", "energy", "balls", "event_pass"}) {
      fmt::print("\n{:18}", resource);
      for (const int day : shown) fmt::print("{:>8}", fmt::format("day {}", day));
      std::array<double, std::size(shown)> all{}, most{};
      for (const bool earned : {true, false})
        for (const auto& [reason, amounts] : ledger[resource]) {
          if ((std::accumulate(amounts.begin(), amounts.end(), int64_t{}) > 0) != earned) continue;
          fmt::print("\n  {:16}", reason);
          for (size_t i = 0; i < std::size(shown); ++i) {
            const double amount = Daily(amounts, shown[i]);
            fmt::print("{:8.{}f}", amount, std::abs(amount) < 1 ? 2 : std::abs(amount) < 10 ? 1 : 0);
            if (amount > 0) all[i] += amount;
            most[i] = std::max(most[i], amount);
          }
        }
      fmt::print("\n  {:16}", "largest part");
      for (size_t i = 0; i < std::size(shown); ++i) fmt::print("{:7.0f}%", 100 * most[i] / std::max(all[i], 0.01));
      fmt::print("\n");
    }
    fmt::print("\nhealth            ");
    for (const int day : shown) fmt::print("{:8}", health[day] / players);
    fmt::print("\nworld won first on day (a tenth of the players, half, nine tenths)\n");
    for (int world = 0; world < worldCount; ++world) {
      auto& when = won[world];
      std::ranges::sort(when);
      fmt::print("  {}: {:3} {:3} {:3}\n", world + 1, when[players / 10], when[players / 2], when[players * 9 / 10]);
    }
    fmt::print("\ngold: world, won run, day away\n");
    for (int world = 1; world < worldCount; ++world) {
      const auto [run, away] = SimulatedPlayer::GoldOfRunAndDay(content, world);
      fmt::print("  {}: {:5.0f} {:5.0f}\n", world + 1, run, away);
    }
    const auto balls = static_cast<double>(-All("balls", "Dozovuvi"));
    fmt::print("\na ball brings\n");
    for (const auto& [resource, reasons] : ledger)
      if (resource != "balls" && reasons.contains("Dozovuvi"))
        fmt::print("  {:12} {:.3f}\n", resource, static_cast<double>(All(resource, "Dozovuvi")) / balls);
    fmt::print(
        "\nAfter {:.0f}% of runs there was something to claim, after {:.0f}% something to buy or open, after {:.0f}% "
        "either.\n",
        100 * claims / runs, 100 * buys / runs, 100 * either / runs);
    fmt::print("Of {} days there were {} with nothing to claim, and {} with nothing but the calendar's gift.\n",
               players * days, emptyDays, idleDays);
  }
};

static void PrintDays(const Documents& content) {
  SimulatedPlayer player(content, 5);
  fmt::print("day world attack health  {:35} talents   gold blueprints  gems  keys  news after runs\n",
             "heroes (level*stars)");
  for (int day = 1; day <= days; ++day) {
    player.PlayADay();
    player.Print();
  }
}

static void PrintIncome(const Documents& content, int runsEachDay) {
  Sum sum;
  for (int i = 1; i <= 100; ++i) {
    Random::Seed(i);
    SimulatedPlayer player(content, runsEachDay);
    for (int day = 1; day <= days; ++day) player.PlayADay();
    sum.Add(player);
  }
  sum.Print(content);
}

}  // namespace Talvero::Ottrel::Commons

constexpr char usage[] = R"(sixty-days [PLAYER]
sixty-days income [RUNS]

sixty-days 17          one player of five runs a day, day by day; each number is another one
sixty-days income 3    what worlds, quests, harvest, club cards and events each bring to a hundred players of three runs
                       a day, and what becomes of it
)";

int main(int count, char** given) {
  using namespace Talvero::Ottrel::Commons;
  const auto arguments = Talvero::ReadArguments(count, given, "([0-9]{1,9}|income( [0-9]{1,3})?)?", usage);
  Engine::Application::StartHeadless();
  if (!arguments.empty() && arguments[0] == "income") {
    PrintIncome({}, arguments.size() > 1 ? std::stoi(arguments[1]) : 3);
  } else {
    if (!arguments.empty()) Engine::Random::Seed(std::stoul(arguments[0]));
    PrintDays({});
  }
  Engine::Application::Close();
}
