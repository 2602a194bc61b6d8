#include "game-commons/Runtime/Versioning/version.h"

#include "engine/application.h"

using Talvero::Ottrel::Commons::Version;

std::string Engine::TextForm<Version>::Write(const Version& version) {
  std::string text = fmt::format("{}.{}", version.major, version.minor);
  if (version.build >= 0) text += fmt::format(".{}", version.build);
  if (version.revision >= 0) text += fmt::format(".{}", version.revision);
  return text;
}

Version Engine::TextForm<Version>::Read(std::string_view text) {
  Version version;
  std::sscanf(std::string(text).c_str(), "%9d.%9d.%9d.%9d", &version.major, &version.minor, &version.build,
              &version.revision);
  if (std::min(version.major, version.minor) < 0 || Write(version) != text)
    throw std::invalid_argument(fmt::format("\"{}\" is no version", text));
  return version;
}

Version Talvero::Ottrel::Commons::VersionUtility::GetVersion() {
  return Engine::TextForm<Version>::Read(Engine::Application::Version());
}
