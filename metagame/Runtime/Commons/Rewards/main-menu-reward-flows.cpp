#include "metagame/Runtime/Commons/Rewards/main-menu-reward-flows.h"

namespace Talvero::Metagame::Commons::inline Rewards {

using Receipts = std::vector<std::shared_ptr<const TransactionReceipt>>;
using Icons = std::shared_ptr<RewardEmissionTask>;

static Task<> SpawnAsync(std::shared_ptr<RewardEmissions> emissions, Icons icons, int amount) {
  *icons = co_await emissions->SpawnEmissions(icons->Id, amount, {});
}

// The purse counts all of it with the first icon, and without a purse on the screen at once.
static Task<> CollectAsync(std::shared_ptr<RewardEmissions> emissions, Icons icons,
                           std::shared_ptr<PendingReceipts> pending, Receipts won) {
  const auto confirm = [pending, won] {
    for (const auto& receipt : won) pending->Confirm(receipt);
  };
  co_await emissions->CollectEmissions(std::move(*icons), confirm);
  confirm();
}

std::vector<MainMenuRewardFlow> GoldRewardFlowProvider::GetFlows(const std::vector<std::string>& payloads) {
  Receipts won;
  for (const std::string& payload : payloads) pending->TryGetReceipts(Id(), won, payload);
  if (won.empty()) return {};
  int amount = 0;
  for (const auto& receipt : won) amount += receipt->Delta();
  const auto icons = std::make_shared<RewardEmissionTask>(RewardEmissionTask{Id(), {}});
  const std::shared_ptr<RewardEmissions> flying = emissions;
  const std::shared_ptr<PendingReceipts> receipts = pending;
  return {{Id(), MainMenuRewardFlowType::Spawn, [=] { return SpawnAsync(flying, icons, amount); }},
          {Id(), MainMenuRewardFlowType::Collect, [=] { return CollectAsync(flying, icons, receipts, won); }}};
}

}  // namespace Talvero::Metagame::Commons::inline Rewards
