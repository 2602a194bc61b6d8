#include "game-commons/Runtime/Analytics/game-dispatchers.h"

#include "commons/Runtime/Analytics/cloud-events.h"
#include "commons/Runtime/Bootstrap/loading-steps.h"
#include "commons/Runtime/Notifications/notifications.h"
#include "commons/Runtime/Utilities/strings.h"
#include "engine/data/json.h"
#include "game-commons/Runtime/Analytics/analytics-context.h"
#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Analytics/player-state.h"
#include "game-commons/Runtime/Analytics/standard-parameters.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Decks/UI/hero-draft.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

// --- for the whole game

class CloudSessionStartedDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<TermsPopupPresented>([this](auto&) { Send("terms_popup_presented", {}); });
    On<NotificationsGranted>([this](auto& asked) {
      Send("notifications_popup_presented", {{"granted", asked.Granted}});
    });
    On<LoadingStep>([this](auto& step) { Send("loading_step", {{"step", step.Step}, {"phase", step.Phase}}); });
    On<StartupTimeout>([this](auto& late) { Send("startup_timeout", {{"scopes_present", late.ScopesPresent}}); });
  }
};

class CloudCurrencyChangeEventDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<CurrencyChange>([this](const CurrencyChange& change) {
      EventParameters event;
      standard->FillCurrencyParameters(event);
      event.push_back({"currency_type", HeroCurrencyAnalyticsName(change.CurrencyType)});
      event.push_back({"change_type", change.ChangeType});
      event.push_back({"change_amount", change.ChangeAmount});
      event.push_back({"context", change.Source});
      event.push_back({"transaction_id", change.TransactionId});
      event.push_back({"event_id", change.EventId});
      Send("currency_change", std::move(event));
    });
  }

 private:
  Needs<IAnalyticsStandardParameterProducer> standard;
};

class CloudFtueDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<FtueStep>([this](const FtueStep& step) {
      Send("ftue_step", {{"step_number", step.Number < 0 ? -99 : step.Number}, {"step_details", step.Description}});
    });
  }
};

class CloudTalentDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<TalentLearned>([this](const TalentLearned& talent) {
      const std::string value = cards->Get(talent.Talent)->Description(talent.Level);
      if (talent.Level == 1)
        Send("talent_unlock", {{"talent_id", talent.Talent}, {"talent_value", value}});
      else
        Send("talent_upgrad",  // so spelled: reports go by it
             {{"talent_id", talent.Talent}, {"talent_level", talent.Level}, {"talent_value", value}});
    });
  }

 private:
  Needs<TalentCards> cards;
};

class CloudRewardEventDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<RewardReceived>([this](auto& reward) {
      Send("reward_claimed",
           {{"reward_source", reward.Source}, {"reward", reward.Reward}, {"reward_amount", reward.Amount}});
    });
  }
};

class CloudQuestEventDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<QuestClaimed>([this](const QuestClaimed& quest) {
      Send("task_claimed", {{"task_type", StringUtility::ToSnakeCase(quest.Set)}, {"amount_received", quest.Trophies}});
    });
  }
};

void RootAnalyticsBindings::Configure(Builder& builder) {
  builder.Register<RegistrationDateProvider>();
  builder.Register<AnalyticsCurrencyIdMapper>();
  builder.Register<AnalyticsStandardParameterProducer>();
  builder.Register<GameplayAnalyticsContextProvider>();
  builder.Register<CloudSessionStartedDispatcher>();
  builder.Register<CloudCurrencyChangeEventDispatcher>();
  builder.Register<CloudFtueDispatcher>();
  builder.Register<CloudTalentDispatcher>();
  builder.Register<CloudRewardEventDispatcher>();
  builder.Register<CloudQuestEventDispatcher>();
}

// --- with the player's heroes and stats, as they are in a scene

class CloudHeroesDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<HeroesPresented>([this](const HeroesPresented& draft) {
      Send("heroes_presented", {{"draft_number", draft.DraftNumber},
                                {"heroes_presented", MakeHeroesString(draft.Draft)},
                                {"heroes_selected", MakeHeroesString(draft.Selected)}});
    });
    On<HeroSelected>([this](const HeroSelected& draft) {
      Send("hero_selected", {{"hero_picked", draft.Hero},
                             {"draft_number", draft.DraftNumber},
                             {"heroes_presented", MakeHeroesString(draft.Draft)},
                             {"heroes_selected", MakeHeroesString(draft.Selected)}});
    });
    On<HeroUpgraded>([this](const HeroUpgraded& hero) {
      SendWithHeroes("hero_upgrade ", {{"hero", HeroAnalyticsName(hero.Hero)},
                                       {"lvl", hero.Level + 1},
                                       {"cost", hero.Cost},
                                       {"currency", hero.Currency},
                                       {"atk_gain", hero.AttackGain},
                                       {"hp_gain", hero.HealthGain}});
    });
    On<HeroAscended>([this](const HeroAscended& hero) {
      const CharacterConfiguration& known = *heroes->TryGetCharacter(hero.Hero);
      SendWithHeroes("hero_ascend", {{"hero", HeroAnalyticsName(hero.Hero)},
                                     {"star_lvl", hero.Stars},
                                     {"cost", shards->upgradeCosts.at(known.rarity).at(hero.Stars - 1)},
                                     {"currency", HeroCurrencyAnalyticsName(known.shardCurrency)},
                                     {"atk_gain", hero.AttackGain},
                                     {"hp_gain", hero.HealthGain}});
    });
    On<HeroUnlocked>([this](const HeroUnlocked& hero) {
      SendWithHeroes("hero_unlock", {{"hero", HeroAnalyticsName(hero.Hero)}});
    });
  }

 private:
  static std::string MakeHeroesString(const std::vector<std::string>& heroes) {
    Json::Members slots;
    for (const std::string& hero : heroes)
      slots.push_back({fmt::format("hero_{}", slots.size() + 1), HeroAnalyticsName(hero)});
    return Json(std::move(slots)).Print();
  }
  void SendWithHeroes(std::string_view eventId, EventParameters event) const {
    player->FillCharacterStatsShortened(event);
    Send(eventId, std::move(event));
  }

  Needs<PlayerStateAnalyticsProvider> player;
  Needs<CharacterCollection> heroes;
  Needs<HeroPullDefaults> shards;
};

class CloudRunEventDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<RunStarted>([this](const RunStarted& started) {
      if (started.Run.RunType != RunType::Test) Send("run_started", Describe(started.Run));
    });
    On<RunFinished>([this](const RunFinished& finished) {
      const GameplayAnalyticsContext& context = contexts->GetCurrent();
      EventParameters event = Describe(finished.Run);
      event.push_back({"run_outcome", finished.Outcome});
      event.push_back({"run_active_time", context.RunAccumulatedTime, "{:.2f}"});
      event.push_back({"total_active_time", context.RunTotalAccumulatedTime, "{:.2f}"});
      event.push_back({"revives", context.Revives});
      event.push_back({"score", context.RunScore});
      event.push_back({"dmg_taken", context.RunDamageTaken});
      if (const auto hp = context.HpInfo.find("c_hp"); hp != context.HpInfo.end())
        event.push_back({"final_hp", hp->second});
      if (const auto attack = context.AttackInfo.find("c_atk"); attack != context.AttackInfo.end())
        event.push_back({"final_atk", attack->second});
      event.push_back({"last_room", finished.Run.CurrentRoomIndex + 1});
      event.push_back({"last_winds", context.LastWinds});
      Send("run_finished", std::move(event));
    });
  }

 private:
  EventParameters Describe(const ActiveRun& run) const {
    const GameplayAnalyticsContext& context = contexts->GetCurrent();
    EventParameters event;
    player->FillPlayerStats(event);
    player->FillCharacterStatsShortened(event);
    player->FillCharacterStats(run, event);
    event.push_back({"level_info", context.LevelInfo.ForEvents().Print()});
    event.push_back({"run_attempt", context.Attempts});
    event.push_back({"run_start_time", MakeDateTimeString(context.StartTime)});
    event.push_back({"room_info", WriteJson(context.RoomInfo)});
    event.push_back({"rap_start", context.StartAttackPower, "{:.2f}"});
    event.push_back({"rap_end", context.EndAttackPower, "{:.2f}"});
    return event;
  }

  Needs<GameplayAnalyticsContextProvider> contexts;
  Needs<PlayerStateAnalyticsProvider> player;
};

class CloudUIEventDispatcher final : public MetaCloudEventDispatcherBase {
 public:
  void Initialize() override {
    On<PopupOpened>([this](auto& popup) { Send("popup_opened", {{"popup_name", popup.Name}}); });
    On<PopupClosed>([this](auto& popup) { Send("popup_closed", {{"popup_name", popup.Name}}); });
    On<ScreenPresented>([this](auto& screen) { SendWithPlayer("screen_presented", {{"screen_name", screen.Name}}); });
    On<LoginComplete>([this](const LoginComplete& login) {
      SendWithPlayer("session_started", {{"load_time", login.Seconds, "{:.4f}"}, {"environment", "release"}});
    });
  }

 private:
  void SendWithPlayer(std::string_view eventId, EventParameters event) const {
    player->FillPlayerState(event);
    Send(eventId, std::move(event));
  }

  Needs<PlayerStateAnalyticsProvider> player;
};

void ScopedAnalyticsBindings::Configure(Builder& builder) {
  builder.Register<PlayerStatsAnalyticsProvider>();
  builder.Register<PlayerStateAnalyticsProvider>();
  builder.Register<CloudHeroesDispatcher>();
  builder.Register<CloudRunEventDispatcher>();
  builder.Register<CloudUIEventDispatcher>();
}

}  // namespace Talvero::Ottrel::Commons::inline Analytics
