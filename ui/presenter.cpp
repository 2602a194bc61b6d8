#include "ui/presenter.h"

#include "commons/Runtime/Utilities/strings.h"

namespace Talvero::UI {

void Presenter::OnAnimationEvent(std::string_view name) {
  constexpr std::string_view Prefix = "Feedback_";
  if (!name.starts_with(Prefix)) return;
  std::string feedback(name);
  for (size_t at; (at = feedback.find(Prefix)) != feedback.npos;) feedback.erase(at, Prefix.size());
  OnFeedbackEvent(feedback);
}

using Known = std::map<std::string, PresenterClass, std::less<>>;
static Known& Announced() {
  static Known announced;
  return announced;
}

bool PresenterClass::Announce(const ServiceType& service, std::string_view address,
                              std::variant<ScreenPresented, PopupOpened> news) {
  return Announced().emplace(SimpleNameOf(service.type), PresenterClass{service, address, std::move(news)}).second;
}

const PresenterClass* PresenterClass::Find(std::string_view name) {
  const auto found = Announced().find(name);
  return found == Announced().end() ? nullptr : &found->second;
}

std::vector<const PresenterClass*> PresenterClass::All() {
  std::vector<const PresenterClass*> all;
  for (const auto& [name, presenter] : Announced()) all.push_back(&presenter);
  return all;
}

}  // namespace Talvero::UI

using Talvero::UI::PresenterClass;

std::string Engine::TextForm<const PresenterClass*>::Write(const PresenterClass* presenter) {
  return presenter ? SimpleNameOf(presenter->service.type) : "";
}

const PresenterClass* Engine::TextForm<const PresenterClass*>::Read(std::string_view name) {
  if (const PresenterClass* presenter = PresenterClass::Find(name)) return presenter;
  throw std::invalid_argument(fmt::format("there is no presenter \"{}\"", name));
}
