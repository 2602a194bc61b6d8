// What a screen, popup or card does. It takes one template and one class:
//
//   class GreetingPresenter : public Presenter {
//    public:
//     void Prepare() override {
//       title->text = "Hello, " + hero->name;
//       wave->clicked.Add(*this, [this] { feedbacks->PlayFeedback("Wave"); });
//     }
//
//    private:
//     Element<Text> title{"Title"};  // in its template, by the name of the object
//     Element<Button> wave{"Wave"};
//     Needs<GreetedHero> hero;  // a value that CreateOverlay was given
//     Needs<IFeedbackController> feedbacks;
//   };
//   PRESENTER(GreetingPresenter, "greeting")
//
// To open it: ui->CreateOverlay<GreetingPresenter>(hero), with a `Needs<UiFactory> ui`. Each presenter is a service in
// a scope of its own, which ends with its view. It may tick, too (ITickable). Views within its template that name a
// presenter get theirs before it prepares, and it finds them as `Needs<CardPresenter>`, or `NeedsAll` of them.
#pragma once

#include <boost/config/helper_macros.hpp>
#include <variant>

#include "engine/container.h"
#include "ui/view.h"

// Makes a presenter known, in its source file, with the template that it fills. One that only ever stands in scenes and
// in other views has no template of its own: there the View names it. What analytics should hear of is named last:
//
//   PRESENTER(ShopPresenter, "shop", ScreenPresented{"shop"})
//   PRESENTER(RevivePresenter, "revive-popup", PopupOpened{"revive"})
#define PRESENTER(Class, ...)                            \
  static const bool BOOST_JOIN(announced, __COUNTER__) = \
      ::Talvero::UI::PresenterClass::Announce(::Engine::ServiceTypeOf<Class>() __VA_OPT__(, ) __VA_ARGS__);

namespace Talvero::UI {

class Presenter : public virtual Service {
 public:
  virtual void Prepare() {}                                // once, before it is shown: fills the view, listens to it
  virtual std::string ReportedName() const { return ""; }  // in place of the one that PRESENTER gives
  virtual bool ShowOnInitialize() const { return true; }   // otherwise it is switched off until Show is called
  virtual Task<> Show() { return view->Show(); }
  virtual Task<> Hide() { return view->Hide(); }
  Task<> WaitForCloseAsync() const { return view->WaitForCloseAsync(); }

  virtual void OnEnabled(bool enabled) {}                 // its view was switched on or off
  virtual void OnClosed() {}                              // its view has left, and can still be read
  virtual void OnAnimationEvent(std::string_view name);   // a mark in its view's animations. "Feedback_Coin" goes on
  virtual void OnFeedbackEvent(std::string_view name) {}  // to this one, as "Coin"

  const NeedsRef<View> view;
};

// A component in the presenter's own template, by the name of its object or the way to it: "Buttons/Yes".
template <class T>
struct Element : Ref<T> {
  explicit Element(std::string_view path = "") : Ref<T>(Find(path)) {}

 private:
  static Ref<T> Find(std::string_view path) {
    SceneObject& part = Arguments::Innermost().scope.GetComponent<View>()->Part(path);
    if constexpr (std::is_same_v<T, SceneObject>)
      return &part;
    else if (const Ref<T> component = part.Get<T>())
      return component;
    throw std::runtime_error(fmt::format("\"{}\" has no {}", part.name, SimpleNameOf<T>()));
  }
};

// What waits for a screen, or for the overlay of a presenter, to be shown.
struct IScreenShownCallback {
  virtual Task<> OnScreenShown() = 0;
  virtual bool CanSkip() const = 0;
};
template <class TPresenter>
struct IOverlayShownCallback {
  virtual Task<> OnShow() = 0;
};

// News of what the player looks at.
struct ScreenPresented {
  std::string Name;
};
struct PopupOpened {
  std::string Name;
};
struct PopupClosed {
  std::string Name;
};

// What PRESENTER tells of a class.
struct PresenterClass {
  const ServiceType& service;
  std::string_view address;                         // of its template
  std::variant<ScreenPresented, PopupOpened> news;  // told when it is opened, unless the name is empty

  static bool Announce(const ServiceType& service, std::string_view address = "",
                       std::variant<ScreenPresented, PopupOpened> news = {});
  static const PresenterClass* Find(std::string_view name);  // "GreetingPresenter"; nullptr when there is none
  template <class TPresenter>
  static const PresenterClass& Of() {
    static const PresenterClass* const presenter = Find(SimpleNameOf<TPresenter>());
    if (!presenter) throw std::logic_error(SimpleNameOf<TPresenter>() + " isn't announced by PRESENTER");
    return *presenter;
  }
  static std::vector<const PresenterClass*> All();
};

}  // namespace Talvero::UI

// Views name a presenter by its class.
template <>
struct Engine::TextForm<const Talvero::UI::PresenterClass*> {
  static std::string Write(const Talvero::UI::PresenterClass* presenter);
  static const Talvero::UI::PresenterClass* Read(std::string_view name);
};
