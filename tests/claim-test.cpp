// Rewards on their way into purses, on the gallery's page for them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/scene-scope.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

namespace Talvero::Metagame::Commons {
namespace {

using namespace Talvero::Commons;

struct ClaimTest : testing::Test {
  ClaimTest() {
    Application::Close();
    Files::SetData(folder);
    Application::StartHeadless();
    Scenes::Load("Gallery");
    Frames(2);
    scope = Find<SceneScope>()->GetScope();
    balances = scope->Get<IPlayerResourceHandler>();
    Clone(Assets::NeedTemplate("reward-icon"), &*Find<Talvero::UI::UiRoot>()->WindowRoot)
        .Add<RewardAnchor>()
        .resourceId = "gold";
  }
  ~ClaimTest() override {
    scope = nullptr;
    balances = nullptr;
    Application::Close();
    Files::SetData(before);
    std::filesystem::remove_all(folder);
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Application::Frame();
  }
  static ResourceReward Some(const char* resource, int amount) {
    ResourceReward reward;
    reward.ResourceId = resource;
    reward.Amount = amount;
    return reward;
  }
  int Amount(const char* id) const {
    const auto balance = balances->GetPlayerResource(id);
    return balance ? balance->Amount : 0;
  }

  const std::filesystem::path before = Files::Data(), folder = before / "claim-test";
  const int errors = Log::ErrorCount();
  std::shared_ptr<Scope> scope;
  std::shared_ptr<IPlayerResourceHandler> balances;
};

TEST_F(ClaimTest, EverythingIsOwnedAtOnceAndSeenLater) {
  const int gold = Amount("gold");
  TimedReward energy;
  energy.AffectedResources = {"energy"};
  energy.DurationInSeconds = 60;
  GachaReward bag;
  bag.TableId = "lucky_bag";
  bag.Pulls = 2;
  const Time::Factor pause(0);
  const auto claim =
      scope->Get<RewardClaimer>()->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50), Some("no_ads", 1)},
                                                      .TimedRewards = {energy},
                                                      .GachaRewards = {bag},
                                                      .TapToClaim = true});
  EXPECT_EQ(Amount("gold"), gold + 50);
  EXPECT_EQ(Amount("no_ads"), 1);
  EXPECT_TRUE(scope->Get<IInfinitePlayerResourceHandler>()->IsInfinite("energy"));
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold);
  Frames(300);
  EXPECT_FALSE(claim.IsDone());
  for (const Ref<Button>& button : FindAll<Button>())
    if (button->object->name == "Shade") button->clicked.Raise();
  Frames(30);
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold) << "it is still on its way";
  Frames(200);
  EXPECT_TRUE(claim.IsDone());
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold + 50);
  EXPECT_TRUE(scope->Get<IPendingReceipts>()->Receipts().empty());
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(ClaimTest, WhatCannotBeGivenWholeIsNotGivenAtAll) {
  const auto claimer = scope->Get<RewardClaimer>();
  const int gold = Amount("gold");
  GachaReward bag;
  bag.TableId = "no_bag";
  bag.Pulls = 1;
  EXPECT_ANY_THROW(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50)}, .GachaRewards = {bag}}).Result());
  EXPECT_ANY_THROW(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50), Some("moons", 1)}}).Result());
  EXPECT_ANY_THROW(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50)}, .TimedRewards = {{}}}).Result());
  EXPECT_EQ(Amount("gold"), gold);
  EXPECT_TRUE(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("no_ads", 1)}}).IsDone()) << "nothing to be shown";
}

}  // namespace
}  // namespace Talvero::Metagame::Commons
