// What the player is reminded of once he has left, and when.
#include <gmock/gmock.h>

#include "commons/Runtime/Notifications/notifications.h"
#include "engine/data/preferences.h"
#include "game-commons/Runtime/Idle/idle-harvest.h"
#include "main-menu/Runtime/ClubCards/club-cards.h"
#include "platform/notifications.h"
#include "tests/in-the-menu.h"

namespace Talvero::Ottrel::MainMenu {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

struct RemindersTest : InTheMenu {
  RemindersTest() { OpenMenu(); }
  static DateTime Now() { return The<IDateTimeProvider>().UtcNow(); }
  static void Leave() { Application::paused.Raise(); }
  static void Return() { Application::resumed.Raise(); }
  // Their titles, and after how many whole minutes they come.
  static std::vector<std::pair<std::string, int>> Planned() {
    std::vector<std::pair<std::string, int>> planned;
    for (const LocalNotification& one : The<Platform::LoggedNotifications>().scheduled)
      planned.emplace_back(one.Title, std::chrono::round<std::chrono::minutes>(one.DispatchTimeUtc - Now()).count());
    return planned;
  }
  static void BeatAWorld() {
    The<IGameProgressController>().FinishCurrentWorld();
    The<GameFeatureController>().GetState("idle_harvest");
  }
};

constexpr const char *full = "Full of energy!", *world = "The slimes are laughing", *cart = "The cart is full!",
                     *gems = "Gems for you!";

TEST_F(RemindersTest, ComeWhenThereIsSomethingToDo) {
  EXPECT_THAT(Planned(), IsEmpty());
  Leave();
  EXPECT_THAT(Planned(), ElementsAre(Pair(world, 24 * 60)));
  Return();
  EXPECT_THAT(Planned(), IsEmpty());

  SetEnergy(27);
  BeatAWorld();
  The<IdleHarvestRepository>().Get()->LastHarvestTime -= 59h;
  Leave();
  Application::quitting.Raise();
  EXPECT_THAT(Planned(), ElementsAre(Pair(full, 30), Pair(cart, 60))) << "once, though he left and then quit";
  Return();

  SetEnergy(30);
  The<IdleHarvestRepository>().Get()->LastHarvestTime -= 2h;
  const auto claim = std::make_shared<DailyGemsHistory>();
  claim->Id = "friends_card";
  claim->LastClaimed = Now();
  The<DailyGemsHistoryRepository>().Create(claim);
  Leave();
  EXPECT_THAT(Planned(), ElementsAre(Pair(gems, 12 * 60))) << "what is there already needs no reminder";
}

TEST_F(RemindersTest, ComeByTheClockThatThePlayerLooksAt) {
  Application::Close();
  Preferences::SetInt("GameTime", Preferences::GetInt("DeviceTime") + 600);  // he has set it back by ten hours
  StartGame();
  Leave();
  const auto& planned = The<Platform::LoggedNotifications>().scheduled;
  ASSERT_EQ(planned.size(), 1u);
  EXPECT_EQ(std::chrono::round<std::chrono::hours>(planned[0].DispatchTimeUtc - The<SystemDateTimeProvider>().UtcNow()),
            24h);
}

TEST_F(RemindersTest, ComeAsTheirCategorySays) {
  Leave();
  EXPECT_EQ(The<Platform::LoggedNotifications>().scheduled.at(0).Channel.Id(), "reminders");
  Return();
  NotificationImportance& importance = The<NotificationDescriptions>().channels.at(0).importance;
  const NotificationImportance before = std::exchange(importance, NotificationImportance::None);
  Leave();
  EXPECT_THAT(Planned(), IsEmpty());
  importance = before;
}

TEST_F(RemindersTest, AreForThePlayerToSwitchOff) {
  NotificationsController& reminders = The<NotificationsController>();
  EXPECT_TRUE(reminders.Enabled());
  EXPECT_FALSE(reminders.CanAsk());
  reminders.SetNotificationsEnabledAsync(false);
  Leave();
  EXPECT_THAT(Planned(), IsEmpty());
  Return();
  StartGame();
  EXPECT_FALSE(The<NotificationsController>().Enabled());
  The<NotificationsController>().SetNotificationsEnabledAsync(true);
  Leave();
  EXPECT_THAT(Planned(), ElementsAre(Pair(world, 24 * 60))) << "also from the second start on, when nobody is asked";
}

}  // namespace
}  // namespace Talvero::Ottrel::MainMenu
