// The room's score, counted as it comes: numbers fly there from what breaks. What skills make worth more gathers in
// drawers below, which fly there after a while.
#pragma once

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Score/score-configuration.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/rendering-stack.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

// Below the score, with a template for each kind of drawer, named after its stat.
class ScoreDrawers : public Component {
 public:
  float spacing = 10;  // from one to the next
  // How they fly into the score, over 0..1 of the way.
  FloatRange combineSpeedRange;  // canvas units a second
  Curve combineTrajectoryCurve = Curve::Linear(0, 1), combineAlphaCurve = Curve::Constant(1);
  Curve combineScaleCurve = Curve::Constant(1);
  DESCRIBE(ScoreDrawers, (Component), spacing, combineSpeedRange, combineTrajectoryCurve, combineAlphaCurve,
           combineScaleCurve)
};

class RoomScorePresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override { ShowAttackPower(); }
  bool ShowOnInitialize() const override;  // not where score leads to nothing
  void Tick() override;

  void ShowDamage(Vec2 place, int64_t score);                  // a place in the room
  void ShowBonus(std::string_view multiplier, int64_t score);  // a stat, and the name of its drawer
  void ShowTotal(int64_t score);                               // at once
  bool IsVisualising() const;                                  // there is more to come
  Task<> FlyTo(Vec2 place);                                    // all of it, to a place on the canvas

 private:
  struct Drawer {
    Ref<SceneObject> object;
    Ref<RampingText> score;
    int64_t gathered = 0;      // the text shows it less exactly
    float lifetime = 0;        // seconds that it stays when nothing is added
    Vec2 from{0};              // where it has set off
    float way = 0, speed = 0;  // parts of the way, and how many a second
  };
  Drawer& DrawerOf(std::string_view multiplier);
  float HeightOf(size_t index) const { return -static_cast<float>(index + 1) * drawerMoves->spacing; }
  void SetOff(Drawer drawer);
  bool Fly(Drawer& drawer, float seconds);  // false: it has arrived
  void Count(int64_t score);
  void ShowAttackPower();
  Vec2 PlaceInRoom() const;  // where the total is seen

  Element<RampingText> total{"Total"};
  Element<Text> attackPower{"AttackPower"}, flying{"Flying"};
  Element<ScoreDrawers> drawerMoves{"Drawers"};
  Element<CanvasGroup> group;
  Needs<RoomContext> room;
  Needs<IStatProvider> stats;
  Needs<ScoreConfiguration> configuration;
  Needs<FloatingTextRequests> texts;
  Needs<IFeedbackController> feedback;
  Needs<DynamicResourceWidgets> purses;
  NeedsRef<RenderingStack> rendering;

  std::vector<Drawer> drawers, flyingDrawers;  // the oldest first
  int64_t shown = 0, counted = 0;              // what isn't counted yet is on its way
  int shownPower = 0;                          // of the attack
};

}  // namespace Talvero::Ottrel::Gameplay
