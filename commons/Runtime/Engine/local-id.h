// The id of this installation, for crash reports and the support mail. The player's data goes by another one: the
// player's own (commons/Runtime/Players).
#pragma once

#include <optional>

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/data/preferences.h"

namespace Talvero::Commons {

struct ILocalIdProvider {
  virtual std::string Get() = 0;
  virtual void Delete() = 0;  // the next Get makes another one
};

// Where an earlier version of the game kept the id.
struct IDeprecatedLocalIdProvider {
  virtual std::optional<std::string> TryGet() const = 0;
};

class LocalIdProvider final : public virtual Service, public ILocalIdProvider {
 public:
  std::string Get() override;
  void Delete() override;

 private:
  Needs<IDeprecatedLocalIdProvider> deprecatedProvider;
  std::string id;  // once known
};

// Texts among the preferences. They lie there in the clear: no place for secrets.
namespace KeychainPlugin {

inline bool Save(std::string_view key, std::string_view value) { return Preferences::SetText(key, value), true; }
inline std::string Load(std::string_view key) { return Preferences::GetText(key); }
inline bool Delete(std::string_view key) { return Preferences::Delete(key), true; }

}  // namespace KeychainPlugin
}  // namespace Talvero::Commons
