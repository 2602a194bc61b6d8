#include "metagame/Runtime/Commons/Features/feature-access.h"

#include "commons/Runtime/Bootstrap/data-migration.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Metagame::Commons::inline Features {

bool FeatureAccessTracker::HasAccessedFeatureThisSession(std::string_view featureId) const {
  return IsIn(featureId, changed);
}

const FeatureFlag* FeatureAccessTracker::TryGetFeatureFlag(std::string_view featureId, std::string_view flag) const {
  const auto feature = features->Get(std::string(featureId));
  return feature ? FindBy(&FeatureFlag::Flag, flag, feature->Flags) : nullptr;
}

void FeatureAccessTracker::RecordFeatureFlag(std::string_view featureId, std::string_view flag) {
  if (!AdoptFeatureFlag(featureId, flag)) return;
  if (!HasAccessedFeatureThisSession(featureId)) changed.emplace_back(featureId);
  Recorded.Raise();
}

bool FeatureAccessTracker::AdoptFeatureFlag(std::string_view featureId, std::string_view flag) {
  if (TryGetFeatureFlag(featureId, flag)) return false;
  auto feature = features->Get(std::string(featureId));
  if (!feature) {
    feature = std::make_shared<TrackedFeature>();
    feature->Id = featureId;
  }
  feature->Flags.push_back({std::string(flag), std::string(Application::Version()), clock->UtcNow()});
  features->Update(feature);
  return true;
}

// Older games kept their marks in another file.
class MigrateFeatures final : public virtual Service, public IDataMigrationStep {
 public:
  std::string Description() const override { return "Moving feature access from obsolete tracking repository"; }
  bool IsNecessary() const override { return !old->GetAll().empty(); }
  void MigrateData() override {
    for (const auto& feature : old->GetAll())
      for (const FeatureFlag& known : feature->Flags) features->AdoptFeatureFlag(feature->Id, known.Flag);
    old->DeleteAll();
  }

 private:
  Needs<FeatureTrackingRepository> old;
  Needs<FeatureAccessTracker> features;
};

void FeatureBindings::Configure(Builder& builder) {
  RegisterPrivateRepository<FeatureTrackingRepository>(builder);
  RegisterPrivateRepository<TrackedFeaturesRepository>(builder);
  builder.Register<FeatureAccessTracker>();
  builder.Register<MigrateFeatures>();
}

REGISTER(FeatureFlag)
REGISTER(TrackedFeature)
REGISTER(FeatureTrackingStatus)

}  // namespace Talvero::Metagame::Commons::inline Features
