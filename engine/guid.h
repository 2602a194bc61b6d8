// Ids that never meet another one: stored as "1b4e28ba-2fa1-41d2-883f-0016d3cca427".
#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/data/types.h"

namespace Engine {

struct Guid {
  uint64_t high = 0, low = 0;  // all zero: none

  static Guid New();
  std::string ToText() const;
  auto operator<=>(const Guid&) const = default;
};

template <>
struct TextForm<Guid> {
  static std::string Write(const Guid& id) { return id.ToText(); }
  static Guid Read(std::string_view text);
};

}  // namespace Engine
