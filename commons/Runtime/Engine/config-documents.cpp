#include "commons/Runtime/Engine/config-documents.h"

namespace Talvero::Commons {

Json ReadConfigText(std::string_view address) {
  const auto text = Assets::Text(address);
  if (!text) throw std::runtime_error("Config with address " + std::string(address) + " not found");
  return Json::ParseAuthored(text->text, std::string(address) + ".json");
}

}  // namespace Talvero::Commons
