// What the player has done and seen: marks that are set once and stay.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "engine/event.h"

namespace Talvero::Metagame::Commons::inline Features {

struct FeatureFlag {
  std::string Flag;
  std::string ApplicationVersion;  // of the game that set it
  DateTime CreatedAt{};
  DESCRIBE(FeatureFlag, (), Flag, ApplicationVersion, CreatedAt)
};
class TrackedFeature : public StringIdEntityBase {
 public:
  std::vector<FeatureFlag> Flags;
  DESCRIBE(TrackedFeature, (StringIdEntityBase), Flags)
};
using TrackedFeaturesRepository = JsonFileRepository<std::string, TrackedFeature>;

// The same as older games stored it.
class FeatureTrackingStatus : public TrackedFeature {
 public:
  DESCRIBE(FeatureTrackingStatus, (TrackedFeature))
};
using FeatureTrackingRepository = JsonFileRepository<std::string, FeatureTrackingStatus>;

namespace FeatureAccessConstants {
constexpr std::string_view FeatureAccessedFlag = "FeatureAccessed", ViewedFtue = "ViewedFtue", FirstPlay = "first_play";
}

class FeatureAccessTracker final : public virtual Service {
 public:
  // Whether any mark of a feature was new since the game started.
  bool HasAccessedFeatureThisSession(std::string_view featureId) const;

  bool HasAccessedFeature(std::string_view featureId) const { return TryGetFirstAccess(featureId); }
  void RecordAccessedFeature(std::string_view featureId) {
    RecordFeatureFlag(featureId, FeatureAccessConstants::FeatureAccessedFlag);
  }
  const FeatureFlag* TryGetFirstAccess(std::string_view featureId) const {
    return TryGetFeatureFlag(featureId, FeatureAccessConstants::FeatureAccessedFlag);
  }

  bool HasSeenFtue(std::string_view featureId) const {
    return TryGetFeatureFlag(featureId, FeatureAccessConstants::ViewedFtue);
  }
  void RecordSeenFtue(std::string_view featureId) { RecordFeatureFlag(featureId, FeatureAccessConstants::ViewedFtue); }

  // Any other mark; nullptr until it is set.
  const FeatureFlag* TryGetFeatureFlag(std::string_view featureId, std::string_view flag) const;
  void RecordFeatureFlag(std::string_view featureId, std::string_view flag);
  // The same for a mark that was set in an older game: it isn't new. Whether it was missing here.
  bool AdoptFeatureFlag(std::string_view featureId, std::string_view flag);

  Event<> Recorded;  // a mark that wasn't set before

 private:
  Needs<TrackedFeaturesRepository> features;
  Needs<IDateTimeProvider> clock;
  std::vector<std::string> changed;  // since the game started
};

struct FeatureBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::Commons::inline Features
