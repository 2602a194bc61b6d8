// What the makers want to know of a room.
#pragma once

#include "engine/scene/ref.h"
#include "engine/task.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"
#include "game-commons/Runtime/Skills/skill-pool.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

class Block;

struct IGameplayAnalyticsCollector {
  virtual void TrackShot(std::string_view hero) {}
  virtual void TrackShotPull(bool fromLeft) {}
  virtual void TrackAttempt() {}  // an aim that was given up
  virtual void TrackHeroSwitch() {}
  virtual void TrackActivation(bool byTap) {}
  virtual void TrackBlockDestroyed(const Block& block) {}
  virtual void TrackDamage(int damage, EnemyType source) {}  // to the launcher
  virtual void TrackAttackBlocked() {}                       // by its shield
  virtual void TrackSkillPresented(const std::string& skill, Commons::SkillPool pool) {}
  virtual void TrackSkillSelected(const std::string& skill, Commons::SkillPool pool) {}
  virtual void TrackMiss() {}      // an attack on it
  virtual void TrackLastWind() {}  // it was saved from a turn that would have ended the run
};

struct IGameplayAnalyticsService {
  virtual void SendRoomStarted() {}
  virtual void SendRoomFinished() {}
};

}  // namespace Talvero::Ottrel::Gameplay
