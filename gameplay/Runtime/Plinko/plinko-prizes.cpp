/*
 * Counts what balls win during a wave, pays it out when the wave is over, and keeps the bumpers'
 * health in step with the prizes inside them. Hits on slots and bumpers go through
 * PlinkoRewardConsumer, which adds them to the accumulator and shows them on the counters; Grant
 * then moves the sum into the player's resources and saves the progress. Large bumpers have a
 * state in the progress, found by their ID, while small ones take their health and prize from the
 * layout by size.
 */
#include "gameplay/Runtime/Plinko/plinko-prizes.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/lists.h"
#include "gameplay/Runtime/Plinko/plinko-hud.h"

namespace Talvero::Ottrel::Gameplay {

using Events::BumperRewardEntry;
using Events::BumperSize;
using Events::LargeBumperState;

// Sizes are compared by their order, so whatever comes after Large counts as large, too.
static bool IsLarge(const PlinkoBumper& bumper) { return bumper.bumperSize >= BumperSize::Large; }

// Of a small one.
static const Events::SmallBumperRewardConfiguration& ConfigurationOf(const PlinkoBumper& bumper,
                                                                     const Events::PlinkoLayoutConfiguration& layout) {
  if (const auto* found = FindBy(&Events::SmallBumperRewardConfiguration::Size, bumper.bumperSize, layout.SmallBumpers))
    return *found;
  // A small size that the layout lacks throws, whereas an unknown large bumper is only logged and
  // gives nullptr.
  throw std::invalid_argument("The layout says nothing of bumpers of the size " +
                              std::string(NameOf(bumper.bumperSize)));
}

// The prize that is in a large one; nullptr when the layout or the progress don't know the bumper.
static const BumperRewardEntry* EntryOf(const PlinkoBumper& bumper, const Events::PlinkoLayoutConfiguration& layout,
                                        Events::PlinkoEventProgress& progress) {
  const LargeBumperState* state = progress.FindBumper(bumper.Id);
  if (!state) {
    Log::Error("Could not find persistent bumper state for bumper with ID {}", bumper.Id);
    return nullptr;
  }
  const auto* configuration = layout.FindLargeBumper(bumper.Id);
  // A missing configuration and a state without a current entry end in the same log line.
  const BumperRewardEntry* entry = configuration ? state->CurrentEntry(*configuration) : nullptr;
  if (!entry) Log::Error("Could not find bumper reward configuration for bumper with ID {}", bumper.Id);
  return entry;
}

// --- what is earned

void PlinkoResourceAccumulator::Update(const ResourceAmount& amount) {
  // A negative amount is refused before anything changes. Zero passes and still raises the event.
  if (amount.Amount < 0) return Log::Error("These aren't real resources, you can't take them away.");
  const ResourceAmount now = AddTo(accumulated, amount);
  // Listeners get the total of the visit: if this wave now has 30 and earlier ones brought 50,
  // they hear 80, and beside it the amount just added.
  ResourceUpdated.Raise(now.ResourceId, now.Amount + AmountOf(*consumed, now.ResourceId), amount.Amount);
}

// The wave is added to the visit's total before it is emptied, so a second call in a row returns
// nothing and adds nothing.
EarnedResources PlinkoResourceAccumulator::Consume() {
  for (const ResourceAmount& reward : accumulated) AddTo(*consumed, reward);
  return std::exchange(accumulated, {});
}

// The product is rounded, not cut: a ball value of 2.6 times 3 is 7.8 and pays 8. In the default
// rounding mode a half goes to the even number, so 2.5 pays 2.
ResourceAmount PlinkoRewardConsumer::GoldFor(int multiplier) const {
  const float gold = stats->Get<float>(StatIds::CACHINKO_BALL_VALUE) * static_cast<float>(multiplier);
  return {ids->goldResourceId, static_cast<int>(std::nearbyint(gold))};
}

// For gold the multiplier scales the value of a ball; for other resources it is the amount itself,
// so 5 pays five.
ResourceAmount PlinkoRewardConsumer::RewardOf(const Events::PlinkoTubeConfiguration& tube) const {
  if (tube.ResourceId == ids->goldResourceId) return GoldFor(tube.Multiplier);
  return {tube.ResourceId, tube.Multiplier};
}

void PlinkoRewardConsumer::Add(const ResourceAmount& reward, Vec2 place) {
  accumulator->Update(reward);
  counters->Collect(reward, place);
}

// Slots are numbered from the left, so the layout's tubes must stand in the same order.
void PlinkoRewardConsumer::AddSlotReward(int slotIndex, Vec2 place) {
  Add(RewardOf(layout->Tubes.at(slotIndex)), place);
}

// An entry of a large bumper may hold a resource, a gacha or both, and both are paid. The gacha is
// drawn here, and each thing drawn is added on its own.
void PlinkoRewardConsumer::AddBumperReward(const PlinkoBumper& bumper) {
  const Vec2 place = Flat(bumper.object->Position());
  if (!IsLarge(bumper)) return Add(GoldFor(ConfigurationOf(bumper, *layout).CashMultiplier), place);
  const BumperRewardEntry* entry = EntryOf(bumper, *layout, *progress);
  if (!entry) return;
  if (entry->ResourceReward) Add({entry->ResourceReward->ResourceId, entry->ResourceReward->Amount}, place);
  if (!entry->GachaReward) return;
  for (const auto& drawn : gachas->Resolve(*entry->GachaReward)) Add({drawn.ResourceId, drawn.Amount}, place);
}

// All of it in one frame: a game that is killed has paid the wave and kept its cracks, or neither.
void PlinkoRewardConsumer::Grant() {
  // This empties the accumulator before anything is paid, so a later call can't pay the same
  // prizes again. The copy in the analytics stays for the news that is told after the animation.
  analytics->WaveRewards = accumulator->Consume();
  for (const ResourceAmount& reward : analytics->WaveRewards)
    Log::Guarded("a prize of the board", [&] { resources->Update(reward.ResourceId, reward.Amount); });
  progressProvider->SaveProgress(*progress);
}

// The payment comes before the first wait, so it doesn't depend on the feedback or the counters
// coming to an end. Meanwhile the flag keeps CanLaunch false.
Task<> PlinkoRewardConsumer::ConsumeAccumulatedRewardsAsync() {
  consuming = true;
  try {
    Grant();
    co_await Seconds(visuals->delayBeforeConsume);
    hud->PlayConsumeRewardFeedback();
    co_await Until([this] { return !counters->IsAnimating(); });
    co_await Seconds(visuals->delayBeforeNewWave);
  } catch (...) {
    Log::Caught("the end of a wave");  // the next one can begin all the same
  }
  // This is reached after a failure, too; if the flag stayed true, CanLaunch would refuse every
  // further wave.
  consuming = false;
}

// --- bumpers

void PlinkoBumperController::Initialize() {
  MessageBus<PlinkoBumperDamageContext>::RegisterListener(
      *this, [this](const PlinkoBumperDamageContext& hit) { OnDamaged(*hit.Bumper); });
  MessageBus<PlinkoBumperDestroyedContext>::RegisterListener(
      *this, [this](const PlinkoBumperDestroyedContext& burst) { OnDestroyed(*burst.Bumper); });
}

// What is kept of a large bumper is the lost share, not its health, so it can be applied to
// whatever Hp the entry has: a Progress of 0.25 with 200 Hp leaves 150 of 200.
bool PlinkoBumperController::TrySetBumperHp(PlinkoBumper& bumper) const {
  if (!IsLarge(bumper)) {
    const int hp = ConfigurationOf(bumper, *layout).Hp;
    bumper.SetHealth(hp, hp);
    return true;
  }
  const BumperRewardEntry* entry = EntryOf(bumper, *layout, *progress);
  if (!entry) return false;
  // At least one: what is kept may be of a time when it stood more.
  const float left = (1 - progress->FindBumper(bumper.Id)->Progress) * static_cast<float>(entry->Hp);
  bumper.SetHealth(std::max(static_cast<int>(std::nearbyint(left)), 1), entry->Hp);
  return true;
}

// When an entry has both, the gacha is shown and the resource isn't, although both are paid. Small
// bumpers show nothing.
void PlinkoBumperController::ShowReward(PlinkoBumper& bumper) const {
  const BumperRewardEntry* entry = IsLarge(bumper) ? EntryOf(bumper, *layout, *progress) : nullptr;
  if (!entry) return;
  if (entry->GachaReward)
    bumper.DisplayRewards(entry->GachaReward->IconAddress.Get(), entry->GachaReward->Pulls);
  else if (entry->ResourceReward)
    bumper.DisplayRewards(icons->LoadSprite(entry->ResourceReward->ResourceId), entry->ResourceReward->Amount);
}

// When Left gives 0.25, Progress becomes 0.75, which TrySetBumperHp can turn back into health. It
// stays in memory until Grant saves it.
void PlinkoBumperController::OnDamaged(const PlinkoBumper& bumper) {
  if (LargeBumperState* state = progress->FindBumper(bumper.Id)) state->Progress = 1 - bumper.Left();
}

// It pays what was in it, and only then the next prize comes.
void PlinkoBumperController::OnDestroyed(PlinkoBumper& bumper) {
  destroyed.push_back(&bumper);
  rewards->AddBumperReward(bumper);
  if (LargeBumperState* state = progress->FindBumper(bumper.Id)) {
    // The state must move on before ShowReward and TrySetBumperHp, which both read it. With
    // Progress at 0, the bumper gets the full Hp of its new entry.
    ++state->CurrentRewardTableIndex;
    state->Progress = 0;
  }
  ShowReward(bumper);
  TrySetBumperHp(bumper);
}

// The list is taken out as a whole, so the next wave starts with an empty one.
void PlinkoBumperController::ResetBumpers() {
  for (const Ref<PlinkoBumper>& bumper : std::exchange(destroyed, {})) bumper->object->SetActive(true);
}

}  // namespace Talvero::Ottrel::Gameplay
