#include "game-commons/Runtime/Progress/game-progress.h"

#include "commons/Runtime/Json/json-bindings.h"

namespace Talvero::Ottrel::Commons::inline Progress {

std::shared_ptr<GameProgress> GameProgressController::Current() const {
  if (auto current = progress->Get(players->LocalPlayerId())) return current;
  auto fresh = std::make_shared<GameProgress>();
  fresh->Id = players->LocalPlayerId();
  return fresh;
}

bool GameProgressController::IsInLastWorld(const GameProgress& current) const {
  return current.CurrentWorldIndex >= worlds->WorldCount() - 1;
}

int GameProgressController::GetCurrentWorldIndex() const {
  return std::min(std::max(Current()->CurrentWorldIndex, 0), worlds->WorldCount() - 1);
}

void GameProgressController::FinishCurrentWorld() {
  const auto current = Current();
  if (IsInLastWorld(*current)) return;
  current->CurrentWorldIndex = GetCurrentWorldIndex() + 1;
  current->RoomInWorld = -1;
  progress->Update(current);
}

void GameProgressController::StartRoom(int room) {
  const auto current = Current();
  if (IsInLastWorld(*current) || current->RoomInWorld >= room) return;
  current->RoomInWorld = room;
  progress->Update(current);
}

void RootProgressBindings::Configure(Builder& builder) {
  builder.Register<GameProgressController>();
  RegisterPrivateRepository<GameProgressRepository>(builder);
}

REGISTER(GameProgress)

}  // namespace Talvero::Ottrel::Commons::inline Progress
