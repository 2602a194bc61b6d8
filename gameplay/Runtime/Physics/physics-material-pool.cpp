#include "gameplay/Runtime/Physics/physics-material-pool.h"

#include "engine/pool.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class PhysicsMaterialPool final : public virtual Service, public IPhysicsMaterialPool {
 public:
  static constexpr size_t Most = 25;  // that wait

  std::shared_ptr<PhysicsMaterial> Get(const std::shared_ptr<PhysicsMaterial>& basic) override {
    auto material = pool.Take();
    *material = basic ? *basic : PhysicsMaterial();
    return material;
  }
  void TakeFrom(Body& body) override {
    if (body.Material()) pool.Release(body.Material());
    body.SetMaterial(nullptr);
  }

 private:
  Pool<std::shared_ptr<PhysicsMaterial>> pool{{.create = [] { return std::make_shared<PhysicsMaterial>(); }}, Most};
};

ROOM_SERVICES(PhysicsMaterialPool)

}  // namespace Talvero::Ottrel::Gameplay
