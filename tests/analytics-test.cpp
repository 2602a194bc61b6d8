// What analytics are told, and how.
#include <gmock/gmock.h>

#include <fstream>

#include "commons/Runtime/Analytics/cloud-analytics.h"
#include "commons/Runtime/Bootstrap/loading-steps.h"
#include "commons/Runtime/CrashReports/crash-report-controller.h"
#include "commons/Runtime/Notifications/notifications.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "game-commons/Runtime/Analytics/analytics-context.h"
#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Decks/UI/hero-draft.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "gameplay/Runtime/Analytics/skill-codes.h"
#include "metagame/Runtime/Ads/ad-service.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "platform/analytics-log.h"
#include "tests/errors.h"
#include "tests/in-the-menu.h"
#include "tests/make.h"

namespace Talvero::Ottrel {
namespace {

using namespace Talvero::Ottrel::Commons;
using Metagame::AdEvent;
using Metagame::AdNews;
using Metagame::AdNotice;
using Metagame::PlacementType;
using Metagame::Commons::RewardReceived;
using testing::ElementsAre;

// --- from news to events

struct AnalyticsTest : InTheMenu {
  // The new lines of the log: "event key=value key=value". What is known of every player is left out.
  std::vector<std::string> Events() {
    std::vector<std::string> events;
    std::ifstream log(folder / "analytics.jsonl");
    int line = 0;
    for (std::string text; std::getline(log, text);) {
      if (line++ < read) continue;
      const Json entry = Json::Parse(text);
      std::string event = entry["event"].AsText();
      for (const Json::Member& one : entry["parameters"].AsObject())
        if (!known.contains(one.name)) event += " " + one.name + "=" + one.value.AsText();
      events.push_back(event);
    }
    read = line;
    return events;
  }
  template <class TNews>
  std::vector<std::string> Tell(const TNews& told) {
    Events();
    The<News>().Tell(told);
    return Events();
  }

