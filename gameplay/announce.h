// What a room's scope holds is announced where it is written, at the end of its source:
//
//   ROOM_SYSTEMS(DarazFireSystem)                when it acts is written in gameplay-scope.cpp
//   ROOM_SERVICES(AimChecker, AimController)     made when a system of the scene needs them, or a view
//   ROOM_CONTEXTS(DarazContext)                  plain data that they share
//   ROOM_QUEUE(DarazShootQueue, 2)               what systems hand to each other, with room for so many at once
#pragma once

#include <map>

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"

namespace Talvero::Ottrel::Gameplay {

namespace Announced {

using Bind = Registration& (*)(Builder& builder);
using BindQueue = void (*)(Builder& builder, const std::vector<std::shared_ptr<IContextCollection>>& before);

// By name, so that the order is the same in every build.
std::map<std::string, Bind>& Systems();
std::map<std::string, Bind>& Services();
std::map<std::string, BindQueue>& Queues();

template <class T>
void Add(std::map<std::string, Bind>& all, Bind bind) {
  if (!all.emplace(SimpleNameOf(typeid(T)), bind).second)
    throw std::logic_error("two classes are announced as " + SimpleNameOf(typeid(T)));
}

template <class... T>
bool AddSystems() {
  (Add<T>(Systems(), BindGameplaySystem<T>), ...);
  return true;
}

template <class... T>
bool AddServices() {
  (Add<T>(Services(), [](Builder& builder) -> Registration& { return builder.Register<T>().WhenNeeded(); }), ...);
  return true;
}

template <class... T>
bool AddContexts() {
  (Add<T>(Services(),
          [](Builder& builder) -> Registration& { return builder.RegisterInstance(std::make_shared<T>()); }),
   ...);
  return true;
}

// A queue is made when a system or service of the scene needs it. It belongs to the run: the next room gets it as it
// is.
template <class TQueue, int size>
bool AddQueue() {
  return Queues()
      .emplace(typeid(TQueue).name(),
               [](Builder& builder, const auto& before) {
                 for (const auto& queue : before)
                   if (auto same = std::dynamic_pointer_cast<TQueue>(queue)) {
                     builder.RegisterInstance(same);
                     return;
                   }
                 builder.RegisterFactory([](Scope&) { return std::make_shared<TQueue>(size); });
               })
      .second;
}

}  // namespace Announced

#define ROOM_ANNOUNCEMENT_NAME_(number) announced##number
#define ROOM_ANNOUNCEMENT_(number) [[maybe_unused]] static const bool ROOM_ANNOUNCEMENT_NAME_(number)
#define ROOM_SYSTEMS(...) ROOM_ANNOUNCEMENT_(__COUNTER__) = Announced::AddSystems<__VA_ARGS__>();
#define ROOM_SERVICES(...) ROOM_ANNOUNCEMENT_(__COUNTER__) = Announced::AddServices<__VA_ARGS__>();
#define ROOM_CONTEXTS(...) ROOM_ANNOUNCEMENT_(__COUNTER__) = Announced::AddContexts<__VA_ARGS__>();
#define ROOM_QUEUE(...) ROOM_ANNOUNCEMENT_(__COUNTER__) = Announced::AddQueue<__VA_ARGS__>();

}  // namespace Talvero::Ottrel::Gameplay
