#include "main-menu/Runtime/Ftue/several-screens.h"

namespace Talvero::Ottrel::MainMenu {

void FtuePresenter::Prepare() {
  Report("seen");
  progress->clicked.Add(*this, [this] { Progress(); });
  close->clicked.Add(*this, [this] { Close(); });
}

Task<> FtuePresenter::Progress() {
  Report("clicked");
  ++screen;
  first->SetActive(false);
  second->SetActive(true);
  co_await view->Play("Progress");
  Report("seen");
}

void FtuePresenter::Close() {
  Report("clicked");
  Hide();
}

void FtuePresenter::Report(std::string_view what) {
  news->Tell(FtueStep{++step, fmt::format("screen_{}_{}", screen, what)});
}

PRESENTER(FtuePresenter, "several-screens")

}  // namespace Talvero::Ottrel::MainMenu
