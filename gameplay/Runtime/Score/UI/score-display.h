// The room's score, counted as it comes: numbers fly there from what breaks. What skills make worth more gathers in
// drawers below, which follow after a while.
#pragma once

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

class RoomScorePresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override;
  bool ShowOnInitialize() const override;  // not where score leads to nothing
  void Tick() override;

  void ShowDamage(Vec2 place, int64_t score);                  // a place in the room
  void ShowBonus(std::string_view multiplier, int64_t score);  // a stat, and the name of its drawer
  void ShowTotal(int64_t score);                               // at once, whatever is still on its way
  bool IsVisualising() const;                                  // there is more to come
  Task<> FlyTo(Vec2 place);                                    // all of it, to a place on the canvas

 private:
  struct Drawer {
    Ref<SceneObject> object;
    Ref<RampingText> score;
    float lifetime = 0;  // seconds that it stays when nothing is added
  };
  void Count(int64_t score);
  Task<> Discard(size_t index);
  Vec2 PlaceInRoom() const;  // where the total is seen

  Element<RampingText> total{"Total"};
  Element<Text> attackPower{"AttackPower"}, flying{"Flying"};
  Element<SceneObject> drawerList{"Drawers"};
  Element<CanvasGroup> group;
  Needs<RoomContext> room;
  Needs<IStatProvider> stats;
  Needs<ScoreConfiguration> configuration;
  Needs<FloatingTextRequests> texts;
  Needs<IFeedbackController> feedback;
  Needs<DynamicResourceWidgets> purses;
  NeedsRef<RenderingStack> rendering;

  std::vector<Drawer> drawers;
  int64_t shown = 0, counted = 0;  // what isn't counted yet is on its way
  bool isFinal = false;
};

}  // namespace Talvero::Ottrel::Gameplay
