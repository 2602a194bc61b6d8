// Lets the pieces of a room, which know no services, show effects.
#pragma once

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

struct MechanicVfxContext {
  std::string_view VfxKey;
  Vec3 Position{0};
};

inline void ShowVfx(std::string_view vfxKey, Vec3 position) {  // empty: nothing
  if (!vfxKey.empty()) MessageBus<MechanicVfxContext>::SendMessage({vfxKey, position});
}

class MechanicVfxListener final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    MessageBus<MechanicVfxContext>::RegisterListener(
        *this, [this](const MechanicVfxContext& wanted) { vfxPools->Show(wanted.VfxKey, wanted.Position); });
  }

 private:
  Needs<IVfxPoolManager> vfxPools;
};

}  // namespace Talvero::Ottrel::Gameplay
