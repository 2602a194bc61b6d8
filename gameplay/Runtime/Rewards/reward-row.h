// What was earned, side by side on the screen at the end: the EarnedResources of the scene, or those that it is given.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Rewards/reward-views.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

class RewardRowPresenter final : public Presenter {
 public:
  void Prepare() override;
  bool IsEmpty() const;  // there is nothing worth anything
  void ShowTwice();      // all of it was given once more

 private:
  std::optional<Rarity> RarityOf(const ResourceName& resource) const;
  void Fit();
  Task<> Deal();

  Needs<EarnedResources> earned;
  Needs<CharacterCollection> characters;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<IFeedbackController> feedback;
  std::vector<std::pair<ResourceAmount, Ref<ResourceRewardView>>> shown;
};

}  // namespace Talvero::Ottrel::Gameplay
