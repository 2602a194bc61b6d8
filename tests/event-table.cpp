#include "tests/event-table.h"

#include <boost/algorithm/string/replace.hpp>
#include <fstream>
#include <regex>
#include <set>

#include "engine/data/json.h"

namespace Talvero::Ottrel {

// $player and the like stand for parameters that many events share; those in brackets may be missing.
static constexpr std::string_view table = R"(
fbapi_initialized success
startup_timeout scopes_present
loading_step step phase
terms_popup_presented
notifications_popup_presented granted
session_started load_time environment $player
popup_opened popup_name
popup_closed popup_name
screen_presented screen_name $player
ftue_step step_number step_details

currency_change $balances currency_type change_type change_amount context transaction_id event_id
reward_claimed reward_source reward reward_amount
task_claimed task_type amount_received
heroes_presented draft_number heroes_presented heroes_selected
hero_selected hero_picked draft_number heroes_presented heroes_selected
hero_upgrade hero lvl cost currency atk_gain hp_gain heroes
hero_ascend hero star_lvl cost currency atk_gain hp_gain heroes
hero_unlock hero heroes
talent_upgrad talent_id talent_level talent_value
talent_unlock talent_id talent_value

run_started $run
run_finished $run run_outcome run_active_time total_active_time revives score dmg_taken [final_hp] [final_atk] last_room last_winds
room_started $room
room_finished $room blocks_destroyed score_values damage_values shot_info hero_switches
skill_presented skills_presented $offer
skill_selected skills_presented skill_picked $offer

plinko_started $standard $player
plinko_shoot $standard rewards current_wave balls_spent
plinko_resolve $standard rewards wave_rewards current_wave
plinko_finish $standard run_active_time rewards

iap_purchase $standard currency amount amount_usd product_id entry_point is_first_purchase transaction_status product_type
ad_loaded_event $standard $ad
ad_loaded_failed_event $standard $ad
ad_clicked_event $standard $ad
ad_reward_received_event $standard $ad
ad_displayed_event $standard $ad
ad_impression $standard ad_platform ad_source ad_unit_name ad_format value currency
)";
static constexpr std::pair<std::string_view, std::string_view> shared[] = {
    {"$player", "$balances heroes player_stats"},
    {"$balances", "inventory_core_currencies inventory_shards inventory_beans inventory_event_currencies"},
    {"$standard", "first_purchase_date money_spent num_purchase game_version energy inventory_coins"},
    {"$run", "player_stats heroes heroes_taken level_info run_attempt run_start_time room_info rap_start rap_end"},
    {"$room",
     "player_stats level_info run_attempt run_start_time room_start_time skills_taken terrain_info towers_info "
     "blocks_start tomato_info hp_info atk_info xp_info pickups_spawned heroes_taken"},
    {"$offer", "skill_type area level room_type room_number"},
    {"$ad", "ad_placement_id ad_network"},
};
// What the values of parameters look like. All others are any text.
struct Form {
  std::string_view parameters;
  std::regex form;
};
static const Form forms[] = {
    {"step_number num_purchase energy inventory_coins change_amount reward_amount amount_received draft_number lvl "
     "cost "
     "atk_gain hp_gain star_lvl talent_level run_attempt revives score dmg_taken final_hp final_atk last_room "
     "last_winds hero_switches level room_number current_wave balls_spent",
     std::regex("-?[0-9]+")},
    {"money_spent rap_start rap_end run_active_time total_active_time amount amount_usd value",
     std::regex("[0-9]+[.][0-9]{2}")},
    {"load_time", std::regex("[0-9]+[.][0-9]{4}")},
    {"run_start_time room_start_time", std::regex("[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2}Z")},
    {"first_purchase_date", std::regex("([0-9]{4}-[0-9]{2}-[0-9]{2})?")},
    {"success granted is_first_purchase", std::regex("True|False")},
    {"skills_taken", std::regex("([A-Za-z_-]+[0-9]+(,[A-Za-z_-]+[0-9]+)*)?")},
    {"transaction_id event_id shot_info", std::regex(".*")},
};
static constexpr std::string_view objects =
    "inventory_core_currencies inventory_shards inventory_beans inventory_event_currencies player_stats heroes_taken "
    "level_info room_info terrain_info towers_info blocks_start tomato_info hp_info atk_info xp_info pickups_spawned "
    "blocks_destroyed score_values damage_values heroes_presented heroes_selected";

