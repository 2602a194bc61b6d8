#include "gameplay/Runtime/Analytics/skill-codes.h"

#include <algorithm>

namespace Talvero::Ottrel::Gameplay {

// By their place: AA, AB, ... AZ, BA. Reports go by it, so add new ones at the end only.
static constexpr std::string_view skillsWithCode[] = {
    "watermelon_bigger_range",
    "watermelon_increased_force",
    "hotcrossbun_harder_seeds",
    "hotcrossbun_bigger_seeds",
    "bamboo_add_segment_2",
    "watermelon_cluster_bombs",
    "watermelon_shockwave",
    "bamboo_bouncy",
    "hotcrossbun_exploding_projectiles",
    "hotcrossbun_low_gravity_projectiles",
    "hotcrossbun_bouncy_projectiles",
    "carrot_explosion",
    "carrot_longer_dash",
    "carrot_stronger_dash",
    "carrot_duplicate",
    "coconut_bigger",
    "coconut_more_torque",
    "coconut_more_smash",
    "coconut_earthquake",
    "blowfish_increase_inflation",
    "blowfish_stronger",
    "bamboo_add_segment_1",
    "pomegranate_projectile_add",
    "pomegranate_projectile_explode",
    "increase_max_hp_common",
    "increase_max_hp_rare",
    "increase_max_hp_epic",
    "aim_line_longer",
    "throw_farther",
    "enemy_miss_chance",
    "enemy_miss_chance_legendary",
    "increase_attack_power",
    "increase_luck",
    "bamboo_split",
    "bamboo_multishot",
    "watermelon_split",
    "watermelon_multishot",
    "pomegranate_split",
    "pomegranate_multishot",
    "carrot_split",
    "carrot_multishot",
    "blowfish_split",
    "blowfish_multishot",
    "coconut_split",
    "coconut_multishot",
    "avocado_split",
    "avocado_multishot",
    "hotcrossbun_split",
    "hotcrossbun_multishot",
    "shield_common",
    "shield_rare",
    "shield_epic",
    "enemy_miss_chance_epic",
    "increase_luck_epic",
    "blowfish_increased_mass",
    "revive",
    "pomegranate_projectile_faster",
    "bamboo_add_mass",
    "heal_25_percent",
    "heal_50_percent_max_health_10",
    "avocado_double_tap",
    "avocado_faster_pit",
    "avocado_small",
    "trade_hp_shield",
    "trade_throw_shield",
    "trade_aim_shield",
    "combo_aim_throw_leg",
    "combo_aim_throw_epic",
    "tomatoes_explode",
    "blowfish_deflate",
    "pomegranate_craycray",
    "pomegranate_projectile_add_epic",
};

std::string SkillAnalyticsName(std::string_view skillId) {
  const auto found = std::ranges::find(skillsWithCode, skillId);
  if (found == std::end(skillsWithCode)) return std::string(skillId);
  const auto place = found - std::begin(skillsWithCode);
  return {static_cast<char>('A' + place / 26), static_cast<char>('A' + place % 26)};
}

}  // namespace Talvero::Ottrel::Gameplay
