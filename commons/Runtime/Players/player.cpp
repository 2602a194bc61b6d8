#include "commons/Runtime/Players/player.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/PlayerResources/player-resources.h"

namespace Talvero::Commons::inline Players {

// Makes the player at the first start.
class LocalPlayerInitializer final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    if (players->Get()) return;
    auto player = std::make_shared<Player>();
    player->Id = OwnerOfBalances().value_or(Guid::New().ToText());
    players->CreateOrUpdate(player);
  }

 private:
  // When only the player's own file was lost, everything else still names the player.
  std::optional<std::string> OwnerOfBalances() const {
    std::shared_ptr<const PlayerResource> latest;
    for (const auto& repository : balances)
      for (const auto& balance : repository->GetAll())
        if (!latest || balance->Updated > latest->Updated) latest = balance;
    return latest ? std::optional(latest->PlayerId) : std::nullopt;
  }

  Needs<IPlayerRepository> players;
  NeedsAll<PlayerResourceRepository> balances;  // none where nothing is owned
};

void PlayerBindings::Configure(Builder& builder) {
  Persistence::RegisterPrivateRepository<LocalPlayerRepository>(builder);
  builder.Register<LocalPlayerProvider>();
  builder.Register<LocalPlayerInitializer>();
}

REGISTER(Player)

}  // namespace Talvero::Commons::inline Players
