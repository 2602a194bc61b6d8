// A player buys whatever there is, as fast as he can, while the store and the adverts answer late, twice, wrongly or
// not at all, and the game is killed again and again. In the end he must own exactly what he paid for.
#pragma once

#include "engine/data/files.h"

namespace Talvero::Metagame {

struct StormReport {
  int purchases = 0;  // that were paid for, with anything
  int kills = 0;
  std::vector<std::string> faults;  // what the store's book, the records and the balances disagree about
};
StormReport PlayPurchaseStorm(const Engine::Files::Path& folder, int purchases, int seed);

}  // namespace Talvero::Metagame
