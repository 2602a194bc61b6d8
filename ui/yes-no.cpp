/*
 * Fills the popup from its context and turns a click into the decision, true for yes, false for
 * no.
 */
#include "ui/yes-no.h"

namespace Talvero::UI {

void YesNoPresenter::Prepare() {
  if (!context->Title.empty()) title->text = context->Title;
  if (!context->Text.empty()) text->text = context->Text;
  yesText->text = context->YesText;
  noText->text = context->NoText;
  yes->object->SetActive(!context->YesText.empty());
  no->object->SetActive(!context->NoText.empty());
  yes->key = "Escape";  // it loses nothing, in any question
  yes->clicked.Add(*this, [this] { Decide(true); });
  // Goes through the virtual Refuse, so a subclass can replace the plain false.
  no->clicked.Add(*this, [this] { Refuse(); });
}

PRESENTER(YesNoPresenter, "yes-no", PopupOpened{})

}  // namespace Talvero::UI
