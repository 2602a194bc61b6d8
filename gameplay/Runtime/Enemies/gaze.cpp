#include "gameplay/Runtime/Enemies/gaze.h"

#include "engine/data/describe.h"
#include "engine/time.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void Gaze::Update() {
  const SceneObject& eyes = *object->Parent();
  const Vec2 wanted = target ? Normalized(Flat(eyes.ToLocal(Vec3(*target, 0)))) * reach : Vec2(0);
  const Vec2 now = Flat(object->LocalPosition());
  if (!Same(now, wanted)) object->SetLocalPosition(MoveTowards(now, wanted, Time::Delta() * 0.5f));
}

// Enemies watch the hero that is aimed and those that fly, and are afraid when one comes close.
class EnemyAttention final : public GameplaySystemBase {
 public:
  void UnscaledUpdate(float deltaTime) override { Update(deltaTime); }
  void Update(float deltaTime) override {
    for (const Ref<Enemy>& enemy : enemies->Enemies)
      if (enemy && enemy->gaze) Watch(*enemy);
  }

 private:
  static constexpr float FearDistance = 4.5f;

  void Watch(Enemy& enemy) const {
    const Vec2 place = Flat(enemy.object->Position());
    const Character* nearest = nullptr;
    float distance = INFINITY;
    for (const InFlightCharacterContext& flight : inFlight->Values()) {
      if (!flight.Character) continue;
      const float way = glm::distance(place, Flat(flight.Character->object->Position()));
      if (way >= distance) continue;
      distance = way;
      nearest = flight.Character.TryGet();
    }
    if (!nearest) nearest = daraz->LoadedCharacter.TryGet();
    if (nearest)
      enemy.gaze->LookAt(Flat(nearest->object->Position()));
    else
      enemy.gaze->LookAhead();
    enemy.animator->SetBool("Scared", distance < FearDistance);
  }

  Needs<RoomEnemyContext> enemies;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<DarazContext> daraz;
};

REGISTER(Gaze)

ROOM_SYSTEMS(EnemyAttention)

}  // namespace Talvero::Ottrel::Gameplay
