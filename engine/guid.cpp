#include "engine/guid.h"

#include <fmt/core.h>

#include <charconv>
#include <random>
#include <stdexcept>

namespace Engine {

// Unlike other chance it can't be seeded: a game that is played once more in the same folder needs new ids.
static uint64_t RandomBits() {
  static std::random_device device;
  const uint64_t high = device();
  return high << 32 | device();
}

// Six bits are fixed: they tell that the others are random.
Guid Guid::New() { return {(RandomBits() & ~0xf000ull) | 0x4000, RandomBits() >> 2 | 1ull << 63}; }

std::string Guid::ToText() const {
  return fmt::format("{:08x}-{:04x}-{:04x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xffff, high & 0xffff, low >> 48,
                     low & 0xffff'ffff'ffff);
}

Guid TextForm<Guid>::Read(std::string_view text) {
  std::string digits(text);
  for (int dash : {23, 18, 13, 8})
    if (text.size() == 36 && text[dash] == '-') digits.erase(dash, 1);
  Guid id;
  auto read = [](const char* from, uint64_t& half) {
    return std::from_chars(from, from + 16, half, 16).ptr == from + 16;
  };
  if (digits.size() == 32 && read(digits.data(), id.high) && read(digits.data() + 16, id.low)) return id;
  throw std::invalid_argument(fmt::format("\"{}\" is no id like 1b4e28ba-2fa1-41d2-883f-0016d3cca427", text));
}

}  // namespace Engine
