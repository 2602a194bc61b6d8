#include "gameplay/Runtime/Mechanics/mechanic-vfx.h"

#include "commons/Runtime/Vfx/vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class MechanicVfxListener final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    MessageBus<MechanicVfxContext>::RegisterListener(
        *this, [this](const MechanicVfxContext& wanted) { vfxPools->Show(wanted.VfxKey, wanted.Position); });
  }

 private:
  Needs<IVfxPoolManager> vfxPools;
};

ROOM_SERVICES(MechanicVfxListener)

}  // namespace Talvero::Ottrel::Gameplay
