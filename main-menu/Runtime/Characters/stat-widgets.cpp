// How strong the player's heroes are in all, where it can be seen to grow. The icons of an upgrade fly here, and with
// the first of them the number begins to run; on the menu it waits until no screen covers it.
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/presenter.h"
#include "ui/ramping.h"
#include "ui/ui-root.h"

namespace Talvero::Ottrel::MainMenu {

class StatWidgetPresenter : public Presenter, public ITickable {
 public:
  explicit StatWidgetPresenter(std::string_view statId) : statId(statId) {}
  void Prepare() override {
    anchor->ids = {std::string(statId)};
    anchor->arrived.Add(*this, [this] { widgets->PlayCollect(statId); });
    widgets->collected.Add(*this, [this](std::string_view stat) {
      if (stat == statId) animator->Play("Receive");
    });
    widgets->refreshed.Add(*this, [this](std::string_view stat) { isOutdated |= stat == statId; });
    widgets->asked.Add(*this, [this](std::string_view stat, Ref<SceneObject>& target) {
      if (stat == statId) target = view->object;
    });
    Count(true);
  }
  void Tick() override {
    if (isOutdated && !IsCovered()) Count(false);
  }

 private:
  bool IsCovered() const {
    const SceneObject* const top = root->TopOverlay();
    if (!top) return false;
    const SceneObject* place = &*view->object;
    while (place && place != top) place = place->Parent();
    return !place;
  }
  void Count(bool instantly) {
    isOutdated = false;
    number->SetValue(static_cast<float>(stats->Get<int>(statId)), instantly);
  }

  const std::string_view statId;
  Element<RewardAnchor> anchor;
  Element<RampingText> number;
  Element<Animator> animator;
  Needs<IStatProvider> stats;
  Needs<StatWidgetHandler> widgets;
  NeedsRef<UiRoot> root;
  bool isOutdated = false;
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
