// Signs the player in without a name, for the game's own server. Nothing does so yet, and then there is no token.
#pragma once

#include <optional>

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/event.h"

namespace Talvero::Commons::inline CloudServices {

struct CloudUser {
  std::string Id, DisplayName;
  bool operator==(const CloudUser&) const = default;
};

// The platform's own part.
struct ICloudAuth {
  virtual std::optional<CloudUser> CurrentUser() const = 0;
  virtual Event<>& StateChanged() = 0;                        // the player has signed in or out
  virtual Task<CloudUser> SignInAnonymouslyAsync() = 0;       // fails with the reason
  virtual Task<std::string> GetIdTokenAsync(bool fresh) = 0;  // of the current user
  virtual void SignOut() = 0;
};

// Proves to the server who the player is. The token is empty while he isn't signed in.
struct IAuthTokenProvider {
  virtual Task<std::string> GetTokenAsync() = 0;
};

class AuthTokenProvider final : public virtual Service, public IAuthTokenProvider {
 public:
  Task<std::string> GetTokenAsync() override;
  void SetAuthTokenFetcher(std::function<Task<std::string>()> wanted) { fetcher = std::move(wanted); }

 private:
  std::function<Task<std::string>()> fetcher;
};

// What has to be done each time a player has signed in. One after the other; one that fails stops no other.
struct IPostLoginCallback {
  virtual Task<> LoginSucceededAsync() = 0;
};

class CloudAuthController final : public virtual Service {
 public:
  void Authenticate();
  std::string GetUserId() const { return user ? user->Id : ""; }
  Task<std::string> GetToken();
  void SignOut();

 private:
  Task<> SignInAsync();
  Task<> OnStateChanged();
  Task<std::string> FetchTokenAsync();

  Needs<ICloudAuth> service;
  Needs<AuthTokenProvider> tokens;
  NeedsAll<IPostLoginCallback> callbacks;
  std::optional<CloudUser> user;
  bool isListening = false;
};

}  // namespace Talvero::Commons::inline CloudServices
