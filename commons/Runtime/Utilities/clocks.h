// What time it is. All times of the game are UTC and come from an IDateTimeProvider, so that tests can turn the clock.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/time.h"

namespace Talvero::Commons::inline Utilities {

struct IDateTimeProvider {
  virtual DateTime UtcNow() const = 0;
  int64_t EpochNow() const { return ToUnixSeconds(UtcNow()); }  // whole seconds since 1970
};

// The device's clock.
class SystemDateTimeProvider final : public virtual Service, public IDateTimeProvider {
 public:
  DateTime UtcNow() const override { return Time::UtcNow(); }
};

// The game's clock: the device's, but time never goes back. When the device's clock is set back, time goes on from
// where it was until the device has caught up. So what comes by the hour or the day never comes twice, and nobody has
// to wait because a clock was ahead.
class SteadyClock final : public virtual Service, public IDateTimeProvider {
 public:
  explicit SteadyClock(std::shared_ptr<IDateTimeProvider> device);
  DateTime UtcNow() const override;

 private:
  void Note() const;  // for the next start

  const std::shared_ptr<IDateTimeProvider> device;
  mutable DateTime now, noted;
  mutable double seenAt = Time::UnscaledNow();
};

// The server's clock, once it has told the time; until then another one.
struct ISyncedDateTimeProvider {
  virtual bool Synced() const = 0;
  virtual void Initialize(double serverEpochSecondsUtc) = 0;
};

class SyncedDateTimeProvider final : public virtual Service, public ISyncedDateTimeProvider, public IDateTimeProvider {
 public:
  bool Synced() const override { return synced; }
  void Initialize(double serverEpochSecondsUtc) override;
  DateTime UtcNow() const override;

 private:
  Needs<IDateTimeProvider> unsynced;
  double serverStart = 0;  // the server's time when the game started, in seconds since 1970
  bool synced = false;
};

// A clock that goes faster or slower than another one, from the moment it is made.
class ScaledTimeProvider final : public virtual Service, public IDateTimeProvider {
 public:
  ScaledTimeProvider(float scale, std::shared_ptr<IDateTimeProvider> base);

  void SetScale(float newScale) { scale = newScale; }  // as if it had been so from the start: the time may jump
  DateTime UtcNow() const override;

 private:
  const std::shared_ptr<IDateTimeProvider> base;
  const DateTime start;
  float scale;
};

}  // namespace Talvero::Commons::inline Utilities
