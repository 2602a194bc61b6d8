// Visual effects with a sound of their own.
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "commons/names.h"
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"

namespace Talvero::Ottrel::Gameplay {

class AudibleVfx : public PoolableVfx {
 public:
  FeedbackName feedbackKey;
  void Restart() override;
  DESCRIBE(AudibleVfx, (PoolableVfx), feedbackKey)
};

void AudibleVfx::Restart() {
  PoolableVfx::Restart();
  Ask<IFeedbackController>(*this)->PlayFeedback(feedbackKey);
}

REGISTER(AudibleVfx)

}  // namespace Talvero::Ottrel::Gameplay
