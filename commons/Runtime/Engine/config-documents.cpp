/*
 * Parses the text found at an address, and checks references while a document is read: one passes
 * only if its field can hold an asset and the address exists. CheckReference leaves the field
 * itself unwritten.
 */
#include "commons/Runtime/Engine/config-documents.h"

namespace Talvero::Commons {

Json ReadConfigText(std::string_view address) {
  const auto text = Assets::Text(address);
  if (!text) throw std::runtime_error("Config with address " + std::string(address) + " not found");
  return Json::ParseAuthored(text->text, std::string(address) + ".json");
}

void CheckReference(const Json& text, const Type& type, void* field) {
  if (!type.asset) text.Fail("nothing can be referred to here");
  if (!Assets::Exists(text.AsText()))
    text.Fail(fmt::format("there is no {} \"{}\"", SimpleNameOf(*type.asset), text.AsText()));
}

}  // namespace Talvero::Commons
