#include "ui/section-tabs.h"

#include "engine/data/describe.h"

namespace Talvero::UI {

void SectionTabs::OnCreated() {
  for (size_t i = 0; i < Sections().size(); ++i)
    object->Children()[i]->Get<Button>()->clicked.Add(*this, [this, i] { LeadTo(*Sections()[i]); });
}

void SectionTabs::LeadTo(const SceneObject& section) {
  const auto before = Sections().first(section.SiblingIndex());
  sections->ScrollToPage(std::ranges::count_if(before, [](auto* other) { return other->ActiveSelf(); }));
  ledTo = &section;
  Choose(section);
}

void SectionTabs::Update() {
  for (size_t i = 0; i < Sections().size(); ++i) object->Children()[i]->SetActive(Sections()[i]->ActiveSelf());
  if (sections->velocity != Vec2(0) || (ledTo && !ledTo->ActiveSelf())) ledTo = nullptr;
  const SceneObject* seen = ledTo ? nullptr : Seen();
  if (seen) Choose(*seen);
}

// The section in the middle of the view. Where the content can't scroll on, the eye moves from there to the very end:
// otherwise short sections at the ends would never be chosen.
const SceneObject* SectionTabs::Seen() const {
  const Box all = sections->content->Local();
  const float view = sections->object->Get<Rect>()->Size().x, hidden = std::max(all.Size().x - view, 1.0f);
  const float place = sections->Normalized().x * hidden;
  const float before = std::min(place, view / 2), after = std::min(hidden - place, view / 2);
  const float eye = all.min.x + place + view * before / (before + after);
  const SceneObject* seen = nullptr;
  for (const SceneObject* section : Sections()) {
    if (!section->ActiveSelf()) continue;
    if (seen && section->LocalPosition().x + section->Get<Rect>()->Local().min.x > eye) break;
    seen = section;
  }
  return seen;
}

void SectionTabs::Choose(const SceneObject& section) {
  object->Children()[section.SiblingIndex()]->Get<Toggle>()->Set(true, false);
}

REGISTER(SectionTabs)

}  // namespace Talvero::UI
