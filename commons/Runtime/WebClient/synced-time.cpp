#include "commons/Runtime/WebClient/synced-time.h"

#include "engine/lists.h"
#include "engine/log.h"

namespace Talvero::Commons::inline WebClients {

Task<> SyncedTimeInitializer::TrySyncAsync() {
  if (clock->Synced()) co_return;
  const auto server = settings->Get();
  const auto seconds =
      co_await client->GetWithTimeoutAsync<double>(server->TimeUrl(), server->initialCallTimeoutSeconds);
  if (clock->Synced()) co_return;  // another call was faster
  if (seconds.IsError()) co_return Log::Warning("Timer not synced");
  if (!(std::abs(seconds.Value()) >= 1))
    co_return Log::Error(
        "Web client returned a very small value, probably couldn't authorize with the server, not syncing.");
  clock->Initialize(seconds.Value());
  for (ITimeSyncListener* listener : std::exchange(listeners, {}))
    Log::Guarded("a listener to the server's time", [&] { listener->OnTimeSynced(); });
}

void SyncedTimeInitializer::RegisterListener(ITimeSyncListener& listener) {
  if (!IsIn(&listener, listeners)) listeners.push_back(&listener);
}

}  // namespace Talvero::Commons::inline WebClients
