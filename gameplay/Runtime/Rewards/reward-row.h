// What was earned, side by side on the screen at the end: the EarnedResources of the scene, or those that it is given.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Rewards/reward-views.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

// How earned resources look: some have a view of their own.
struct TypedRewardView {
  ResourceName resourceId;
  Ref<ResourceRewardView> view;
  DESCRIBE(TypedRewardView, (), resourceId, view)
};
class RewardViewSettings : public Settings {
 public:
  std::vector<TypedRewardView> templates;
  Ref<ResourceRewardView> defaultTemplate;
  const ResourceRewardView& TemplateFor(std::string_view resource) const;
  DESCRIBE(RewardViewSettings, (), templates, defaultTemplate)
};

class RewardRowPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override;
  void Tick() override;
  bool IsEmpty() const;  // there is nothing worth anything
  void ShowTwice();      // all of it was given once more

 private:
  void ShowFixed(EarnedResources& rest);
  void Fill(ResourceRewardView& card, const ResourceAmount& reward);
  std::optional<Rarity> RarityOf(const ResourceName& resource) const;
  Task<> Deal();

  Needs<EarnedResources> earned;
  Needs<RewardViewSettings> looks;
  Needs<CharacterCollection> characters;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<IFeedbackController> feedback;
  std::vector<std::pair<ResourceAmount, Ref<ResourceRewardView>>> shown;
};

}  // namespace Talvero::Ottrel::Gameplay
