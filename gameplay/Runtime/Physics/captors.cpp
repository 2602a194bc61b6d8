#include "gameplay/Runtime/Physics/captors.h"

namespace Talvero::Ottrel::Gameplay {

bool IsHeld(const std::vector<std::shared_ptr<IRigidbodyCaptor>>& captors, const Ref<Body>& body) {
  return body && std::ranges::any_of(captors, [&](const auto& captor) { return captor->IsRigidbodyCaptured(body); });
}

}  // namespace Talvero::Ottrel::Gameplay
