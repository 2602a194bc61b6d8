// What the player may switch on and off, and who he is when he needs help. He can also begin anew.
#pragma once

#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/presenter.h"

namespace Talvero::Metagame::Commons {

class SettingsPopupPresenter final : public Presenter {
 public:
  void Prepare() override { purses->AddRequest(*this, {}); }  // none is seen meanwhile

 private:
  Needs<DynamicResourceWidgets> purses;
};

}  // namespace Talvero::Metagame::Commons
