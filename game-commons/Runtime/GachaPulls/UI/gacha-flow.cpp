#include "game-commons/Runtime/GachaPulls/UI/gacha-flow.h"

#include "engine/log.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

bool GachaFlow::HasKey() const {
  const auto keys = balances->GetPlayerResource(key);
  return (keys && keys->Amount > 0) || infinite->IsInfinite(key);
}

std::vector<std::string> GachaFlow::Purses() const {
  std::vector<std::string> purses{resources->gemsResourceId};
  if (gacha->CanPull()) purses.push_back(key);
  return purses;
}

// The stage leaves even when a card fails.
Task<> GachaFlow::Show(int count) {
  const auto stage = ui->CreateOverlay<GachaPresenter>();
  try {
    co_await Deal(stage->CardContainer, count);
  } catch (...) {
    Log::Caught("the cards of a pack");
  }
  Dealt.Raise();
  co_await stage->Hide();
}

Task<> GachaFlow::Deal(Ref<SceneObject> table, int count) {
  for (int i = 0; i < count && HasKey(); ++i) {
    const auto pull = gacha->Draw();
    if (!pull) co_return;
    const auto card = CreateCard(
        table,
        {.Id = pull->Id, .CardsGiven = pull->Amount, .CardsInInventory = CountOf(pull->Id), .SkipAnimations = i > 0});
    co_await card->PlayAcceptAsync();
    balances->Update(key, -1, {.changeContext = ResourceChangeContext{.Source = source}});
    Keep(*pull);
    gacha->Given();
    news->Tell(RewardReceived{source, AnalyticsName(pull->Id), pull->Amount});
    co_await card->ProgressToAsync(CountOf(pull->Id));
    co_await SendOff(card, pull->Id);
  }
}

// The next one comes in behind it.
Task<> GachaFlow::SendOff(std::shared_ptr<RewardCardPresenter> card, std::string id) {
  co_await card->WaitForClickAsync();
  card->Hide();
}

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
