#include "game-commons/Runtime/Decks/UI/hero-draft.h"

#include "engine/log.h"
#include "game-commons/Runtime/Characters/UI/character-card.h"
#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Decks/UI/deck-card.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/overlay-text.h"

namespace Talvero::Ottrel::Commons::inline Decks {

// --- a hero who can be picked, or can't yet

struct DraftCharacterContext {
  std::string characterId;
  bool locked = false;
};

class DraftCharacterPresenter final : public Presenter {
 public:
  void Prepare() override {
    const CharacterConfiguration& hero = *characters->TryGetCharacter(context->characterId);
    name->text = hero.characterName;
    description->text = hero.description;
    level->SetLevel(heroes->GetStats(hero.id).Level + 1);
    portraits->GetRenderData(hero.id).ShowIn(*portrait);
    if (context->locked) portrait->color = {0.4f, 0.4f, 0.4f, 1};
    badge->SetActive(!context->locked);
    lock->SetActive(context->locked);
    ShowLook(*view->object, hero);
    button->clicked.Add(*this, [this] { OnSelect.Raise(); });
    info->clicked.Add(*this, [this] { previews->ShowAsync(context->characterId); });
  }
  bool ShowOnInitialize() const override { return false; }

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
PRESENTER(DraftCharacterPresenter, "draft-card")

// --- the screen

static constexpr std::string_view NotUnlocked = "character_not_unlocked";

class DeckSelectionView : public Component {
 public:
  float draftEntryDelay = 0;                                       // seconds before each card
  Color insufficientColor, fullDeckColor;                          // of the number of heroes that were picked
  std::string selectionFormatter = "<color=#{0}>{1}</color>/{2}";  // that colour, that number, and how many it takes
  DESCRIBE(DeckSelectionView, (Component), draftEntryDelay, insufficientColor, fullDeckColor, selectionFormatter)
};

static std::string Digits(Color color) {  // ffc93c
  const auto part = [](float value) { return static_cast<int>(std::lround(value * 255)); };
  return fmt::format("{:02X}{:02X}{:02X}", part(color.r), part(color.g), part(color.b));
}

class DeckSelectionPresenter final : public Presenter {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {});
    rerolls = stats->Get<int>(StatIds::HERO_REROLLS);
    reroll->clicked.Add(*this, [this] { Reroll(); });
    RefreshDraft();
  }
  Task<std::vector<std::string>> WaitForDeckSelection() const { return selected; }  // the newest pick first

 private:
  // No hero can be picked until all have come.
  Task<> RefreshDraft(std::vector<std::string> seen = {}) {
    armed = false;
    offered = drafts->GetNextDraft(picked, seen);
    news->Tell(HeroesPresented{offered, static_cast<int>(picked.size()) + 1, picked});
    UpdateTexts();
    co_await ClearDraft();
    std::vector<Task<>> shown;
    const size_t places = draft->Children().size();
    if (offered.size() > places) Log::Error("A draft has more heroes than the screen has places for them");
    for (size_t i = 0; i < std::min(offered.size(), places); ++i) {
      co_await RealSeconds(look->draftEntryDelay);
      if (!view) co_return;
      const DraftCharacterContext character{offered[i], !heroes->HasUnlockedCharacter(offered[i])};
      cards.push_back(ui->Create<DraftCharacterPresenter>(draft->Children()[i], character));
      cards.back()->OnSelect.Add(*this, [this, character] { Select(character); });
      shown.push_back(cards.back()->Show());
    }
    co_await All(shown);
    armed = true;
  }

  Task<> ClearDraft() {
    std::vector<Task<>> hidden;
    for (const auto& card : cards) hidden.push_back(card->Hide());
    co_await All(hidden);
    cards.clear();
  }

  Task<> CharacterSelected(std::string characterId) {
    armed = false;
    notices->Hide(NotUnlocked);
    const size_t slot = picked.size();
    picked.insert(picked.begin(), characterId);
    news->Tell(HeroSelected{characterId, offered, static_cast<int>(picked.size()), picked});
    if (slot < slots->Children().size())
      FlyInto(*slots->Children()[slot]->Child("Place"), characterId);
    else
      Log::Error("A deck has more heroes than the screen has places for them");
    UpdateTexts();
    co_await ClearDraft();
    if (IsFull())
      selected.Complete(picked);
    else
      RefreshDraft();
  }

  // The hero's card flies from where it stood in the draft, drawn above all places.
  void FlyInto(SceneObject& place, const std::string& characterId) {
    constexpr float Seconds = 0.3f, SizeInDraft = 2.2f;
    ui->Create<DeckCardPresenter>(&place, Card{characterId})->SetVisible(true);
    const auto card = std::ranges::find_if(cards, [&](auto& one) { return one->context->characterId == characterId; });
    const Vec3 start = (*card)->view->object->Position();
    SceneObject& slot = *place.Parent();
    place.SetParent(&*flying);
    Animate(*view, Seconds, Ease::OutQuad, [&place, &slot, start, size = place.LocalScale().x](float part) {
      place.SetPosition(glm::mix(start, slot.Position(), part));
      place.SetLocalScale(size * glm::mix(SizeInDraft, 1.0f, part));
      if (part == 1) place.SetParent(&slot);
    });
  }

  void Select(const DraftCharacterContext& character) {
    if (!armed) return;
    if (character.locked)
      notices->Show(NotUnlocked, OverlayTextType::Warning);
    else
      CharacterSelected(character.characterId);
  }

  // Only while the cards wait, or two drafts would be dealt at once.
  void Reroll() {
    if (!armed || rerolls <= 0) return;
    --rerolls;
    RefreshDraft(offered);
  }

  void UpdateTexts() {
    const Color color = IsFull() ? look->fullDeckColor : look->insufficientColor;
    count->text =
        fmt::format(fmt::runtime(look->selectionFormatter), Digits(color), picked.size(), settings->totalDeckSize);
    rerollsLeft->text = fmt::format("Others ({})", rerolls);
    reroll->object->SetActive(rerolls > 0 && drafts->HasOthers(picked, offered));
  }
  bool IsFull() const { return static_cast<int>(picked.size()) >= settings->totalDeckSize; }

  Element<SceneObject> draft{"Draft"}, slots{"Slots"}, flying{"Flying"};
  Element<Text> count{"Count"}, rerollsLeft{"Reroll/Label"};
  Element<Button> reroll{"Reroll"};
  Element<DeckSelectionView> look;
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
REGISTER(DeckSelectionView)
PRESENTER(DeckSelectionPresenter, "hero-draft", ScreenPresented{"hero_draft"})

class DeckBuilder final : public virtual Service, public IDeckBuilder {
 public:
  Task<Deck> BuildAsync() override {
    const auto screen = ui->CreateOverlay<DeckSelectionPresenter>();
    const std::vector<std::string> picked = co_await screen->WaitForDeckSelection();
    co_return BuildForRoster({picked.begin(), picked.end()});
  }

 private:
  Needs<UiFactory> ui;
};

void DeckBindings::Configure(Builder& builder) {
  builder.Register<DraftController>();
  builder.Register<DeckBuilder>();
}

}  // namespace Talvero::Ottrel::Commons::inline Decks
