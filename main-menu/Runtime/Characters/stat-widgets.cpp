// How strong the player's heroes are in all, where it can be seen to grow. The icons of an upgrade fly here, and with
// the first of them the number begins to run. What grew without any, such as by a pack, is counted by itself: on the
// menu as soon as the player is back there.
#include "engine/scene/animation.h"
#include "engine/time.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/presenter.h"
#include "ui/ramping.h"
#include "ui/ui-root.h"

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
    changes->OnModified(statId).Add(*this, [this](const StatModifier&) {
      constexpr float longestWay = 4;  // seconds until the first icon comes, a new star's show included
      countsAt = Time::UnscaledNow() + longestWay;
    });
    Count(true);
  }
  void Tick() override {
    if (Time::UnscaledNow() >= countsAt && !IsCovered()) Count(false);
  }

 private:
  bool IsCovered() const {
    const auto overlays = root->OverlayRoot->Children();
    if (overlays.empty()) return false;
    const SceneObject* place = &*view->object;
    while (place && place != overlays.back()) place = place->Parent();
    return !place;
  }
  void Count(bool instantly) {
    countsAt = INFINITY;
    number->SetValue(static_cast<float>(stats->Get<int>(statId)), instantly);
  }

  const std::string_view statId;
  UI::Element<Metagame::Commons::RewardAnchor> anchor;
  UI::Element<UI::RampingText> number;
  UI::Element<Animator> animator;
  Needs<IStatProvider> stats;
  Needs<IStatModifierMessageBus> changes;
  NeedsRef<UI::UiRoot> root;
  double countsAt = INFINITY;  // in seconds since the start, unless an icon comes before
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
