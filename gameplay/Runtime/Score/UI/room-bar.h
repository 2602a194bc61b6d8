// What the room's score takes something from: the pinata that holds the next skill or, on the way to the boss, the
// boss.
#pragma once

#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Score/xp-tiers.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

class RoomBarPresenter final : public Presenter {
 public:
  void Prepare() override;
  bool ShowOnInitialize() const override;  // not where score leads to nothing

  Task<> Drain(float part);  // to so much of the whole; done when the player has seen it
  void ShowTier(int index);
  void Hit(bool isLast);  // by the score, which flies there meanwhile
  Vec2 HitPosition() const { return Flat(target->Position()); }

 private:
  void Fill(float part, int64_t score);  // of what the whole stands for
  void ShowPoints(float part);

  Element<SceneObject> target{"Target"}, pinata{"Pinata"}, prize{"Prize"}, boss{"Boss"};
  Element<Text> name{"Name"}, points{"Points"};
  Element<RampingBarView> bar{"Bar"};
  Needs<RoomContext> room;
  Needs<ActiveRun> run;
  Needs<IRoomConfiguration> configuration;
  Needs<XpTierEvaluator> tiers;
  int64_t whole = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
