/*
 * Runs calendars of login gifts: each new game day on which the player logs in opens the next
 * gift, and days missed in between cost nothing. SeenDates holds the days that counted,
 * ClaimedDays how many gifts were taken. Both run from the front of the list, so a gift's state
 * follows from its index alone. A calendar that can reset starts over once all its gifts are taken
 * and a new day has come.
 */
#include "game-commons/Runtime/Quests/login-quests.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Quests {

const LoginQuestConfigurations* LoginQuestsController::Find(std::string_view id) const {
  return FindBy(&LoginQuestConfigurations::Id, id, settings->Configurations);
}
const LoginQuestConfigurations& LoginQuestsController::GetConfiguration(std::string_view id) const {
  if (const LoginQuestConfigurations* calendar = Find(id)) return *calendar;
  throw std::logic_error(fmt::format("Could not find configuration with id: {}", id));
}

// Before the hour at which a game day starts it is still the day before.
DateTime LoginQuestsController::Today() const {
  const DateTime start = schedule->GetScheduleStartTime(std::chrono::days(1));
  // Cutting off the time leaves a bare date, so that all moments of one game day compare equal in
  // SeenDates.
  return start - TimeOfDay(start);
}

// --- days on which the player comes

void LoginQuestsController::Initialize() {
  quests->Progress.Add(*this, [this](QuestType type, int) {
    if (type == QuestType::Login) OnLogin();
  });
  // Restarts only calendars that have a record; the others get theirs at a login or in GetContext.
  for (const LoginQuestConfigurations& calendar : settings->Configurations) TryReset(calendar.Id);
}

// A calendar that may start over does so here, too: a game that is never closed would not tell of its first gift.
void LoginQuestsController::OnLogin() {
  for (const LoginQuestConfigurations& calendar : settings->Configurations) {
    // A restart has already entered today as its first day.
    if (TryReset(calendar.Id)) continue;
    const auto progress = GetOrStart(calendar);
    // No more days are noted than there are gifts, and a second login on the same day adds
    // nothing. A record just started by GetOrStart holds today and stops here as well.
    if (progress->SeenDates.size() >= calendar.Rewards.size() || IsIn(Today(), progress->SeenDates)) continue;
    progress->SeenDates.push_back(Today());
    repository->Update(progress);
  }
}

std::shared_ptr<LoginQuestsProgress> LoginQuestsController::Start(const LoginQuestConfigurations& calendar) {
  const auto progress = std::make_shared<LoginQuestsProgress>();
  progress->Id = calendar.Id;
  progress->SeenDates = {Today()};
  return repository->Update(progress);
}
std::shared_ptr<LoginQuestsProgress> LoginQuestsController::GetOrStart(const LoginQuestConfigurations& calendar) {
  const auto progress = repository->Get(calendar.Id);
  return progress ? progress : Start(calendar);
}

bool LoginQuestsController::TryReset(std::string_view id) {
  const LoginQuestConfigurations* calendar = Find(id);
  const auto progress = repository->Get(std::string(id));
  // A day already seen blocks the restart, so whoever takes the last gift on the day it opened
  // waits until the next day for a new round.
  if (!calendar || !progress || !calendar->CanReset || IsIn(Today(), progress->SeenDates)) return false;
  // Gifts not yet taken hold the restart back, as the new record would drop them.
  if (progress->ClaimedDays < static_cast<int>(calendar->Rewards.size())) return false;
  Start(*calendar);
  return true;
}

// --- gifts

static QuestRewardState StateOf(const LoginQuestsProgress& progress, int day) {
  // With 2 claimed and 4 days seen, indexes 0 and 1 are Claimed, 2 and 3 ReadyToClaim, and the
  // rest Unclaimed.
  if (day < progress.ClaimedDays) return QuestRewardState::Claimed;
  return day < static_cast<int>(progress.SeenDates.size()) ? QuestRewardState::ReadyToClaim
                                                           : QuestRewardState::Unclaimed;
}

// More than a read: a calendar without a record is started here, with today as its first day.
// Fails for an unknown id.
std::vector<LoginQuestRewardContext> LoginQuestsController::GetContext(std::string_view id) {
  const LoginQuestConfigurations& calendar = GetConfiguration(id);
  const auto progress = GetOrStart(calendar);
  std::vector<LoginQuestRewardContext> days;
  for (const LoginQuestReward& reward : calendar.Rewards)
    days.push_back({.Reward = reward, .State = StateOf(*progress, static_cast<int>(days.size()))});
  return days;
}

// Takes all gifts that are ready at once, and throws when there are none.
std::vector<LoginQuestReward> LoginQuestsController::ClaimRewards(std::string_view id) {
  const auto days = GetContext(id);
  std::vector<LoginQuestReward> claimed;
  for (const LoginQuestRewardContext& day : days)
    if (day.State == QuestRewardState::ReadyToClaim) claimed.push_back(day.Reward);
  if (claimed.empty()) throw std::logic_error("Cannot claim rewards");
  const auto progress = repository->Get(std::string(id));
  // Ready gifts directly follow the claimed ones, so adding their number moves the border exactly:
  // 2 claimed and 2 ready make 4.
  progress->ClaimedDays += static_cast<int>(claimed.size());
  repository->Update(progress);
  return claimed;
}

bool LoginQuestsController::AreRewardsClaimable() const {
  return std::ranges::any_of(settings->Configurations,
                             [this](auto& calendar) { return AreRewardsClaimable(calendar.Id); });
}
// Unlike GetContext, this starts no record, and an unknown id gives false. Looking at the first
// unclaimed gift is enough, because no later one can be ready before it.
bool LoginQuestsController::AreRewardsClaimable(std::string_view id) const {
  const LoginQuestConfigurations* calendar = Find(id);
  const auto progress = repository->Get(std::string(id));
  return calendar && progress && progress->ClaimedDays < static_cast<int>(calendar->Rewards.size()) &&
         StateOf(*progress, progress->ClaimedDays) == QuestRewardState::ReadyToClaim;
}

REGISTER(LoginQuestReward)
REGISTER(LoginQuestConfigurations)
REGISTER(LoginQuestsSettings)
REGISTER(LoginQuestsProgress)

}  // namespace Talvero::Ottrel::Commons::inline Quests
