// The one player of this device. Everything stored for a player goes by the id.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"

namespace Talvero::Commons::inline Players {

class Player : public Persistence::StringIdEntityBase {
 public:
  DESCRIBE(Player, (Persistence::StringIdEntityBase))
};
using IPlayerRepository = Persistence::IUniqueRepository<std::string, Player>;
using LocalPlayerRepository = Persistence::UniqueJsonFileRepository<std::string, Player>;

class LocalPlayerProvider final : public virtual Service {
 public:
  const std::string& LocalPlayerId() const {
    if (const auto player = Get()) return player->Id;
    throw std::logic_error("There is no player yet");
  }
  std::shared_ptr<Player> Get() const { return players->Get(); }  // nullptr until the services have initialized

 private:
  Needs<IPlayerRepository> players;
};

struct PlayerBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline Players
