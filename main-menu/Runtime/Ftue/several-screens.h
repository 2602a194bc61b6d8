// Explains something new on two screens, one after the other. The makers hear how far the player reads.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::MainMenu {

class FtuePresenter final : public UI::Presenter {
 public:
  void Prepare() override;

 private:
  Task<> Progress();
  void Close();
  void Report(std::string_view what);

  UI::Element<SceneObject> first{"First"}, second{"Second"};
  UI::Element<Button> progress{"First/Progress"}, close{"Second/Done"};
  Needs<Talvero::Commons::News> news;
  int screen = 1, step = 0;  // steps of its own, apart from those that all first steps share
};

}  // namespace Talvero::Ottrel::MainMenu
