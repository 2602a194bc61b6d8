#include "game-commons/Runtime/Quests/timed-quests.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// --- looking things up

const TimedQuestsConfiguration* TimedQuestsController::Find(std::string_view id) const {
  return FindBy(&Configuration::Id, id, settings->TimedQuests);
}

const TimedQuestsConfiguration& TimedQuestsController::GetConfiguration(std::string_view id) const {
  if (const Configuration* set = Find(id)) return *set;
  throw std::invalid_argument(fmt::format("TimedQuestsController: No configuration found for id {}", id));
}

std::shared_ptr<TimedQuestsProgress> TimedQuestsController::GetRecord(std::string_view id) const {
  GetConfiguration(id);  // fails for a set that there isn't
  if (const auto progress = repository->Get(std::string(id))) return progress;
  throw std::invalid_argument(fmt::format("TimedQuestsController: No progress found for id {}", id));
}

static const TimedQuestConfiguration* FindTask(const TimedQuestsConfiguration& quests, QuestType type) {
  for (const TimedQuestConfiguration& task : quests.TimedQuests)
    if (task.Quest.Type == type) return &task;
  return nullptr;
}

static bool IsClaimed(const TimedQuestsProgress& progress, QuestType type) {
  return IsIn(type, progress.ClaimedQuests);
}

static int CountOf(const TimedQuestsProgress& progress, QuestType type) {
  const auto* task = FindBy(&TimedQuestProgress::Type, type, progress.InProgressQuests);
  return task ? task->CurrentProgress : 0;
}

static QuestState StateOf(const TimedQuestsProgress& progress, const SingleTierQuestConfiguration& quest) {
  if (IsClaimed(progress, quest.Type)) return QuestState::Claimed;
  return CountOf(progress, quest.Type) >= quest.Target ? QuestState::Claimable : QuestState::InProgress;
}

static QuestRewardState StateOf(const TimedQuestsProgress& progress, const TimedQuestRewardTier& tier) {
  if (progress.ClaimedTrophies >= tier.RequiredTrophies) return QuestRewardState::Claimed;
  return progress.CurrentTrophies < tier.RequiredTrophies ? QuestRewardState::Unclaimed
                                                          : QuestRewardState::ReadyToClaim;
}

// --- the time that a set has

void TimedQuestsController::Initialize() {
  Refresh();
  quests->Progress.Add(*this, [this](QuestType type, int amount) { OnProgress(type, amount); });
  quests->Settled.Add(*this, [this] { SaveChanges(); });
}

bool TimedQuestsController::IsRunning(const Progress& progress) const {
  return progress.ProgressResetDate > clock->UtcNow();
}

void TimedQuestsController::Refresh() {
  for (const Configuration& set : settings->TimedQuests) Refresh(set.Id);
}
void TimedQuestsController::Refresh(std::string_view id) {
  const Configuration* set = Find(id);
  const auto progress = repository->Get(std::string(id));
  if (!set || (progress && IsRunning(*progress))) return;
  const TimeSpan duration = set->Duration;
  const auto fresh = std::make_shared<Progress>();
  fresh->Id = set->Id;
  fresh->ProgressResetDate = schedule->GetScheduleStartTime(duration) + duration;
  repository->Update(fresh);
}

TimeSpan TimedQuestsController::TimeToComplete(std::string_view id) const {
  return GetRecord(id)->ProgressResetDate - clock->UtcNow();
}

// --- tasks

void TimedQuestsController::OnProgress(QuestType type, int amount) {
  for (const Configuration& set : settings->TimedQuests) {
    const TimedQuestConfiguration* task = FindTask(set, type);
    if (!task) continue;
    const auto progress = repository->Get(set.Id);
    if (!progress) {
      Log::Error("TimedQuestsController: Received quest {} for untracked configuration id {}", NameOf(type), set.Id);
      continue;
    }
    if (IsClaimed(*progress, type)) continue;
    auto* count = FindBy(&TimedQuestProgress::Type, type, progress->InProgressQuests);
    if (!count) count = &progress->InProgressQuests.emplace_back(type);
    count->CurrentProgress += std::min(amount, task->Quest.Target - count->CurrentProgress);
    RequireSave();
  }
}

