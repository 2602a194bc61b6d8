#include "gameplay/Runtime/UI/shots-left.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

void ShotsLeftView::Show(int left, int ofAll, bool aims) {
  constexpr int Most = 8;
  object->SetActive(ofAll > 0 && ofAll <= Most);  // there are as good as endless ones, too
  if (!object->ActiveSelf()) return;
  while (static_cast<int>(object->Children().size()) < ofAll) Clone(*firstDot, object);
  for (int i = 0; i < ofAll; ++i) {
    Animator& dot = *object->Children()[i]->Get<Animator>();
    const std::string_view state = i >= left ? "Deduct" : aims && i == left - 1 ? "Highlight" : "Idle";
    if (dot.State() != state) dot.Play(state);
  }
}

REGISTER(ShotsLeftView)

}  // namespace Talvero::Ottrel::Gameplay
