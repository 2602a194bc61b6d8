// What towers are built of.
#pragma once

#include <boost/describe/enum.hpp>

namespace Talvero::Ottrel::Commons {

enum class BlockMaterial { Cardboard, Wood, Stone, Ice, Static, Prop, Explosive, Fireworks };
BOOST_DESCRIBE_ENUM(BlockMaterial, Cardboard, Wood, Stone, Ice, Static, Prop, Explosive, Fireworks)

// It breaks into pieces and may be turned into another material.
constexpr bool IsOrdinary(BlockMaterial material) { return material <= BlockMaterial::Ice; }

}  // namespace Talvero::Ottrel::Commons
