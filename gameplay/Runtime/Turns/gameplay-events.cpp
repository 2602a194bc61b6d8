#include "gameplay/Runtime/Turns/gameplay-events.h"

namespace Talvero::Ottrel::Gameplay {

void GameplayEventListenerBase::OnGameplayEvent(GameplayEvent event, const std::string& context) {
  switch (event) {
    case GameplayEvent::RoomStart:
      return OnRoomStartInternal();
    case GameplayEvent::Throw:
      return OnCharacterThrowInternal(context);
    case GameplayEvent::CardDraw:
      return OnCardDrawInternal();
  }
  throw std::out_of_range(fmt::format("event: {}", static_cast<int>(event)));
}

}  // namespace Talvero::Ottrel::Gameplay
