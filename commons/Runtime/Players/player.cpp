#include "commons/Runtime/Players/player.h"

#include "commons/Runtime/Json/json-bindings.h"

namespace Talvero::Commons::inline Players {

void LocalPlayerInitializer::Initialize() {
  if (players->Get()) return;
  auto player = std::make_shared<Player>();
  player->Id = Guid::New().ToText();
  DateTime latest{};
  for (const auto& stored : balances)
    for (const auto& balance : stored->GetAll())
      if (std::exchange(latest, std::max(latest, balance->Updated)) <= balance->Updated) player->Id = balance->PlayerId;
  players->CreateOrUpdate(player);
}

void PlayerBindings::Configure(Builder& builder) {
  Persistence::RegisterPrivateRepository<LocalPlayerRepository>(builder);
  builder.Register<LocalPlayerProvider>();
  builder.Register<LocalPlayerInitializer>();
}

REGISTER(Player)

}  // namespace Talvero::Commons::inline Players
