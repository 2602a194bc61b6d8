#include "gameplay/Runtime/Skills/UI/skill-selection-screen.h"

#include "commons/Runtime/Utilities/glance.h"
#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/lists.h"
#include "engine/time.h"
#include "gameplay/Runtime/Skills/UI/collected-skills.h"
#include "gameplay/Runtime/Skills/UI/skill-card.h"
#include "gameplay/Runtime/Skills/skill-flights.h"
#include "ui/skip-animations.h"

namespace Talvero::Ottrel::Gameplay {

class SkillSelectionCardView : public Component {
 public:
  float skipAnimationSpeed = 3;  // times as fast, once the player has tapped or likes it fast
  DESCRIBE(SkillSelectionCardView, (Component), skipAnimationSpeed)
};
REGISTER(SkillSelectionCardView)

// Shows another picture when the screen offers skills of this pool.
class SkillPoolTaggedItem : public Component {
 public:
  SkillPool pool = SkillPool::Xp;
  bool flipped = false;  // it keeps its picture
  Ref<Image> image;
  std::shared_ptr<Sprite> replacement;
  DESCRIBE(SkillPoolTaggedItem, (Component), pool, flipped, image, replacement)
};
REGISTER(SkillPoolTaggedItem)

// A card comes in as any skill, turns over a few times and ends as what it is: the rarer, the longer it takes.
class SkillSelectionCardPresenter final : public Presenter {
 public:
  void Prepare() override {
    painter->ShowCovered(*card, AnyFace());
    recommended->SetActive(false);
    button->clicked.Add(*this, [this] { clicked.Raise(); });
  }
  bool ShowOnInitialize() const override { return false; }

  Task<> Reveal(float delay) {
    co_await Until([this, end = Time::UnscaledNow() + delay] { return isHurried || Time::UnscaledNow() >= end; });
    co_await Show();
    moves->SetFloat("Speed", isHurried ? look->skipAnimationSpeed : 1);
    co_await view->Play(NameOf(std::min(offered->Skill->Metadata.Rarity, Rarity::Legendary)));
  }
  void Hurry() {
    isHurried = true;
    moves->SetFloat("Speed", look->skipAnimationSpeed);
  }
  Task<> Leave(bool selected) {
    moves->SetFloat("Speed", 1);
    const Skill& skill = *offered->Skill;
    if (selected) flights->FlyAsync(skill.Id, skill.IconAddress.Get(), card->icon->object->Position());
    co_await view->Play(selected ? "Selected" : "Discarded");
    Destroy(*view->object);
  }
  void OnAnimationEvent(std::string_view name) override {
    if (name == "Hidden") painter->ShowCovered(*card, AnyFace());
    if (name != "FinalHidden") return;
    painter->Show(*card, *offered->Skill);
    recommended->SetActive(offered->IsRecommended);
  }

  Event<> clicked;

 private:
  const Skill& AnyFace() const { return *Random(*faces); }

