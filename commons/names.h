// Names by which authored files speak of things that have no class for a reference. They are texts, only that reading
// one that names nothing is an error with its file and line.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"

namespace Talvero {

template <class Things>
struct Named : std::string {
  using std::string::string;
  using std::string::operator=;
  Named(std::string name) : std::string(std::move(name)) {}
};

namespace Names {
struct Effects {
  static constexpr std::string_view One = "effect", Label = "poolable_vfx";
  static bool Has(std::string_view name) { return Assets::HasLabel(name, Label); }
};
struct Feedbacks {
  static constexpr std::string_view One = "feedback";
  static bool Has(std::string_view name) { return Assets::Lists("feedbacks", name); }
};
struct Resources {
  static constexpr std::string_view One = "resource";
  static bool Has(std::string_view name) { return Assets::Lists("resources", name); }
};
struct Emissions {  // that fly to where they are kept
  static constexpr std::string_view One = "resource or picture of what flies";
  static bool Has(std::string_view name) { return Resources::Has(name) || Assets::Lists("reward-sprites", name); }
};
struct AdPlacements {
  static constexpr std::string_view One = "place for adverts";
  static bool Has(std::string_view name) { return Assets::Lists("ad-placements", name); }
};
struct SurpriseTables {
  static constexpr std::string_view One = "table of surprises";
  static bool Has(std::string_view name) { return Assets::Lists("ResourceGachaConfigurations", name); }
};
struct Products {
  static constexpr std::string_view One = "product of the store";
  static bool Has(std::string_view name) { return Assets::Lists("TrialStoreCatalog", name); }
};
struct Prices {
  static constexpr std::string_view One = "price";
  static bool Has(std::string_view name) {
    const auto lists = [name](std::string_view seller) { return Assets::Lists(seller, name); };
    return lists("ShopItemCollection") || lists("DealCollection") || lists("EventCollection") ||
           lists("IdleHarvestFeatureConfiguration");
  }
};
struct Rewards {
  static constexpr std::string_view One = "reward";
  static bool Has(std::string_view name) { return Assets::Lists("run-rewards", name); }
};
}  // namespace Names

using EffectName = Named<Names::Effects>;
using FeedbackName = Named<Names::Feedbacks>;
using ResourceName = Named<Names::Resources>;
using EmissionName = Named<Names::Emissions>;
using AdPlacementName = Named<Names::AdPlacements>;
using SurpriseTableName = Named<Names::SurpriseTables>;
using ProductName = Named<Names::Products>;
using PriceName = Named<Names::Prices>;
using RewardName = Named<Names::Rewards>;

}  // namespace Talvero

template <class Things>
struct Engine::TextForm<Talvero::Named<Things>> {
  static std::string Write(const Talvero::Named<Things>& name) { return name; }
  static Talvero::Named<Things> Read(std::string_view text) { return std::string(text); }
  static void Check(std::string_view text) {
    if (!text.empty() && !Things::Has(text))
      throw std::runtime_error(fmt::format("there is no {} \"{}\"", Things::One, text));
  }
};
