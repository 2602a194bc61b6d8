#include "engine/application.h"

int main(int argumentCount, char** arguments) { return Engine::Application::Run(argumentCount, arguments, "Range"); }
