#include "game-commons/Runtime/Talents/UI/talents-screen.h"

#include <tuple>

#include "engine/data/assets.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Commons::inline Talents {

struct TalentCardContext {
  std::string Id;
};

// One that was never drawn shows its back, and there what it will do.
class GridTalentPresenter final : public Presenter {
 public:
  void Prepare() override {
    const TalentCard& card = *cards->Get(context->Id);
    const GachaCardState state = talents->GetState(card.Id);
    front->SetActive(state != GachaCardState::Hidden);
    back->SetActive(state == GachaCardState::Hidden);
    SetRarity(*view->object, card.Rarity);
    icon->sprite = shape->sprite = card.IconAddress.Get();
    if (state == GachaCardState::Discovered) icon->color = Asleep;
    const int level = talents->GetLevel(card.Id);
    name->text = hint->text = card.Description(std::max(level, 1));
    stars->SetStars(level, card.MaxLevel(*defaults));
    stars->object->SetActive(level > 0);
    const TalentCard::Progress way = talents->GetProgress(card.Id);
    copies->text = fmt::format("{}/{}", way.amount, way.limit);
    bar->fillAmount = static_cast<float>(way.amount) / static_cast<float>(std::max(way.limit, 1));
    bar->object->Parent()->SetActive(state != GachaCardState::Max);
  }

 private:
  const Needs<TalentCardContext> context;
  Element<SceneObject> front{"Front"}, back{"Back"};
  Element<Image> icon{"Icon"}, shape{"Back/Shape"}, bar{"Copies/Fill"};
  Element<Text> name{"Name"}, hint{"Back/Hint"}, copies{"Copies/Label"};
  Element<StarDisplay> stars{"Stars"};
  Needs<TalentCards> cards;
  Needs<TalentCardDefaults> defaults;
  Needs<PlayerTalentController> talents;
};

void TalentsScreenPresenter::Prepare() {
  packs->Dealt.Add(*this, [this] { RefreshCards(); });
  RefreshCards();
}

void TalentsScreenPresenter::RefreshCards() {
  purses->AddRequest(*this, packs->Purses());
  DestroyChildren(*cards);
  std::vector<const TalentCard*> sorted;
  for (const TalentCard& card : catalogue->configurations) sorted.push_back(&card);
  const auto rank = [this](const TalentCard* card) {
    return std::tuple(talents->GetState(card->Id), talents->GetLevel(card->Id), card->Rarity);
  };
  std::ranges::stable_sort(sorted, [&](auto* a, auto* b) { return rank(a) > rank(b); });
  for (const TalentCard* card : sorted) ui->Create<GridTalentPresenter>(&*cards, TalentCardContext{card->Id});
}

PRESENTER(GridTalentPresenter, "talent-card")
PRESENTER(TalentsScreenPresenter, "talents-screen", ScreenPresented{"talents_screen"})

}  // namespace Talvero::Ottrel::Commons::inline Talents
