#include "ui/input-blocker.h"

#include "engine/log.h"
#include "engine/time.h"

namespace Talvero::UI {

void InputBlockerHandler::BlockInput() {
  if (blocking)
    return Log::Error(
        "Input is already blocked, you should wait for it to be unblocked before doing whatever it is you're doing.");
  blocking = true;
  blockTime = Time::Now();
  root->InputBlocker->SetActive(true);
}

void InputBlockerHandler::AllowInput() {
  blocking = false;
  root->InputBlocker->SetActive(false);
}

void InputBlockerHandler::Tick() {
  if (!blocking || Time::Now() - blockTime < Timeout) return;
  Log::Error("Input blocker has been showing too long, hiding it.");
  AllowInput();
}

}  // namespace Talvero::UI
