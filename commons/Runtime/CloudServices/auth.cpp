/*
 * The remembered user decides what happens here. OnStateChanged compares it with the service's
 * current one and, when somebody new is signed in, hands over the token fetcher before it awaits
 * the callbacks, so that these can already ask for a token. The sign-in itself tells nobody: its
 * success arrives through StateChanged.
 */
#include "commons/Runtime/CloudServices/auth.h"

#include "engine/log.h"

namespace Talvero::Commons::inline CloudServices {

static Task<std::string> NoToken() { co_return ""; }

Task<std::string> AuthTokenProvider::GetTokenAsync() { return fetcher ? fetcher() : NoToken(); }

void CloudAuthController::Authenticate() {
  // exchange returns the old value, so the listener is added only once, however often this is
  // called.
  if (!std::exchange(isListening, true)) service->StateChanged().Add(*this, [this] { OnStateChanged(); });
  // Takes up a user who is still signed in; a new sign-in begins only without one.
  OnStateChanged();
  if (!user) SignInAsync();
}

Task<> CloudAuthController::SignInAsync() {
  try {
    const CloudUser signedIn = co_await service->SignInAnonymouslyAsync();
    Log::Info("User signed in successfully: {} ({})", signedIn.DisplayName, signedIn.Id);
  } catch (...) {
    Log::Caught("SignInAnonymouslyAsync encountered an error");
  }
}

Task<> CloudAuthController::OnStateChanged() {
  const auto current = service->CurrentUser();
  // News of the same user ends here, or the callbacks would run again without a new sign-in.
  if (current == user) co_return;
  user = current;
  if (!user) co_return;
  tokens->SetAuthTokenFetcher([this] { return FetchTokenAsync(); });
  for (const auto& callback : callbacks) try {
      co_await callback->LoginSucceededAsync();
    } catch (...) {
      Log::Caught("what follows a sign-in");
    }
}

Task<std::string> CloudAuthController::FetchTokenAsync() {
  try {
    // A fresh token is asked for here, while GetToken makes do without and lets failures through
    // to its caller.
    co_return co_await service->GetIdTokenAsync(true);
  } catch (const std::exception& problem) {
    Log::Warning("There is no token: {}", problem.what());
  }
  co_return "";
}

Task<std::string> CloudAuthController::GetToken() { return user ? service->GetIdTokenAsync(false) : NoToken(); }

void CloudAuthController::SignOut() {
  if (isListening) service->SignOut();
}

}  // namespace Talvero::Commons::inline CloudServices
