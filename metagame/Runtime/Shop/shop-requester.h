// The one way to the shop, from everywhere in the game:
//
//   if (co_await shop->RequestShopAsync({.EntryPoint = "revive", .ResourceRequirement = "gems"})) Revive();
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::inline Shop {

struct ShopRequest {
  std::string EntryPoint;           // where the player came from, for the makers
  std::string ResourceRequirement;  // what he is short of: the shop opens where that is sold
  bool CloseOnConsume = false;      // leaves once he has bought something, unless he came right from the menu
  std::string CustomShopAddress;    // of a template other than the usual one
  std::string CustomName;           // by which the makers know it; empty: "shop"
  bool HideGachas = false;
};

struct IInAppShopRequester {
  // Opens the shop, or turns the one that is open to what is asked for. Whether anything was bought.
  virtual Task<bool> RequestShopAsync(ShopRequest request) = 0;
};

}  // namespace Talvero::Metagame::inline Shop
