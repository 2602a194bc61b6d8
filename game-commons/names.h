// Names in authored files of what only this game has: heroes, stats, deals. Each type knows whether there is such a
// thing.
#pragma once

#include "commons/names.h"

namespace Talvero {

namespace Names {
struct Stats {
  static constexpr std::string_view One = "stat";
  static bool Has(std::string_view name) { return Assets::Lists("StatDefinitions", name); }
};
struct Heroes {
  static constexpr std::string_view One = "hero";
  static bool Has(std::string_view name) { return Assets::Lists("hero-catalogue", name); }
};
struct Deals {
  static constexpr std::string_view One = "deal";
  static bool Has(std::string_view name) { return Assets::Lists("DealCollection", name); }
};
struct Skills {
  static constexpr std::string_view One = "skill";
  static bool Has(std::string_view name) { return Assets::Lists("skills", name); }
};
struct Talents {
  static constexpr std::string_view One = "talent";
  static bool Has(std::string_view name) { return Assets::Lists("TalentCards", name); }
};
struct TowerTags {
  static constexpr std::string_view One = "tag of towers";
  static bool Has(std::string_view name) { return Assets::Lists("tower-collection", name); }
};
struct GameFeatures {
  static constexpr std::string_view One = "game feature";
  static bool Has(std::string_view name) { return Assets::Lists("game-features", name); }
};
struct TutorialFlags {
  static constexpr std::string_view One = "tutorial flag";
  static bool Has(std::string_view name) { return Assets::Lists("tutorial-flags", name); }
};
}  // namespace Names

using StatName = Named<Names::Stats>;
using HeroName = Named<Names::Heroes>;
using DealName = Named<Names::Deals>;
using SkillName = Named<Names::Skills>;
using TalentName = Named<Names::Talents>;
using TowerTag = Named<Names::TowerTags>;
using GameFeatureName = Named<Names::GameFeatures>;
using TutorialFlag = Named<Names::TutorialFlags>;

}  // namespace Talvero
