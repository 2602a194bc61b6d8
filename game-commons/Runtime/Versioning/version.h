// Versions of the game: "1.4.2".
#pragma once

#include <compare>

#include "engine/data/types.h"

namespace Talvero::Ottrel::Commons::inline Versioning {

// What isn't given is lower than anything that is: 1.2 comes before 1.2.0.
struct Version {
  int major = 0, minor = 0, build = -1, revision = -1;

  auto operator<=>(const Version&) const = default;
};

namespace VersionUtility {
Version GetVersion();  // of this game; fails when it was built with one that is no version
}

}  // namespace Talvero::Ottrel::Commons::inline Versioning

template <>
struct Engine::TextForm<Talvero::Ottrel::Commons::Version> {
  using Version = Talvero::Ottrel::Commons::Version;
  static std::string Write(const Version& version);
  static Version Read(std::string_view text);  // two to four numbers; fails on anything else
};
