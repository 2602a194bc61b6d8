// Runs every test without a window and with a data folder of its own, which is gone afterwards.
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/input.h"
#include "engine/window.h"
#include "tests/errors.h"

// What the test before has changed or left.
class Tidying : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    Engine::Application::Close();
    Engine::Window::SetSize({1280, 720});
    Engine::Window::SetFrameRate(60);
    Engine::Input::ReleaseAll();
    Engine::TakeErrors();
  }
  void OnTestEnd(const testing::TestInfo&) override { EXPECT_EQ(Engine::TakeErrors(), 0) << "the game logged errors"; }
};

int main(int argumentCount, char** arguments) {
  testing::InitGoogleTest(&argumentCount, arguments);
  Engine::Application::StartHeadless();
  Engine::Files::SetData(std::filesystem::temp_directory_path() / fmt::format("drenwick-tests-{}", getpid()));
  testing::UnitTest::GetInstance()->listeners().Append(new Tidying);
  const int status = RUN_ALL_TESTS();
  const auto& tests = *testing::UnitTest::GetInstance();
  fmt::print("{} passed, {} failed\n", tests.successful_test_count(), tests.failed_test_count());
  Engine::Application::Close();
  std::filesystem::remove_all(Engine::Files::Data());
  return status;
}
