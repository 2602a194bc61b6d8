#include "game-commons/Runtime/Talents/UI/talent-pull.h"

#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/data/assets.h"
#include "game-commons/Runtime/GachaPulls/UI/pull-panel.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Commons::inline Talents {

// Copies of a talent card. It turns over with each level that they make.
class TalentRewardCardPresenter final : public RewardCardPresenter {
 public:
  Commons::Rarity Rarity() const override { return card.Rarity; }

  void ShowAnother(size_t turn) override {
    if (others.empty()) {
      for (const TalentCard& other : cards->configurations)
        if (other.Rarity == card.Rarity) others.push_back(&other);
      Shuffle(others);
    }
    ShowFace(*others[turn % others.size()], 1);
    stars->object->SetActive(false);
    progress->object->SetActive(false);
  }

  void Reveal() override {
    const int level = card.GetLevel(context->CardsInInventory, *defaults);
    const TalentCard::Progress way = card.GetProgress(context->CardsInInventory, *defaults);
    ShowFace(card, level);
    stars->object->SetActive(true);
    progress->object->SetActive(card.GetState(context->CardsInInventory, *defaults) == GachaCardState::Unlocked);
    progress->SetProgress(way.amount, way.limit);
    progress->SetUpgradeAvailable(false);
    stars->SetStars(level, card.MaxLevel(*defaults));
  }

  Task<> Progress(int copies) override {
    int had = context->CardsInInventory;
    while (had < copies) {
      const TalentCard::Progress way = card.GetProgress(had, *defaults);
      const int gained = std::min(copies - had, way.limit - way.amount);
      if (gained <= 0) break;  // it has all levels
      progress->object->SetActive(true);
      co_await FillAsync(way.amount, way.amount + gained, way.limit);
      const int before = card.GetLevel(had, *defaults), now = card.GetLevel(had += gained, *defaults);
      if (now > before) co_await FlipAsync([=, this] { ShowLevel(before, now, had); });
    }
    if (card.GetState(copies, *defaults) == GachaCardState::Discovered)
      co_await FlipAsync([this] { icon->color = Asleep; });
  }

 private:
  void ShowFace(const TalentCard& shown, int level) {
    name->text = shown.Description(std::max(level, 1));
    icon->sprite = shown.IconAddress.Get();
    SetRarity(*face, shown.Rarity);
  }

  void ShowLevel(int before, int now, int copies) {
    name->text = card.Description(now);
    icon->color = {};
    PlayStarUpgrades(before, now);
    const TalentCard::Progress way = card.GetProgress(copies, *defaults);
    progress->SetProgress(way.amount, way.limit);
    progress->object->SetActive(card.GetState(copies, *defaults) != GachaCardState::Max);
  }

  // One after the other: the rarest talents come with several at once.
  Task<> PlayStarUpgrades(int before, int now) {
    for (int star = before; view && star < now; ++star) {
      stars->PlayStarUpgrade(star);
      feedbacks->PlayFeedback("talent_star");
      co_await RealSeconds(0.25f);
    }
  }

  Element<Image> icon{"Icon"};
  Needs<TalentCards> cards;
  Needs<TalentCardDefaults> defaults;
  Needs<IFeedbackController> feedbacks;
  const TalentCard& card = *cards->Get(context->Id);
  std::vector<const TalentCard*> others;
};

int TalentGachaFlow::CountOf(const std::string& id) const {
  const auto talent = records->Get(id);
  return talent ? talent->Amount : 0;
}

std::shared_ptr<RewardCardPresenter> TalentGachaFlow::CreateCard(Ref<SceneObject> parent, RewardCardContext card) {
  return ui->Create<TalentRewardCardPresenter>(parent, card);
}

class TalentSettings final : public GachaSettings {
 public:
  DESCRIBE(TalentSettings, (GachaSettings))
};

class TalentPullPresenter final : public PullPresenter {
 public:
  TalentPullPresenter(std::shared_ptr<TalentSettings> settings, std::shared_ptr<TalentGachaController> gacha,
                      std::shared_ptr<TalentGachaFlow> packs, std::shared_ptr<ResourceSettings> resources)
      : PullPresenter(settings, gacha, packs, resources->talentKeys,
                      {std::string(TalentConstants::TalentsPurchaseSource), "talent_claimed",
                       FtueDispatchReason::TalentCollected}) {}

 private:
  Task<> Pull(int count) override {
    ReportPull();
    return PullPresenter::Pull(count);
  }
};

PRESENTER(TalentPullPresenter)
PRESENTER(TalentRewardCardPresenter, "talent-reward-card")

REGISTER(TalentSettings)

}  // namespace Talvero::Ottrel::Commons::inline Talents
