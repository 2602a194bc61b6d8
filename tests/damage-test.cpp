// However a stored file is damaged, the game starts, and the player keeps what can be kept.
#include <regex>

#include "game-commons/Runtime/Characters/player-characters.h"
#include "gameplay/gameplay-scope.h"
#include "tests/errors.h"
#include "tests/in-the-menu.h"
#include "ui/ui-root.h"

namespace Talvero::Ottrel {
namespace {

// The lambdas in the table below capture nothing, which is what lets them convert to this plain
// function pointer.
struct Damage {
  const char* name;
  std::string (*apply)(const std::string& text);
};
// The patterns match only where no space follows the colon, and they replace every match in a
// file: a value of 50 becomes -7. A name with digits or capitals escapes the first pattern.
// 2000000000 still fits a 32-bit int, so it can be read and is merely too large.
const Damage Ways[] = {
    {"empty", [](const std::string&) { return std::string(); }},
    {"half", [](const std::string& text) { return text.substr(0, text.size() / 2); }},
    {"another type", [](const std::string& text) { return std::string(text.starts_with('[') ? "{}" : "[]"); }},
    {"unknown names",
     [](const std::string& text) { return std::regex_replace(text, std::regex(":\"[a-z_]+\""), ":\"nobody\""); }},
    {"unknown versions",
     [](const std::string& text) { return std::regex_replace(text, std::regex(":\"[0-9.]+\""), ":\"nobody\""); }},
    {"numbers below the range",
     [](const std::string& text) { return std::regex_replace(text, std::regex("\":[0-9]+"), "\":-7"); }},
    {"numbers above the range",
     [](const std::string& text) { return std::regex_replace(text, std::regex("\":[0-9]+"), "\":2000000000"); }},
};

struct DamagedFiles : InTheMenu {
  static bool IsInRoom() { return static_cast<bool>(Find<Gameplay::GameplayLifetimeScope>()); }

  // Somebody who has begun a run, with some of everything.
  void PlaySome() const {
    StartGame();
    Balances().Update("gold", 5000);
    Balances().Update("gems", 500);
    StartGame();
    Application::Close();
  }
  // With all that a player meets first.
  static void PlayOn() {
    StartGame();
    // A failing ASSERT leaves only this function, so StopNobody goes on with the next damage.
    ASSERT_TRUE(IsInMenu() || IsInRoom());
    // Buttons are pressed only where they exist, as the damage may have cost the player the run.
    if (ButtonCalled("Yes")) Click("Yes");  // goes on with the run
    Frames(30);
    if (!IsInRoom() && ButtonCalled("Heroes")) Click("Heroes");
    Frames(10);
    Application::Close();
  }
};

// Keeps the whole texts in memory and rebuilds the folder from them each time, so one file is
// damaged per start and no damage carries over. Copies aren't collected: the extension of a name
// ending in .json.copy is .copy.
TEST_F(DamagedFiles, StopNobody) {
  PlaySome();
  std::map<std::filesystem::path, std::string> stored;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
    if (file.is_regular_file() && file.path().extension() == ".json") stored[file.path()] = *Files::Read(file.path());
  ASSERT_GT(stored.size(), 5);
  for (const auto& [damaged, whole] : stored)
    for (const Damage& way : Ways) {
      const std::string text = way.apply(whole);
      // A way that finds nothing to change, such as a number pattern in a file without numbers,
      // would only repeat an undamaged start.
      if (text == whole) continue;
      SCOPED_TRACE(fmt::format("{}: {}", damaged.filename().string(), way.name));
      std::filesystem::remove_all(folder);
      Files::SetData(folder / "elsewhere");  // so that preferences are read again
      for (const auto& [file, asItWas] : stored) Files::Write(file, file == damaged ? text : asItWas);
      Files::SetData(folder);
      PlayOn();
    }
  TakeErrors();  // each of them was told
}

// A disk that is full looks the same to the game as a folder in which nothing can be written.
TEST_F(DamagedFiles, AFullDiskIsToldAndForgottenOnceThereIsRoom) {
  OpenMenu();
  // Stores what is due before the obstacle exists, so the gold below is the change that can't be
  // written.
  Files::WriteDue();
  std::filesystem::create_directory(Files::Private() / "PlayerResource_Store.json.new");
  Balances().Update("gold", 1000);
  const int gold = Balances().GetAdjustedResourceAmount("gold");
  Frames(120);
  EXPECT_TRUE(ButtonCalled("Yes")) << "the player is told";
  // Told once, not again in each of the 120 frames.
  EXPECT_EQ(TakeErrors(), 1);
  std::filesystem::remove(Files::Private() / "PlayerResource_Store.json.new");
  Frames(1);
  EXPECT_EQ(Files::WhyNothingIsStored(), "");
  StartGame();
  EXPECT_EQ(Balances().GetAdjustedResourceAmount("gold"), gold);
}

TEST_F(DamagedFiles, NobodyIsToldTwoThingsAtOnce) {
  PlaySome();
  const std::filesystem::path obstacle = Files::Private() / "PlayerResource_Store.json.new";
  std::filesystem::create_directory(obstacle);
  StartGame();
  Balances().Update("gold", 1);
  Frames(200);
  const auto open = [] { return Find<UI::UiRoot>()->OverlayRoot->Children().size(); };
  EXPECT_EQ(open(), 1) << "the offer to go on with the run";
  Answer("No");
  Answer("No");
  Frames(200);
  EXPECT_EQ(open(), 1) << "and now the disk";
  // The offer has a No and the message about the disk has none, which tells them apart although
  // one thing is open both times.
  EXPECT_FALSE(ButtonCalled("No"));
  std::filesystem::remove(obstacle);
  Files::WriteDue();
  EXPECT_EQ(TakeErrors(), 1);
}

// The news stays until it is answered: the first start hides it behind the offer, the second shows
// it without an answer, the third shows it again and gets a Yes, the fourth is silent.
TEST_F(DamagedFiles, AreToldAtALaterStartWhenTheGameEndedBefore) {
  PlaySome();
  for (const char* ending : {"", ".copy"})
    Files::Write(Files::Private() / fmt::format("PlayerResource_Store.json{}", ending), "[{");
  const auto isTold = [] { return Sees("gold, gems and keys"); };
  StartGame();
  Frames(200);
  EXPECT_FALSE(isTold()) << "he is asked whether he goes on with his run";
  StartGame();
  Answer("No");
  Answer("No");
  Frames(200);
  EXPECT_TRUE(isTold());
  StartGame();
  Frames(200);
  EXPECT_TRUE(isTold()) << "he had no time to read it";
  Answer("Yes");
  StartGame();
  Frames(200);
  EXPECT_FALSE(isTold());
  TakeErrors();  // both files
}

}  // namespace
}  // namespace Talvero::Ottrel
