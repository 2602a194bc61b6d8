// A message that leaves the player nothing but to quit the game.
#pragma once

#include "ui/presenter.h"

namespace Talvero::UI {

struct BlockingTextContext {
  std::string Title, Body;
};

class BlockingTextPresenter : public Presenter {
 public:
  void Prepare() override;

 private:
  Needs<BlockingTextContext> context;
  Element<Text> title{"Title"}, body{"Text"};
  Element<Button> quit{"Quit"};
};

}  // namespace Talvero::UI
