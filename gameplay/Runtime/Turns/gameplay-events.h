// The few moments of a room that many services act on. Each of them is an IGameplayEventListener.
#pragma once

#include "engine/container.h"
#include "game-commons/Runtime/Modifiers/modifier.h"

namespace Talvero::Ottrel::Gameplay {

struct IGameplayEventListener {
  virtual void OnGameplayEvent(GameplayEvent event, const std::string& context) = 0;  // a throw: the hero's id
};

// Lets a listener override only what it cares for.
class GameplayEventListenerBase : public virtual Service, public IGameplayEventListener {
 public:
  void OnGameplayEvent(GameplayEvent event, const std::string& context) override;

 protected:
  virtual void OnCardDrawInternal() {}
  virtual void OnRoomStartInternal() {}
  virtual void OnCharacterThrowInternal(const std::string& characterId) {}
};

}  // namespace Talvero::Ottrel::Gameplay
