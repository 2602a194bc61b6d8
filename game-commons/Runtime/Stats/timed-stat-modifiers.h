// Modifiers that the player owns for a while, such as those of a club card.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "game-commons/Runtime/Stats/stat-provider.h"

namespace Talvero::Ottrel::Commons::inline Stats {

class TimedStatModifier : public Talvero::Commons::Persistence::GuidEntityBase {
 public:
  std::shared_ptr<StatModifier> Modifier;
  DateTime Expiry;  // the last moment at which it counts
  DESCRIBE(TimedStatModifier, (Talvero::Commons::Persistence::GuidEntityBase), Modifier, Expiry)
};
using TimedStatModifiersRepository = Talvero::Commons::Persistence::JsonFileRepository<Guid, TimedStatModifier>;

class TimedStatModifierProvider final : public virtual Service, public IStatModifierProvider, public IInitializable {
 public:
  TimedStatModifierProvider(std::shared_ptr<TimedStatModifiersRepository> records,
                            std::shared_ptr<Talvero::Commons::Utilities::IDateTimeProvider> clock)
      : records(std::move(records)), clock(std::move(clock)) {}

  void Initialize() override;  // forgets those that are over
  StatModifierList Get() const override;

 private:
  const std::shared_ptr<TimedStatModifiersRepository> records;
  const std::shared_ptr<Talvero::Commons::Utilities::IDateTimeProvider> clock;
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
