// What is heavy, is felt: when a thrown hero first hits something hard, the room trembles and time holds its breath.
#pragma once

#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Explosions/explosions.h"

namespace Talvero::Ottrel::Gameplay {

class HeavyHits final : public GameplayEventListenerBase,
                        public ICasterCollisionReceiver,
                        public ITickable,
                        public IDisposable {
 public:
  void ReceiveCollision(const CollisionContext& collision) override;
  void Tick() override;
  void Dispose() override { Release(); }

 protected:
  void OnCharacterThrowInternal(const std::string& characterId) override { waits = true; }

 private:
  void Release();

  Needs<ActiveScreenShakes> screenShakes;
  bool waits = false;  // for the first hit of a throw
  float held = 0;      // seconds for which time still stands
};

}  // namespace Talvero::Ottrel::Gameplay
