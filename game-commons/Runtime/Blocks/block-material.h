// What towers are built of.
#pragma once

#include <boost/describe/enum.hpp>

namespace Talvero::Ottrel::Commons {

BOOST_DEFINE_ENUM_CLASS(BlockMaterial, Cardboard, Wood, Stone, Ice, Static, Prop, Explosive, Fireworks)

// It breaks into pieces and may be turned into another material.
constexpr bool IsOrdinary(BlockMaterial material) { return material <= BlockMaterial::Ice; }

}  // namespace Talvero::Ottrel::Commons
