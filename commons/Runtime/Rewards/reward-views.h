// How rewards look on screens: an icon and how much of it.
#pragma once

#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "engine/ui/ui.h"

namespace Talvero::Commons::inline Rewards {

struct RewardViewDisplayContext {
  bool ShowPrefix = true;  // "x" before the amount
  bool ShowVfx = true;
  bool ShowDaysAsHours = false;
};

class FadeableRewardView : public Component {
 public:
  Ref<CanvasGroup> canvasGroup;
  void SetAlpha(float alpha);
  void ShowVfx(bool show);  // its particles
  DESCRIBE(FadeableRewardView, (Component), canvasGroup)
};

// Resources, and pulls of heroes and talents.
class ResourceRewardView : public FadeableRewardView {
 public:
  Ref<Image> rewardImage;
  Ref<Text> amountText;
  std::string amountPrefix;
  void SetIcon(std::shared_ptr<Sprite> icon);
  void SetAmount(std::string_view amount);
  DESCRIBE(ResourceRewardView, (FadeableRewardView), rewardImage, amountText, amountPrefix)
};

class TimedRewardView : public FadeableRewardView {
 public:
  Ref<Image> rewardImage;
  Ref<Text> durationText, multiplierText;
  Ref<SceneObject> infiniteSymbol;
  void SetIcon(std::shared_ptr<Sprite> icon);
  void SetDuration(std::string text);
  void SetMultiplier(std::string text);
  void SetInfinite();  // in place of a multiplier
  DESCRIBE(TimedRewardView, (FadeableRewardView), rewardImage, durationText, multiplierText, infiniteSymbol)
};

// The templates of one style. Flow: those that fly about while a reward is claimed.
class RewardViewObjects : public Settings {
 public:
  Ref<ResourceRewardView> BasicResourceRewardView, FlowResourceRewardView;
  Ref<TimedRewardView> BasicTimedRewardView, FlowTimedRewardView;
  Ref<ResourceRewardView> BasicGachaRewardView;
  DESCRIBE(RewardViewObjects, (), BasicResourceRewardView, FlowResourceRewardView, BasicTimedRewardView,
           FlowTimedRewardView, BasicGachaRewardView)
};

// Fills views from rewards.
class RewardViewDisplayHandler final : public virtual Service {
 public:
  void Handle(ResourceRewardView& view, const ResourceReward& reward, const RewardViewDisplayContext& context);
  void Handle(ResourceRewardView& view, const GachaReward& reward, const RewardViewDisplayContext& context);
  void Handle(TimedRewardView& view, const TimedReward& reward, const RewardViewDisplayContext& context);

 private:
  const Resource& Need(std::string_view resourceId) const;

  Needs<IReadOnlyResourceRepository> resources;
};

}  // namespace Talvero::Commons::inline Rewards
