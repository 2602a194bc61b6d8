// Some devices' stores only tell what a player owns for good when he asks for it. There he has a button for that.
#pragma once

#include "commons/Runtime/Persistence/synced-key-value-store.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/InApp/purchase-restorer.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Metagame::inline Purchasing {

// Gives back a game without adverts, which may have come with something else than its own product.
class PurchaseRestoreHandler final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;

 private:
  void GiveBack();

  Needs<IPurchaseRestorer> restorer;
  Needs<ISyncedKeyValueStore> syncedKeys;
  Needs<ResourceSettings> resources;
  Needs<PlayerResourceHandler> balances;
};

}  // namespace Talvero::Metagame::inline Purchasing
