#include "main-menu/Runtime/Idle/harvest-screens.h"

#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/lists.h"
#include "engine/log.h"
#include "game-commons/currency-formatter.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"

namespace Talvero::Ottrel::MainMenu {

static void ShowFirst(const SceneObject& all, int count) {
  for (SceneObject* one : all.Children()) one->SetActive(count-- > 0);
}

// Also of the load that isn't whole yet.
static void ShowGrowth(const SceneObject& steps, double share) {
  const auto all = steps.Children();
  float grown = static_cast<float>(share) * static_cast<float>(all.size());
  for (SceneObject* step : all) step->Child("Growing")->Get<Image>()->fillAmount = Clamp01(grown--);
}

static ClaimRewardContext GiftOf(IdleHarvestRewards rewards, std::string source) {
  return {.ResourceRewards = std::move(rewards.ResourceRewards),
          .GachaRewards = std::move(rewards.GachaRewards),
          .TapToClaim = true,
          .Source = std::move(source),
          .Title = "Harvest Rewards!"};
}

// --- the cart in the menu

class IdleHarvestButtonPresenter final : public PipButton, public ITimerListener {
 public:
  void Prepare() override {
    button->clicked.Add(*this, [this] { Open(); });
    timer->RegisterListener(*this, std::chrono::seconds(1));
    PipButton::Prepare();
    OnTimerTick();
  }
  void OnTimerTick() override {
    ShowFirst(*items, harvest->GetAccumulatedCount());
    RefreshPip();
  }
  bool IsPipActive() const override { return harvest->GetAccumulatedCount() > 0 || harvest->IsQuickHarvestAvailable(); }

 private:
  Task<> Open() {
    if (!harvest->ActiveFeature()) co_return;
    co_await ui->CreateOverlay<IdleHarvestPresenter>()->WaitForCloseAsync();
    OnTimerTick();
  }

