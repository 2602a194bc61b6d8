#include "game-commons/Runtime/GameFeatures/game-features.h"

namespace Talvero::Ottrel::Commons::inline GameFeatures {

GameFeatureController::State GameFeatureController::GetState(std::string_view featureId) const {
  int unlocksAtWorld = 1;
  for (const GameFeatureUnlock& unlock : settings->FeatureUnlocks()) {
    if (unlock.Id != featureId) continue;
    unlocksAtWorld = unlock.UnlocksAtWorld;
    const int world = progress->GetCurrentWorldIndex() + 1;
    if (world < unlocksAtWorld)
      return {world < unlock.VisibleFromWorld ? GameFeatureState::Hidden : GameFeatureState::Locked, unlocksAtWorld};
    break;
  }
  for (const auto& handler : handlers) {
    if (!handler->CanHandleFeature(featureId)) continue;
    handler->OnFeatureActivated(featureId);
    break;
  }
  return {GameFeatureState::Unlocked, unlocksAtWorld};
}

REGISTER(GameFeatureUnlock)
REGISTER(IGameFeature)
REGISTER(FeatureGateConfiguration)

}  // namespace Talvero::Ottrel::Commons::inline GameFeatures
