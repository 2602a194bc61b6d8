// A new player's heroes, talents and balances, with the game's own content. Nothing of it is stored.
#pragma once

#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "game-commons/Runtime/Characters/character-bindings.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Decks/deck.h"
#include "game-commons/Runtime/Quests/quest-bindings.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Talents/player-talents.h"

namespace Talvero::Ottrel::Commons {

class Collection {
 public:
  // `before` puts what is stored already into the records. What `install` registers takes the place of the usual
  // services.
  explicit Collection(
      const std::function<void(Scope& root)>& before = [](Scope&) {},
      const std::function<void(Builder& builder)>& install = [](Builder&) {}) {
    Files::SetData("");
    root = Scope::Build(nullptr, [&](Builder& builder) {
      for (const char* settings : {"resources", "resource-settings", "hero-catalogue", "quest-mapping"})
        builder.RegisterInstance(Assets::Load<Settings>(settings));
      Talvero::Commons::JsonBindings::Configure(builder);
      Talvero::Commons::UtilityBindings::Configure(builder);
      Talvero::Commons::PlayerBindings::Configure(builder);
      Talvero::Commons::PlayerResourceBindings::Configure(builder);
      Metagame::Commons::FeatureBindings::Configure(builder);
      builder.Register<Talvero::Commons::News>();
      Talvero::Commons::RegisterJsonConfig<Talvero::Commons::TimeSettings>(builder);
      builder.Register<Talvero::Commons::ScheduleProvider>();
      RootQuestBindings::Configure(builder);
      RootStatBindings::Configure(builder);
      RootGachaPullBindings::Configure(builder);
      RootCharacterBindings::Configure(builder);
      RootTalentBindings::Configure(builder);
      install(builder);
      builder.OnBuilt(before);
    });
    menu = Scope::Build(root, [](Builder& builder) {
      ScopedStatBindings::Configure(builder);
      ScopedCharacterBindings::Configure(builder);
      ScopedTalentBindings::Configure(builder);
      builder.Register<DraftController>();
      builder.Register<SeededDeckBuilder>();
    });
    Files::SetData(data);
  }
  ~Collection() { root->Dispose(); }

  void Give(std::string_view resource, int amount) {
    root->Get<Talvero::Commons::PlayerResourceHandler>()->Update(resource, amount);
  }
  int Amount(std::string_view resource) const {
    const auto balance = root->Get<Talvero::Commons::PlayerResourceHandler>()->GetPlayerResource(resource);
    return balance ? balance->Amount : 0;
  }

  std::shared_ptr<Scope> root, menu;

 private:
  const Files::Path data = Files::Data();
};

}  // namespace Talvero::Ottrel::Commons
