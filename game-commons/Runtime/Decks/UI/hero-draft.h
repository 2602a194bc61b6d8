// The screen on which the player puts together the deck of a run: one of a few heroes at a time. Who leaves it begins
// no run: whatever waits for the deck is dropped.
#pragma once

#include "commons/Runtime/News/news.h"
#include "engine/task.h"
#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Decks/UI/deck-card.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/overlay-text.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Commons::inline Decks {

// News of the draft. Drafts count from 1.
struct HeroesPresented {
  std::vector<std::string> Draft;
  int DraftNumber = 0;
  std::vector<std::string> Selected;  // before
};
struct HeroSelected {
  std::string Hero;
  std::vector<std::string> Draft;
  int DraftNumber = 0;
  std::vector<std::string> Selected;  // with this one
};

// A hero who can be picked, or can't yet.
struct DraftCharacterContext {
  std::string characterId;
  bool locked = false;
};
class DraftCharacterPresenter final : public Presenter {
 public:
  void Prepare() override;

  const Needs<DraftCharacterContext> context;
  Event<> OnSelect;

 private:
  Element<Button> button{"Card"}, info{"Info"};
  Element<TextureImage> portrait{"Portrait"};
  Element<Text> name{"Name"}, description{"Description"};
  Element<LevelText> level{"Level"};
  Element<SceneObject> badge{"Badge"}, lock{"Lock"};
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterPreviews> previews;
};

class DeckSelectionPresenter final : public Presenter {
 public:
  void Prepare() override;
  Task<std::vector<std::string>> WaitForDeckSelection() const { return selected; }  // the newest pick first

 private:
  Task<> RefreshDraft();
  void ClearDraft();
  void CharacterSelected(const std::string& characterId);
  void FlyInto(SceneObject& place, const std::string& characterId);
  void Select(const DraftCharacterContext& character);
  void Reroll();
  void UpdateTexts();
  bool IsFull() const { return static_cast<int>(picked.size()) >= settings->totalDeckSize; }

  Element<SceneObject> draft{"Draft"}, slots{"Slots"}, flying{"Flying"};
  Element<Text> count{"Count"}, rerollsLeft{"Reroll/Label"};
  Element<Button> reroll{"Reroll"};
  Needs<DeckSettings> settings;
  Needs<DraftController> drafts;
  Needs<PlayerCharacterProvider> heroes;
  Needs<IStatProvider> stats;
  Needs<News> news;
  Needs<DynamicResourceWidgets> purses;
  Needs<UiFactory> ui;
  NeedsRef<OverlayTextContainer> notices;

  std::vector<std::string> offered;  // heroes of this draft
  std::vector<std::shared_ptr<DraftCharacterPresenter>> cards;
  std::vector<std::string> picked;
  int rerolls = 0;
  bool armed = false;  // the cards lie there and wait
  Source<std::vector<std::string>> selected{*this};
};

class DeckBuilder final : public virtual Service, public IDeckBuilder {
 public:
  Task<Deck> BuildAsync() override;

 private:
  Needs<UiFactory> ui;
  Needs<DraftController> drafts;
};

// For each scene in which runs begin.
struct DeckBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Decks