  const std::set<std::string, std::less<>> known{"first_purchase_date",
                                                 "money_spent",
                                                 "num_purchase",
                                                 "game_version",
                                                 "energy",
                                                 "inventory_coins",
                                                 "inventory_core_currencies",
                                                 "inventory_shards",
                                                 "inventory_beans",
                                                 "inventory_event_currencies",
                                                 "heroes",
                                                 "player_stats"};
  int read = 0;
};

TEST_F(AnalyticsTest, NewsAreEvents) {
  OpenMenu();
  EXPECT_THAT(Events(), testing::Contains("fbapi_initialized success=True"));

  EXPECT_THAT(Tell(FtueStep{-3, "shot"}), ElementsAre("ftue_step step_number=-99 step_details=shot"));
  EXPECT_THAT(Tell(HeroesPresented{{"watermelon", "blowfish"}, 1, {}}),
              ElementsAre("heroes_presented draft_number=1 heroes_presented={\"hero_1\":\"WLR\",\"hero_2\":\"BRT\"} "
                          "heroes_selected={}"));
  EXPECT_THAT(Tell(HeroUpgraded{"avocado", 4, 5, 10, "bun_bean", 7}),
              ElementsAre("hero_upgrade hero=avocado lvl=5 cost=7 currency=bun_bean atk_gain=5 hp_gain=10"))
      << "a hero without a code goes by its id, and the level counts from 1";
  EXPECT_THAT(Tell(HeroUnlocked{"carrot"}), ElementsAre("hero_unlock hero=PET"));
  EXPECT_THAT(Tell(TalentLearned{"strong-arm", 1}),
              ElementsAre("talent_unlock talent_id=strong-arm talent_value=Heroes hit harder: +1 attack"));
  EXPECT_THAT(
      Tell(TalentLearned{"strong-arm", 3}),
      ElementsAre("talent_upgrad talent_id=strong-arm talent_level=3 talent_value=Heroes hit harder: +4 attack"));
  EXPECT_THAT(Tell(RewardReceived{"hero_gacha", "WLR", 3}),
              ElementsAre("reward_claimed reward_source=hero_gacha reward=WLR reward_amount=3"));
  EXPECT_THAT(Tell(QuestClaimed{"DailyQuests", 10}),
              ElementsAre("task_claimed task_type=daily_quests amount_received=10"));
  EXPECT_THAT(Tell(CurrencyChange{"bun_shard", "Spent", 5, "hero_level_BUN", "", ""}),
              ElementsAre("currency_change currency_type=BUN change_type=Spent change_amount=5 context=hero_level_BUN "
                          "transaction_id= event_id="));
  EXPECT_THAT(Tell(NotificationsGranted{true}), ElementsAre("notifications_popup_presented granted=True"));
  EXPECT_THAT(Tell(TermsPopupPresented{}), ElementsAre("terms_popup_presented"));
  EXPECT_THAT(Tell(LoginComplete{false, 1.5f}),
              ElementsAre("sng_login sng_attr_success=False", "session_started load_time=1.5000 environment=release"));
}

TEST_F(AnalyticsTest, HearOfTheFirstMomentsToo) {
  std::filesystem::create_directories(folder);
  StartGame();
  const std::vector<std::string> events = Events();
  std::string steps;
  for (const std::string& event : events)
    if (event.starts_with("loading_step") && event.ends_with("phase=end"))
      steps += event.substr(event.find("step=")) + "\n";
  EXPECT_EQ(steps,
            "step=wait_for_ads_to_initialize phase=end\nstep=terms_acceptance phase=end\n"
            "step=establish_notification_permissions phase=end\nstep=data_migration_preload_step phase=end\n"
            "step=graphic_state_warmup_loading_step phase=end\nstep=vfx_graph_preloader phase=end\n"
            "step=poolable_vfx_loader phase=end\n");
  for (const char* event : {"loading_step", "session_started", "run_started"})
    EXPECT_THAT(events, testing::Contains(testing::StartsWith(event)));
}

TEST_F(AnalyticsTest, MoneyIsToldAsItWasPaid) {
  OpenMenu();
  InAppPurchaseSucceeded purchase{{.EntryPoint = "shop",
                                   .IsFirstPurchase = true,
                                   .ReferencePriceUsd = 1.99f,
                                   .Currency = "EUR",
                                   .Price = 2.2,
                                   .ProductId = "gems",
                                   .Category = "gems",
                                   .StoreTransactionId = "t1"}};
  EXPECT_THAT(Tell(purchase),
              ElementsAre("iap_purchase currency=EUR amount=2.20 amount_usd=1.99 product_id=gems entry_point=shop "
                          "is_first_purchase=True transaction_status=Confirmed product_type=gems",
                          "purchase transaction=t1 product=gems restore=False"));
  purchase.IsRestore = true;
  EXPECT_THAT(Tell(purchase), ElementsAre("purchase transaction=t1 product=gems restore=True"));
  EXPECT_THAT(Tell(InAppPurchaseFailed{}), ElementsAre());

  const AdNotice paid{.What = AdEvent::RevenuePaid, .PlacementId = "revive", .Network = "zorvex", .Revenue = 0.0123};
  EXPECT_THAT(
      Tell(AdNews{paid, PlacementType::Rewarded}),
      ElementsAre("AdImpression currency=USD placement_id=revive network=zorvex ad_format=Rewarded value=0.0123",
                  "ad_impression ad_platform=trial_ads ad_source=zorvex ad_unit_name=revive ad_format=Rewarded "
                  "value=0.01 currency=USD",
                  "ad revenue platform=zorvex currency=USD revenue=0.0123", "ad_paid ad_paid_amount=0.0123"));
  EXPECT_THAT(Tell(AdNews{{.What = AdEvent::Loaded, .PlacementId = "revive"}, PlacementType::Rewarded}),
              ElementsAre("ad_loaded_event ad_placement_id=revive ad_network=unknown"));
}

// --- the way out

struct CloudStub final : virtual Service, ICloudAnalytics, ILocalIdProvider {
  std::string Get() override { return "me"; }
  void Delete() override {}
  void SetUserId(std::string_view id) override { heard.push_back("user " + std::string(id)); }
  void SetCollectionEnabled(bool) override {}
  void LogEvent(std::string_view eventId, const EventParameters&) override {
    if (eventId == "bad") throw std::runtime_error("no network");
    heard.push_back(std::string(eventId));
  }
  Task<int64_t> GetSessionIdAsync() override { co_return 1; }
  std::vector<std::string> heard;
};

TEST(CloudAnalyticsTest, EventsWaitForTheStart) {
  const auto cloud = std::make_shared<CloudStub>();
  const auto sink = Make<CloudAnalyticsController>(cloud);
  for (int i = 1; i <= 21; ++i) sink->SendEvent(i == 1 ? " first " : i == 21 ? "one too many" : "bad", {});
  EXPECT_THAT(cloud->heard, ElementsAre());
  sink->OnCloudServicesInitialized();
  sink->SendEvent("bad", {});
  EXPECT_THAT(cloud->heard, ElementsAre("user me", "first", "fbapi_initialized"));
}

struct Keys final : virtual Service, ICrashReportKeySetter {
  void SetKey(std::string_view key, std::string_view value) override { set[std::string(key)] = value; }
  std::map<std::string, std::string> set;
};

TEST(CloudAnalyticsTest, CrashReportsKnowTheSession) {
  const auto cloud = std::make_shared<CloudStub>();
  const auto keys = std::make_shared<Keys>();
  Make<CrashReportController>(cloud, Make<CloudAnalyticsController>(cloud), keys)->OnCloudServicesInitialized();
  const std::map<std::string, std::string> wanted{
      {"user_id", "me"}, {"environment", "release"}, {"start_session_id", "1"}};
  EXPECT_EQ(keys->set, wanted);
}

TEST(AnalyticsLogTest, StaysSmallAndBearsAnyFolder) {
  const OwnData data;
  Platform::AnalyticsLog log;
  log.SetCollectionEnabled(true);
  log.LogEvent("lost", {});  // there is no such folder
  std::filesystem::create_directories(data.folder);
  for (int i = 0; i < 30; ++i) log.LogEvent("big", {{"text", std::string(100'000, 'x')}});
  uintmax_t bytes = 0;
  for (const auto& file : std::filesystem::directory_iterator(data.folder)) bytes += file.file_size();
  EXPECT_GT(bytes, Platform::AnalyticsLog::MostBytes);
  EXPECT_LT(bytes, 2 * Platform::AnalyticsLog::MostBytes + 300'000);
}

// --- what is remembered of a run

TEST(AnalyticsContextTest, GoesOnWhereItsLevelWasLeft) {
  const auto open = [] {
    return Make<GameplayAnalyticsContextProvider>(std::make_shared<News>(), Make<SystemDateTimeProvider>());
  };
  Preferences::DeleteAll();
  EXPECT_EQ(open()->OnGameplayStarted(0, "Main").Attempts, 1);
  const auto contexts = open();
  GameplayAnalyticsContext& context = contexts->OnGameplayStarted(0, "Main");
  EXPECT_EQ(context.Attempts, 2);
  context.RunScore = 70;
  context.LevelInfo.bn = 3;
  contexts->OnRoomStarted();
  EXPECT_EQ(context.LevelInfo.bn, -1);
  contexts->OnGameplayEnded();

  const GameplayAnalyticsContext& resumed = open()->OnGameplayResumed(0, "Main");
  EXPECT_EQ(resumed.Attempts, 2);
  EXPECT_EQ(resumed.RunScore, 70);
  EXPECT_EQ(resumed.StartTime, context.StartTime);
  EXPECT_EQ(open()->OnGameplayStarted(1, "Main").Attempts, 1) << "another world";

  Preferences::SetText("ANALYTICS_CONTEXT_Main", "{nonsense");
  EXPECT_EQ(open()->OnGameplayStarted(1, "Main").Attempts, 1);
  EXPECT_EQ(TakeErrors(), 1);
  Preferences::DeleteAll();
}

TEST(AnalyticsNamesTest, HeroesAndSkillsHaveCodes) {
  EXPECT_EQ(HeroCurrencyAnalyticsName("shard_bun"), "BUN");
  EXPECT_EQ(HeroCurrencyAnalyticsName("gold"), "gold");
  EXPECT_EQ(Gameplay::SkillAnalyticsName("watermelon_bigger_range"), "AA");
  EXPECT_EQ(Gameplay::SkillAnalyticsName("revive"), "CD");
  EXPECT_EQ(Gameplay::SkillAnalyticsName("brand_new"), "brand_new");
}

}  // namespace
}  // namespace Talvero::Ottrel
