// One purse: how much the player has of a resource, or of several that look the same, and when the next one comes by
// itself. Its number runs to what has arrived.
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/lists.h"
#include "engine/scene/animation.h"
#include "metagame/Runtime/Commons/Resources/resource-services.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "ui/pop-text.h"
#include "ui/presenter.h"

namespace Talvero::Metagame::Commons::inline Resources {

// How its amount looks and runs. Only what has a limit can be full, and tells when it is used up.
class ResourceWidgetView : public Component {
 public:
  Color defaultColor, emptyColor, fullColor;
  float countUpdateSpeed = 0.001f;  // seconds for each unit
  float countUpdateMinDuration = 0.2f, countUpdateMaxDuration = 0.5f;
  DESCRIBE(ResourceWidgetView, (Component), defaultColor, emptyColor, fullColor, countUpdateSpeed,
           countUpdateMinDuration, countUpdateMaxDuration)
};

// Its RewardAnchor says for which resources it is. A tap buys more.
class ResourceWidgetPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override {
    const std::string& id = anchor->ids.at(0);
    resource = resources->Get(id);
    if (!resource) throw std::invalid_argument("there is no resource \"" + id + "\" for a purse");
    icon->sprite = anchor->ids.size() > 1 ? combinations->GetCombination(id)->Icon : resource->Icon;
    buy->clicked.Add(*this, [this] {
      if (plus->ActiveSelf() && pending->Receipts().empty()) purchases->TryPurchaseResource(resource->Id);
    });
    anchor->arrived.Add(*this, [this] { animator->Play("Receive"); });
    balances->PlayerResourceUpdated.Add(*this, [this](const PlayerResourceUpdate& update) {
      if (IsIn(update.ResourceId, anchor->ids)) Refresh();
    });
    infinity->MultiplierUpdated.Add(*this, [this](const std::string& id, int) {
      if (id == resource->Id) ShowTime();
    });
    pending->ReceiptConfirmed().Add(*this, [this](const ResourceReceiptPtr& receipt) {
      if (IsIn(receipt->ResourceId, anchor->ids)) Confirm(*receipt);
    });
    features->Recorded.Add(*this, [this] { AskShop(); });  // the shop may have opened to a new player
    AskShop();
    CatchUp();
  }

  // It may have missed something while it was switched off.
  void OnEnabled(bool enabled) override {
    if (enabled) CatchUp();
  }

  void Tick() override {
    if (shown != goal) Count();
    if (std::exchange(shownSecond, clock->EpochNow()) != clock->EpochNow()) ShowTime();
  }

 private:
  void AskShop() {
    isSold = purchases->IsSold(resource->Id);
    ShowTime();
  }

  // Tells how much has come once nothing flies here any more. Of several purses for one resource the uppermost does:
  // that of a popup, not the one below.
  void Confirm(const IResourceReceipt& receipt) {
    Refresh();
    const auto* change = dynamic_cast<const TransactionReceipt*>(&receipt);
    if (!change || !view->IsActive() || FindAnchor(resource->Id) != anchor) return;
    SceneObject& canvas = *root->Canvas->object;
    arrived += change->Delta();
    if (IsReceiving()) return;
    popTexts->Show(std::to_string(std::exchange(arrived, 0)), canvas,
                   Vec2(canvas.ToLocal(view->object->Position())) - Vec2(0, 150));
  }

  // The player may have spent some of what still flies here.
  int Arrived(const std::string& id) const { return std::max(balances->GetAdjustedResourceAmount(id), 0); }
  int Arrived() const {
    int sum = 0;
    for (const std::string& id : anchor->ids) sum += Arrived(id);
    return sum;
  }

