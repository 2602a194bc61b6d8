// An area over a text that tells which of the text's links was tapped. It lies in a child of the text's object.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class TextLinks final : public Graphic {
 public:
  Event<const std::string&> clicked;  // with the link's id
  void OnPointerClick(const Pointer& pointer) override;
  DESCRIBE(TextLinks, (Graphic))
};

}  // namespace Talvero::UI
