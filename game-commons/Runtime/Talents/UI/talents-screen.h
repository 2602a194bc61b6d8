// All talents there are, and what the player has of them. New ones come from packs that are opened here.
#pragma once

#include "game-commons/Runtime/Talents/UI/talent-pull.h"

namespace Talvero::Ottrel::Commons::inline Talents {

class TalentsScreenPresenter final : public UI::Presenter {
 public:
  void Prepare() override;

 private:
  void RefreshCards();  // those that are furthest first
  void RefreshPull();
  Task<> UseKeys();
  int Keys() const;

  UI::Element<SceneObject> cards{"Cards"};
  UI::Element<Button> pull{"Pull"};
  UI::Element<Text> keyAmount{"Pull/Label"}, pity{"Pity"};
  Needs<TalentCards> catalogue;
  Needs<PlayerTalentController> talents;
  Needs<TalentGachaController> gacha;
  Needs<TalentGachaFlow> packs;
  Needs<UI::UiFactory> ui;
  Needs<Talvero::Commons::IPlayerResourceHandler> balances;
  Needs<Metagame::Commons::ResourceSettings> resources;
  Needs<QuestMessageBus> quests;
  bool busy = false;
};

}  // namespace Talvero::Ottrel::Commons::inline Talents
