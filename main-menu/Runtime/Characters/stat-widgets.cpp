// How strong the player's heroes are in all, where it can be seen to grow. The icons of an upgrade fly here, and with
// the first of them the number begins to run. What grew without any, such as by a pack, is counted by itself.
#include "engine/scene/animation.h"
#include "engine/time.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::MainMenu {

using namespace Talvero::Ottrel::Commons;

class StatWidgetPresenter : public UI::Presenter, public ITickable {
 public:
  explicit StatWidgetPresenter(std::string_view statId) : statId(statId) {}
  void Prepare() override {
    anchor->resourceId = std::string(statId);
    anchor->arrived.Add(*this, [this] {
      animator->Trigger("Receive");
      Count(false);
    });
    Count(true);
  }
  void Tick() override {
    constexpr float longestWay = 4;  // seconds until the first icon comes, a new star's show included
    waited = stats->Get<int>(statId) == number->TargetValue() ? 0 : waited + Time::UnscaledDelta();
    if (waited > longestWay) Count(false);
  }

 private:
  void Count(bool instantly) { number->SetValue(static_cast<float>(stats->Get<int>(statId)), instantly); }

  const std::string_view statId;
  UI::Element<Metagame::Commons::RewardAnchor> anchor;
  UI::Element<UI::RampingText> number;
  UI::Element<Animator> animator;
  Needs<IStatProvider> stats;
  float waited = 0;
};

class AttackPowerPresenter final : public StatWidgetPresenter {
 public:
  AttackPowerPresenter() : StatWidgetPresenter(StatIds::ATTACK_POWER) {}
};
class HealthPresenter final : public StatWidgetPresenter {
 public:
  HealthPresenter() : StatWidgetPresenter(StatIds::MAX_HEALTH) {}
};
PRESENTER(AttackPowerPresenter)
PRESENTER(HealthPresenter)

}  // namespace Talvero::Ottrel::MainMenu
