#include "metagame/Runtime/Analytics/analytics-bindings.h"

#include "commons/Runtime/Bootstrap/loading-steps.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"

namespace Talvero::Metagame {

// --- the cloud service for analytics

static std::string NetworkOf(const AdNotice& notice) {
  const std::string& known = notice.Network.empty() ? notice.Error : notice.Network;
  return known.empty() ? "unknown" : known;
}

class CloudAdEventDispatcher final : public CloudEventDispatcher {
 public:
  void Initialize() override {
    On<AdNews>([this](const AdNews& news) {
      const AdNotice& notice = news.Notice;
      if (notice.What == AdEvent::RevenuePaid)
        Send("ad_impression", {{"ad_platform", "trial_ads"},
                               {"ad_source", NetworkOf(notice)},
                               {"ad_unit_name", notice.PlacementId},
                               {"ad_format", NameOf(news.Format)},
                               {"value", notice.Revenue, "{:.2f}"},
                               {"currency", "USD"}});
      else if (const char* event = EventOf(notice.What))
        Send(event, {{"ad_placement_id", notice.PlacementId}, {"ad_network", NetworkOf(notice)}});
    });
  }

 private:
  static const char* EventOf(AdEvent what) {
    switch (what) {
      case AdEvent::Loaded:
        return "ad_loaded_event";
      case AdEvent::LoadFailed:
      case AdEvent::DisplayFailed:
        return "ad_loaded_failed_event";
      case AdEvent::Clicked:
        return "ad_clicked_event";
      case AdEvent::RewardReceived:
        return "ad_reward_received_event";
      case AdEvent::Displayed:
        return "ad_displayed_event";
      default:
        return nullptr;
    }
  }
};

// A purchase that failed has no event.
class CloudPurchaseEventDispatcher final : public CloudEventDispatcher {
 public:
  void Initialize() override {
    On<InAppPurchaseSucceeded>([this](const InAppPurchaseSucceeded& purchase) {
      if (purchase.IsRestore) return;
      const double price = purchase.Currency == "USD" ? purchase.ReferencePriceUsd : purchase.Price;
      Send("iap_purchase", {{"currency", purchase.Currency},
                            {"amount", price, "{:.2f}"},
                            {"amount_usd", purchase.ReferencePriceUsd, "{:.2f}"},
                            {"product_id", purchase.ProductId},
                            {"entry_point", purchase.EntryPoint},
                            {"is_first_purchase", purchase.IsFirstPurchase},
                            {"transaction_status", "Confirmed"},
                            {"product_type", purchase.Category}});
    });
  }
};

void CloudBindings::Configure(Builder& builder) {
  builder.Register<CloudAdEventDispatcher>();
  builder.Register<CloudPurchaseEventDispatcher>();
}

// --- the service that finds out which advert has brought a player

void AttributionController::Initialize() {
  news->On<LoginComplete>().Add(*this, [this](const LoginComplete& login) {
    if (!std::exchange(started, true))  // a start that fails late is told twice
      service->Initialize({.EndsSessionInBackground = true, .RestartsSessionInForeground = true});
    SendEvent("sng_login", {{"sng_attr_success", login.Success}});
  });
  news->On<AdNews>().Add(*this, [this](const AdNews& news) { Tell(news.Notice); });
  news->On<InAppPurchaseSucceeded>().Add(*this, [this](const InAppPurchaseSucceeded& purchase) {
    service->ReportPurchase(purchase.StoreTransactionId, purchase.ProductId, purchase.IsRestore);
  });
}

void AttributionController::SendEvent(std::string_view name, const EventParameters& attributes) const {
  service->SendEvent(name, attributes);
}

void AttributionController::Tell(const AdNotice& notice) const {
  if (notice.What == AdEvent::Clicked) SendEvent("ad_clicked");
  if (notice.What == AdEvent::Displayed) SendEvent("ad_displayed");
  if (notice.What != AdEvent::RevenuePaid) return;
  service->ReportAdRevenue(NetworkOf(notice), "USD", notice.Revenue);
  SendEvent("ad_paid", {{"ad_paid_amount", notice.Revenue, "{}"}});
}

void AttributionBindings::Configure(Builder& builder) { builder.Register<AttributionController>(); }

// --- the social network

Task<> AppEventsController::StartAsync() {
  co_await service->InitializeAsync();
  if (service->IsInitialized()) service->SetAdvertiserTrackingEnabled(true);
}

void AppEventsController::SendEvent(std::string_view name, const EventParameters& parameters,
                                    std::optional<float> value) const {
  if (service->IsInitialized()) service->LogAppEvent(name, value, parameters);
}

class AppEventsAdPaidDispatcher final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    news->On<AdNews>().Add(*this, [this](const AdNews& news) {
      if (news.Notice.What != AdEvent::RevenuePaid) return;
      events->SendEvent("AdImpression",
                        {{"currency", "USD"},
                         {"placement_id", news.Notice.PlacementId},
                         {"network", NetworkOf(news.Notice)},
                         {"ad_format", NameOf(news.Format)}},
                        static_cast<float>(news.Notice.Revenue));
    });
  }

 private:
  Needs<News> news;
  Needs<AppEventsController> events;
};

void AppEventsBindings::Configure(Builder& builder) {
  builder.Register<AppEventsController>();
  builder.Register<AppEventsAdPaidDispatcher>();
}

}  // namespace Talvero::Metagame
