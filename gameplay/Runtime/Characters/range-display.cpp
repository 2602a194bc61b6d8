// Rings around heroes in flight show how far their abilities reach, until the last of them has landed.
#include "game-commons/Runtime/Effects/target-effects.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct DisplayedRangeContext {
  Ref<PoolableVfx> Vfx;
  Ref<Gameplay::Character> Character;
};
using DisplayedRangeIndicators = ReferenceContextCollectionBase<DisplayedRangeContext>;

class CharacterRangeDisplaySystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  void TryDisplayRange(const Ref<Character>& hero);
  void Cleanup();

  Needs<InFlightCharacterQueue> inFlight;
  Needs<DisplayedRangeIndicators> displayed;
  Needs<CharacterCollection> characters;
  Needs<IParameterProvider> parameters;
  Needs<VfxPoolManager> vfxPools;
};

void CharacterRangeDisplaySystem::Update(float deltaTime) {
  if (!inFlight->Any()) return Cleanup();
  for (const InFlightCharacterContext& flight : inFlight->Values())
    if (!displayed->Any([&](const DisplayedRangeContext& shown) { return shown.Character == flight.Character; }))
      TryDisplayRange(flight.Character);
  for (const DisplayedRangeContext& shown : displayed->Values())
    if (shown.Character && shown.Vfx)
      shown.Vfx->object->SetPosition(Vec3(Flat(shown.Character->object->Position()), -3));
}

void CharacterRangeDisplaySystem::TryDisplayRange(const Ref<Character>& hero) {
  const CharacterConfiguration* configuration = characters->TryGetCharacter(hero->id);
  if (!configuration || configuration->rangeVfx.empty()) return;
  const auto* targets = configuration->ability->abilityEffects.Find<MarkTargetsInRange>();
  if (!targets) return;
  const Ref<PoolableVfx> ring = vfxPools->Show(configuration->rangeVfx, Vec3(Flat(hero->object->Position()), -3));
  if (const auto radial = As<IRadialVfx>(ring)) radial->SetRadius(parameters->Get(hero->id, targets->Radius));
  displayed->Create({.Vfx = ring, .Character = hero});
}

void CharacterRangeDisplaySystem::Cleanup() {
  for (const DisplayedRangeContext& shown : displayed->Values()) vfxPools->Return(shown.Vfx);
  displayed->Clear();
}

ROOM_SYSTEMS(CharacterRangeDisplaySystem)
ROOM_QUEUE(DisplayedRangeIndicators, 2)

}  // namespace Talvero::Ottrel::Gameplay
