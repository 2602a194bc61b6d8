/*
 * Plays the game in forked processes that a signal ends, and before the first and after each
 * twenty of them opens it in the parent to compare the store's book, the purchase records and the
 * balances. What carries over from one process to the next is the data folder, where the store
 * keeps its book too. Store and adverts answer by chance, but during a check the store drops no
 * confirmation, so open orders can be settled. Enough purchases or the first faults end the storm.
 */
#include "tests/purchase-storm.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>
#include <set>

#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "engine/application.h"
#include "engine/random.h"
#include "engine/ui/ui.h"
#include "metagame/Runtime/Ads/ad-mediation.h"
#include "metagame/Runtime/Commons/Resources/resource-services.h"
#include "metagame/Runtime/Deals/deals.h"
#include "platform/trial-store.h"
#include "tests/hand-clock.h"
#include "tests/killed-games.h"
#include "tests/market.h"

namespace Talvero::Metagame {

using namespace Talvero::Commons;
using Platform::TrialOrder;
using Platform::TrialOrderState;

namespace {

bool Chance(float share) { return Random::Value() < share; }

// One to five frames, as the upper end of the range is left out.
Task<> Dawdle() {
  for (int frames = Random::Range(1, 6); frames > 0; --frames) co_await NextFrame();
}

// --- whom the game deals with

struct MoodyStore final : virtual Service, IStoreService {
  // The book is a file in the game's folder, so orders outlive the process that placed them, just
  // as a real store would remember them.
  MoodyStore(Files::Path folder, bool isCalm) : isCalm(isCalm), book(folder / "book.json") {}

  Task<> ConnectAsync() override { co_await Dawdle(); }
  Task<std::vector<StoreProduct>> FetchProductsAsync(std::vector<std::string> productIds) override {
    co_await Dawdle();
    std::vector<StoreProduct> products;
    for (const std::string& id : productIds) products.push_back({id, id, "1 €"});
    co_return products;
  }
  // Open orders aren't returned but told one by one through the pending event, late and perhaps
  // several times. This is how an order that was paid for just before a kill reaches the game
  // again.
  Task<std::vector<StoreOrder>> FetchPurchasesAsync() override {
    co_await Dawdle();
    for (const TrialOrder& order : std::vector(book.Orders()))
      if (order.State == TrialOrderState::Paid) TellAsync(order);
    co_return std::vector<StoreOrder>();
  }
  void Purchase(std::string productId) override { SellAsync(productId); }
  void Confirm(std::string transactionId) override { ConfirmAsync(transactionId); }
  Event<const StoreOrder&>& PurchasePending() override { return pending; }
  Event<const FailedOrder&>& PurchaseFailed() override { return failed; }
  Event<const StoreDisconnection&>& Disconnected() override { return disconnected; }

  // The product id is taken by value, since the coroutine goes on for some frames after the
  // caller's string may have gone.
  Task<> SellAsync(std::string productId) {
    co_await Dawdle();
    if (Chance(0.1f)) co_return;  // it forgets
    if (Chance(0.1f)) co_return failed.Raise({productId, PurchaseFailureReason::UserCancelled, ""});
    // From here on the money is taken. Whatever is told or kept quiet below, the goods are owed
    // exactly once.
    const TrialOrder order = book.Add(productId, {});
    if (Chance(0.1f)) co_return;  // the money is taken, and the game hears of it at the next start
    // A false alarm: the order is in the book and is told right after, so the game must not take
    // the failure for the last word.
    if (Chance(0.1f)) failed.Raise({productId, PurchaseFailureReason::Unknown, "not true"});
    TellAsync(order);
  }
  // Told at least once, and after each time again with a chance of 0.3, so three times in about
  // one of eleven orders.
  Task<> TellAsync(TrialOrder order) {
    do {
      co_await Dawdle();
      pending.Raise(order.ForTheGame());
    } while (Chance(0.3f));
  }
  Task<> ConfirmAsync(std::string transactionId) {
    // A lost confirmation leaves the order paid but open, so it is told again at a later start and
    // must not be given a second time. A calm store skips this, or the wait in Books might not
    // come to an end.
    if (!isCalm && Chance(0.2f)) co_return;
    co_await Dawdle();
    book.Confirm(transactionId);
  }

