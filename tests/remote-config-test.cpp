#include "commons/Runtime/RemoteConfigs/remote-config.h"

#include <gtest/gtest.h>

#include "tests/errors.h"

namespace Talvero::Commons {
namespace {

TEST(RemoteConfigs, HoldTheLastValueThatCanBeRead) {
  const auto offline = std::make_shared<AbTestConfig>();
  offline->TestId = "offline";
  AbTestConfigProvider provider(offline, std::make_shared<ConfiguredJsonSerializer>());
  int changes = 0;
  provider.OnConfigChanged().Set(provider, [&] { ++changes; });
  EXPECT_EQ(provider.Get(), offline);

  const struct {
    const char* key;
    const char* text;
    RemoteConfigSource source;
    const char* wanted;
    int changes, errors;
  } deliveries[] = {
      {"AdConfig", R"({"TestId":"other"})", RemoteConfigSource::Remote, "offline", 0, 0},
      {"AbTestConfig", R"({"TestId":"a"})", RemoteConfigSource::Default, "offline", 0, 0},
      {"AbTestConfig", R"({"TestId":"a"})", RemoteConfigSource::Remote, "a", 1, 0},
      {"AbTestConfig", R"({"TestId":"offline"})", RemoteConfigSource::Default, "a", 1, 0},
      {"AbTestConfig", "", RemoteConfigSource::Static, "a", 1, 0},
      {"AbTestConfig", R"({"TestId":)", RemoteConfigSource::Remote, "a", 1, 1},
      // Text from outside doesn't choose what is made of it.
      {"AbTestConfig", R"({"$type":"Engine.Sprite, engine"})", RemoteConfigSource::Remote, "a", 1, 1},
      {"AbTestConfig", R"({"TestId":"b","new":[1]})", RemoteConfigSource::Remote, "b", 2, 0},
  };
  for (const auto& delivery : deliveries) {
    provider.OnRemoteConfigUpdated(delivery.key, {delivery.text, delivery.source});
    EXPECT_EQ(provider.Get()->TestId, delivery.wanted) << delivery.text;
    EXPECT_EQ(changes, delivery.changes) << delivery.text;
    EXPECT_EQ(TakeErrors(), delivery.errors) << delivery.text;
  }
}

}  // namespace
}  // namespace Talvero::Commons
