// From the program's start to the menu, or into the first run. The scene "Start" shows its picture, then everything
// that lives as long as the game is made, the steps run, and the next scene takes its place.
#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "commons/Runtime/Bootstrap/data-migration.h"
#include "commons/Runtime/CrashReports/exception-logger.h"
#include "commons/Runtime/Engine/scene-loader.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Notifications/notifications.h"
#include "commons/Runtime/Vfx/shader-preload.h"
#include "commons/Runtime/Vfx/vfx-graph-preloader.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/application.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"
#include "engine/window.h"
#include "main-menu/Runtime/Splash/splash-steps.h"
#include "main-menu/Runtime/Splash/terms.h"
#include "main-menu/Runtime/run-bindings.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "ui/ui-factory.h"
#include "ui/ui-root.h"
#include "ui/view.h"

namespace Talvero::Ottrel::MainMenu {

using FeatureAccessConstants::FirstPlay;

// --- the steps

// Later steps ask where the player lives, which the adverts know. When the network is slow, the start goes on without
// them.
class WaitForAdsToInitialize final : public virtual Service, public IPreloadStep {
 public:
  std::string Description() const override { return "Waiting for Ads SDK to initialize."; }
  Task<> ProcessAsync() override {
    const double end = Time::UnscaledNow() + 10;
    co_await Until([this, end] { return ads->HasInitialized() || Time::UnscaledNow() > end; });
  }

 private:
  Needs<IAds> ads;
};

class EstablishNotificationPermissions final : public virtual Service, public IPreloadStep {
 public:
  std::string Description() const override { return "Requesting notification permission."; }
  Task<> ProcessAsync() override { co_await notifications->RequestPermissionAsync(); }

 private:
  Needs<NotificationsController> notifications;
};

// Goes on when one fails: it is tried again at the next start.
class DataMigrationPreloadStep final : public virtual Service, public IPreloadStep {
 public:
  std::string Description() const override { return "Migrating Data"; }
  Task<> ProcessAsync() override {
    for (const auto& each : migrations) {
      IDataMigrationStep& migration = *each;
      const std::string name = SimpleNameOf(typeid(migration));
      try {
        if (!migration.IsNecessary()) continue;
        migration.MigrateData();
        crashReports->SetKey(name, "Migration Succeeded");
      } catch (...) {
        Log::Caught(name);
        crashReports->SetKey(name, "Migration Failed");
      }
    }
    co_return;
  }

 private:
  NeedsAll<IDataMigrationStep> migrations;
  Needs<ICrashReportKeySetter> crashReports;
};

class GraphicStateWarmupLoadingStep final : public virtual Service, public ILoadingStep {
 public:
  std::string Description() const override { return "Graphic State Warmup"; }
  Task<> LoadAsync() override {
    if (Window::IsShown()) Log::Guarded("warming up", [this] { shaders->WarmUp(); });  // the game plays without it
    co_return;
  }

 private:
  Needs<ShaderPreloadSettings> shaders;
};

class PoolableVfxLoader final : public virtual Service, public ILoadingStep {
 public:
  std::string Description() const override { return "Loading poolable VFX"; }
  Task<> LoadAsync() override {
    effects->GetAll();
    co_return;
  }

 private:
  Needs<PoolableVfxProvider> effects;
};

class SplashScreenPresenter final : public Presenter {
 public:
  void Prepare() override { steps->RunAsync(); }

 private:
  Needs<SplashSteps> steps;
};
PRESENTER(SplashScreenPresenter)

// --- when it fails

// Without a scope, which may be what failed.
void TellFailedStart() {
  const Ref<UiRoot> ui = Find<UiRoot>();
  if (!ui) return;
  const Ref<View> view = Clone(Assets::NeedTemplate("blocking-text"), &*ui->OverlayRoot).Get<View>();
  view->Part("Title").Get<Text>()->text = "Something went wrong";
  view->Part("Text").Get<Text>()->text = "The game can't start. Nothing you own is lost. Please try it once more.";
  view->Part("Quit").Get<Button>()->clicked.Add(*view, [] { Application::Quit(); });
  view->Show();
}

// --- what comes after it

class BootstrapSettings : public Settings {
 public:
  std::string sceneToLoad;  // the menu
  DESCRIBE(BootstrapSettings, (), sceneToLoad)
};

class TemplateMainMenuLoader final : public virtual Service {
 public:
  Task<> ResolveAsync() {
    co_await scenes->LoadSceneAsync(settings->sceneToLoad);
    Find<SceneScope>()->Build(Scopes::Root(), [this](Builder& menu) {
      for (const auto& decorator : decorators) decorator->Decorate(menu);
    });
  }

