// All talents there are, and what the player has of them. New ones come from packs that are opened here.
#pragma once

#include "game-commons/Runtime/Talents/UI/talent-pull.h"

namespace Talvero::Ottrel::Commons::inline Talents {

class TalentsScreenPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  void RefreshCards();  // those that are furthest first

  Element<SceneObject> cards{"Cards"};
  Needs<TalentCards> catalogue;
  Needs<PlayerTalentController> talents;
  Needs<TalentGachaFlow> packs;
  Needs<UiFactory> ui;
  Needs<DynamicResourceWidgets> purses;
};

}  // namespace Talvero::Ottrel::Commons::inline Talents
