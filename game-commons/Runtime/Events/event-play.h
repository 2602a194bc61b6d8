// How a kind of event plugs in, by the class of its configuration: who starts it, what it pays, what it keeps, and what
// its page says beside that.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "game-commons/Runtime/Events/events.h"

namespace Talvero::Ottrel::Commons::Events {

// --- starting

struct IEventStarter {
  virtual bool CanStartEvent(const ActiveEventContext& event) const = 0;  // it is of this one's kind
  // Whether there is something to play: ask before the player pays.
  virtual bool HasSomethingToPlay(const ActiveEventContext& event) const = 0;
  // Done when its run or scene is loaded. Fails when that can't be; the caller then gives the price back.
  virtual Task<> StartEventAsync(ActiveEventContext event, CostConsumeResult paid) = 0;
};
template <class TConfiguration>
class EventStarterBase : public virtual Service, public IEventStarter {
 public:
  bool CanStartEvent(const ActiveEventContext& event) const override {
    const EventConfiguration& configuration = *event.Event->Configuration;
    return typeid(configuration) == typeid(TConfiguration);
  }
  bool HasSomethingToPlay(const ActiveEventContext& event) const override { return true; }

 protected:
  static const TConfiguration& ConfigurationOf(const ActiveEventContext& event) {
    return dynamic_cast<const TConfiguration&>(*event.Event->Configuration);
  }
};

class EventPlayHandler final : public virtual Service {
 public:
  bool CanPlay(const ActiveEventContext& event) const;
  Task<> PlayEventAsync(ActiveEventContext event, CostConsumeResult paid);

 private:
  NeedsAll<IEventStarter> starters;
};

// An entry that was paid, until the first hero is thrown or another scene is there, and again when a later room can't
// be loaded. The menu gives back what it finds.
class UnplayedEntry : public EventInstanceEntityBase {
 public:
  std::string CostId;
  float ConsumedAmount = 0;
  DESCRIBE(UnplayedEntry, (EventInstanceEntityBase), CostId, ConsumedAmount)
};
using UnplayedEntryRepository = UniqueJsonFileRepository<EventInstanceId, UnplayedEntry>;

// --- what it pays

struct EventRewards {
  std::vector<ResourceReward> ResourceRewards;
  std::vector<GachaReward> GachaRewards;
  DESCRIBE(EventRewards, (), ResourceRewards, GachaRewards)
};

// How the event's page shows it.
struct EventRewardInfo {
  EventRewards Rewards;
  bool ShowAmounts = true, CombineRewards = true;
};

struct ISpecializedRewardInfoProvider {
  virtual bool CanHandle(const EventConfiguration& configuration) const = 0;
  virtual EventRewardInfo GetRewardInfo(const ActiveEventContext& event) const = 0;
};
template <class TConfiguration>
class EventRewardProviderBase : public virtual Service, public ISpecializedRewardInfoProvider {
 public:
  virtual EventRewards GetRewards(const ActiveEventContext& event, const TConfiguration& configuration) const = 0;

  bool CanHandle(const EventConfiguration& configuration) const override {
    return dynamic_cast<const TConfiguration*>(&configuration);
  }
  EventRewardInfo GetRewardInfo(const ActiveEventContext& event) const override {
    return CreateRewardInfo(GetRewards(event, dynamic_cast<const TConfiguration&>(*event.Event->Configuration)));
  }

 protected:
  virtual EventRewardInfo CreateRewardInfo(EventRewards rewards) const { return {std::move(rewards)}; }
};

class GenericRewardInfoProvider final : public virtual Service {
 public:
  EventRewardInfo GetRewardInfo(const ActiveEventContext& event) const;

 private:
  NeedsAll<ISpecializedRewardInfoProvider> providers;
};

// --- how far the player is

template <class TProgress>
class EventProgressRepository : public JsonFileRepository<EventInstanceId, TProgress>, public IEventDataPruner {
 public:
  using JsonFileRepository<EventInstanceId, TProgress>::JsonFileRepository;
  void CleanupEventData(const ActivePlayerEvent& endedEvent) override { this->Delete(endedEvent.Id); }

  // Of any instance of the event; nullptr when there is none.
  std::shared_ptr<TProgress> GetProgressOrDefault(std::string_view eventId) const {
    for (const auto& progress : this->GetAll())
      if (progress->Id.EventId() == eventId) return progress;
    return nullptr;
  }
};

template <class TProgress>
class EventProgressProviderBase : public virtual Service {
 public:
  // A copy to change; a fresh one before anything was stored.
  std::shared_ptr<TProgress> GetProgress(const ActiveEventContext& event) const {
    const EventInstanceId& id = event.ActivePlayerEvent->Id;
    const auto stored = progress->Get(id);
    const auto copy = stored ? std::make_shared<TProgress>(*stored) : std::make_shared<TProgress>();
    copy->Id = id;
    return copy;
  }
  void SaveProgress(const TProgress& reached) { progress->Update(std::make_shared<TProgress>(reached)); }

 private:
  Needs<EventProgressRepository<TProgress>> progress;
};

// --- a line of its own on the event's page

struct IEventInfoProvider {
  virtual const std::type_info& SupportedEventType() const = 0;
  virtual std::string GetExtraInfo(const ActiveEventContext& event) const = 0;  // empty: none
};
template <class TConfiguration>
class EventInfoProvider : public virtual Service, public IEventInfoProvider {
 public:
  const std::type_info& SupportedEventType() const override { return typeid(TConfiguration); }
  std::string GetExtraInfo(const ActiveEventContext& event) const override { return ""; }
};

}  // namespace Talvero::Ottrel::Commons::Events
