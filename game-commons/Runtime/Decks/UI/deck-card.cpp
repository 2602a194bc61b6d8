#include "game-commons/Runtime/Decks/UI/deck-card.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Characters/UI/character-card.h"

namespace Talvero::Ottrel::Commons::inline Decks {

void LevelText::SetLevel(int level) {
  const Ref<Text> text = object->Get<Text>();
  text->text = std::to_string(level);
  const auto fits = [&](const LevelColor& color) { return level <= color.upTo; };
  const auto color = std::ranges::find_if(levelColors, fits);
  if (!levelColors.empty()) text->color = (color == levelColors.end() ? levelColors.back() : *color).color;
}

void DeckCardPresenter::Prepare() {
  const std::string& id = card->CharacterId;
  button->clicked.Add(*this, [this] { OnSelect.Raise(); });
  portraits->GetRenderData(id).ShowIn(*portrait);
  ShowLook(*view->object, *characters->TryGetCharacter(id));
  level->SetLevel(heroes->GetStats(id).Level + 1);
}

// Comes back with its hand as it left.
void DeckCardPresenter::OnEnabled(bool enabled) {
  if (enabled && !faceUp) turning->Play("Down");
}

Task<> DeckCardPresenter::SetVisible(bool visible) {
  faceUp = visible;
  return view->Play(visible ? "FaceUp" : "FaceDown");
}

FuncCubicBezierTrajectory DeckCardTarget::GetTrajectory(Ref<SceneObject> start, Ref<SceneObject> target,
                                                        bool enteringTarget) const {
  const auto control = [own = Ref<SceneObject>(object)](Vec3 point) { return [=] { return own->ToWorld(point); }; };
  FuncCubicBezierTrajectory way;
  way.P1 = [start] { return start->Position(); };
  way.P2 = control(enteringTarget ? controlPoint2 : controlPoint1);
  way.P3 = control(enteringTarget ? controlPoint1 : controlPoint2);
  way.P4 = [target] { return target->Position(); };
  return way;
}

PRESENTER(DeckCardPresenter, "deck-card")
REGISTER(LevelText::LevelColor)
REGISTER(LevelText)
REGISTER(DeckCardTarget)

}  // namespace Talvero::Ottrel::Commons::inline Decks
