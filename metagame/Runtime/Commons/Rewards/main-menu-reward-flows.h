// What was won elsewhere and still waits to be seen comes home in the main menu, in steps: a screen may show something
// between them.
#pragma once

#include "commons/Runtime/PlayerResources/receipts.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

namespace Talvero::Metagame::Commons::inline Rewards {

enum class MainMenuRewardFlowType { Spawn, Collect, Focus };

struct MainMenuRewardFlow {
  std::string Id;  // of the resource
  MainMenuRewardFlowType FlowType;
  std::function<Task<>()> Executor;  // shows this step
};

struct IMainMenuRewardFlowProvider {
  virtual const std::string& Id() const = 0;
  virtual bool CanSkipFlow() const = 0;
  // For the receipts with these payloads; an empty one stands for all. Nothing when none are pending.
  virtual std::vector<MainMenuRewardFlow> GetFlows(const std::vector<std::string>& payloads) = 0;
};

class GoldRewardFlowProvider final : public virtual Service, public IMainMenuRewardFlowProvider {
 public:
  const std::string& Id() const override { return resources->goldResourceId; }
  bool CanSkipFlow() const override { return true; }
  std::vector<MainMenuRewardFlow> GetFlows(const std::vector<std::string>& payloads) override;

 private:
  Needs<ResourceSettings> resources;
  Needs<PendingReceipts> pending;
  Needs<RewardEmissions> emissions;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