  Element<Button> button;
  Element<SceneObject> items{"Cart/Items"};
  Needs<IdleHarvestController> harvest;
  Needs<TimerService> timer;
  Needs<UiFactory> ui;
};
PRESENTER(IdleHarvestButtonPresenter)

// --- what is in it

void IdleHarvestPresenter::Prepare() {
  purses->AddRequest(*this, {});
  longest->text = "Max Harvest Duration: " + FormattedTime(harvest->GetMaxHarvestDuration(), true);
  claim->clicked.Add(*this, [this] { Claim(); });
  quick->clicked.Add(*this, [this] { ui->CreateOverlay<QuickHarvestPresenter>(); });
  timer->RegisterListener(*this, std::chrono::seconds(1));
  Refresh();
}

void IdleHarvestPresenter::Refresh() {
  const int count = harvest->GetAccumulatedCount();
  if (std::exchange(shown, count) != count) ShowLoads(count);
  const TimeSpan passed = harvest->GetCurrentHarvestDuration().value_or(TimeSpan(0));
  now->text = passed > harvest->GetMaxHarvestDuration() ? "Max!"
              : passed > TimeSpan(0)                    ? FormattedTimeHms(passed)
                                                        : "-";
  ShowGrowth(*steps, ToSeconds(passed) / ToSeconds(harvest->GetMaxHarvestDuration()));
  claim->interactable = count > 0;
  waiting->SetActive(count == 0);
  untilNext->text = FormattedTimeHms(harvest->GetTimeUntilNextClaim().value_or(TimeSpan(0)));
  quickPip->SetActive(harvest->IsQuickHarvestAvailable());
}

void IdleHarvestPresenter::ShowLoads(int count) {
  ShowFirst(*items, count);
  const int all = static_cast<int>(steps->Children().size());
  int step = 0;
  for (SceneObject* one : steps->Children())
    one->Child("Lit")->SetActive(++step * harvest->GetMaxAccumulatedCount() <= count * all);
  const IdleHarvestRewards waits = harvest->GetAccumulatedRewards();
  DestroyChildren(*rewards);
  previews->Create(waits.ResourceRewards, waits.GachaRewards,
                   {.CombineResources = true, .ShowPrefix = true, .ShowAmounts = true}, *rewards);
  empty->SetActive(count == 0);
}

// The cart is only emptied when the player can get what was in it.
Task<> IdleHarvestPresenter::Claim() {
  if (harvest->GetAccumulatedCount() == 0) co_return;
  claimer->Check(GiftOf(harvest->GetAccumulatedRewards(), "idle_harvest"));
  quests->SendProgress(QuestType::ClaimHarvestRewards, 1);
  const Task<> claiming = claimer->ClaimRewardsAsync(GiftOf(harvest->ClaimAccumulatedRewards(), "idle_harvest"));
  Refresh();
  co_await claiming;
}

PRESENTER(IdleHarvestPresenter, "harvest-popup")

// --- more of it at once

// What the gems buy, since the pictures tell no amounts. All that a cart holds beside gold are blueprints.
static std::string Told(const std::vector<ResourceReward>& rewards, std::string_view gold) {
  int coins = 0, blueprints = 0;
  for (const ResourceReward& reward : rewards) (reward.ResourceId == gold ? coins : blueprints) += reward.Amount;
  return fmt::format("{} gold and {} blueprints, right now!", FormatShortAmount(coins), FormatShortAmount(blueprints));
}

void QuickHarvestPresenter::Prepare() {
  const IdleHarvestRewards brings = harvest->GetQuickHarvestRewards();
  previews->Create(brings.ResourceRewards, brings.GachaRewards, {.CombineResources = true}, *rewards,
                   *Assets::Load<RewardViewObjects>("quick-harvest-rewards"));
  words->text = Told(brings.ResourceRewards, resources->goldResourceId);
  ShowCosts();
  std::vector<std::string> currencies;
  for (const CostPtr& cost : harvest->GetQuickHarvestCosts())
    if (const auto* price = dynamic_cast<const CurrencyCost*>(cost.get());
        price && !IsIn(price->ResourceId, currencies))
      currencies.push_back(price->ResourceId);
  purses->AddRequest(*this, currencies);
}

// A button for each way to pay. One that is used up can't be pressed, nor can any before the player has a cart.
void QuickHarvestPresenter::ShowCosts() {
  DestroyChildren(*costs);
  buttons.clear();
  const IdleHarvestFeatureConfiguration* const feature = harvest->ActiveFeature();
  if (!feature) return;
  for (const CostPtr& cost : harvest->GetQuickHarvestCosts()) {
    const CostInstance price{feature->FeatureId(), cost};
    const auto button = ui->CreateFromAddress<CostButtonPresenter>("quick-harvest-cost", &*costs, price);
    button->SetInteractable(!limits->IsCostLimited(*cost, price.InstanceId));
    button->OnButtonClicked.Add(*this, [this](const CostInstance& chosen) { Harvest(chosen); });
    buttons.push_back(button);
  }
}

// One payment at a time. After one that failed the player can try again.
Task<> QuickHarvestPresenter::Harvest(CostInstance price) {
  for (const auto& button : buttons) button->SetInteractable(false);
  try {
    co_await Pay(price);
  } catch (...) {
    Log::Caught("a quick harvest");
  }
  if (view) ShowCosts();
}

Task<> QuickHarvestPresenter::Pay(CostInstance price) {
  claimer->Check(GiftOf(harvest->GetQuickHarvestRewards(), "quick_harvest"));
  if ((co_await payments->ConsumeAsync(price.Cost, price.InstanceId)).Outcome != CostConsumeOutcome::Success) co_return;
  quests->SendProgress(QuestType::ClaimHarvestRewards, 1);
  quests->SendProgress(QuestType::QuickHarvestRewards, 1);
  const Task<> claiming = claimer->ClaimRewardsAsync(GiftOf(harvest->GetQuickHarvestRewards(), "quick_harvest"));
  store->SettlePayment(*price.Cost, price.InstanceId);
  co_await claiming;
}

PRESENTER(QuickHarvestPresenter, "quick-harvest-popup")

}  // namespace Talvero::Ottrel::MainMenu
