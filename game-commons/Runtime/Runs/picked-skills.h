// How often each skill was picked in a run, in the order in which they were picked first.
#pragma once

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Runs {

class PickedSkills {
 public:
  using Pick = std::pair<std::string, int>;

  PickedSkills() = default;
  PickedSkills(std::initializer_list<Pick> picks) : picks(picks) {}

  int& operator[](std::string_view skill) {
    Pick* known = FindBy(&Pick::first, skill, picks);
    return known ? known->second : picks.emplace_back(skill, 0).second;
  }
  int CountOf(std::string_view skill) const {
    const Pick* known = FindBy(&Pick::first, skill, picks);
    return known ? known->second : 0;
  }

  auto begin() const { return picks.begin(); }
  auto end() const { return picks.end(); }
  size_t size() const { return picks.size(); }
  void clear() { picks.clear(); }

 private:
  std::vector<Pick> picks;
};

// Stored as a map by skill, which keeps its order.
void Describe(Type& type, PickedSkills*);

}  // namespace Talvero::Ottrel::Commons::inline Runs
