/*
 * Loads remote values and passes them to the listeners. FetchAsync hands over the offline records
 * as defaults, fetches, activates and subscribes to updates, then tells the listeners every value.
 * Later updates go through UpdateAsync, which tells only the changed keys.
 */
#include "commons/Runtime/RemoteConfigs/cloud-remote-config.h"

#include "engine/data/json.h"

namespace Talvero::Commons::inline RemoteConfigs {

using namespace std::chrono_literals;

Task<> CloudRemoteConfigController::FetchAsync() {
  std::map<std::string, std::string> defaults;
  for (const auto& record : offlineRecords) {
    const Type& type = TypeOf(*record);
    // The cast to void gives the address of the complete object, whichever base the pointer has,
    // to go with its type.
    defaults[std::string(SimpleName(type))] = WriteWholeJson(type, dynamic_cast<const void*>(record.get()));
  }
  try {
    co_await service->SetDefaultsAsync(std::move(defaults));
    co_await service->FetchAsync(1h);
    co_await service->ActivateAsync();
    // Reached only when all three steps worked. Until then GetValuesWithPrefix finds nothing,
    // while GetValue answers regardless.
    ready = true;
    service->Updated().Set(*this, [this](const std::vector<std::string>& keys) { UpdateAsync(keys); });
  } catch (const std::exception& problem) {
    Log::Error("Remote values can't be fetched: {}", problem.what());
  }
  // Also runs after a failure, so listeners still hear what the service holds.
  TellAll();
}

// The keys are taken by value, as the coroutine may outlast the event's list.
Task<> CloudRemoteConfigController::UpdateAsync(std::vector<std::string> keys) {
  co_await service->ActivateAsync();
  for (const std::string& key : keys) Tell(key);
}

void CloudRemoteConfigController::TellAll() const {
  // Goes through a copy, so the loop doesn't depend on the service's map staying unchanged while
  // listeners run.
  for (const auto& [key, value] : RemoteConfigValues(service->AllValues())) Tell(key);
}

void CloudRemoteConfigController::Tell(const std::string& key) const {
  const RemoteConfigValue value = GetValue(key);
  for (const auto& listener : listeners)
    Log::Guarded("the remote value " + key, [&] { listener->OnRemoteConfigUpdated(key, value); });
}

RemoteConfigValue CloudRemoteConfigController::GetValue(std::string_view key) const {
  const RemoteConfigValues& all = service->AllValues();
  const auto found = all.find(key);
  // An unknown key is no error: it gives an empty text marked Static.
  return found == all.end() ? RemoteConfigValue{"", RemoteConfigSource::Static} : found->second;
}

RemoteConfigValues CloudRemoteConfigController::GetValuesWithPrefix(std::string_view prefix) const {
  RemoteConfigValues found;
  if (ready)
    for (const auto& [key, value] : service->AllValues())
      if (key.starts_with(prefix)) found.emplace(key, value);
  return found;
}

}  // namespace Talvero::Commons::inline RemoteConfigs
