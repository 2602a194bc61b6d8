// What frames a room: the hand of heroes, the tiers that score fills, the pause, and the first room's lesson.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/files.h"
#include "engine/input.h"
#include "engine/recording.h"
#include "engine/time.h"
#include "engine/window.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Decks/UI/deck-presenter.h"
#include "gameplay/Runtime/Decks/deck-controller.h"
#include "gameplay/Runtime/Ftue/tutorial.h"
#include "gameplay/Runtime/Runs/UI/pip-trail.h"
#include "gameplay/Runtime/Score/UI/score-display.h"
#include "gameplay/Runtime/Score/xp-tiers.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/Runtime/UI/room-announcement.h"
#include "tests/in-a-room.h"
#include "tests/machine-player.h"
#include "tests/make.h"
#include "tests/own-data.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using testing::ElementsAre;

// --- who flies next

struct DeckTest : testing::Test {
  static void Throw(DeckController& deck, const std::shared_ptr<ActiveRun>& run) {
    const std::string hero = deck.SelectedCard()->CharacterId;
    for (Card& card : run->Deck.Cards) card.RemainingCooldown = std::max(card.RemainingCooldown - 1, 0);
    const_cast<Card*>(deck.SelectedCard())->RemainingCooldown = 2;
    deck.DiscardSelected();
    deck.OnCharacterThrown(hero);
  }
  const std::shared_ptr<ActiveRun> run = std::make_shared<ActiveRun>();
  const std::shared_ptr<DarazLoadingQueue> loading = std::make_shared<DarazLoadingQueue>();
};

TEST_F(DeckTest, SomebodyAlwaysFliesNext) {
  run->Deck.Cards = {{"a"}, {"b"}, {"c"}};
  const auto deck = Make<DeckController>(run, loading);
  std::string flown;
  for (int i = 0; i < 7; ++i) {
    deck->SelectNextAvailable();
    ASSERT_TRUE(deck->SelectedCard());
    flown += deck->SelectedCard()->CharacterId;
    Throw(*deck, run);
  }
  EXPECT_EQ(flown, "cbacbac");

  run->Deck.Cards = {{"a", 3}, {"b", 2}, {"c", 2}};
  deck->SelectNextAvailable();  // no hero has rested: of those with the shortest rest left, the one thrown last
  EXPECT_EQ(deck->SelectedCard()->CharacterId, "c");
  loading->Clear();
  deck->Select(run->Deck.Cards[0]);
  EXPECT_EQ(deck->SelectedCard()->CharacterId, "c") << "who rests can't be chosen";
  EXPECT_FALSE(loading->Any());
}

// --- tiers

TEST(XpTierTest, CountsWithinEachTier) {
  const auto score = std::make_shared<RoomScoreContext>();
  score->RecommendedAttackPower = 100;
  const auto settings = std::make_shared<XpScoreSettings>();
  settings->baseXpLevels = {10, 30};
  const auto tiers = Make<XpTierEvaluator>(score, settings);
  const auto at = [&](int64_t collected) {
    const XpTier tier = tiers->GetTierInfo(collected);
    return std::tuple(tier.Index, tier.Progress, tier.Target);
  };
  EXPECT_EQ(at(0), std::tuple(0, 0, 1000));
  EXPECT_EQ(at(999), std::tuple(0, 999, 1000));
  EXPECT_EQ(at(1000), std::tuple(1, 0, 2000));
  EXPECT_EQ(at(2999), std::tuple(1, 1999, 2000));
  EXPECT_EQ(at(3000), std::tuple(-1, 0, 0));
}

// The score of a room that was won, in a room to try things in.
struct RoomScoreTest : InARoom {
  static RoomScoreContext Collect(const char* where, int64_t score) {
    Enter(where);
    RoomScoreContext& collected = The<RoomScoreContext>();
    collected.CollectedScore = collected.CollectedXpScore = score;
    The<RoomScoreCollector>().Collect();
    Frames(60);
    return collected;
  }
  static size_t SkillPoints() { return The<ActiveRun>().SkillPoints.size(); }
};

