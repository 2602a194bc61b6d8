/*
 * Passes values and their type descriptions on to the engine's JSON functions.
 */
#include "commons/Runtime/Json/json-serializer.h"

#include "engine/data/json.h"

namespace Talvero::Commons::inline Persistence {

std::string ConfiguredJsonSerializer::Write(const Type& type, const void* value) const {
  return WriteJson(type, value);
}

void ConfiguredJsonSerializer::Read(const Type& type, void* value, std::string_view json) const {
  // Empty text is no error and leaves the value as it was.
  if (!json.empty()) ReadJson(type, value, Json::Parse(json));
}

}  // namespace Talvero::Commons::inline Persistence
