#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

// On a scroll view: whenever it is opened, it shows its top, once its content has found its size.
class ScrollToTop : public Component {
 public:
  void OnEnabled() override { Scroll(); }
  DESCRIBE(ScrollToTop, (Component))

 private:
  Task<> Scroll() {
    co_await EndOfFrame();
    const Ref<ScrollView> view = object->Get<ScrollView>();
    view->SetNormalized({view->Normalized().x, 1});
  }
};
REGISTER(ScrollToTop)

}  // namespace Talvero::UI
