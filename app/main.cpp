#include "commons/Runtime/Engine/debug-draw.h"
#include "engine/application.h"
#include "ui/edit-config-asset.h"
#include "ui/error-clipboard.h"

int main(int argumentCount, char** arguments) {
#ifndef NDEBUG
  Talvero::UI::WatchForEditing();
  Talvero::UI::WatchForErrors();
  Talvero::Commons::DebugDraw::WatchForKey();
#endif
  return Engine::Application::Run(argumentCount, arguments, "Start");
}
