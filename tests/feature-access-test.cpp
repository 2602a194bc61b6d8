#include <gtest/gtest.h>

#include "commons/Runtime/Bootstrap/data-migration.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "engine/application.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "tests/hand-clock.h"

namespace Talvero::Metagame::Commons {
namespace {

TEST(FeatureAccess, MarksAreSetOnceAndStay) {
  const auto clock = std::make_shared<HandClock>(MakeDate(2026, 12, 23));
  const auto start = [&] {
    return Scope::Build(nullptr, [&](Builder& builder) {
      builder.RegisterInstance(clock);
      Talvero::Commons::JsonBindings::Configure(builder);
      FeatureBindings::Configure(builder);
    });
  };
  const DateTime first = clock->now;
  auto game = start();
  auto features = game->Get<FeatureAccessTracker>();
  EXPECT_FALSE(features->TryGetFirstAccess("shop"));
  features->RecordSeenFtue("shop");
  EXPECT_TRUE(features->HasSeenFtue("shop"));
  EXPECT_FALSE(features->HasAccessedFeature("shop"));
  EXPECT_TRUE(features->HasAccessedFeatureThisSession("shop")) << "any mark counts";
  features->RecordAccessedFeature("shop");
  game->Dispose();

  clock->now += std::chrono::hours(1);
  game = start();
  features = game->Get<FeatureAccessTracker>();
  features->RecordAccessedFeature("shop");
  EXPECT_EQ(features->TryGetFirstAccess("shop")->CreatedAt, first);
  EXPECT_EQ(features->TryGetFirstAccess("shop")->ApplicationVersion, Application::Version());
  EXPECT_FALSE(features->HasAccessedFeatureThisSession("shop")) << "nothing was new";

  const auto old = std::make_shared<FeatureTrackingStatus>();  // some of its marks were moved at an earlier start
  old->Id = "shop";
  for (const char* flag : {"FeatureAccessed", "discount"}) old->Flags.push_back({flag, "1.0.0", first});
  game->Get<FeatureTrackingRepository>()->Create(old);
  const auto migration = game->Get<Talvero::Commons::IDataMigrationStep>();
  migration->MigrateData();
  EXPECT_FALSE(migration->IsNecessary());
  EXPECT_FALSE(features->HasAccessedFeatureThisSession("shop")) << "it was set long ago";
  EXPECT_EQ(features->TryGetFirstAccess("shop")->CreatedAt, first);
  EXPECT_EQ(features->TryGetFeatureFlag("shop", "discount")->CreatedAt, clock->now);
  game->Get<TrackedFeaturesRepository>()->DeleteAll();
  game->Dispose();
}

}  // namespace
}  // namespace Talvero::Metagame::Commons
