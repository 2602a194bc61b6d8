// Looking things up in lists:
//
//   if (IsIn(hero.id, picked)) ...
//   const Deal* deal = FindBy(&Deal::DealId, dealId, deals);
#pragma once

#include <algorithm>

namespace Engine {

template <class Thing, class List>
bool IsIn(const Thing& thing, const List& list) {
  return std::find(std::begin(list), std::end(list), thing) != std::end(list);
}

// The first one whose member is this; nullptr when there is none.
template <class T, class Member, class Wanted, class List>
auto* FindBy(Member T::*member, const Wanted& wanted, List& list) {
  const auto found =
      std::find_if(std::begin(list), std::end(list), [&](const T& each) { return each.*member == wanted; });
  return found == std::end(list) ? nullptr : &*found;
}

}  // namespace Engine