  // A new count takes over from the one that is running.
  void Refresh() {
    const int amount = Arrived();
    if (amount == goal) return ShowTime();
    animator->Play(amount > goal ? "Gain" : "Spend");
    start = shown;
    goal = amount;
    passed = 0;
    ShowTime();
  }
  // What a run has brought home is counted before the player's eyes.
  Task<> CatchUp() {
    constexpr float SecondsToLook = 0.7f;
    goal = 0;
    for (const std::string& id : anchor->ids) goal += seen->amounts[id];
    ShowAmount(goal);
    ShowTime();
    co_await RealSeconds(SecondsToLook);
    if (!view) co_return;
    if (Arrived() > goal) feedback->PlayFeedback("reward_collected");
    Refresh();
  }
  void Count() {
    passed += Time::UnscaledDelta();
    const float way = static_cast<float>(goal) - static_cast<float>(start);
    const float duration =
        std::clamp(look->countUpdateSpeed * std::abs(way), look->countUpdateMinDuration, look->countUpdateMaxDuration);
    const float part = passed / duration;
    ShowAmount(part < 1 ? start + static_cast<int>(way * part) : goal);
    if (shown != goal) return;
    for (const std::string& id : anchor->ids) seen->amounts[id] = Arrived(id);
  }

  // What refills or has a cap also tells how much there can be.
  void ShowAmount(int value) {
    shown = value;
    amount->text = FormatCurrencyAmount(value);
    const int64_t full = Full();
    if (full > 0) amount->text += fmt::format("/{}", full);
    amount->color = full < 1 || (value > 0 && value < full) ? look->defaultColor
                    : value < 1                             ? look->emptyColor
                                                            : look->fullColor;
  }
  int64_t Full() const { return std::max<int64_t>({resource->MaxAmount, resource->ReplenishThreshold, 0}); }

  void ShowTime() {
    DateTime end;
    const bool isInfinite = infinity->IsInfinite(resource->Id, end) && !IsReceiving();
    infinite->SetActive(isInfinite);
    amount->object->SetActive(!isInfinite);
    time->text = isInfinite ? FormattedTime(end - clock->UtcNow(), false) : TimeUntilNext();
    plus->SetActive(!isInfinite && (resource->MaxAmount < 1 || goal < resource->MaxAmount) && isSold);
  }
  // Something still flies here.
  bool IsReceiving() const {
    const auto& receipts = pending->Receipts();
    return std::ranges::any_of(
        receipts, [this](const ResourceReceiptPtr& receipt) { return IsIn(receipt->ResourceId, anchor->ids); });
  }

  std::string TimeUntilNext() const {
    const auto balance = balances->GetPlayerResource(resource->Id);
    const int64_t enough = std::max<int64_t>(resource->ReplenishThreshold, resource->DailyReplenishThreshold);
    if (!balance || enough < 1) return "";
    if (balance->Amount >= enough) return resource->DailyReplenishThreshold > 0 ? "" : "Full";
    if (balance->NextRefill) return FormattedTimePrecise(*balance->NextRefill - clock->UtcNow());
    return resource->DailyReplenishAmount > 0 ? FormattedTimePrecise(days->TimeUntilNextReset()) : "";
  }

  Element<RewardAnchor> anchor;
  Element<ResourceWidgetView> look;
  Element<Animator> animator;
  Element<Image> icon{"Icon"};
  Element<Text> amount{"Amount"}, time{"Time"};
  Element<SceneObject> infinite{"Infinite"}, plus{"Plus"};
  Element<Button> buy;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<ResourceCombinations> combinations;
  Needs<PlayerResourceHandler> balances;
  Needs<PlayerResourceMultiplierHandler> infinity;
  Needs<PendingReceipts> pending;
  Needs<IDateTimeProvider> clock;
  Needs<DailyTimerService> days;
  Needs<PopTextController> popTexts;
  Needs<WidgetPurchasingHandler> purchases;
  Needs<FeatureAccessTracker> features;
  Needs<SeenAmounts> seen;
  Needs<IFeedbackController> feedback;
  NeedsRef<UiRoot> root;
  const Resource* resource = nullptr;  // the first of several
  bool isSold = false;
  int shown = 0, start = 0, goal = 0;  // where the count is, where it began and where it ends
  float passed = 0;                    // seconds since then
  int arrived = 0;                     // and not told yet
  int64_t shownSecond = 0;
};
PRESENTER(ResourceWidgetPresenter, "purse")
REGISTER(ResourceWidgetView)

}  // namespace Talvero::Metagame::Commons::inline Resources
