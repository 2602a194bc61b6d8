// The whole game from its start on, with a player of its own.
#pragma once

#include <gtest/gtest.h>

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/recording.h"
#include "engine/time.h"
#include "engine/ui/ui.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "tests/own-data.h"
#include "tests/playing.h"

namespace Talvero::Ottrel {

using namespace Talvero::Commons;

struct InTheMenu : testing::Test, OwnData {
  InTheMenu() { Application::StartHeadless(); }

  static void StartGame() {
    Application::Close();
    Scenes::Load("Start");
    Frames(20);
  }
  static void OpenMenu() {
    The<Metagame::Commons::FeatureAccessTracker>().RecordAccessedFeature("first_play");
    StartGame();
  }
  static void Play(std::string_view recording) {
    Recording player(Files::Content().parent_path() / "tests/recordings" / recording);
    const double begin = Time::UnscaledNow();
    while (!player.IsOver()) {
      player.Play(Time::UnscaledNow() - begin);
      Application::Frame();
    }
  }
  static void Click(std::string_view name) {
    const Ref<Button> button = ButtonCalled(name);
    ASSERT_TRUE(button) << name;
    button->Click();
  }
  static void Answer(std::string_view button) {  // to the question that lies above all others
    const auto buttons = FindAll<Button>();
    const auto isMeant = [&](const Ref<Button>& each) { return each->object->name == button; };
    const auto topmost = std::find_if(buttons.rbegin(), buttons.rend(), isMeant);
    ASSERT_NE(topmost, buttons.rend()) << button;
    (*topmost)->Click();
    Frames(60);
  }
  static bool Sees(std::string_view words) {
    const auto texts = FindAll<Text>();
    return std::ranges::any_of(texts, [&](auto& text) { return text->text.find(words) != std::string::npos; });
  }
  static bool IsInMenu() { return static_cast<bool>(ButtonCalled("Play")); }
  static PlayerResourceHandler& Balances() { return The<PlayerResourceHandler>(); }
  static int Energy() { return Balances().GetAdjustedResourceAmount("energy"); }
  static void SetEnergy(int amount) { Balances().Update("energy", amount - Energy()); }
};

}  // namespace Talvero::Ottrel
