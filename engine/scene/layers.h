// Up to 32 named layers, listed in content/layers.json: who meets whom, who is asked about, what a camera sees.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// A set of layers. Authored files list their names: ["Blocks", "Enemies"].
struct LayerMask {
  uint32_t bits = 0;

  static constexpr LayerMask Of(int layer) { return {1u << layer}; }
  constexpr bool Has(int layer) const { return bits >> (layer & 31) & 1; }
  constexpr LayerMask operator|(LayerMask other) const { return {bits | other.bits}; }
  constexpr LayerMask operator&(LayerMask other) const { return {bits & other.bits}; }
  constexpr LayerMask operator~() const { return {~bits}; }
  bool operator==(const LayerMask&) const = default;
};
constexpr LayerMask AllLayers{~0u};

namespace Layers {

int Find(std::string_view name);  // fails for a name that isn't in layers.json
const std::string& Name(int layer);
LayerMask Mask(std::initializer_list<std::string_view> names);
std::vector<std::string> Names(LayerMask mask);

LayerMask MetBy(int layer);  // and they meet it

}  // namespace Layers
}  // namespace Engine
