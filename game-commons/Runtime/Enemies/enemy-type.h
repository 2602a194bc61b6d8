#pragma once

#include <boost/describe/enum.hpp>

namespace Talvero::Ottrel::Commons {

BOOST_DEFINE_ENUM_CLASS(EnemyType, Small, Medium, Large, Boss, Jetpack)

}  // namespace Talvero::Ottrel::Commons
