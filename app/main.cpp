#include "engine/application.h"
#include "ui/edit-config-asset.h"

int main(int argumentCount, char** arguments) {
#ifndef NDEBUG
  Talvero::UI::WatchForEditing();
#endif
  return Engine::Application::Run(argumentCount, arguments, "Start");
}
