// Opens packs, card by card. What a card gives is the player's before its bar fills.
#pragma once

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/GachaPulls/UI/reward-card.h"
#include "game-commons/Runtime/GachaPulls/gacha-pulls.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

class GachaFlow : public virtual Service {
 public:
  Task<> Show(int count);  // a key for each card, as long as there are any
  // The resources whose purses are shown where packs are opened. A player who has everything needs no keys.
  std::vector<std::string> Purses() const;
  Event<> Dealt;  // the last card has left; the screen behind can't be seen yet
  virtual std::shared_ptr<RewardCardPresenter> CreateCard(Ref<SceneObject> parent, RewardCardContext card) = 0;

 protected:
  GachaFlow(std::shared_ptr<GachaPullController> gacha, std::string key, std::string_view source)
      : gacha(std::move(gacha)), key(std::move(key)), source(source) {}

  virtual int CountOf(const std::string& id) const = 0;  // what the player has of it
  virtual void Keep(const GachaPullResult& pull) = 0;
  virtual std::string AnalyticsName(const std::string& id) const { return id; }
  virtual Task<> SendOff(std::shared_ptr<RewardCardPresenter> card, std::string id);

  Needs<UiFactory> ui;

 private:
  Task<> Deal(Ref<SceneObject> table, int count);
  bool HasKey() const;

  const std::shared_ptr<GachaPullController> gacha;
  const std::string key, source;
  Needs<PlayerResourceHandler> balances;
  Needs<PlayerResourceMultiplierHandler> infinite;
  Needs<ResourceSettings> resources;
  Needs<News> news;
};

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
