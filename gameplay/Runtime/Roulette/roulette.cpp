// Before its first room a run may begin with a wheel. What it gives is collected like everything that the run finds.
#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Utilities/glance.h"
#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/random.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "game-commons/Runtime/Roulette/roulette-rewards.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Rewards/resource-widgets.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

struct RouletteReward {
  float Weight = 0;
  std::vector<ResourceReward> Rewards;
  std::vector<GachaReward> Surprises;  // nobody knows yet what is in them

  std::string ToText() const {  // for the log
    const auto idsOf = [](const auto& rewards) {
      std::vector<std::string> ids;
      for (const auto& reward : rewards) ids.push_back(reward.RewardId());
      return fmt::format("{}", fmt::join(ids, ", "));
    };
    return fmt::format("RouletteReward(Weight={}, ResourceRewards=[{}], GachaRewards=[{}])", Weight, idsOf(Rewards),
                       idsOf(Surprises));
  }
};
struct RouletteRewardContext {
  std::vector<RouletteReward> Rewards;  // as they lie on the wheel, clockwise
};

class RouletteWheel : public Component {
 public:
  std::vector<Color> sliceColors;                                       // in turn
  IntRange spinCount;                                                   // turns, both included
  float timePerSpin = 0.36f;                                            // seconds
  float overShootTime = 0.15f, overShootAngle = 15;                     // how it is wound up first
  Curve spinCurve{{{0, 0, 0, 2}, {1, 1}}}, overShootCurve = spinCurve;  // it slows down
  float resourceDrawerDelay = 1, collectDelay = 2;                      // seconds to see the counters, and what was won
  DESCRIBE(RouletteWheel, (Component), sliceColors, spinCount, timePerSpin, overShootTime, overShootAngle, spinCurve,
           overShootCurve, resourceDrawerDelay, collectDelay)
};
REGISTER(RouletteWheel)

// All slices are equally wide, however likely each one is.
class RouletteRewardPresenter final : public Presenter {
 public:
  void Prepare() override {
    for (size_t i = 0; i < context->Rewards.size(); ++i) AddSlice(i);
    spin->clicked.Add(*this, [this] {
      if (!std::exchange(spun, true)) Spin();
    });
  }
  Task<> WaitForPrize() const { return seen; }  // what comes next may do so while the wheel leaves

 private:
  float SliceAngle() const { return 360.0f / static_cast<float>(context->Rewards.size()); }

  void AddSlice(size_t index) {
    SceneObject& slice = Clone(Assets::NeedTemplate("roulette-slice"), &*wheel);
    slice.SetLocalRotation(-SliceAngle() * static_cast<float>(index));
    Image& area = *slice.Child("Area")->Get<Image>();
    area.fillAmount = SliceAngle() / 360;
    area.object->SetLocalRotation(SliceAngle() / 2);
    area.color = moves->sliceColors[index % moves->sliceColors.size()];
    const RouletteReward& reward = context->Rewards[index];
    SceneObject& prizes = *slice.Child("Prizes");
    for (const ResourceReward& one : reward.Rewards) AddPrize(prizes, icons->LoadSprite(one.ResourceId), one.Amount);
    for (const GachaReward& one : reward.Surprises) AddPrize(prizes, one.IconAddress.Get(), one.Pulls);
    if (prizes.Children().size() > 1) prizes.SetLocalScale(0.7f);  // side by side
  }

  static void AddPrize(SceneObject& prizes, std::shared_ptr<Sprite> icon, int amount) {
    SceneObject& prize = Clone(Assets::NeedTemplate("roulette-prize"), &prizes);
    prize.Child("Icon")->Get<Image>()->sprite = std::move(icon);
    prize.Child("Amount")->Get<Text>()->text = FormatCurrencyAmount(amount);
  }

  Task<> Spin() {
    spin->interactable = false;
    feedback->PlayFeedback("swell");
    reports->SendStep(FtueDispatchReason::RouletteSpun);
    const RouletteReward& won =
        *WeightedChoice(*random->UnseededRng, context->Rewards, [](auto& one) { return one.Weight; });
    Log::Info("The wheel gives {}", won.ToText());
    const size_t slice = &won - context->Rewards.data();
    co_await TurnTo(slice);
    feedback->PlayFeedback("room_cleared");
    spin->object->SetActive(false);
    view->Play("Won");
    const Task<> collecting = Collect(won, wheel->Children()[slice]->Child("Prizes")->Position());
    co_await Watched(collecting);
    if (!collecting.IsDone()) found->view->object->SetActive(false);  // nothing flies over what comes next
    seen.Complete();
    if (view) co_await Hide();
  }

