// Heroes and gadgets leave the room: once they have come to rest, or at once. Their removal is seen, and they go back
// to their pool.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

enum class CasterDiscardReason { KillZone, Ability, Delayed };
struct CasterDiscardContext {
  Ref<Gameplay::Caster> Caster;
  CasterDiscardReason Reason = CasterDiscardReason::Delayed;
  float DiscardDelay = 2;  // seconds at rest
  float InactiveTime = 0;
};
class CasterDiscardQueue final : public ReferenceContextCollectionBase<CasterDiscardContext> {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  CasterDiscardContext* Find(const Caster& caster);      // nullptr: it doesn't wait to leave
  void CreateOnce(const CasterDiscardContext& discard);  // unless its caster waits already
};

struct ICasterDiscardListener {
  virtual void OnCasterDiscarded(const Caster& caster) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
