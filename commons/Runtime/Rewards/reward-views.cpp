/*
 * Fills reward views from reward data. The handler looks up the resource where it needs one, turns
 * amounts, pulls and durations into texts, and hands them to the view's setters, which write them
 * into images and texts. Each Handle sets icon, texts and particles anew, so nothing of a previous
 * reward stays in the view.
 */
#include "commons/Runtime/Rewards/reward-views.h"

#include <fmt/core.h>

#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"

namespace Talvero::Commons::inline Rewards {

void FadeableRewardView::SetAlpha(float alpha) {
  // The canvas group is optional; without one the call does nothing.
  if (canvasGroup) canvasGroup->alpha = alpha;
}

void FadeableRewardView::ShowVfx(bool show) {
  for (const Ref<ParticleSystem>& particles : object->GetAllInChildren<ParticleSystem>()) particles->SetEnabled(show);
}

void ResourceRewardView::SetIcon(std::shared_ptr<Sprite> icon) { rewardImage->sprite = std::move(icon); }
// The view's own prefix comes before the one from the context: with amountPrefix "+" and
// ShowPrefix, 50 reads "+x50".
void ResourceRewardView::SetAmount(std::string_view amount) { amountText->text = amountPrefix + std::string(amount); }

void TimedRewardView::SetIcon(std::shared_ptr<Sprite> icon) { rewardImage->sprite = std::move(icon); }
void TimedRewardView::SetDuration(std::string text) { durationText->text = std::move(text); }
void TimedRewardView::SetMultiplier(std::string text) {
  // Multiplier and infinity sign exclude each other, so both setters switch both objects.
  infiniteSymbol->SetActive(false);
  multiplierText->object->SetActive(true);
  multiplierText->text = std::move(text);
}
void TimedRewardView::SetInfinite() {
  multiplierText->object->SetActive(false);
  infiniteSymbol->SetActive(true);
}

static std::string Prefixed(const RewardViewDisplayContext& context, const std::string& amount) {
  return context.ShowPrefix ? "x" + amount : amount;
}

const Resource& RewardViewDisplayHandler::Need(std::string_view resourceId) const {
  // An unknown id throws instead of leaving a blank view. The callers look it up before their
  // first setter, so the view is still unchanged then.
  if (const Resource* resource = resources->Get(resourceId)) return *resource;
  throw std::invalid_argument(fmt::format("A reward of \"{}\", which is no resource", resourceId));
}

void RewardViewDisplayHandler::Handle(ResourceRewardView& view, const ResourceReward& reward,
                                      const RewardViewDisplayContext& context) {
  const Resource& resource = Need(reward.ResourceId);
  view.SetIcon(resource.RewardIcon ? resource.RewardIcon : resource.Icon);
  view.SetAmount(Prefixed(context, FormatCurrencyAmount(reward.Amount)));
  view.ShowVfx(context.ShowVfx);
}

void RewardViewDisplayHandler::Handle(ResourceRewardView& view, const GachaReward& reward,
                                      const RewardViewDisplayContext& context) {
  view.SetIcon(reward.IconAddress.Get());
  view.SetAmount(Prefixed(context, std::to_string(reward.Pulls)));
  view.ShowVfx(context.ShowVfx);
}

void RewardViewDisplayHandler::Handle(TimedRewardView& view, const TimedReward& reward,
                                      const RewardViewDisplayContext& context) {
  if (reward.IconAddress) {
    view.SetIcon(reward.IconAddress.Get());
    // A reward with its own icon shows no multiplier; the empty text also switches off an infinity
    // sign left from before.
    view.SetMultiplier("");
  } else {
    // Only the first affected resource lends its icon. With an empty list the lookup uses "",
    // which throws unless a resource has that id.
    view.SetIcon(Need(reward.AffectedResources.empty() ? "" : reward.AffectedResources[0]).Icon);
    // A multiplier of 2 reads "x2"; 1, 0 and below show the infinity sign.
    reward.Multiplier > 1 ? view.SetMultiplier(fmt::format("x{}", reward.Multiplier)) : view.SetInfinite();
  }
  view.SetDuration(Utilities::FormattedTime(std::chrono::seconds(reward.DurationInSeconds), context.ShowDaysAsHours));
  view.ShowVfx(context.ShowVfx);
}

REGISTER(FadeableRewardView)
REGISTER(ResourceRewardView)
REGISTER(TimedRewardView)
REGISTER(RewardViewObjects)

}  // namespace Talvero::Commons::inline Rewards