  const bool isCalm;
  Platform::TrialStoreBook book;
  Event<const StoreOrder&> pending;
  Event<const FailedOrder&> failed;
  Event<const StoreDisconnection&> disconnected;
};

struct MoodyAds final : virtual Service, IAdService {
  Task<bool> InitializeAsync() override { co_return Chance(0.5f); }
  void LoadAd(std::string placementId, PlacementType) override {
    Tell({Chance(0.2f) ? AdEvent::LoadFailed : AdEvent::Loaded}, placementId);
  }
  void CreateBanner(std::string, Color) override {}
  void SetBannerVisible(std::string, bool) override {}
  bool IsAdReady(std::string_view) const override { return Chance(0.9f); }
  void ShowAd(std::string placementId) override {
    using enum AdEvent;
    // Now and then nothing at all is heard of an advert, not even that it failed.
    if (Chance(0.02f)) return;
    // Besides the plain case these are a reward told twice, one that comes after the advert was
    // closed, an advert closed without a reward and one that can't be shown.
    const std::vector<std::vector<AdEvent>> stories{{Displayed, RewardReceived, Hidden},
                                                    {Displayed, RewardReceived, RewardReceived, Hidden, Hidden},
                                                    {Displayed, Hidden, RewardReceived},
                                                    {Displayed, Clicked, Hidden},
                                                    {DisplayFailed}};
    Tell(stories[Random::Range(0, int(stories.size()))], placementId);
  }
  void ShowDebugger() override {}
  Event<const AdNotice&>& Notified() override { return notified; }

  // The events come some frames apart, so a kill can fall between a reward and the closing of its
  // advert.
  Task<> Tell(std::vector<AdEvent> story, std::string placementId) {
    for (const auto what : story) {
      co_await Dawdle();
      notified.Raise({.What = what, .PlacementId = placementId});
    }
  }
  Event<const AdNotice&> notified;
};

// --- the player

std::shared_ptr<Scope> Open(const Files::Path& folder, int seed, bool isCalm) {
  const auto rewards = std::make_shared<AdConfig>();  // as often as he likes
  rewards->PurchaseDisableAdsProductId = "nothing";
  // The rewards are those of the real configuration, which the balances are checked against later.
  rewards->adPlacementRewards = Assets::Load<AdConfig>("ad-config")->adPlacementRewards;
  const auto game = OpenMarket({std::make_shared<MoodyStore>(folder, isCalm), std::make_shared<MoodyAds>(),
                                std::make_shared<HandClock>(), rewards});
  // Seeded after the opening, so that the player's choices start from the seed however many
  // numbers the opening has drawn.
  Random::Seed(seed);
  return game;
}

template <class T>
const T& Any(const std::vector<T>& things) {
  // The list must not be empty.
  return things[Random::Range(0, int(things.size()))];
}

// Half of the tries go to the shop, 0.5 * 0.8 = 0.4 to the deals and the last tenth to the advert
// button. A try may well buy nothing, for want of money or because a limit is reached.
void BuySomething(const std::shared_ptr<Scope>& game) {
  if (Chance(0.5f)) {
    const ShopItemConfig& item = Any(game->Get<ShopItemCollection>()->Items);
    if (item.Category != ShopConstants::Privilege) BuyAsync(game, item.Id);  // club cards are sold elsewhere
  } else if (Chance(0.8f)) {
    const Deal& deal = Any(game->Get<DealCollection>()->Deals);
    game->Get<DealPurchasingService>()->Purchase(deal.DealId, "storm", Random::Range(0, 3));
  } else {
    TapAdButton();
  }
}

// Until it is killed.
[[noreturn]] void Play(const Files::Path& folder, int seed, int moment) {
  // Errors are to be expected here and would drown the report.
  dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
  const auto game = Open(folder, seed, false);
  // The alarm isn't caught, so it ends the process wherever it is. It is set once the game is
  // open. A moment of 0 sets none and leaves the end to the count of files.
  if (moment) ualarm(moment, 0);
  while (true) {
    if (Chance(0.2f)) BuySomething(game);
    if (Chance(0.2f)) TapRewards();
    Application::Frame(0.1);
  }
}

// --- what came of it

struct Books {
  Books(const Files::Path& folder, int seed) : game(Open(folder, seed, true)) {
    // Goods wait for a tap before the next ones are given, so rewards are tapped away until no
    // paid order is open. After 5000 frames, 500 seconds of the game's time, an order that is
    // still open counts as a fault.
    for (int frame = 0; frame < 5000 && HasOpenOrders(); ++frame) {
      TapRewards();
      Application::Frame(0.1);
    }
  }
  bool HasOpenOrders() const {
    const auto& orders = store->book.Orders();
    return std::ranges::any_of(orders, [](auto& order) { return order.State == TrialOrderState::Paid; });
  }

  // The store's book against the game's records.
  void CompareOrders() {
    std::map<std::string, int> recorded;
    for (const auto& record : game->Get<InAppPurchaseRepository>()->GetAll()) ++recorded[record->TransactionId];
    for (const TrialOrder& order : store->book.Orders()) {
      // An order without a record is entered here with 0. After the loop the map therefore has all
      // orders of the book, plus whatever transactions the records alone know.
      const int count = recorded[order.TransactionId];
      if (order.State != TrialOrderState::Confirmed || count != 1)
        Fault("the order {} of {} is {}, and was given {} times", order.TransactionId, order.ProductId,
              NameOf(order.State), count);
    }
    // Catches records of transactions that the store has never heard of, which the loop over its
    // orders can't see.
    if (recorded.size() != store->book.Orders().size()) Fault("the game made up purchases");
  }

