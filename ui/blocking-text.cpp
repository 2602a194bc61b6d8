#include "ui/blocking-text.h"

#include "engine/application.h"

namespace Talvero::UI {

void BlockingTextPresenter::Prepare() {
  title->text = context->Title;
  body->text = context->Body;
  quit->clicked.Add(*this, [] { Application::Quit(); });
}

PRESENTER(BlockingTextPresenter, "blocking-text")

}  // namespace Talvero::UI
