#include "game-commons/Runtime/Quests/quest-bindings.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Quests/achievements.h"
#include "game-commons/Runtime/Quests/login-quests.h"
#include "game-commons/Runtime/Quests/quest-mapping.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// Counts what the player earns or spends.
class ResourceQuestsHandler final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    balances->PlayerResourceUpdated.Add(*this, [this](const PlayerResourceUpdate& change) {
      if (const auto type = mapping->TryGetQuestForResourceChange(change.ResourceId, change.Delta))
        quests->SendProgress(*type, std::abs(change.Delta));
    });
  }

 private:
  Needs<PlayerResourceHandler> balances;
  Needs<QuestToIdMapping> mapping;
  Needs<QuestMessageBus> quests;
};

class ShopQuestsPurchaseListener final : public virtual Service, public IPurchaseCompletedListener {
 public:
  void OnPurchaseCompleted(const ShopItemConfig& item, const ConsumePurchaseContext&) override {
    if (Brings(item, resources->ballsResourceId)) quests->SendProgress(QuestType::GetDozovuviBalls, 1);
    if (Brings(item, resources->energyResourceId)) quests->SendProgress(QuestType::BuyEnergy, 1);
    if (item.UsesRealMoney()) quests->SendProgress(QuestType::BuyInShop, 1);
  }

 private:
  static bool Brings(const ShopItemConfig& item, std::string_view resource) {
    return std::ranges::any_of(item.ResourceRewards, [&](auto& reward) { return reward.ResourceId == resource; });
  }
  Needs<ResourceSettings> resources;
  Needs<QuestMessageBus> quests;
};

void RootQuestBindings::Configure(Builder& builder) {
  builder.Register<ResourceQuestsHandler>();
  builder.Register<QuestsFromNews>();
  RegisterJsonConfig<TimedQuestSettings>(builder);
  RegisterJsonConfig<LoginQuestsSettings>(builder);
  RegisterJsonConfig<AchievementSettings>(builder);
  builder.Register<QuestMessageBus>();
  builder.Register<TimedQuestsController>();
  builder.Register<ShopQuestsPurchaseListener>();
  builder.Register<LoginQuestsController>();
  builder.Register<AchievementController>();
  RegisterPrivateRepository<TimedQuestsProgressRepository>(builder);
  RegisterPrivateRepository<LoginQuestsProgressRepository>(builder);
  RegisterPrivateRepository<AchievementProgressRepository>(builder);
}

}  // namespace Talvero::Ottrel::Commons::inline Quests
