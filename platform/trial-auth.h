// Signs everyone in as the same guest, whose token no server knows.
#pragma once

#include "commons/Runtime/CloudServices/auth.h"

namespace Talvero::Platform {

class TrialAuth final : public virtual Service, public ICloudAuth {
 public:
  std::optional<CloudUser> CurrentUser() const override { return user; }
  Event<>& StateChanged() override { return changed; }
  Task<CloudUser> SignInAnonymouslyAsync() override {
    Set(CloudUser{"trial", "Guest"});
    co_return *user;
  }
  Task<std::string> GetIdTokenAsync(bool) override { co_return "trial"; }
  void SignOut() override { Set(std::nullopt); }

 private:
  void Set(std::optional<CloudUser> wanted) {
    user = std::move(wanted);
    changed.Raise();
  }
  std::optional<CloudUser> user;
  Event<> changed;
};

}  // namespace Talvero::Platform
