// Quests count all the time. What they have counted is stored every ten seconds, and when the player puts the game
// away; what he claims is stored at once.
#pragma once

#include "commons/Runtime/Engine/application-focus.h"
#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "engine/time.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// What is shown of something to be done.
BOOST_DEFINE_ENUM_CLASS(QuestState, InProgress, Claimable, Claimed)
struct QuestContext {
  QuestType Type{};
  std::string Description;
  int CurrentProgress = 0, RequiredProgress = 0;
  QuestState State{};
};

// Of a chest, or a gift.
BOOST_DEFINE_ENUM_CLASS(QuestRewardState, Unclaimed, ReadyToClaim, Claimed)

template <class TRepository>
class QuestControllerBase : public virtual Service, public ITickable, public IApplicationFocusListener {
 public:
  void Tick() override {
    constexpr float tickInterval = 10;  // seconds of game time
    tickTimer += Time::Delta();
    if (tickTimer < tickInterval) return;
    tickTimer = 0;
    SaveChanges();
  }
  void OnApplicationPause(bool isPaused) override {
    if (isPaused) SaveChanges();
  }
  void OnApplicationQuit() override { SaveChanges(); }

 protected:
  // For changes within its records. Update() stores a record by itself.
  void RequireSave() { requiresSave = true; }
  void SaveChanges() {
    if (!std::exchange(requiresSave, false)) return;
    repository->PersistChanges();
    tickTimer = 0;
  }

  Needs<TRepository> repository;

 private:
  float tickTimer = 0;
  bool requiresSave = false;
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
