/*
 * Keeps the local player's world and furthest room in one record, which is fetched anew for each
 * call. Until there is one, a fresh record stands in, and it is stored only once a room starts or
 * a world is finished. In the last world neither of these changes anything.
 */
#include "game-commons/Runtime/Progress/game-progress.h"

#include "commons/Runtime/Json/json-bindings.h"

namespace Talvero::Ottrel::Commons::inline Progress {

class GameProgressController final : public virtual Service,
                                     public IGameProgressController,
                                     public IMetaProgressProvider {
 public:
  int GetRoomInWorld() const override { return Current()->RoomInWorld; }
  int GetCurrentWorldIndex() const override {
    // With 5 worlds, a stored 7 reads as 4 and a stored -2 as 0.
    return std::min(std::max(Current()->CurrentWorldIndex, 0), worlds->WorldCount() - 1);
  }

  void FinishCurrentWorld() override {
    const auto current = Current();
    if (IsInLastWorld(*current)) return;
    current->CurrentWorldIndex = GetCurrentWorldIndex() + 1;
    // Back below 0, so that StartRoom notes room 0 of the new world.
    current->RoomInWorld = -1;
    progress->Update(current);
  }

  void StartRoom(int room) override {
    const auto current = Current();
    // The room only rises within a world: after room 4, starting 2 or 4 again stores nothing.
    if (IsInLastWorld(*current) || current->RoomInWorld >= room) return;
    current->RoomInWorld = room;
    progress->Update(current);
  }
  int Level() const override { return GetCurrentWorldIndex(); }

 private:
  // A new one before the first room.
  std::shared_ptr<GameProgress> Current() const {
    if (auto current = progress->Get(players->LocalPlayerId())) return current;
    auto fresh = std::make_shared<GameProgress>();
    fresh->Id = players->LocalPlayerId();
    return fresh;
  }

  bool IsInLastWorld(const GameProgress& current) const {
    return current.CurrentWorldIndex >= worlds->WorldCount() - 1;
  }

  Needs<GameProgressRepository> progress;
  Needs<LocalPlayerProvider> players;
  Needs<WorldProvider> worlds;
};

void RootProgressBindings::Configure(Builder& builder) {
  builder.Register<GameProgressController>();
  RegisterPrivateRepository<GameProgressRepository>(builder);
}

REGISTER(GameProgress)

}  // namespace Talvero::Ottrel::Commons::inline Progress
