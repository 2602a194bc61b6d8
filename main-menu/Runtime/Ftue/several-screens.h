// Explains something new on two screens, one after the other. The makers hear how far the player reads.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::MainMenu {

class FtuePresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  Task<> Progress();
  void Close();
  void Report(std::string_view what);

  Element<SceneObject> first{"First"}, second{"Second"};
  Element<Button> progress{"First/Progress"}, close{"Second/Done"};
  Needs<News> news;
  int screen = 1, step = 0;  // steps of its own, apart from those that all first steps share
};

}  // namespace Talvero::Ottrel::MainMenu
