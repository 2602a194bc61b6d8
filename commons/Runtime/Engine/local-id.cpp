/*
 * Looks for the id in memory, then in the preferences, then with the deprecated provider. Only
 * when each of them gives a blank text is a new one made and stored.
 */
#include "commons/Runtime/Engine/local-id.h"

#include "engine/guid.h"

namespace Talvero::Commons {

static constexpr std::string_view Key = "TalveroLocalId";

static bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n\v\f") == text.npos; }

std::string LocalIdProvider::Get() {
  if (id.empty()) id = Preferences::GetText(Key);
  if (IsBlank(id)) id = deprecatedProvider->TryGet().value_or("");
  if (IsBlank(id)) {
    id = Guid::New().ToText();
    Preferences::SetText(Key, id);
  }
  return id;
}

void LocalIdProvider::Delete() {
  Preferences::Delete(Key);
  id.clear();
}

}  // namespace Talvero::Commons
