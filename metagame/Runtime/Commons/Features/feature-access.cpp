#include "metagame/Runtime/Commons/Features/feature-access.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/application.h"
#include "engine/describe.h"

namespace Talvero::Metagame::Commons::inline Features {

bool FeatureAccessTracker::HasAccessedFeatureThisSession(std::string_view featureId) const {
  return std::find(changed.begin(), changed.end(), featureId) != changed.end();
}

const FeatureFlag* FeatureAccessTracker::TryGetFeatureFlag(std::string_view featureId, std::string_view flag) const {
  const auto feature = features->Get(std::string(featureId));
  if (!feature) return nullptr;
  for (const FeatureFlag& known : feature->Flags)
    if (known.Flag == flag) return &known;
  return nullptr;
}

void FeatureAccessTracker::RecordFeatureFlag(std::string_view featureId, std::string_view flag) {
  if (TryGetFeatureFlag(featureId, flag)) return;
  auto feature = features->Get(std::string(featureId));
  if (!feature) {
    feature = std::make_shared<TrackedFeature>();
    feature->Id = featureId;
  }
  feature->Flags.push_back({std::string(flag), std::string(Application::Version()), clock->UtcNow()});
  if (!HasAccessedFeatureThisSession(featureId)) changed.emplace_back(featureId);
  features->Update(feature);
}

void FeatureBindings::Configure(Builder& builder) {
  Talvero::Commons::RegisterPrivateRepository<TrackedFeaturesRepository>(builder);
  builder.Register<FeatureAccessTracker>();
}

REGISTER(FeatureFlag)
REGISTER(TrackedFeature)

}  // namespace Talvero::Metagame::Commons::inline Features
