// A game that only buys and sells, on an empty screen. The test gives it the device's store and the adverts.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame {

// What prices, balances and deals need, but for the store and the adverts.
void InstallEconomy(Builder& builder);

// As after a start of the game: everything comes from its files.
std::shared_ptr<Scope> OpenMarket(std::vector<Instance> outside);

// What a player does in a shop: whether he has got the thing.
Task<bool> BuyAsync(std::shared_ptr<Scope> game, std::string item);
void TapRewards();   // that are shown to him
void TapAdButton();  // if it is there

}  // namespace Talvero::Metagame
