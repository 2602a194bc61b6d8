// Plays whole runs as a player does: with a finger on the screen, by what the game shows. It aims with the preview of
// the throw, taps while heroes fly, and takes what screens offer.
#pragma once

#include <random>

#include "engine/application.h"
#include "engine/drawing/render.h"
#include "engine/ui/ui.h"
#include "gameplay/Runtime/Enemies/enemy.h"

namespace Talvero::Ottrel::Gameplay {

BOOST_DEFINE_ENUM_CLASS(Strength, Careless, Fair, Good)

struct PlayedRoom {
  int index = 0, throws = 0;
  std::string ground;
  int enemies = 0, attacks = 0;  // the second: of those who hit the launcher
  float seconds = 0;             // from when the player may throw to the result
  int health = 0;                // left at its end
  DESCRIBE(PlayedRoom, (), index, throws, ground, enemies, attacks, seconds, health)
};
struct PlayedSkill {
  int offered = 0, taken = 0;  // how often
  DESCRIBE(PlayedSkill, (), offered, taken)
};
// From a moment after which the player only looks on, or chooses, until he may throw again.
struct PlayedWait {
  std::string since;
  float seconds = 0;
  DESCRIBE(PlayedWait, (), since, seconds)
};
struct PlayedRun {
  bool won = false;
  int world = 0;  // from 0
  std::vector<PlayedRoom> rooms;
  std::map<std::string, PlayedSkill> skills;  // by the name on the card
  std::vector<PlayedWait> waits;
  std::string problem;  // that no run should have; empty: none
  DESCRIBE(PlayedRun, (), won, world, rooms, skills, waits, problem)
};

class MachinePlayer {
 public:
  // `turn` plays a frame. Programs that measure or draw each frame bring their own.
  MachinePlayer(Strength strength, uint32_t seed, void (*turn)(double seconds) = Application::Frame)
      : strength(strength), chance(seed), turn(turn) {}

  PlayedRun PlayRun();  // from wherever the game is to the end of a run; after a lost one to the next one's first throw

 private:
  struct Aim {
    float angle = 0;   // degrees up
    float pull = 0;    // a part of the window's width
    float worth = -1;  // below 0: the game doesn't let it aim
  };

  void Act();
  void LookOn();
  bool TakeABreak();
  bool Throw();
  Aim FindAim();
  Aim Try(float angle, float pull);  // moves the finger there, and looks
  float WorthOfTheLine() const;
  void FollowTheHero();
  void TakeAnOffer();
  void FollowTheLesson(const SceneObject& highlight);
  void LookAtSkills(const SceneObject& screen);
  void Tap(Vec2 place);

  void Frame();
  void Wait(float seconds);
  void Point(PointerChange change, Vec2 place);
  void Watch();
  void Record(Scope& room);
  void MeasureWaits(Scope& room);
  float Draw(float from, float to) { return std::uniform_real_distribution(from, to)(chance); }

  const Strength strength;
  std::mt19937 chance;
  void (*const turn)(double seconds);
  PlayedRun run;
  int lastOffer = 0;  // of skills, that was looked at
  bool isOver = false, rested = false;
  std::weak_ptr<Scope> recorded;  // the last room that ended
  float seconds = 0;              // since the last one ended
  float inRoom = 0;               // of these, since the player may throw
  PlayedWait wait;                // under way, unless it has no name
  float followed = 0;             // the hero who flies
};

}  // namespace Talvero::Ottrel::Gameplay
