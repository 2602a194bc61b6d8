// What happens to bodies in a room, told to all who listen. There is one bus for each type of message, and each message
// is delivered before SendMessage returns, to all listeners in the order in which they registered.
//
//   MessageBus<DamageContext>::RegisterListener(*this, [this](const DamageContext& damage) { Apply(damage); });
//   MessageBus<DamageContext>::SendMessage({.Target = this, .BaseDamage = 12});
#pragma once

#include "commons/talvero.h"
#include "engine/event.h"

namespace Talvero::Commons::inline Messages {

template <class TMessage>
class MessageBus {
 public:
  using Listener = std::function<void(const TMessage&)>;

  static void SendMessage(const TMessage& message) { Bus().Raise(message); }
  static void RegisterListener(const Owner& owner, Listener listener) {  // until the owner ends
    Bus().Add(owner, std::move(listener));
  }
  static void UnRegisterListener(const Owner& owner) { Bus().Remove(owner); }
  static void Clear() { Bus().Clear(); }  // takes away all listeners

 private:
  static Event<const TMessage&>& Bus() {
    static Event<const TMessage&> bus;
    return bus;
  }
};

}  // namespace Talvero::Commons::inline Messages
