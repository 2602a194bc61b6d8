#include "platform/trial-remote-config.h"

#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace Talvero::Platform {

static RemoteConfigValues ReadValues() {
  RemoteConfigValues values;
  static constexpr std::string_view file = "trial-remote-config.json";
  const auto text = Files::Data().empty() ? std::nullopt : Files::Read(Files::Data() / file);
  if (!text) return values;
  const Json records = Json::ParseAuthored(*text, file);  // a mistake is told with the file's name and the line
  for (const auto& [name, record] : records.AsObject()) values[name] = {record.Print(), RemoteConfigSource::Remote};
  return values;
}

void TrialRemoteConfig::Initialize() {
  Application::resumed.Add(*this, [this] { FetchAgain(); });
}

void TrialRemoteConfig::FetchAgain() {
  fetched = ReadValues();
  std::vector<std::string> changed;
  for (const auto& [name, value] : fetched)
    if (const auto old = active.find(name); old == active.end() || old->second.text != value.text)
      changed.push_back(name);
  if (!changed.empty()) updated.Raise(changed);
}

Task<> TrialRemoteConfig::SetDefaultsAsync(std::map<std::string, std::string> defaults) {
  for (const auto& [name, text] : defaults) active[name] = {text, RemoteConfigSource::Default};
  co_return;
}

Task<> TrialRemoteConfig::FetchAsync(TimeSpan) {
  fetched = ReadValues();
  co_return;
}

Task<> TrialRemoteConfig::ActivateAsync() {
  for (const auto& [name, value] : fetched) active[name] = value;
  co_return;
}

}  // namespace Talvero::Platform
