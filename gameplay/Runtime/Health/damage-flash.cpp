// The edges of the screen turn red when the launcher loses health.
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

class DamageFlashPresenter final : public Presenter, public ITickable {
 public:
  void Tick() override {
    const int now = run->HealthContext.CurrentHealth;
    if (now < std::exchange(health, now)) view->object->Get<Animator>()->Play("Flash");
  }

 private:
  Needs<ActiveRun> run;
  int health = 0;
};
PRESENTER(DamageFlashPresenter)

}  // namespace Talvero::Ottrel::Gameplay
