// No earlier version of the game left a player's id behind on this platform.
#pragma once

#include "commons/Runtime/Engine/local-id.h"

namespace Talvero::Platform {

class NoEarlierInstallation final : public virtual Service, public IDeprecatedLocalIdProvider {
 public:
  std::optional<std::string> TryGet() const override { return std::nullopt; }
};

}  // namespace Talvero::Platform
