#include "gameplay/Runtime/Ftue/step-reports.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/data/preferences.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Worlds/room-list.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

using Reason = FtueDispatchReason;
constexpr std::string_view LastFlag = "retry_ftue_completed";

// Over all runs, from 1.
static int CountOn(std::string_view preference) {
  const int number = Preferences::GetInt(preference, 1);
  Preferences::SetInt(preference, number + 1);
  return number;
}

static std::string DescriptionOf(Reason reason, const std::vector<FtueAnalyticsDispatchContext>& dispatches) {
  const auto* dispatch = FindBy(&FtueAnalyticsDispatchContext::reason, reason, dispatches);
  return dispatch ? dispatch->description : "";
}

// A room that teaches nothing isn't one of the first steps.
static bool Teaches(const RoomFtueConfiguration& room) {
  return !room.ForcedCharacterIds.empty() || room.introPopup || !room.dispatches.empty();
}

bool GameplayFtueAnalyticsHandler::Reports() const {
  return run->RunType == RunType::Main && !features->HasSeenFtue(LastFlag);
}

std::string GameplayFtueAnalyticsHandler::NameOfStep(Reason reason) const {
  const std::string authored = DescriptionOf(reason, room->ftueConfiguration.dispatches);
  const bool isBoss = dynamic_cast<const BossRoomConfiguration*>(room.get());
  switch (reason) {
    case Reason::LevelStarted:
      return !authored.empty() ? authored : isBoss ? "boss_room" : "room_{0}_started";
    case Reason::LevelFinished:
      return !authored.empty() ? authored : "room_{0}_finished";
    case Reason::SkillsPresented:
      return "skill_{0}_shown";
    case Reason::SkillSelected:
      return "skill_{0}_picked";
    case Reason::BossPlinkoEntered:
      return "boss_plinko";
    case Reason::AttackScreenShown:
      return "tomatoes_atk_screen_entered";
    case Reason::EnemyAttack:
      return "tomatoes_attack";
    case Reason::RouletteSpun:
      return "roulette_spinned";
    default:
      return authored;
  }
}

void GameplayFtueAnalyticsHandler::SendStep(Reason reason, const Formatter& formatter) {
  const bool isOfSkills = reason == Reason::SkillsPresented || reason == Reason::SkillSelected;
  const bool isOfRooms =
      reason == Reason::LevelStarted || reason == Reason::LevelFinished || reason == Reason::BossPlinkoEntered;
  const bool givesOnly = dynamic_cast<const RewardRoomConfiguration*>(room.get());
  if (!Reports() || !Teaches(room->ftueConfiguration) ||
      (isOfRooms && features->HasSeenFtue("allow_second_character")) || (givesOnly && !isOfSkills))
    return;
  const std::string name = NameOfStep(reason);
  if (name.empty()) return;
  const auto withRoom = [this](const std::string& name) {
    const int room = RoomConfigurationProvider::GetRoomVisualIndex(*world, run->CurrentRoomIndex);
    return boost::algorithm::replace_all_copy(name, "{0}", std::to_string(room));
  };
  news->Tell(FtueStep{steps->Progress(), formatter ? formatter(name) : withRoom(name)});
  if (isOfSkills) CountOn(reason == Reason::SkillsPresented ? "skills_shown" : "skills_selected");
}

void GameplayFtueAnalyticsHandler::SendStep(const std::string& description) {
  if (Reports()) news->Tell(FtueStep{steps->Progress(), description});
}

void GameplayFtueAnalyticsHandler::SendCounted(const char* preference, const char* name) {
  if (run->RunType != RunType::Main || features->HasSeenFtue("gameplay_ftue_completed")) return;
  news->Tell(FtueStep{-1, fmt::format(fmt::runtime(name), CountOn(preference))});
}

void GameplayFtueAnalyticsHandler::SendRunEnd() {
  const std::string description = DescriptionOf(Reason::RunEnded, world->ftueDispatches);
  if (description.empty() || features->HasSeenFtue(LastFlag)) return;
  SendStep(description);
  features->RecordSeenFtue(LastFlag);
}

class ReportThrows final : public GameplayEventListenerBase {
  void OnCharacterThrowInternal(const std::string& characterId) override { reports->SendShot(); }
  Needs<GameplayFtueAnalyticsHandler> reports;
};

class RoomResultFtueEventsHandler final : public virtual Service, public IRoomWinHandler {
  void HandleRoomWin() override { reports->SendStep(Reason::LevelFinished); }
  Needs<GameplayFtueAnalyticsHandler> reports;
};

ROOM_SERVICES(GameplayFtueAnalyticsHandler, ReportThrows, RoomResultFtueEventsHandler)

}  // namespace Talvero::Ottrel::Gameplay