  // What was paid for against what the player has.
  void CompareBalances() {
    // The sum begins with what a new player is given. Then the rewards of all purchases are added
    // and the prices paid in the game's own currencies are taken off.
    const auto first = ReadConfig<Commons::DefaultPlayerResources>("DefaultPlayerResources");
    for (const ResourceAmount& one : first->Amounts) expected[one.ResourceId] += one.Amount;
    const auto items = game->Get<ShopItemCollection>();
    for (const TrialOrder& order : store->book.Orders()) Add(items->FindProduct(order.ProductId)->ResourceRewards, 1);
    for (const ShopItemConfig& item : items->Items)
      if (!item.UsesRealMoney()) Add(item.ResourceRewards, Pay(*item.Cost, item.Id));
    // A deal may be paid for in one of several ways, and each has its own count, so the rewards
    // are added for each of them.
    for (const Deal& deal : game->Get<DealCollection>()->Deals)
      for (const CostPtr& cost : deal.Costs) Add(deal.Rewards, Pay(*cost, deal.DealId));
    for (const auto& views : game->Get<AdViewCountStatsRepository>()->GetAll()) {
      const int count = views->AdUnitViewCounts["free_gems"];
      Add({*game->Get<AdConfigProvider>()->Get()->RewardOf("free_gems")}, count);
      report.purchases += count;
    }
    for (const auto& [resource, amount] : expected) {
      const auto balance = game->Get<PlayerResourceHandler>()->GetPlayerResource(resource);
      // A resource that the player has never had has no balance and counts as 0.
      const int owned = balance ? balance->Amount : 0;
      if (resource != "no_ads" && owned != amount)
        Fault("{} {} were paid for, and there are {}", amount, resource, owned);
    }
    report.purchases += int(store->book.Orders().size());
  }

  // How often that was paid.
  int Pay(const Cost& cost, const std::string& place) {
    // The count is kept for a cost at a place, the id of the item or the deal, so one cost used in
    // two places isn't counted twice.
    const auto history = game->Get<CostHistoryRepository>()->Get({cost.Id, place});
    const int count = history ? history->TotalTimesPurchased : 0;
    // Other kinds of cost, such as real money, take nothing from the balances and just add to the
    // count.
    if (const auto* price = dynamic_cast<const CurrencyCost*>(&cost))
      expected[price->ResourceId] -= price->Amount * count;
    report.purchases += count;
    return count;
  }
  void Add(const std::vector<ResourceReward>& rewards, int times) {
    for (const ResourceReward& reward : rewards) expected[reward.ResourceId] += reward.Amount * times;
  }
  template <class... Value>
  void Fault(fmt::format_string<Value...> text, Value&&... values) {
    report.faults.push_back(fmt::format(text, std::forward<Value>(values)...));
  }

  const std::shared_ptr<Scope> game;
  // Taken from the game, so it has to be declared after it: members are set up in the order of
  // their declaration.
  const std::shared_ptr<MoodyStore> store = game->Get<MoodyStore>();
  std::map<std::string, int> expected;
  StormReport report;
};

}  // namespace

// As soon as it writes another file, which can be while it starts, or else at any moment, also in the midst of a file.
static void PlayAndDie(const Files::Path& folder, std::minstd_rand& random, bool atAnyMoment) {
  // All three are drawn each time, whichever end is chosen, so a seed gives the same sequence. The
  // moment is 1 to 50,000, not 0, which Play would take for no alarm.
  const int seed = int(random()), files = int(random() % 30), moment = 1 + int(random() % 50'000);  // microseconds
  const pid_t player = fork();
  if (player == 0) {
    // Set before the game opens, so that the start itself can be cut off too.
    if (!atAnyMoment) KillAfterFiles(files);
    Play(folder, seed, atAnyMoment ? moment : 0);
  }
  int status = 0;
  waitpid(player, &status, 0);
  // Just the expected signal counts as a kill. A crash, another signal or a normal exit would
  // otherwise pass for one and hide a fault in the game.
  if (!WIFSIGNALED(status) || WTERMSIG(status) != (atAnyMoment ? SIGALRM : SIGKILL))
    throw std::runtime_error("the game ended by itself");
}

StormReport PlayPurchaseStorm(const Files::Path& folder, int purchases, int seed) {
  std::minstd_rand random(seed);
  Files::SetData(folder);
  // The game has to be closed whenever processes are forked, here and after each check, so that
  // the children open it from the files.
  Application::Close();
  for (int kills = 0;;) {
    Books books(folder, int(random()));
    books.CompareOrders();
    books.CompareBalances();
    Application::Close();
    books.report.kills = kills;
    if (books.report.purchases >= purchases || !books.report.faults.empty()) return books.report;
    // Of twenty kills, five come by the alarm and fifteen by the count of files.
    for (int end = kills + 20; kills < end; ++kills) PlayAndDie(folder, random, kills % 4 == 0);
  }
}

}  // namespace Talvero::Metagame
