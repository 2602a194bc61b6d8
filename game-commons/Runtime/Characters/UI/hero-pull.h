// Opens packs of heroes, card by card. What the player sees is stored already when the bar fills.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Characters/UI/character-unlocked.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// One card of a pack.
struct HeroCardRewardContext {
  std::string CharacterId;
  int CardsGiven = 0, CardsInInventory = 0;  // shards: of this pull, and before it
  bool SkipAnimations = false;               // the first card takes its time, the others come fast
};

class HeroRewardCardPresenter final : public UI::Presenter {
 public:
  void Prepare() override;
  void OnFeedbackEvent(std::string_view name) override { feedbacks->PlayFeedback(name); }
  Task<> PlayAcceptAsync() { return view->Play("Accept"); }  // it comes in, trembles and turns over
  Task<> ProgressToAsync(int shards);
  Task<> WaitForClickAsync() const { return clicked; }  // one that came earlier counts

 private:
  void ShowShards(float shards);
  void SetSpeed(float speed);

  const Needs<HeroCardRewardContext> context;
  UI::Element<TextureImage> portrait{"Portrait"};
  UI::Element<Text> name{"Name"}, amount{"Amount"}, shardCount{"Shards/Label"};
  UI::Element<Image> progress{"Shards/Fill"};
  UI::Element<StarDisplay> stars{"Stars"};
  UI::Element<SceneObject> isNew{"New"};
  UI::Element<Button> anywhere{"Anywhere"};
  Needs<ICharacterCollection> characters;
  Needs<PlayerCharacterRepository> records;
  Needs<HeroPullDefaults> costs;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<Talvero::Commons::IFeedbackController> feedbacks;
  Source<> clicked{*this};
};

// What lies behind the cards.
class GachaPresenter final : public UI::Presenter {
 public:
  const UI::Element<SceneObject> CardContainer{"CardContainer"};
};

class HeroGachaFlow final : public virtual Service {
 public:
  Task<> Show(int count);  // a key for each card, as long as there are any

 private:
  bool HasKey() const;
  int Keep(const GachaPullResult& pull);  // gives all its shards

  Needs<HeroGachaController> gacha;
  Needs<UI::UiFactory> ui;
  Needs<CharacterController> heroes;
  Needs<ICharacterCollection> characters;
  Needs<PlayerCharacterRepository> records;
  Needs<HeroTokenRepository> tokens;
  Needs<HeroPullDefaults> costs;
  Needs<Talvero::Commons::IPlayerResourceHandler> balances;
  Needs<Talvero::Commons::IInfinitePlayerResourceHandler> infinite;
  Needs<Metagame::Commons::ResourceSettings> resources;
  Needs<QuestMessageBus> quests;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
