// What the makers want to know of heroes and talents, of runs and of first steps.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "commons/Runtime/News/news.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Commons::inline Runs {
class ActiveRun;
}

namespace Talvero::Ottrel::Commons::inline Analytics {

// Before a run the player chooses its heroes, one of a few at a time. Drafts count from 1.
struct HeroesPresented {
  std::vector<std::string> Draft;
  int DraftNumber = 0;
  std::vector<std::string> Selected;
  DESCRIBE(HeroesPresented, (), Draft, DraftNumber, Selected)
};
struct HeroSelected {
  std::string Hero;
  std::vector<std::string> Draft;
  int DraftNumber = 0;
  std::vector<std::string> Selected;
  DESCRIBE(HeroSelected, (), Hero, Draft, DraftNumber, Selected)
};
struct HeroUpgraded {
  std::string Hero;
  int Level = 0;
  DESCRIBE(HeroUpgraded, (), Hero, Level)
};
struct HeroAscended {
  std::string Hero;
  int Stars = 0, AttackGain = 0, HealthGain = 0;
  DESCRIBE(HeroAscended, (), Hero, Stars, AttackGain, HealthGain)
};
struct HeroUnlocked {
  std::string Hero;
  DESCRIBE(HeroUnlocked, (), Hero)
};
struct TalentLearned {
  std::string Talent;
  int Level = 0;  // 1: it is new
  DESCRIBE(TalentLearned, (), Talent, Level)
};
struct FtueStep {
  int Number = 0;
  std::string Description;
  DESCRIBE(FtueStep, (), Number, Description)
};

struct ICommonGameplayAnalyticsService {
  virtual void SendRunFinished(const ActiveRun& run, std::string_view outcome, int roomIndex) = 0;  // win, lose or quit
};

// What is known of the run and the room that are being played. It goes along with what happens there.
struct GameplayAnalyticsContext {
  std::map<std::string, std::string, std::less<>> TerrainInfo, LevelInfo;
  int Revives = 0;  // that were bought
};
class GameplayAnalyticsContextProvider final : public virtual Service {
 public:
  GameplayAnalyticsContext& GetCurrent() { return current; }

 private:
  GameplayAnalyticsContext current;
};

// Nobody listens yet.
class SilentCommonAnalytics final : public virtual Service, public ICommonGameplayAnalyticsService {
 public:
  void SendRunFinished(const ActiveRun& run, std::string_view outcome, int roomIndex) override {}
};

// The short name by which analytics know a hero; a hero that they don't know goes by its id.
std::string HeroAnalyticsName(std::string_view characterId);

}  // namespace Talvero::Ottrel::Commons::inline Analytics
