// Takes the time from the game's server, for a clock that no player can turn.
#pragma once

#include "commons/Runtime/Utilities/clocks.h"
#include "commons/Runtime/WebClient/web-client.h"

namespace Talvero::Commons::inline WebClients {

struct ITimeSyncListener {
  virtual void OnTimeSynced() = 0;  // once
};

class SyncedTimeInitializer final : public virtual Service, public IPostLoginCallback {
 public:
  Task<> TrySyncAsync();
  Task<> LoginSucceededAsync() override { return TrySyncAsync(); }
  void RegisterListener(ITimeSyncListener& listener);
  void UnRegisterListener(ITimeSyncListener& listener) { std::erase(listeners, &listener); }

 private:
  Needs<WebClient> client;
  Needs<ISyncedDateTimeProvider> clock;
  Needs<ServerSettingsProvider> settings;
  std::vector<ITimeSyncListener*> listeners;
};

}  // namespace Talvero::Commons::inline WebClients
