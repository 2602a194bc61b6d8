// Opens screens, popups and cards: a copy of a presenter's template, and the presenter in a scope of its own.
//
//   const auto dialog = ui->CreateOverlay<YesNoPresenter>(YesNoContext{.Title = "Leave the run?"});
//   if (co_await dialog->WaitForDecision()) ...
//
// The values that are given along can be needed by the presenter, and by those within its template. If one of them
// fails, nothing stays on the screen and the error goes to the caller. Analytics hear of those that PRESENTER names for
// them.
#pragma once

#include "commons/Runtime/News/news.h"
#include "ui/overlay-history.h"
#include "ui/presenter.h"
#include "ui/ui-root.h"

namespace Talvero::UI {

class UiFactory : public virtual Service {
 public:
  // Above everything that is open.
  template <class TPresenter, class... Value>
  std::shared_ptr<TPresenter> CreateOverlay(Value... values) {
    const std::vector<Instance> given{Instance(std::move(values))...};
    return std::static_pointer_cast<TPresenter>(OpenOverlay(PresenterClass::Of<TPresenter>(), given));
  }
  // Below any object, such as the list that a card belongs to; without one, among the windows of the scene.
  template <class TPresenter, class... Value>
  std::shared_ptr<TPresenter> Create(Ref<SceneObject> parent, Value... values) {
    return CreateFromAddress<TPresenter>(PresenterClass::Of<TPresenter>().address, parent, std::move(values)...);
  }
  // The same with another template than its own.
  template <class TPresenter, class... Value>
  std::shared_ptr<TPresenter> CreateFromAddress(std::string_view address, Ref<SceneObject> parent, Value... values) {
    return std::static_pointer_cast<TPresenter>(Open(PresenterClass::Of<TPresenter>(), address,
                                                     parent ? *parent : *root->WindowRoot,
                                                     {Instance(std::move(values))...}));
  }

  // Fills a view that is there already with the presenter that it names; none when it names no presenter.
  std::shared_ptr<Presenter> Fill(View& view, const std::vector<Instance>& values = {});

  Event<Ref<View>, bool> OnViewLifecycle;  // a view has got its presenter, or is about to lose it

 private:
  friend struct SceneUiBindings;

  std::shared_ptr<Presenter> OpenOverlay(const PresenterClass& presenter, const std::vector<Instance>& values);
  std::shared_ptr<Presenter> Open(const PresenterClass& presenter, std::string_view address, SceneObject& parent,
                                  const std::vector<Instance>& values);
  std::shared_ptr<Presenter> Bring(View& view, const std::vector<Instance>& values);
  const std::shared_ptr<Scope>& ScopeOf(View& view, const std::vector<Instance>& values = {});
  std::shared_ptr<Presenter> PresenterOf(View& view);
  void Complete(View& view);
  static void Offer(Builder& builder, const Ref<View>& view);
  void Report(const Presenter& opened, const PresenterClass& presenter) const;
  template <class TNews>
  void Tell(const TNews& told) const {
    for (const auto& each : news) each->Tell(told);
  }

  const std::weak_ptr<Scope> scope = Arguments::Innermost().scope.weak_from_this();
  const NeedsRef<UiRoot> root;
  const NeedsAll<IRotatingOverlayLogger> histories;
  const NeedsAll<Commons::ICrashReportKeySetter> crashReports;
  const NeedsAll<Commons::News> news;  // none in scenes without analytics
};

// What the scope of every scene with a canvas registers. All views in the scene that name a presenter get theirs, and
// the scene's services find them: Needs<HudPresenter>.
struct SceneUiBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::UI
