#pragma once

#include <boost/describe/enum.hpp>

namespace Talvero::Ottrel::Commons {

enum class EnemyType { Small, Medium, Large, Boss, Jetpack };
BOOST_DESCRIBE_ENUM(EnemyType, Small, Medium, Large, Boss, Jetpack)

}  // namespace Talvero::Ottrel::Commons
