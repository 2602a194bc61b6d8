#include "game-commons/Runtime/GachaPulls/UI/gacha-flow.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

bool GachaFlow::HasKey() const {
  const auto keys = balances->GetPlayerResource(key);
  return (keys && keys->Amount > 0) || infinite->IsInfinite(key);
}

Task<> GachaFlow::Show(int count) {
  const auto overlay = ui->CreateOverlay<GachaPresenter>();
  for (int i = 0; i < count && HasKey(); ++i) {
    const auto pull = gacha->Pull();
    if (!pull) break;
    const auto card = CreateCard(
        &*overlay->CardContainer,
        {.Id = pull->Id, .CardsGiven = pull->Amount, .CardsInInventory = CountOf(pull->Id), .SkipAnimations = i > 0});
    co_await card->PlayAcceptAsync();
    balances->Update(key, -1, {.changeContext = Talvero::Commons::ResourceChangeContext{.Source = source}});
    Keep(*pull);
    co_await card->ProgressToAsync(CountOf(pull->Id));
    if (!co_await Celebrate(pull->Id)) co_await card->WaitForClickAsync();
    co_await card->Hide();
  }
  co_await overlay->Hide();
}

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