TEST_F(RoomScoreTest, FillsOneTierAtMostAndNearsTheBoss) {
  EXPECT_EQ(Collect("1 2", 300).CollectedXpScore, 300);
  EXPECT_EQ(SkillPoints(), 0u);
  const RoomScoreContext full = Collect("1 2", 1'000'000);
  EXPECT_EQ(full.CollectedXpScore, 55 * full.RecommendedAttackPower) << "the rest is lost";
  EXPECT_EQ(SkillPoints(), 1u);
  const RoomScoreContext boss = Collect("1 8", 2'000);
  EXPECT_GT(boss.BossProgressCollected, 0);
  EXPECT_EQ(boss.CollectedXpScore, 55 * boss.RecommendedAttackPower - 1) << "the next room completes the tier";
  EXPECT_EQ(SkillPoints(), 0u);
}

// --- what frames the room

struct FrameOfRoomTest : InARoom {
  // One more of what the room has, to be filled anew.
  static std::shared_ptr<UI::Presenter> Show(std::string_view view) {
    return The<UiFactory>().Fill(Clone(Assets::Component<View>(view), Find<UiRoot>()->OverlayRoot.TryGet()));
  }
};

TEST_F(FrameOfRoomTest, TheScoreFadesWherePursesHang) {
  Enter("1 2");
  const auto opacity = [] { return The<RoomScorePresenter>().view->object->Get<CanvasGroup>()->alpha; };
  const struct : Owner {
  } shop;
  The<DynamicResourceWidgets>().AddRequest(shop, {"gems"});
  Frames(2);
  EXPECT_GT(opacity(), 0) << "not at once";
  Frames(20);
  EXPECT_EQ(opacity(), 0);
}

// The largest whole number that a float tells from the next one is 16,777,216.
TEST_F(FrameOfRoomTest, AHugeScoreIsCountedToTheEnd) {
  Enter("1 2");
  RoomScorePresenter& score = The<RoomScorePresenter>();
  score.ShowBonus(StatIds::WOOD_SCORE_MULTIPLIER, 16'777'217);
  EXPECT_TRUE(score.IsVisualising());
  Frames(60 * 10);
  EXPECT_FALSE(score.IsVisualising());
}

TEST_F(FrameOfRoomTest, TheScoreIsMultipliedByTheAttackPowerOfNow) {
  Enter("1 2");
  const Ref<Text> multiplier = The<RoomScorePresenter>().view->Part("AttackPower").Get<Text>();
  const std::string before = multiplier->text;
  The<SkillSelector>().OnSkillSelected(*The<SkillCollectionProvider>().Get().Find("increase_attack_power"));
  Frames(2);
  EXPECT_NE(multiplier->text, before);
  EXPECT_EQ(multiplier->text, fmt::format("x{}", The<IStatProvider>().Get<int>(StatIds::ATTACK_POWER)));
}

TEST_F(FrameOfRoomTest, ABarTellsExactlyWhatIsMissing) {
  Enter("1 2");
  const auto bar = Show("room-bar");
  const Ref<Text> points = bar->view->Part("Points").Get<Text>();
  const int64_t tier = 55 * The<RoomScoreContext>().RecommendedAttackPower;
  for (int64_t& score = The<ActiveRun>().XpScore = 0; score < tier; ++score) {
    bar->Prepare();
    ASSERT_EQ(points->text, std::to_string(tier - score) + " hp");
  }
}

TEST_F(FrameOfRoomTest, WhoeverFliesNextLiesInTheHand) {
  Enter("1 5");
  Frames(90);  // it is dealt
  The<RoomStats>().ShotsFired = 1;
  for (Card& card : The<ActiveRun>().Deck.Cards) card.RemainingCooldown = 2;
  The<DeckController>().DiscardSelected();
  The<DeckPresenter>().SelectNextAvailableCard();
  Frames(90);
  EXPECT_EQ(The<DeckPresenter>().view->Part("Slots").GetAllInChildren<View>().size(), 1u) << "though nobody has rested";
}

// Rooms that only give something have no number, and the launcher stands in the place of the present one's.
TEST_F(FrameOfRoomTest, AMapShowsTheRoomsAround) {
  Enter("1 1");
  const auto range = std::make_shared<RoomRangeConfiguration>();
  range->numberOfRooms = 3;
  auto& rooms = The<WorldConfiguration>().rooms;
  const auto before = std::exchange(
      rooms, {range, std::make_shared<RewardRoomConfiguration>(), range, std::make_shared<BossRoomConfiguration>()});
  The<ActiveRun>().TotalRoomCount = 8;
  const auto map = Show("run-progress-bar");
  const struct {
    int room;
    const char* numbers;
    bool crown;  // the boss is still far away
  } cases[] = {{0, "@ 2 3", true}, {1, "1 @ 3 -", true}, {4, "3 - @ 5 6", true}, {6, "- 4 5 @ -", false}};
  for (const auto& each : cases) {
    The<ActiveRun>().CurrentRoomIndex = each.room;
    map->Prepare();
    std::string numbers;
    for (const SceneObject* pip : map->view->Part("Trail").Children())
      if (pip->name != "small-pip-line") {
        const SceneObject* number = pip->Child("Number");
        const std::string text = number ? number->Get<Text>()->text : "-";
        numbers += (numbers.empty() ? "" : " ") + (text.empty() ? "@" : text);
      }
    EXPECT_EQ(numbers, each.numbers);
    EXPECT_EQ(map->view->Part("BigBoss").ActiveSelf(), each.crown) << each.room;
  }

  const Ref<PipTrail> trail = map->view->Part("Trail").Get<PipTrail>();
  trail->AdjustOpacityForPips(1);
  std::string seen;
  for (const SceneObject* each : trail->pipContainer->Children()) {
    const Ref<CanvasGroup> group = each->Get<CanvasGroup>();
    seen += group && group->alpha < 1 ? '.' : '#';
  }
  EXPECT_EQ(seen, "...######") << "what lies behind is pale";
  rooms = before;
}

struct BannerTest : InARoom {
  static std::string Banner() {
    for (const SceneObject* banner : The<RoomAnnouncementPresenter>().view->object->Children())
      if (banner->ActiveSelf()) return banner->name + ": " + banner->GetInChildren<Text>()->text;
    return "";
  }
};

TEST_F(BannerTest, SaysWhenItBeginsButNotToBeginners) {
  for (const auto& [room, banner] : {std::pair("1 2", ""), {"1 3", "RoomStart: Go!"}, {"2 1", "RoomStart: Go!"}}) {
    Enter(room);
    EXPECT_EQ(Banner(), banner) << room;
  }
}

TEST_F(BannerTest, SaysHowWellItWasDone) {
  const struct {
    int throws, used;
    float damage;
    const char* banner;
  } cases[] = {{2, 1, 0, "OneShot: Strike!"},
               {1, 1, 0, "OneShot: Spare!"},
               {2, 2, 0, "TwoShot: Spare!"},
               {2, 2, 3, "RoomEnded: Nice Try!"}};
  for (const auto& each : cases) {
    Enter("2 2");
    const size_t found = The<ActiveRun>().AccumulatedRewards.size();
    The<RoomAnnouncementPresenter>().HideAnnouncement(RoomAnnouncementType::RoomStart);
    The<RoomContext>().NumberOfAttempts = each.throws;
    The<RoomStats>().ShotsFired = each.used;
    The<RoomStats>().TotalDamage = each.damage;
    for (const Ref<Enemy>& enemy : std::vector(The<RoomEnemyContext>().Enemies)) Destroy(*enemy->object);
    for (int i = 0; i < 600 && Banner().empty(); ++i) Application::Frame();
    EXPECT_EQ(Banner(), each.banner);
    EXPECT_EQ(The<ActiveRun>().AccumulatedRewards.size() > found, each.used < each.throws) << "only a strike pays";
  }
}

// --- a new player's first run

// Recorded fingers play as long as the rooms are the same for everybody. Then a machine player goes on.
struct FirstRun : OwnData {
  FirstRun() {
    Application::StartHeadless();
    Scenes::Load("Start");
  }
  static void Play(const Files::Path& recording) {
    Recording player(recording);
    const double begin = Time::UnscaledNow();
    while (!player.IsOver()) {
      player.Play(Time::UnscaledNow() - begin);
      Application::Frame();
    }
  }
  static bool KnowsHowToPlay() {
    return The<Metagame::Commons::FeatureAccessTracker>().HasSeenFtue("allow_second_character");
  }
  static void Point(PointerChange change, Vec2 place) {
    Input::Point(change, place * Window::Size());
    Wait(0.1f);
  }
  static void Wait(float seconds) {
    for (; seconds > 0; seconds -= Time::FixedDelta) Application::Frame(Time::FixedDelta);
  }
};
struct FirstRunTest : FirstRun, testing::TestWithParam<const char*> {};
struct FirstRoomTest : FirstRun, testing::Test {};

TEST_F(FirstRoomTest, LeadsTheFinger) {
  constexpr Vec2 Press{0.3f, 0.6f}, Weak{0.26f, 0.61f}, Full{0.1f, 0.65f};
  Wait(3);
  const auto& cards = The<ActiveRun>().Deck.Cards;
  EXPECT_EQ(std::ranges::count_if(cards, [](const Card& card) { return card.RemainingCooldown == 0; }), 1);
  EXPECT_TRUE(The<HudVisibilityContext>().IsCovered) << "it is told what to do";

  const Ref<TutorialZone> zone = Find<TutorialZone>();
  SceneObject& target = *zone->targetIndicator;
  target.SetParent(nullptr);  // it may stand anywhere
  const auto shown = [&] { return std::pair(zone->wrongAim->IsActive(), zone->rightAim->IsActive()); };
  Point(PointerChange::Down, Press);
  EXPECT_FALSE(The<HudVisibilityContext>().IsCovered);
  EXPECT_EQ(shown(), std::pair(false, false));
  Point(PointerChange::Move, Weak);
  EXPECT_EQ(shown(), std::pair(true, false));
  Point(PointerChange::Up, Weak);
  EXPECT_EQ(The<RoomStats>().ShotsFired, 0);

  Point(PointerChange::Down, Press);
  Point(PointerChange::Move, Full);
  EXPECT_EQ(shown(), std::pair(false, true));
  Point(PointerChange::Up, Full);
  EXPECT_EQ(The<RoomStats>().ShotsFired, 1);
  Point(PointerChange::Down, Press);  // too early
  Point(PointerChange::Up, Press);
  EXPECT_EQ(The<InFlightCharacterQueue>().First()->SkillActivationCount, 0);
  Wait(1);
  EXPECT_EQ(The<GameplayStateHandler>().State(), GameplayState::Paused) << "now, and as long as it takes";
  Point(PointerChange::Down, Press);
  Point(PointerChange::Up, Press);
  EXPECT_EQ(The<GameplayStateHandler>().State(), GameplayState::Active);
  EXPECT_FALSE(zone->object->IsActive() || target.IsActive());
}

// It has touched something on the way, and its power is about to go off by itself.
TEST_F(FirstRoomTest, StopsAHeroWhosePowerIsArmed) {
  Wait(3);
  Point(PointerChange::Down, {0.3f, 0.6f});
  Point(PointerChange::Move, {0.1f, 0.65f});
  Point(PointerChange::Up, {0.1f, 0.65f});
  const Ref<Character> hero = The<InFlightCharacterQueue>().First()->Character;
  The<InFlightCharacterQueue>().Clear();
  The<DelayedAbilityTriggerQueue>().Create(
      {.Caster = hero, .Effects = std::make_shared<const std::vector<AbilityEffect>>(), .Delay = 100});
  Wait(1.1f);
  EXPECT_EQ(The<GameplayStateHandler>().State(), GameplayState::Paused);
  Point(PointerChange::Down, {0.5f, 0.5f});
  Point(PointerChange::Up, {0.5f, 0.5f});
  Wait(0.1f);
  EXPECT_FALSE(The<DelayedAbilityTriggerQueue>().Any());
}

TEST_P(FirstRunTest, TeachesTheGame) {
  Play(Files::Content().parent_path() / "tests/recordings" / GetParam());
  EXPECT_EQ(The<ActiveRun>().CurrentRoomIndex, 1);
  constexpr int MostRuns = 3;
  for (uint32_t run = 1; run <= MostRuns && !KnowsHowToPlay(); ++run)
    EXPECT_EQ(MachinePlayer(Strength::Fair, run).PlayRun().problem, "");
  EXPECT_TRUE(KnowsHowToPlay());
}

// The second one does everything wrong: taps beside everything, leaves and stays, pulls the other way, waits for
// minutes.
INSTANTIATE_TEST_SUITE_P(, FirstRunTest, testing::Values("new-player.jsonl", "confused-player.jsonl"));

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
