// What the makers hear of a new player's first steps.
#include <gmock/gmock.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/preferences.h"
#include "gameplay/Runtime/Ftue/step-reports.h"
#include "main-menu/Runtime/Ftue/menu-reports.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using testing::ElementsAre;
using Reason = FtueDispatchReason;

static auto InPlace(int number) {
  return [number](const std::string& name) { return fmt::format(fmt::runtime(name), number); };
}

struct FirstStepsTest : testing::Test {
  FirstStepsTest() {
    Preferences::DeleteAll();
    news->On<FtueStep>().Add(
        *steps, [this](const FtueStep& step) { heard.push_back(fmt::format("{} {}", step.Number, step.Description)); });
    run->RunType = RunType::Main;
    run->CurrentRoomIndex = 1;
    world->rooms = {room};
    room->numberOfRooms = 3;
    room->ftueConfiguration.dispatches = {{Reason::LevelStarted, "second_{0}"}, {Reason::SkillSelected, "ignored"}};
    world->ftueDispatches = {{Reason::RunEnded, "the_end"}};
  }
  ~FirstStepsTest() override {
    features->DeleteAll();
    Preferences::DeleteAll();
  }

  template <class TRoom>
  std::shared_ptr<GameplayFtueAnalyticsHandler> In(std::shared_ptr<TRoom> where) const {
    return Make<GameplayFtueAnalyticsHandler>(news, steps, run, world, std::shared_ptr<IRoomConfiguration>(where),
                                              tracker);
  }

  const std::shared_ptr<Scope> marks = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Talvero::Commons::SystemDateTimeProvider>();
    Talvero::Commons::JsonBindings::Configure(builder);
    Metagame::Commons::FeatureBindings::Configure(builder);
  });
  const std::shared_ptr<Metagame::Commons::FeatureAccessTracker> tracker =
      marks->Get<Metagame::Commons::FeatureAccessTracker>();
  const std::shared_ptr<Metagame::Commons::TrackedFeaturesRepository> features =
      marks->Get<Metagame::Commons::TrackedFeaturesRepository>();
  const std::shared_ptr<News> news = std::make_shared<News>();
  std::vector<std::string> heard;
  const std::shared_ptr<FtueStepProvider> steps = std::make_shared<FtueStepProvider>();
  const std::shared_ptr<ActiveRun> run = std::make_shared<ActiveRun>();
  const std::shared_ptr<WorldConfiguration> world = std::make_shared<WorldConfiguration>();
  const std::shared_ptr<RoomRangeConfiguration> room = std::make_shared<RoomRangeConfiguration>();
};

TEST_F(FirstStepsTest, StepsAreCountedAndNamed) {
  const auto reports = In(room);
  reports->SendStep(Reason::LevelStarted);
  reports->SendStep(Reason::TutorialZonePopupShown);  // this room doesn't report it
  reports->SendStep(Reason::SkillSelected, InPlace(5));
  reports->SendStep(Reason::LevelFinished);
  reports->SendShot();
  reports->SendShot();
  EXPECT_THAT(heard,
              ElementsAre("1 second_2", "2 skill_5_picked", "3 room_2_finished", "-1 ftue_shot_1", "-1 ftue_shot_2"));
  EXPECT_EQ(Preferences::GetInt("skills_selected"), 2) << "the next one";
}

TEST_F(FirstStepsTest, RoomsThatOnlyGiveReportOnlySkills) {
  const auto gift = std::make_shared<RewardRoomConfiguration>();
  In(gift)->SendStep(Reason::SkillsPresented, InPlace(1));  // it teaches nothing
  gift->ftueConfiguration.dispatches = {{Reason::SkillsPresented, ""}};
  const auto reports = In(gift);
  reports->SendStep(Reason::LevelStarted);
  reports->SendStep(Reason::SkillsPresented, InPlace(1));
  EXPECT_THAT(heard, ElementsAre("1 skill_1_shown"));
}

TEST_F(FirstStepsTest, WhoeverKnowsTheGameIsLeftAlone) {
  const auto reports = In(room);
  tracker->RecordSeenFtue("allow_second_character");
  reports->SendStep(Reason::LevelFinished);
  reports->SendStep(Reason::EnemyAttack);
  EXPECT_THAT(heard, ElementsAre("1 tomatoes_attack"));

  reports->SendRunEnd();
  reports->SendRunEnd();
  reports->SendStep(Reason::EnemyAttack);
  EXPECT_THAT(heard, ElementsAre("1 tomatoes_attack", "2 the_end"));
}

TEST_F(FirstStepsTest, OtherRunsAreNobodysBusiness) {
  run->RunType = RunType::GameplayEvent;
  const auto reports = In(room);
  reports->SendStep(Reason::EnemyAttack);
  reports->SendShot();
  reports->SendRunEnd();
  EXPECT_TRUE(heard.empty());
  EXPECT_TRUE(tracker->HasSeenFtue("retry_ftue_completed")) << "the first run is over all the same";
}

TEST_F(FirstStepsTest, TheMenuReportsWhatIsCollectedUntilTheFirstWorldIsWon) {
  const auto reports = Make<MainMenu::MetaFtueAnalyticsHandler>(news, steps, tracker);
  reports->SendStep(Reason::HeroCollected);
  reports->SendStep(Reason::RunEnded);  // that is no business of the menu
  reports->SendStep(Reason::TalentCollected, [](const std::string& name) { return "early_" + name; });
  tracker->RecordSeenFtue("gameplay_ftue_completed");
  reports->SendStep(Reason::HeroCollected);
  EXPECT_THAT(heard, ElementsAre("1 hero_claimed", "2 early_talent_claimed"));
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
