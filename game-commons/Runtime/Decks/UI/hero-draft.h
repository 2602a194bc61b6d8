// The screen on which the player puts together the deck of a run: one of a few heroes at a time. When the player leaves
// it, no run begins: the flow that waits for the deck is dropped.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Commons::inline Decks {

// News of the draft. Drafts count from 1.
struct HeroesPresented {
  std::vector<std::string> Draft;
  int DraftNumber = 0;
  std::vector<std::string> Selected;  // before
};
struct HeroSelected {
  std::string Hero;
  std::vector<std::string> Draft;
  int DraftNumber = 0;
  std::vector<std::string> Selected;  // with this one
};

// For each scene in which runs begin.
struct DeckBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Decks
