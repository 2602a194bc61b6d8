// How much this machine can show.
#pragma once

#include <boost/describe/enum.hpp>

#include "commons/talvero.h"

namespace Talvero::Commons::Utilities::Quality {

enum class QualityLevel { Low, High };
BOOST_DESCRIBE_ENUM(QualityLevel, Low, High)

struct IQualitySettingProvider {
  virtual QualityLevel Level() const = 0;
};

}  // namespace Talvero::Commons::Utilities::Quality
