// A row of tabs for what lies side by side in a ScrollView: one for each part, in the same order. A tap leads there,
// and while the player scrolls, the tab of what he sees is chosen. What is switched off has no tab.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class SectionTabs : public Component {
 public:
  Ref<ScrollView> sections;

  void LeadTo(const SceneObject& section);
  void OnCreated() override;
  void Update() override;
  DESCRIBE(SectionTabs, (Component), sections)

 private:
  std::span<SceneObject* const> Sections() const { return sections->content->object->Children(); }
  const SceneObject* Seen() const;
  void Choose(const SceneObject& section);

  Ref<const SceneObject> ledTo;  // until the player scrolls
};

}  // namespace Talvero::UI
