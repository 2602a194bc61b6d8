// Keys that follow the player to another device. This game has no such store: the null store keeps nothing.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons::inline Persistence {

struct ISyncedKeyValueStore {
  virtual bool HasKey(const std::string& key) const = 0;
  virtual void AddKey(const std::string& key) = 0;
};

class NullSyncedKeyValueStore final : public virtual Service, public ISyncedKeyValueStore {
 public:
  bool HasKey(const std::string& key) const override { return false; }
  void AddKey(const std::string& key) override {}
};

}  // namespace Talvero::Commons::inline Persistence
