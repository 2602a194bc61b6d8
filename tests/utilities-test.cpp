#include "commons/Runtime/Utilities/utility-bindings.h"

#include <gmock/gmock.h>

#include "commons/Runtime/Engine/application-focus.h"
#include "commons/Runtime/Engine/build-information.h"
#include "commons/Runtime/Engine/serializable-time-span.h"
#include "commons/Runtime/Utilities/Fps/frame-rate.h"
#include "commons/Runtime/Utilities/Numerics/random.h"
#include "commons/Runtime/Utilities/Quality/quality-level.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "commons/Runtime/Utilities/loading-timer.h"
#include "commons/Runtime/Utilities/tasks.h"
#include "engine/application.h"
#include "engine/data/preferences.h"
#include "tests/errors.h"
#include "tests/make.h"

namespace Talvero::Commons::inline Utilities {
namespace {

using namespace std::chrono_literals;
using std::chrono::days;

TEST(DurationTexts, ReadWell) {
  struct Case {
    TimeSpan span;
    const char *countdown, *clock, *compact, *inHours;
  };
  for (const Case& expected : {
           Case{0s, "0:00", "00:00:00", "0s", "0s"},
           {-5min, "0:00", "00:00:00", "0s", "0s"},
           {45s + 900ms, "0:45", "00:00:45", "45s", "45s"},
           {10min, "10:00", "00:10:00", "10m", "10m"},
           {59min + 59s, "59:59", "00:59:59", "59m 59s", "59m 59s"},
           {1h + 30s, "01:00:30", "01:00:30", "1h", "1h"},
           {3h + 5min + 7s, "03:05:07", "03:05:07", "3h 5m", "3h 5m"},
           {days(1) + 59min, "1d 0h", "1d 00:59:00", "1d", "24h 59m"},
           {days(2) + 15min, "2d 0h", "2d 00:15:00", "2d", "48h 15m"},
           {days(2) + 3h + 4min + 5s, "2d 3h", "2d 03:04:05", "2d 3h", "51h 4m"},
           {days(3) + 1h, "3d 1h", "3d 01:00:00", "3d 1h", "3d 1h"},
       }) {
    EXPECT_EQ(FormattedTimePrecise(expected.span), expected.countdown);
    EXPECT_EQ(FormattedTimeHms(expected.span), expected.clock);
    EXPECT_EQ(FormattedTime(expected.span, false), expected.compact);
    EXPECT_EQ(FormattedTime(expected.span, true), expected.inHours);
  }
}

TEST(SerializableTimeSpan, IsADuration) {
  SerializableTimeSpan span;
  span.Days = 1;
  span.Minutes = 90;
  EXPECT_EQ(TimeSpan(span), 25h + 30min);
  span = TimeSpan(span);
  EXPECT_EQ(span.Hours, 1);
  EXPECT_EQ(span.Minutes, 30);
}

struct UtilitiesTest : testing::Test {
  const std::shared_ptr<Scope> scope = Scope::Build(nullptr, [](Builder& builder) {
    Preferences::DeleteAll();  // the time that a test before left off at
    UtilityBindings::Configure(builder);
    QualityBindings::Configure(builder);
    GameplayFpsBindings::Configure(builder);
    builder.RegisterInstance(std::make_shared<FPSSamplerSettings>());
  });
  ~UtilitiesTest() { scope->Dispose(); }
};

TEST_F(UtilitiesTest, TellTheTime) {
  const auto clock = scope->Get<IDateTimeProvider>();
  const auto synced = scope->Get<ISyncedDateTimeProvider>();
  const auto serverClock = std::dynamic_pointer_cast<IDateTimeProvider>(synced);
  EXPECT_NE(serverClock, clock);
  EXPECT_EQ(serverClock->UtcNow(), clock->UtcNow());

  synced->Initialize(1000);
  synced->Initialize(2000);  // an error that changes nothing
  Time::BeginFrame(1.5);
  EXPECT_EQ(serverClock->EpochNow(), 1001);

  ScaledTimeProvider fast(1, clock);
  const DateTime start = clock->UtcNow();
  Time::BeginFrame(2);
  EXPECT_EQ(fast.UtcNow(), start + 2s);
  fast.SetScale(3);
  EXPECT_EQ(fast.UtcNow(), start + 6s);
  EXPECT_EQ(UtilityBindings::CreateScaledTimeProvider()->UtcNow(), Time::UtcNow());
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(UtilitiesTest, MeasureLoading) {
  const auto timer = scope->Get<LoadingTimer>();
  const int all = timer->StartTracking();
  Time::BeginFrame(1);
  const int room = timer->StartTracking();
  Time::BeginFrame(0.25);
  EXPECT_FLOAT_EQ(timer->FinishTracking("room", room), 0.25f);
  EXPECT_FLOAT_EQ(timer->FinishTracking("all", all), 1.25f);
  EXPECT_EQ(timer->FinishTracking("all", all), 0);
  EXPECT_THAT(scope->Get<LoadingRecords>()->lines, testing::ElementsAre("room: 0.2500", "all: 1.2500"));
}

TEST_F(UtilitiesTest, ChooseTheQualityByMemory) {
  EXPECT_EQ(EvaluateQualitySettings(4096), QualityLevel::Low);
  EXPECT_EQ(EvaluateQualitySettings(4097), QualityLevel::High);

  const QualityLevel level = scope->Get<IQualitySettingProvider>()->Level();
  const auto controller = scope->Get<QualitySettingsController>();
  EXPECT_EQ(controller->CurrentSettingsName(), NameOf(level));
  controller->ToggleQualitySettings();
  EXPECT_NE(controller->CurrentSettingsName(), NameOf(level));
  controller->ToggleQualitySettings();
  EXPECT_EQ(controller->CurrentSettingsName(), NameOf(level));
}

TEST_F(UtilitiesTest, MeasureTheFrameRate) {
  const auto rate = scope->Get<FPSProvider>();
  const auto sampler = scope->Get<FPSSampler>();
  const auto pass = [](int frames) {
    for (int i = 0; i < frames; ++i) {
      Time::BeginFrame(0.016);
      Scopes::Tick();
    }
  };
  EXPECT_EQ(rate->Current(), 0);
  pass(30);
  EXPECT_EQ(rate->Current(), 65);
  EXPECT_EQ(sampler->SnapShottedAverage(), 0);
  pass(70);
  EXPECT_EQ(rate->Current(), 63);
  EXPECT_EQ(sampler->AccumulatedFps(), 63);
  EXPECT_EQ(sampler->SnapShottedAverage(), 63);
}

struct CountingRate final : virtual Service, IFpsController {
  int GetCurrentFps() const override { return 60; }
  void StepFps() override {}
  void ResetPreferredFrameRate() override { ++resets; }
  int resets = 0;
};

TEST(FrameRate, IsSetAgainWhenThePlayerComesBack) {
  const auto rate = std::make_shared<CountingRate>();
  const auto helper = Make<AndroidApplicationFocusFpsHelper>(rate);
  helper->OnApplicationPause(true);
  Application::Frame();
  helper->OnApplicationPause(false);
  EXPECT_EQ(rate->resets, 0);
  Application::Frame();
  EXPECT_EQ(rate->resets, 1);
}

TEST(BuildInformation, IsANumberThatGrowsWithTheVersion) {
  int major = 0, minor = 0, patch = 0;
  std::sscanf(std::string(Application::Version()).c_str(), "%d.%d.%d", &major, &minor, &patch);
  EXPECT_EQ(BuildInformationProvider::BundleVersion(), fmt::format("{}{:02}{:02}", major, minor, patch));
}

TEST_F(UtilitiesTest, CountActions) {
  const auto tracker = scope->Get<ActionTracker>();
  for (int i = 0; i < 3; ++i) tracker->Track("throw");
  EXPECT_EQ(tracker->Count("throw"), 3);
  EXPECT_EQ(tracker->Count("Throw"), 0);
}

struct Hearer final : virtual Service, IApplicationFocusListener {
  void OnApplicationPause(bool isPaused) override {
    heard += isPaused ? "away " : "back ";
    if (isPaused) throw std::runtime_error("as expected by a test");
  }
  void OnApplicationQuit() override { heard += "quit "; }
  std::string heard;
};

TEST(ApplicationFocus, TellsAllListenersEvenWhenOneFails) {
  const auto root = Scope::Build(nullptr, [](Builder& builder) {
    for (int i = 0; i < 2; ++i) builder.Register<Hearer>();
    builder.Register<ApplicationFocus>();
  });
  Application::paused.Raise();
  Application::resumed.Raise();
  Application::quitting.Raise();
  for (const auto& listener : root->GetAll<Hearer>()) EXPECT_EQ(listener->heard, "away back quit ");
  root->Dispose();
  EXPECT_EQ(TakeErrors(), 2);
}

Task<int> Seven() { co_return 7; }
Task<int> Failing() {
  throw std::runtime_error("no");
  co_return 7;
}

Task<int> Late() {
  co_await Seconds(9);
  co_return 7;
}

TEST(IgnoreErrors, GivesAnEmptyResultInstead) {
  EXPECT_EQ(IgnoreErrors(Seven()).Result(), 7);
  EXPECT_EQ(IgnoreErrors(Failing()).Result(), 0);

  const Task<int> late = Late(), patient = IgnoreErrors(late);
  late.Stop();
  Application::Frame();
  Application::Frame();
  EXPECT_EQ(patient.Result(), 0);
}

}  // namespace
}  // namespace Talvero::Commons::inline Utilities
