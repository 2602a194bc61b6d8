// Spends skill points: for each, a few cards come up, and the player takes one. The room stands still meanwhile.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/News/news.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "gameplay/Runtime/Skills/skill-draw.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

struct SkillSelectionContext {
  Commons::SkillPool SkillPool = Commons::SkillPool::Xp;
  int SkillPoints = 1;
};

class SkillSelectionCardPresenter;

class SkillSelectionScreenPresenter final : public Presenter {
 public:
  void Prepare() override;
  Task<> WaitForClose() const { return spending; }  // the last point is spent; fails when there was no way to

 private:
  using Offer = std::vector<OfferedSkill>;
  static constexpr int Reroll = -1;  // in place of a card

  Task<> Greet();
  Task<> Spend();
  Task<> SpendPoints();
  Task<> SpendPoint(bool isLast);
  void Take(const Skill& skill, const Offer& offer);
  Offer DrawOffer(const Offer& refused);
  Task<> Deal(Offer offer);
  std::span<SceneObject* const> OpenPlaces(size_t cards);
  Task<int> LetChoose();
  Task<> ClearTable(int chosen);
  void ShowPool();
  void ShowRerolls(bool on);
  void Report(FtueDispatchReason reason);

  Element<Text> points{"Points"}, pool{"Pool"}, rerollsLeft{"Reroll/Number"};
  Element<SceneObject> forms{"Cards"};  // in which cards lie on the table, by category
  Element<Animator> character{"Character/Figure"};
  Element<Button> reroll{"Reroll"}, collected{"Collected"};
  Needs<SkillSelectionContext> context;
  Needs<ActiveRun> run;
  Needs<GameplayStateHandler> state;
  Needs<SkillPoolCategorizations> categories;
  Needs<SkillCollectionProvider> collection;
  Needs<SkillSelectionProvider> draw;
  Needs<SkillSelector> selector;
  Needs<News> news;
  Needs<IRoomConfiguration> room;
  Needs<IFtueAnalyticsHandler> reports;
  Needs<UiFactory> ui;

  SkillPoolCategory category = SkillPoolCategory::Experience;
  std::vector<const Skill*> faces;  // what cards may show until they are turned over for good
  std::vector<std::shared_ptr<SkillSelectionCardPresenter>> cards;
  Source<int> choice{*this};  // of a card, by its index; taps while cards move don't count
  Task<> spending;
};

}  // namespace Talvero::Ottrel::Gameplay
