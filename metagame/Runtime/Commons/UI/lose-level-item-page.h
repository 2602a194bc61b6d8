// One page of what a player loses with a level. Pages are found by their ids.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Metagame::Commons {

class LoseLevelItemPage : public Component {
 public:
  Ref<Text> text;
  virtual std::string Id() const = 0;
  void SetText(std::string value) { text->text = std::move(value); }
  DESCRIBE(LoseLevelItemPage, (Component), text)
};

}  // namespace Talvero::Metagame::Commons
