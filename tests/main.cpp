// Runs every test without a window and with a data folder of its own, which is gone afterwards.
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/application.h"
#include "engine/files.h"

int main(int argumentCount, char** arguments) {
  testing::InitGoogleTest(&argumentCount, arguments);
  Engine::Application::StartHeadless();
  Engine::Files::SetData(std::filesystem::temp_directory_path() / fmt::format("drenwick-tests-{}", getpid()));
  const int status = RUN_ALL_TESTS();
  const auto& tests = *testing::UnitTest::GetInstance();
  fmt::print("{} passed, {} failed\n", tests.successful_test_count(), tests.failed_test_count());
  Engine::Application::Close();
  std::filesystem::remove_all(Engine::Files::Data());
  return status;
}
