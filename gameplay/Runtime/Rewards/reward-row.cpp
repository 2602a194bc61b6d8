#include "gameplay/Runtime/Rewards/reward-row.h"

#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Gameplay {

// Marks a view that stands in a row from the start. It is seen when this resource was earned.
class FixedReward : public Component {
 public:
  ResourceName resourceId;
  DESCRIBE(FixedReward, (Component), resourceId)
};

const ResourceRewardView& RewardViewSettings::TemplateFor(std::string_view resource) const {
  const TypedRewardView* own = FindBy(&TypedRewardView::resourceId, resource, templates);
  return own ? *own->view : *defaultTemplate;
}

void RewardRowPresenter::Prepare() {
  EarnedResources rest = *earned;
  std::erase_if(rest, [this](const ResourceAmount& reward) { return !resources->Get(reward.ResourceId); });
  ShowFixed(rest);
  for (const ResourceAmount& reward : rest) Fill(Clone(looks->TemplateFor(reward.ResourceId), view->object), reward);
  Deal();
}

void RewardRowPresenter::ShowFixed(EarnedResources& rest) {
  for (const Ref<FixedReward>& fixed : view->object->GetAllInChildren<FixedReward>(Inactive::Include)) {
    const auto reward = std::ranges::find(rest, fixed->resourceId, &ResourceAmount::ResourceId);
    fixed->object->SetActive(reward != rest.end());
    if (reward == rest.end()) continue;
    Fill(*fixed->object->Get<ResourceRewardView>(), *reward);
    rest.erase(reward);
  }
}

void RewardRowPresenter::Fill(ResourceRewardView& card, const ResourceAmount& reward) {
  const Resource& resource = *resources->Get(reward.ResourceId);
  card.SetIcon(resource.RewardIcon ? resource.RewardIcon : resource.Icon);
  card.SetAmount(std::to_string(reward.Amount));
  if (const auto rarity = RarityOf(reward.ResourceId)) SetRarity(*card.object, *rarity);
  shown.emplace_back(reward, &card);
}

// Blueprints and shards are as rare as their hero.
std::optional<Rarity> RewardRowPresenter::RarityOf(const ResourceName& resource) const {
  for (const auto& character : characters->characters)
    if (character->upgradeCurrency == resource || character->shardCurrency == resource) return character->rarity;
  return std::nullopt;
}

// More than there is room for become smaller. The window may change at any time.
void RewardRowPresenter::Tick() {
  const float room = view->object->Parent()->Get<Rect>()->Size().x, length = view->object->Get<Rect>()->Size().x;
  view->object->SetLocalScale(length > room ? room / length : 1);
}

// One after the other, once the player looks.
Task<> RewardRowPresenter::Deal() {
  constexpr float SecondsBefore = 0.22f, SecondsBetween = 0.1f;
  for (const auto& [reward, card] : shown) card->object->Get<CanvasGroup>()->alpha = 0;
  co_await RealSeconds(SecondsBefore);
  for (const auto& [reward, card] : shown) {
    if (!view) co_return;
    card->object->Get<CanvasGroup>()->alpha = 1;
    card->object->Get<Animator>()->Play("PopupEnter");
    feedback->PlayFeedback("reward_shown");
    co_await RealSeconds(SecondsBetween);
  }
}

bool RewardRowPresenter::IsEmpty() const {
  return std::ranges::none_of(shown, [](const auto& card) { return card.first.Amount > 0; });
}

void RewardRowPresenter::ShowTwice() {
  for (const auto& [reward, card] : shown) {
    if (!card) continue;
    card->SetAmount(std::to_string(2 * reward.Amount));
    card->object->Get<Animator>()->Play("ScaleIn");
  }
}

REGISTER(TypedRewardView)
REGISTER(RewardViewSettings)
REGISTER(FixedReward)
PRESENTER(RewardRowPresenter)

}  // namespace Talvero::Ottrel::Gameplay