  // It is wound up a little first, and comes to rest somewhere in the slice after a few turns.
  Task<> TurnTo(size_t slice) {
    const IntRange count = moves->spinCount;
    const auto turns = static_cast<float>(Random::Range(count.Min, count.Max + 1));  // not for show: the room waits
    const float withinSlice = SliceAngle() / 2.1f;
    const float end =
        SliceAngle() * static_cast<float>(slice) - 360 * turns + Random::ForShow().Range(-withinSlice, withinSlice);
    const auto turn = [this](float from, float to, const Curve& curve) {
      return [=, this](float t) { Turn(glm::mix(from, to, curve(t))); };
    };
    const float woundUp = moves->overShootAngle;
    co_await Animate(*view, moves->overShootTime, Ease::Linear, turn(0, woundUp, moves->overShootCurve));
    const Task<> turning =
        Animate(*view, moves->timePerSpin * turns, Ease::Linear, turn(woundUp, end, moves->spinCurve));
    co_await Watched(turning);
    turning.Stop();
    Turn(end);
  }

  // The borders between slices knock against the pointer.
  void Turn(float angle) {
    wheel->SetLocalRotation(angle);
    const int border = static_cast<int>(std::floor(angle / SliceAngle() + 0.5f));
    if (std::exchange(lastBorder, border) != border) feedback->PlayFeedback("wheel_tick");
  }

  // From the slice to the counters that come out for them.
  Task<> Collect(RouletteReward won, Vec3 from) {
    std::vector<ResourceReward> prizes = won.Rewards;
    for (const GachaReward& surprise : won.Surprises)
      for (const ResourceReward& drawn : surprises->Resolve(surprise)) prizes.push_back(drawn);
    for (const ResourceReward& prize : prizes) found->Open(prize.ResourceId);
    const float collectDelay = moves->collectDelay;  // the wheel may be gone by then
    co_await RealSeconds(moves->resourceDrawerDelay);
    std::vector<Task<>> arrivals;
    for (const ResourceReward& prize : prizes) arrivals.push_back(Bring(prize, from));
    co_await All(arrivals);
    co_await RealSeconds(collectDelay);
  }

  Task<> Bring(ResourceReward prize, Vec3 from) {
    co_await emissions->EmitAsync(prize.ResourceId, prize.Amount, from);
    accumulator->Update({prize.ResourceId, prize.Amount});
  }

  Element<SceneObject> wheel{"Wheel"};
  Element<RouletteWheel> moves{"Wheel"};
  Element<Button> spin{"Spin"};
  Needs<RouletteRewardContext> context;
  Needs<RoomRngContext> random;
  Needs<ResourceIconLoader> icons;
  Needs<ResourceGachaResolver> surprises;
  Needs<RewardEmissions> emissions;
  Needs<AccumulatedWidgetsPresenter> found;
  Needs<ResourceAccumulator> accumulator;
  Needs<IFeedbackController> feedback;
  Needs<IFtueAnalyticsHandler> reports;
  bool spun = false;
  Source<> seen{*this};
  int lastBorder = 0;
};

class RouletteRewardsSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnDisplay() override {
    if (run->RunType != RunType::Main || run->CurrentRoomIndex > 0 || run->RoomSubIndex > 0) return nullptr;
    RouletteRewardContext offer{WorldRewards()};
    if (offer.Rewards.empty()) return nullptr;
    Shuffle(offer.Rewards);
    return std::make_shared<AsyncGameplayTask>(
        [this, offer] { return ui->CreateOverlay<RouletteRewardPresenter>(offer)->WaitForPrize(); });
  }

 private:
  std::vector<RouletteReward> WorldRewards() const {
    const auto* world = FindBy(&WorldRouletteMultiplier::WorldNumber, run->WorldIndex + 1, multipliers->multipliers);
    if (!world || world->Multiplier <= 0) return {};
    if (stats->Get<int>(StatIds::ROULETTE_SPINS) <= 0) return {};
    std::vector<RouletteReward> all;
    for (const BaseWorldRouletteReward& base : rewards->rewards) {
      if (base.weight <= 0) continue;
      RouletteReward& slice = all.emplace_back(base.weight, base.resourceRewards, base.gachaRewards);
      for (ResourceReward& reward : slice.Rewards) reward.Amount *= world->Multiplier;
      for (GachaReward& surprise : slice.Surprises) surprise.Pulls *= world->Multiplier;
    }
    return all;
  }

  Needs<ActiveRun> run;
  Needs<IStatProvider> stats;
  Needs<BaseWorldRouletteRewards> rewards;
  Needs<WorldRouletteMultipliers> multipliers;
  Needs<UiFactory> ui;
};

PRESENTER(RouletteRewardPresenter, "roulette")
ROOM_SYSTEMS(RouletteRewardsSystem)

}  // namespace Talvero::Ottrel::Gameplay