 private:
  Needs<BootstrapSettings> settings;
  Needs<ISceneLoader> scenes;
  NeedsAll<IPostSplashScopeDecorator> decorators;
};

// A new player's first start leads right into a run, every later one to the menu.
class OttrelPostSplashResolver final : public virtual Service, public IPostSplashResolver {
 public:
  Task<> ResolveAsync() override {
    if (progress->GetCurrentWorldIndex() > 0 || features->HasAccessedFeature(FirstPlay)) {
      co_await menu->ResolveAsync();
    } else {
      features->RecordAccessedFeature(FirstPlay);
      features->RecordSeenFtue(FirstPlay);  // the menu opens for him bit by bit
      co_await runs->BeginAsync();
    }
  }

 private:
  Needs<IGameProgressController> progress;
  Needs<FeatureAccessTracker> features;
  Needs<RunStarter> runs;
  Needs<TemplateMainMenuLoader> menu;
};

// The picture itself is what lies over the screen.
class SplashLoadingScreenController final : public virtual Service, public ILoadingScreenController {
 public:
  Task<> Toggle(bool enter, bool showsWay) override { co_return; }
};

// --- the scene

class SplashLifetimeScope final : public SceneScope {
 public:
  void OnStart() override { TryToBeginAsync(); }
  void Configure(Builder& builder) override {
    builder.Register<SplashSteps>();
    builder.Register<WaitForAdsToInitialize>();
    builder.Register<TermsAcceptance>();
    builder.Register<EstablishNotificationPermissions>();
    builder.Register<DataMigrationPreloadStep>();
    builder.Register<GraphicStateWarmupLoadingStep>();
    builder.Register<VfxGraphPreloader>();
    RegisterPrivateRepository<PreloadVfxKeyRepository>(builder);
    builder.Register<PoolableVfxLoader>();
    RunBindings::Configure(builder);
    builder.Register<TemplateMainMenuLoader>();
    builder.Register<OttrelPostSplashResolver>();
    builder.Register<SplashLoadingScreenController>();
    SceneUiBindings::Configure(builder);  // last: its view begins the steps, and all others listen by then
  }
  DESCRIBE(SplashLifetimeScope, (SceneScope))

 private:
  Task<> TryToBeginAsync() {
    try {
      co_await BeginAsync();
    } catch (...) {
      Log::Caught("the start of the game");
      TellFailedStart();
    }
  }

  Task<> BeginAsync() {
    co_await NextFrame();  // the picture is on the screen before anything else is loaded
    const std::shared_ptr<Scope> root = Scopes::Root();
    const auto crashReports = root->Get<ICrashReportKeySetter>();
    crashReports->SetKey("splash_scope", "create");
    co_await root->Get<CloudServicesController>()->StartAsync();
    crashReports->SetKey("splash_scope", "build");
    Build(root);
    crashReports->SetKey("splash_scope", "built");
  }
};

// Tells the makers when the game doesn't come any further.
class StartupTimeoutCheck final : public Component {
 public:
  float timeout = 15;  // seconds
  void OnStart() override { WatchAsync(); }
  DESCRIBE(StartupTimeoutCheck, (Component), timeout)

 private:
  Task<> WatchAsync() {
    co_await RealSeconds(timeout);
    std::vector<std::string> present;
    for (const Ref<SceneScope>& scope : FindAll<SceneScope>())
      if (scope->GetScope()) present.push_back(scope->object->name);
    const std::string names = fmt::format("{}", fmt::join(present, ","));
    if (Scopes::All().empty())  // without a scope there is no news and no IExceptionLogger, but the crash reports hear
                                // what is thrown
      co_return Log::Guarded("the start of the game", [] { throw std::runtime_error("Startup Timed Out"); });
    const std::shared_ptr<Scope> root = Scopes::Root();
    root->Get<ICrashReportKeySetter>()->SetKey("scopes_present", names);
    root->Get<IExceptionLogger>()->LogException("Startup Timed Out");
    root->Get<News>()->Tell(StartupTimeout{names});
  }
};

REGISTER(BootstrapSettings)
REGISTER(SplashLifetimeScope)
REGISTER(StartupTimeoutCheck)

}  // namespace Talvero::Ottrel::MainMenu
