// The stats that code names. content/stats tells what each means and where it starts.
#pragma once

#include <string_view>

namespace Talvero::Ottrel::Commons::inline Stats::StatIds {

using Id = std::string_view;

// An id must match its definition letter for letter. StatProvider throws out_of_range for one that
// isn't defined, and the compiler can't tell, so a slip shows only when the stat is asked for.
constexpr Id ATTACK_POWER = "attack_power";
constexpr Id MAX_HEALTH = "max_health";
constexpr Id STARTING_SHIELD = "starting_shield";
constexpr Id START_HEALTH_OVERRIDE = "start_health_override";
constexpr Id AIM_LINE_LENGTH = "aim_line_length";
constexpr Id THROW_MULTIPLIER = "throw_multiplier";
constexpr Id MISS_CHANCE = "miss_chance";
constexpr Id LUCK = "luck";
constexpr Id TOMATO_EXPLODE_CHANCE = "tomato_explode_chance";

// The id says nothing of the type. The caller picks it with Get<T>, and modifiers whose value has
// another type are left out of the sum.
constexpr Id WOOD_SCORE_MULTIPLIER = "wood_score_multiplier";
constexpr Id STONE_SCORE_MULTIPLIER = "stone_score_multiplier";
constexpr Id ICE_SCORE_MULTIPLIER = "ice_score_multiplier";
constexpr Id STATIC_SCORE_MULTIPLIER = "static_score_multiplier";
constexpr Id ENEMY_SCORE_MULTIPLIER = "enemy_score_multiplier";

// Asked for without an owner, a stat takes in the modifiers of all owners: 2 for one hero and 3
// for nobody add up to 5.
constexpr Id PICKUP_HEAL_AMOUNT = "pickup_heal_amount";
constexpr Id PICKUP_SHIELD_AMOUNT = "pickup_shield_amount";
constexpr Id HEART_PICKUP_SPAWN_RATE = "heart_pickup_spawn_rate";
constexpr Id SHIELD_PICKUP_SPAWN_RATE = "shield_pickup_spawn_rate";
constexpr Id ANGEL_HEAL_AMOUNT = "angel_heal_amount";

constexpr Id ADDITIONAL_STARTING_SKILLS = "additional_starting_skills";
constexpr Id SKILL_REROLLS = "skill_rerolls";
constexpr Id HERO_REROLLS = "hero_rerolls";
constexpr Id ROULETTE_SPINS = "roulette_spins";
constexpr Id CACHINKO_BALL_VALUE = "cachinko_ball_value";

// Of one hero: always asked for with the hero's id.
constexpr Id SPLIT_SHOT_COUNT = "split_shot_count";
// Asked for with a hero's id, modifiers without an owner don't count. A hero without any of his
// own therefore gets 0, whatever the stat has as such.
constexpr Id MULTI_SHOT_COUNT = "multi_shot_count";
constexpr Id CHARACTER_MASS = "character_mass";
constexpr Id CHARACTER_BOUNCINESS = "character_bounciness";
constexpr Id CHARACTER_SIZE = "character_size";

}  // namespace Talvero::Ottrel::Commons::inline Stats::StatIds
