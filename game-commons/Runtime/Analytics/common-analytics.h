// What the makers want to know of heroes and talents, of runs and of first steps.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Commons::inline Runs {
class ActiveRun;
}

namespace Talvero::Ottrel::Commons::inline Analytics {

struct ICommonAnalyticsService {
  // Before a run the player chooses its heroes, one of a few at a time. Drafts count from 1.
  virtual void SendHeroesPresented(const std::vector<std::string>& draft, int draftNumber,
                                   const std::vector<std::string>& selected) = 0;
  virtual void SendHeroSelected(std::string_view selection, const std::vector<std::string>& draft, int draftNumber,
                                const std::vector<std::string>& selected) = 0;
  virtual void SendHeroUpgraded(std::string_view characterId, int newLevel) = 0;
  virtual void SendHeroAscended(std::string_view characterId, int stars, int attackDelta, int healthDelta) = 0;
  virtual void SendHeroUnlocked(std::string_view characterId) = 0;
  virtual void SendTalentUpgraded(std::string_view talentId, int level) = 0;
  virtual void SentTalentUnlocked(std::string_view talentId) = 0;
};

struct ICommonGameplayAnalyticsService {
  virtual void SendRunFinished(const ActiveRun& run, std::string_view outcome, int roomIndex) = 0;  // win, lose or quit
};

struct IFtueAnalyticsService {
  virtual void SendFtueStep(int number, const std::string& description) = 0;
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
class SilentCommonAnalytics final : public virtual Service,
                                    public ICommonAnalyticsService,
                                    public ICommonGameplayAnalyticsService,
                                    public IFtueAnalyticsService {
 public:
  void SendHeroesPresented(const std::vector<std::string>& draft, int draftNumber,
                           const std::vector<std::string>& selected) override {}
  void SendHeroSelected(std::string_view selection, const std::vector<std::string>& draft, int draftNumber,
                        const std::vector<std::string>& selected) override {}
  void SendHeroUpgraded(std::string_view characterId, int newLevel) override {}
  void SendHeroAscended(std::string_view characterId, int stars, int attackDelta, int healthDelta) override {}
  void SendHeroUnlocked(std::string_view characterId) override {}
  void SendTalentUpgraded(std::string_view talentId, int level) override {}
  void SentTalentUnlocked(std::string_view talentId) override {}
  void SendRunFinished(const ActiveRun& run, std::string_view outcome, int roomIndex) override {}
  void SendFtueStep(int number, const std::string& description) override {}
};

// The short name by which analytics know a hero; a hero that they don't know goes by its id.
std::string HeroAnalyticsName(std::string_view characterId);

}  // namespace Talvero::Ottrel::Commons::inline Analytics
