#include "ui/ui-factory.h"

#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "ui/feedback-settings.h"
#include "ui/input-blocker.h"
#include "ui/loading-overlay.h"
#include "ui/meta-widgets.h"
#include "ui/overlay-text.h"
#include "ui/pop-text.h"

namespace Talvero::UI {

REGISTER(UiRoot)

// --- which view stands in which

static Ref<View> Around(const View& view) {
  for (SceneObject* above = view.object->Parent(); above; above = above->Parent())
    if (const Ref<View> outer = above->Get<View>(); outer && outer->presenter) return outer;
  return nullptr;
}

static std::vector<Ref<View>> Within(const View& view) {
  auto views = view.object->GetAllInChildren<View>(Inactive::Include);
  std::erase_if(views, [&](const Ref<View>& other) { return !other->presenter || Around(*other).TryGet() != &view; });
  return views;
}

// --- one view

std::shared_ptr<Presenter> UiFactory::OpenOverlay(const PresenterClass& presenter,
                                                  const std::vector<Instance>& values) {
  std::string name = SimpleNameOf(presenter.service.type);
  if (!values.empty()) name += "-" + SimpleNameOf(values.front().Type());
  for (const auto& history : histories) history->AddToLog(name);
  return Open(presenter, presenter.address, *root->OverlayRoot, values);
}

std::shared_ptr<Presenter> UiFactory::Open(const PresenterClass& presenter, std::string_view address,
                                           SceneObject& parent, const std::vector<Instance>& values) {
  View& view = Clone(Assets::Component<View>(address), &parent);
  view.presenter = &presenter;
  const auto opened = Bring(view, values);
  const bool isOverlay = &parent == &*root->OverlayRoot;
  if (isOverlay) Button::DropTouches();
  if (isOverlay && view.firstTouch != FirstTouch::AtOnce) {
    // A player who has asked for it looks at it already while it comes in. Otherwise his fingers are busy elsewhere.
    const bool isAskedFor = Button::IsAnswering();
    view.TakeTouchesAfter(isAskedFor ? Task<>() : view.entering);
  }
  Report(*opened, presenter);
  return opened;
}

void UiFactory::Report(const Presenter& opened, const PresenterClass& presenter) const {
  const auto tell = [&](auto told) {
    if (const std::string name = opened.ReportedName(); !name.empty()) told.Name = name;
    if (told.Name.empty()) return;
    Tell(told);
    if constexpr (std::is_same_v<decltype(told), PopupOpened>)
      opened.view->destroyed.Add(*this, [this, name = told.Name] { Tell(PopupClosed{name}); });
  };
  std::visit(tell, presenter.news);
}

std::shared_ptr<Presenter> UiFactory::Fill(View& view, const std::vector<Instance>& values) {
  if (!view.presenter) return nullptr;
  for (const auto& keys : crashReports)
    keys->SetKey("UiFactory_LastCreate",
                 fmt::format("n:{} t:{} i:True p:{}", view.object->name,
                             TextForm<decltype(view.presenter)>::Write(view.presenter), values.size()));
  return Bring(view, values);
}

std::shared_ptr<Presenter> UiFactory::Bring(View& view, const std::vector<Instance>& values) {
  try {
    ScopeOf(view, values);
    Complete(view);
    return PresenterOf(view);
  } catch (...) {
    if (view.scope) view.scope->Dispose();
    Destroy(*view.object);
    throw;
  }
}

// Views within a view find what it was given, and it finds their presenters. So the scopes nest like the views.
const std::shared_ptr<Scope>& UiFactory::ScopeOf(View& view, const std::vector<Instance>& values) {
  if (view.scope) return view.scope;
  const Ref<View> outer = Around(view);
  Scope::Build(outer ? ScopeOf(*outer) : Living(scope), [&](Builder& builder) {
    for (const Instance& value : values) builder.RegisterInstance(value);
    builder.RegisterInstance(Ref<View>(&view)).As<View>();
    builder.Register(view.presenter->service);
    for (const Ref<View>& inner : Within(view)) Offer(builder, inner);
    builder.OnBuilt([&](Scope& built) { view.scope = built.shared_from_this(); });
  });
  view.destroyed.Add(*this, [this, &view] {
    OnViewLifecycle.Raise(&view, false);
    view.scope->Dispose();
  });
  return view.scope;
}

// To be needed by others. Its own scope initializes and ticks it.
void UiFactory::Offer(Builder& builder, const Ref<View>& view) {
  builder
      .RegisterFactory(view->presenter->service.type,
                       [view](Scope& scope) { return Instance(scope.Get<UiFactory>()->PresenterOf(*view)); })
      .DrivenElsewhere();
}

std::shared_ptr<Presenter> UiFactory::PresenterOf(View& view) {
  if (auto presenter = view.filledBy.lock()) return presenter;
  auto presenter = ScopeOf(view)->Find(view.presenter->service.type).As(typeid(Presenter)).Shared<Presenter>();
  view.filledBy = presenter;
  OnViewLifecycle.Raise(&view, true);
  return presenter;
}

// The inner ones are ready before the presenter around them prepares.
void UiFactory::Complete(View& view) {
  if (std::exchange(view.isComplete, true)) return;
  for (const Ref<View>& inner : Within(view)) Complete(*inner);
  const auto presenter = PresenterOf(view);
  presenter->Prepare();
  const bool wasOn = view.IsActive();
  if (!presenter->ShowOnInitialize())
    view.object->SetActive(false);
  else if (view.object->ActiveSelf())
    presenter->Show();
  if (wasOn && view.IsActive()) presenter->OnEnabled(true);
}

// --- a whole scene

// One that fails is taken away, so that it can't lie over the others.
class SceneUiInitializer final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    for (const Ref<View>& view : FindAll<View>(Inactive::Include))
      if (view && view->presenter && !Around(*view)) Log::Guarded(view->object->name, [&] { ui->Fill(*view); });
  }

 private:
  Needs<UiFactory> ui;
};

void SceneUiBindings::Configure(Builder& builder) {
  builder.RegisterInstance(Find<UiRoot>());
  builder.RegisterInstance(OverlayTextContainer::Get());
  builder.Register<UiFactory>();
  builder.Register<FeedbackSettingsHandler>();
  builder.Register<InputBlockerHandler>();
  builder.Register<LoadingOverlayHandler>();
  builder.Register<MetaWidgetsPresenterHandler>();
  builder.Register<PopTextController>();
  for (const Ref<View>& view : FindAll<View>(Inactive::Include))
    if (view->presenter && !view->scope) UiFactory::Offer(builder, view);
  builder.Register<SceneUiInitializer>();
}

}  // namespace Talvero::UI