static bool Holds(std::string_view names, std::string_view name) {
  for (size_t at = 0; (at = names.find(name, at)) != names.npos; ++at) {
    const size_t end = at + name.size();
    if ((at == 0 || names[at - 1] == ' ') && (end == names.size() || names[end] == ' ')) return true;
  }
  return false;
}

static bool IsSound(std::string_view parameter, const std::string& value) {
  if (Holds(objects, parameter)) return Json::Parse(value).IsObject();
  for (const Form& each : forms)
    if (Holds(each.parameters, parameter)) return std::regex_match(value, each.form);
  return !value.empty();
}

static std::map<std::string, std::string> ReadTable() {
  std::string text(table);
  for (const auto& [name, parameters] : shared) boost::replace_all(text, name, parameters);
  std::map<std::string, std::string> events;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) events[line.substr(0, line.find(' '))] = line;
  return events;
}

std::string UnsoundEvents(const Files::Path& folder) {
  static const std::map<std::string, std::string> known = ReadTable();
  std::set<std::string> wrong;
  std::ifstream log(folder / "analytics.jsonl");
  if (!log) return "there is no log";
  for (std::string text; std::getline(log, text);) {
    const Json entry = Json::Parse(text);
    if (entry["service"].AsText() != "cloud") continue;
    const std::string& event = entry["event"].AsText();
    std::string seen = event;
    for (const Json::Member& one : entry["parameters"].AsObject()) {
      seen += " " + one.name;
      const std::string& value = one.value.AsText();
      if (!IsSound(one.name, value)) wrong.insert(fmt::format("{}: {} is \"{}\"", event, one.name, value));
    }
    const auto expected = known.find(event);
    if (expected == known.end()) {
      wrong.insert(event + ": nobody knows it");
      continue;
    }
    std::string line = expected->second;
    for (const std::string_view optional : {"final_hp", "final_atk"}) {
      const bool isThere = seen.find(optional) != std::string::npos;
      boost::replace_all(line, fmt::format(" [{}]", optional), isThere ? fmt::format(" {}", optional) : "");
    }
    if (line != seen) wrong.insert(fmt::format("expected {}\n  but seen {}", line, seen));
  }
  return fmt::format("{}", fmt::join(wrong, "\n"));
}

static constexpr std::pair<std::string_view, std::string_view> whyUnseen[] = {
    {"startup_timeout", "only when a start takes 15 seconds"},
    {"ad_loaded_failed_event", "only while there are no adverts; a trial advert can be told so"},
    {"ad_clicked_event", "nobody can click a trial advert"},
    {"ad_impression", "a trial advert pays nothing"},
    {"plinko_started", "the ball event opens in the third world"},
    {"plinko_shoot", "the same"},
    {"plinko_resolve", "the same"},
    {"plinko_finish", "the same"},
};

std::string EventReport(const Files::Path& folder) {
  std::map<std::string, std::pair<int, std::string>> seen;
  std::ifstream log(folder / "analytics.jsonl");
  for (std::string text; std::getline(log, text);) {
    const Json entry = Json::Parse(text);
    auto& [count, parameters] = seen[entry["event"].AsText()];
    ++count;
    parameters = entry["parameters"].Print();
  }
  std::string report;
  for (const auto& [name, line] : ReadTable()) {
    if (name.empty()) continue;
    const auto found = std::ranges::find_if(whyUnseen, [&](auto& one) { return one.first == name; });
    if (const auto known = seen.find(name); known != seen.end())
      report += fmt::format("{} ({} times): {}\n", name, known->second.first, known->second.second);
    else
      report +=
          fmt::format("{}: not seen{}\n", name, found == std::end(whyUnseen) ? "" : fmt::format(", {}", found->second));
  }
  return report;
}

}  // namespace Talvero::Ottrel