  Element<Animator> moves;
  Element<SkillSelectionCardView> look;
  Element<SkillCard> card{"Skill"};
  Element<Button> button{"Skill"};
  Element<SceneObject> recommended{"Recommended"};
  Needs<OfferedSkill> offered;
  Needs<SkillCardPainter> painter;
  Needs<SkillFlights> flights;
  Needs<std::vector<const Skill*>> faces;
  bool isHurried = false;
};
PRESENTER(SkillSelectionCardPresenter, "skill-selection-card")

void SkillSelectionScreenPresenter::Prepare() {
  category = categories->GetCategoryForPool(context->SkillPool);
  for (const SkillPoolCategory other :
       {SkillPoolCategory::Experience, SkillPoolCategory::Specials, SkillPoolCategory::Heals})
    view->Part("Titles/" + NameOf(other)).SetActive(other == category);
  ShowPool();
  for (const Skill& skill : collection->Get().Skills)
    if (skill.Enabled && draw->IsForHeroesAtHand(skill)) faces.push_back(&skill);
  reroll->clicked.Add(*this, [this] { choice.Complete(Reroll); });
  collected->clicked.Add(*this, [this] { ui->CreateOverlay<CollectedSkillsPresenter>(); });
  Greet();
  spending = Spend();
}

void SkillSelectionScreenPresenter::ShowPool() {
  pool->text = NameOf(context->SkillPool);
  for (const auto& item : view->object->GetAllInChildren<SkillPoolTaggedItem>(Inactive::Include))
    if (item->pool == context->SkillPool && !item->flipped) item->image->sprite = item->replacement;
}

// The pinata comes itself when it has more than experience to give. Rooms that only give do so without it.
Task<> SkillSelectionScreenPresenter::Greet() {
  const bool comes =
      category != SkillPoolCategory::Experience && !dynamic_cast<const RewardRoomConfiguration*>(room.get());
  character->object->Parent()->SetActive(comes);
  if (!comes) co_return;
  co_await character->PlayAndWait("Enter");
  if (view) character->Play(category == SkillPoolCategory::Heals ? "Heal" : "Special");
}

// The room goes on afterwards, also after an error.
Task<> SkillSelectionScreenPresenter::Spend() {
  state->TogglePause();
  std::exception_ptr error;
  try {
    co_await SpendPoints();
  } catch (...) {
    error = std::current_exception();
  }
  state->TogglePause();
  if (view) character->Play("Exit");
  Hide();
  if (error) std::rethrow_exception(error);
}

static std::vector<std::string> IdsOf(const std::vector<OfferedSkill>& offer) {
  std::vector<std::string> ids;
  for (const OfferedSkill& card : offer) ids.push_back(card.Skill->Id);
  return ids;
}

Task<> SkillSelectionScreenPresenter::SpendPoints() {
  for (int left = context->SkillPoints; left > 0; --left) {
    points->text = fmt::format("Skill Points: {}", left);
    co_await SpendPoint(left == 1);
  }
}

Task<> SkillSelectionScreenPresenter::SpendPoint(bool isLast) {
  Offer refused;
  while (true) {
    ShowRerolls(false);
    const Offer offer = DrawOffer(refused);
    if (offer.empty()) co_return;
    co_await Deal(offer);
    const int chosen = co_await LetChoose();
    const Task<> clearing = ClearTable(chosen);
    if (chosen == Reroll || !isLast) co_await clearing;  // the last ones leave with the screen
    if (chosen != Reroll) co_return Take(*offer[chosen].Skill, offer);
    refused.insert(refused.end(), offer.begin(), offer.end());
  }
}

void SkillSelectionScreenPresenter::Take(const Skill& skill, const Offer& offer) {
  Report(FtueDispatchReason::SkillSelected);
  news->Tell(SkillSelected{skill.Id, IdsOf(offer), context->SkillPool});
  selector->OnSkillSelected(skill);
}

SkillSelectionScreenPresenter::Offer SkillSelectionScreenPresenter::DrawOffer(const Offer& refused) {
  const SkillPool pool = context->SkillPool;
  Offer offer = draw->GetNextSkillSelection(pool, run->GetSkillPoolDrawCount(pool), refused);
  run->AddSkillPoolDraw(pool);
  if (offer.empty()) return offer;  // the screen doesn't show it
  news->Tell(SkillsPresented{IdsOf(offer), pool});
  Report(FtueDispatchReason::SkillsPresented);
  return offer;
}

// Only where the room asks for it.
void SkillSelectionScreenPresenter::Report(FtueDispatchReason reason) {
  if (FindBy(&FtueAnalyticsDispatchContext::reason, reason, room->ftueConfiguration.dispatches))
    reports->SendStep(reason, [this](const std::string& name) {
      return fmt::format(fmt::runtime(name), run->SelectedSkills.size() + 1);
    });
}

// Rows for experience differ in how many cards they hold. What heals and what is special lies in a form of its own.
std::span<SceneObject* const> SkillSelectionScreenPresenter::OpenPlaces(size_t cards) {
  const auto rows = forms->Child("Experience")->Children();
  const auto rowWith = [&](auto fits) {
    const auto found = std::ranges::find_if(rows, [&](SceneObject* row) { return fits(row->Children().size()); });
    return found == rows.end() ? nullptr : *found;
  };
  SceneObject* form = forms->Child(NameOf(category));
  if (category == SkillPoolCategory::Experience) {
    form = rowWith([=](size_t places) { return places == cards; });
    if (!form) form = rowWith([=](size_t places) { return places > cards; });
  }
  if (!form || form->Children().size() < cards) throw std::logic_error(fmt::format("no place for {} cards", cards));
  for (SceneObject* row : rows) row->SetActive(row == form);
  for (size_t i = 0; i < form->Children().size(); ++i) form->Children()[i]->SetActive(i < cards);
  return form->Children();
}

// A tap skips the turning of the cards.
Task<> SkillSelectionScreenPresenter::Deal(Offer offer) {
  constexpr float Apart = 0.05f;  // seconds from card to card
  std::vector<Task<>> revealed;
  const std::span<SceneObject* const> places = OpenPlaces(offer.size());
  cards.clear();
  for (const OfferedSkill& offered : offer) {
    const int index = static_cast<int>(cards.size());
    cards.push_back(ui->Create<SkillSelectionCardPresenter>(places[index], offered, faces));
    cards.back()->clicked.Add(*this, [this, index] { choice.Complete(index); });
    revealed.push_back(cards.back()->Reveal(Apart * static_cast<float>(index)));
  }
  const Task<> dealt = All(revealed);
  const Task<> settled = view->TakeTouchesAfter(dealt);
  if (!SkipAnimationsProvider::SkipAnimations()) co_await Watched(dealt);
  if (!dealt.IsDone())
    for (const auto& card : cards) card->Hurry();
  co_await settled;
}

// Only the first tap counts.
Task<int> SkillSelectionScreenPresenter::LetChoose() {
  ShowRerolls(category != SkillPoolCategory::Heals && run->SkillRerolls > 0);
  choice = Source<int>(*this);
  const int chosen = co_await choice;
  if (chosen == Reroll) --run->SkillRerolls;
  ShowRerolls(false);
  co_return chosen;
}

Task<> SkillSelectionScreenPresenter::ClearTable(int chosen) {
  std::vector<Task<>> gone;
  for (int i = 0; i < static_cast<int>(cards.size()); ++i) gone.push_back(cards[i]->Leave(i == chosen));
  co_await All(gone);
  cards.clear();
}

void SkillSelectionScreenPresenter::ShowRerolls(bool on) {
  reroll->object->SetActive(on);
  rerollsLeft->text = std::to_string(run->SkillRerolls);
}

PRESENTER(SkillSelectionScreenPresenter, "skill-selection")

}  // namespace Talvero::Ottrel::Gameplay
