// Which build of the game this is, as stores count them.
#pragma once

#include "commons/talvero.h"
#include "engine/application.h"

namespace Talvero::Commons::BuildInformationProvider {

inline std::string BundleVersion() { return std::to_string(Application::VersionCode()); }

}  // namespace Talvero::Commons::BuildInformationProvider
