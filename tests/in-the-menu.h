// The whole game from its start on, with a player of its own.
#pragma once

#include <gtest/gtest.h>

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/log.h"
#include "engine/recording.h"
#include "engine/time.h"
#include "engine/ui/ui.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"

namespace Talvero::Ottrel {

using namespace Talvero::Commons;

struct InTheMenu : testing::Test {
  InTheMenu() {
    Application::Close();
    std::filesystem::remove_all(folder);
    Files::SetData(folder);
    Preferences::DeleteAll();  // those of the test before
    Application::StartHeadless();
  }
  ~InTheMenu() override {
    Application::Close();
    Files::SetData(before);
    std::filesystem::remove_all(folder);
    EXPECT_EQ(Log::ErrorCount(), errors);
  }

  static void StartGame() {
    Application::Close();
    Scenes::Load("Start");
    Frames(20);
  }
  static void OpenMenu() {
    Scopes::Root()->Get<Metagame::Commons::FeatureAccessTracker>()->RecordAccessedFeature("first_play");
    StartGame();
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Application::Frame();
  }
  static void Play(std::string_view recording) {
    Recording player(Files::Content().parent_path() / "tests/recordings" / recording);
    const double begin = Time::UnscaledNow();
    while (!player.IsOver()) {
      player.Play(Time::UnscaledNow() - begin);
      Application::Frame();
    }
  }
  static Ref<Button> Find(std::string_view name) {
    for (const Ref<Button>& button : FindAll<Button>())
      if (button->object->name == name) return button;
    return nullptr;
  }
  static void Click(std::string_view name) {
    const Ref<Button> button = Find(name);
    ASSERT_TRUE(button) << name;
    button->clicked.Raise();
  }
  static bool IsInMenu() { return static_cast<bool>(Find("Play")); }
  static PlayerResourceHandler& Balances() { return *Scopes::Root()->Get<PlayerResourceHandler>(); }
  static int Energy() { return Balances().GetAdjustedResourceAmount("energy"); }
  static void SetEnergy(int amount) { Balances().Update("energy", amount - Energy()); }

  const std::filesystem::path before = Files::Data(), folder = before / "menu-test";
  int errors = Log::ErrorCount();
};

}  // namespace Talvero::Ottrel
