// A second game scene: tubes without a run.
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "gameplay/announce.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {

class SecondScope : public SceneScope {
 public:
  void OnStart() override { Build(Scopes::Root()); }
  void Configure(Builder& builder) override {
    CommonGameplayBindings::Configure(builder);
    static constexpr const char* systems[] = {"MessageQueueConsumptionSystem", "PneumaticTubeSystem",
                                              "DelayedExecutionSystem"};
    GameplayBindings::Systems(builder, systems);
    GameplayBindings::Services(builder);
    VfxBindings::Configure(builder);
    ScopedStatBindings::Configure(builder);
    ContextQueueBinder::Bind(builder);
  }
  DESCRIBE(SecondScope, (SceneScope))
};
REGISTER(SecondScope)

}  // namespace Talvero::Ottrel::Gameplay
