// How the game's prices are paid: with resources, adverts, real money or nothing.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::Commons::inline Costs {

struct MetaCostBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::Commons::inline Costs