static TimedQuestProgressContext Describe(const TimedQuestsProgress& progress, const TimedQuestConfiguration& task) {
  const SingleTierQuestConfiguration& quest = task.Quest;
  const QuestState state = StateOf(progress, quest);
  const std::string text =
      quest.DescriptionIsFormat ? fmt::format(fmt::runtime(quest.Description), quest.Target) : quest.Description;
  return {{.Type = quest.Type,
           .Description = text,
           .CurrentProgress = state == QuestState::Claimed ? quest.Target : CountOf(progress, quest.Type),
           .RequiredProgress = quest.Target,
           .State = state},
          task.RewardedTrophies};
}

std::vector<TimedQuestProgressContext> TimedQuestsController::GetProgress(std::string_view id) const {
  const auto progress = GetRecord(id);
  std::vector<TimedQuestProgressContext> all;
  for (const TimedQuestConfiguration& task : GetConfiguration(id).TimedQuests) all.push_back(Describe(*progress, task));
  return all;
}

TimedQuestProgressContext TimedQuestsController::ClaimQuestProgress(std::string_view id, QuestType type) {
  const TimedQuestConfiguration* task = FindTask(GetConfiguration(id), type);
  const auto progress = GetRecord(id);
  if (!task)
    throw std::invalid_argument(fmt::format(
        "TimedQuestsController: No quest configuration found for type {} in configuration id {}", NameOf(type), id));
  const QuestState state = StateOf(*progress, task->Quest);
  if (state != QuestState::Claimable)
    throw std::logic_error(fmt::format("TimedQuestsController: Quest {} in configuration id {} {}", NameOf(type), id,
                                       state == QuestState::Claimed ? "has already been claimed" : "is not claimable"));
  progress->CurrentTrophies += task->RewardedTrophies;
  std::erase_if(progress->InProgressQuests, [&](auto& each) { return each.Type == type; });
  progress->ClaimedQuests.push_back(type);
  repository->Update(progress);
  news->Tell(QuestClaimed{progress->Id, task->RewardedTrophies});
  return Describe(*progress, *task);
}

// --- chests

TimedQuestsRewardTiersContext TimedQuestsController::GetRewardContext(std::string_view id) const {
  const auto progress = GetRecord(id);
  TimedQuestsRewardTiersContext context{.Tiers = GetConfiguration(id).RewardTiers,
                                        .CurrentTrophies = progress->CurrentTrophies};
  for (const TimedQuestRewardTier& tier : context.Tiers) context.TierStates.push_back(StateOf(*progress, tier));
  return context;
}

std::vector<TimedQuestRewardTier> TimedQuestsController::ClaimRewards(std::string_view id) {
  const auto progress = GetRecord(id);
  std::vector<TimedQuestRewardTier> claimed;
  for (const TimedQuestRewardTier& tier : GetConfiguration(id).RewardTiers)
    if (StateOf(*progress, tier) == QuestRewardState::ReadyToClaim) claimed.push_back(tier);
  progress->ClaimedTrophies = progress->CurrentTrophies;
  repository->Update(progress);
  return claimed;
}

// --- whether there is anything to claim

bool TimedQuestsController::AreQuestsActionable() const {
  return std::ranges::any_of(settings->TimedQuests,
                             [this](const Configuration& set) { return AreQuestsActionable(set.Id); });
}
bool TimedQuestsController::AreQuestsActionable(std::string_view id) const {
  const Configuration* set = Find(id);
  const auto progress = repository->Get(std::string(id));
  if (!set || !progress || !IsRunning(*progress)) return false;
  return std::ranges::any_of(set->RewardTiers,
                             [&](auto& tier) { return StateOf(*progress, tier) == QuestRewardState::ReadyToClaim; }) ||
         std::ranges::any_of(set->TimedQuests,
                             [&](auto& task) { return StateOf(*progress, task.Quest) == QuestState::Claimable; });
}

REGISTER(SingleTierQuestConfiguration)
REGISTER(TimedQuestConfiguration)
REGISTER(TimedQuestRewardTier)
REGISTER(TimedQuestsConfiguration)
REGISTER(TimedQuestSettings)
REGISTER(TimedQuestProgress)
REGISTER(TimedQuestsProgress)

}  // namespace Talvero::Ottrel::Commons::inline Quests
