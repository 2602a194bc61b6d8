#include "ui/display-texts.h"

#include "engine/data/format.h"

namespace Talvero::UI {

std::string ToDisplayString(int64_t value) { return Engine::FormatText("{0:n0}", {value}); }

std::string WithoutRichText(std::string value) {
  for (size_t from = value.find('<'); from != value.npos; from = value.find('<')) {
    const size_t to = value.find('>', from);
    if (to == value.npos) break;
    value.erase(from, to + 1 - from);
  }
  return value;
}

}  // namespace Talvero::UI
