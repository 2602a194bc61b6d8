// What towers are built of.
#pragma once

#include <boost/describe/enum.hpp>

namespace Talvero::Ottrel::Commons {

enum class BlockMaterial { Cardboard, Wood, Stone, Ice, Static, Prop, Explosive, Fireworks };
BOOST_DESCRIBE_ENUM(BlockMaterial, Cardboard, Wood, Stone, Ice, Static, Prop, Explosive, Fireworks)

}  // namespace Talvero::Ottrel::Commons
