#include "ui/meta-widgets.h"

namespace Talvero::UI {

PRESENTER(MetaWidgetsPresenter)

}  // namespace Talvero::UI
