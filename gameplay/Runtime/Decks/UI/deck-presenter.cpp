#include "gameplay/Runtime/Decks/UI/deck-presenter.h"

#include "gameplay/Runtime/Decks/UI/deck-visual-settings.h"

namespace Talvero::Ottrel::Gameplay {

void DeckPresenter::Prepare() {
  for (size_t i = 1; i < run->Deck.Cards.size(); ++i) Clone(*firstSlot->object, &*slots);
  for (Card& card : run->Deck.Cards) {
    faceDown.push_back(ui->Create<DeckCardPresenter>(pile, std::shared_ptr<Card>(run, &card)));
    faceDown.back()->SetVisible(false);
    faceDown.back()->OnSelect.Add(*this, [this, &card] {
      if (card.RemainingCooldown > 0) return;
      chosenFrom = true;
      news->Tell(HeroSwitched{});
      deck->Select(card);
      ShowSelection();
    });
  }
}

Task<> DeckPresenter::Show() {
  wanted = true;
  co_await view->Show();
  visible = wanted;
}

Task<> DeckPresenter::Hide() {
  wanted = visible = false;
  return view->Hide();
}

void DeckPresenter::ShowShotsLeft(int shots) {
  shotsLeft->text = fmt::format("Shots left: {}", shots);
  shotsLeft->object->Get<Animator>()->Play("Pop");
}

Ref<SceneObject> DeckPresenter::ReadyCard() const {
  if (!rearranging.IsDone()) return nullptr;
  for (const CardPresenter& one : faceUp)
    if (one->card.get() != deck->SelectedCard()) return one->view->object;
  return nullptr;
}

void DeckPresenter::ShowSelection() {
  for (const auto* cards : {&faceUp, &faceDown})
    for (const CardPresenter& one : *cards) one->ToggleSelection(one->card.get() == deck->SelectedCard());
}

void DeckPresenter::Tick() {
  if (!visible || state->State() != GameplayState::Active) return;
  group->interactable = !aim->ActiveAim;
  constexpr float ShelfFadesIn = 0.15f;  // seconds; without cards on it, it looks like a hole
  shelf->color.a = MoveTowards(shelf->color.a, faceUp.empty() ? 0 : 1, Time::UnscaledDelta() / ShelfFadesIn);
  if (!refreshRequested || !rearranging.IsDone()) return;
  refreshRequested = false;
  rearranging = Rearrange();
}

// --- putting the hand in order

// One card after the other.
Task<> DeckPresenter::Rearrange() {
  for (size_t slot = faceUp.size(); slot-- > 0;)
    if (faceUp[slot]->card->RemainingCooldown > 0) co_await TurnDown(slot);
  const size_t returned = TakeUpRested();
  for (size_t slot = returned; slot < faceUp.size(); ++slot) co_await Slide(slot);
  for (size_t slot = 0; slot < returned; ++slot) co_await TurnUp(slot);

  co_await Until([this] { return !view || visible; });  // as long as it is hidden, a hero flies
  if (!view) co_return;
  if (!deck->SelectedCard()) {  // otherwise the player was faster
    deck->SelectNextAvailable();
    const auto isNext = [this](const CardPresenter& one) { return one->card.get() == deck->SelectedCard(); };
    refreshRequested |= std::ranges::any_of(faceDown, isNext);  // no hero had rested, and this one needn't any longer
  }
  ShowSelection();
}

// Moves the cards of heroes that have rested to the front of the hand, and gives their number.
size_t DeckPresenter::TakeUpRested() {
  const size_t stayed = faceUp.size();
  for (size_t i = faceDown.size(); i-- > 0;) {
    if (faceDown[i]->card->RemainingCooldown > 0) continue;
    faceUp.insert(faceUp.begin(), faceDown[i]);
    faceDown.erase(faceDown.begin() + i);
  }
  const size_t returned = faceUp.size() - stayed;
  if (returned > 0 && stats->ShotsFired > 0)  // at first, the whole hand comes
    for (const auto& listener : listeners) listener->OnGameplayEvent(GameplayEvent::CardDraw, "");
  return returned;
}

Task<> DeckPresenter::TurnDown(size_t slot) {
  const CardPresenter card = faceUp[slot];
  faceUp.erase(faceUp.begin() + slot);
  faceDown.insert(faceDown.begin(), card);
  card->ToggleSelection(false);
  co_await card->SetVisible(false);
  const auto way = Slot(slot).GetTrajectory(card->view->object, pile, false);
  co_await Fly(
      card, pile, [way](float t) { return way.GetValue(t); }, Slot(slot).animationDuration);
}

Task<> DeckPresenter::TurnUp(size_t slot) {
  const CardPresenter card = faceUp[slot];
  const Ref<SceneObject> place = Slot(slot).object;
  co_await card->SetVisible(true);
  const auto way = Slot(slot).GetTrajectory(pile, place, true);
  co_await Fly(
      card, place, [way](float t) { return way.GetValue(t); }, Slot(slot).animationDuration);
}

Task<> DeckPresenter::Slide(size_t slot) {
  const CardPresenter card = faceUp[slot];
  const Ref<SceneObject> place = Slot(slot).object;
  const Vec3 from = card->view->object->Position(), to = place->Position();
  co_await Fly(
      card, place, [=, this](float t) { return glm::mix(from, to, moves->cardRearrangeCurve(t)); },
      moves->cardRearrangeDuration);
}

Task<> DeckPresenter::Fly(CardPresenter card, Ref<SceneObject> target, Way way, float seconds) {
  SceneObject& flying = *card->view->object;
  flying.SetParent(target.TryGet());
  const float size = flying.LocalScale().x, turned = flying.Rotation();
  const float turn = AngleBetween(turned, target->Rotation());
  return Animate(*card->view, seconds, Ease::Linear, [=, &flying](float part) {
    flying.SetPosition(way(part));
    flying.SetRotation(turned + turn * part);
    flying.SetLocalScale(glm::mix(size, 1.0f, part));
  });
}

REGISTER(DeckAnimationParameters)
REGISTER(DeckVisualSettings)

PRESENTER(DeckPresenter)

}  // namespace Talvero::Ottrel::Gameplay
