#include "engine/data/files.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/application.h"
#include "engine/container.h"
#include "engine/data/preferences.h"
#include "tests/errors.h"
#include "tests/own-data.h"

using namespace Engine;

struct StoredFiles : testing::Test, OwnData {};

TEST_F(StoredFiles, AreWrittenWholeAndReadBack) {
  const Files::Path file = Files::Private() / "deep/coins.json";
  EXPECT_EQ(Files::Read(file), std::nullopt);
  for (const std::string& text : {std::string(1'000'000, 'x'), std::string("short"), std::string()}) {
    Files::Write(file, text);
    EXPECT_EQ(Files::Read(file), text);
  }
}

TEST_F(StoredFiles, KeepTheOldTextWhenWritingFails) {
  const Files::Path file = Files::Data() / "coins.json";
  Files::Write(file, "old");
  std::filesystem::create_directory(Files::Data() / "coins.json.new");
  EXPECT_ANY_THROW(Files::Write(file, "new"));
  EXPECT_EQ(Files::Read(file), "old");
}

TEST_F(StoredFiles, AreTriedAgainWhenTheyCannotBeWritten) {
  const Files::Path folder = Files::Data() / "disk", file = folder / "coins.json";
  Files::Write(folder, "in the way");
  for (const char* text : {"1", "2", "3"}) {
    Files::WriteSoon(file, text);
    Files::WriteDue();
    EXPECT_EQ(Files::Read(file), text);
  }
  EXPECT_EQ(TakeErrors(), 1) << "told once";
  std::filesystem::remove(folder);
  Files::WriteDue();
  EXPECT_EQ(std::filesystem::file_size(file), 1);
}

TEST_F(StoredFiles, OfAFrameAreThereTogether) {
  const Files::Path coins = Files::Data() / "coins.json", hats = Files::Data() / "hats.json";
  for (const Files::Path& file : {coins, hats}) Files::Write(file, "old");
  const Files::Path obstacle = Files::Data() / "hats.json.new";
  std::filesystem::create_directory(obstacle);
  if (fork() == 0) {  // a game that ends between the two
    for (const Files::Path& file : {coins, hats}) Files::WriteSoon(file, "new");
    Files::WriteDue();
    _exit(0);
  }
  wait(nullptr);
  EXPECT_EQ(Files::Read(hats), "old");
  std::filesystem::remove(obstacle);
  EXPECT_EQ(Files::ReadStored(coins), "new");
  EXPECT_EQ(Files::Read(hats), "new");
}

TEST_F(StoredFiles, AreThereBeforeTheGameIsPutAway) {
  const Service service;
  const Files::Path file = Files::Data() / "coins.json";
  Application::paused.Add(service, [&] { Files::WriteSoon(file, "7"); });
  Application::PutAway(true);
  EXPECT_TRUE(std::filesystem::exists(file));
  Application::PutAway(false);
}

TEST_F(StoredFiles, ComeBackFromTheirCopies) {
  const Files::Path file = Files::Private() / "coins.json";
  const auto read = [&] {
    int coins = -1;
    Files::ReadStored(file, [&](std::string_view text) { coins = std::stoi(std::string(text)); });
    Files::WriteDue();
    return coins;
  };
  EXPECT_EQ(read(), -1);
  Files::WriteSoon(file, "7");
  Files::WriteDue();
  std::filesystem::remove(file);
  EXPECT_EQ(read(), 7);
  Files::Write(file, "damaged");
  EXPECT_EQ(read(), 7);
  EXPECT_EQ(read(), 7) << "it is whole again";
  EXPECT_THAT(Files::LostFiles(), testing::IsEmpty());
  for (const char* ending : {"", ".copy"}) Files::Write(file.string() + ending, "damaged");
  EXPECT_EQ(read(), -1);
  EXPECT_THAT(Files::LostFiles(), testing::ElementsAre("coins.json"));
  Files::SetData(Files::Data());  // the next start
  EXPECT_THAT(Files::LostFiles(), testing::ElementsAre("coins.json"));
  Files::ForgetLostFiles();
  EXPECT_THAT(Files::LostFiles(), testing::IsEmpty());
  EXPECT_EQ(TakeErrors(), 3);
}

TEST_F(StoredFiles, GoOnWithoutADamagedLastMoment) {
  Files::Write(Files::Data() / "coins.json", "7");
  Files::Write(Files::Data() / "unfinished", "\xbf damaged");
  EXPECT_EQ(Files::ReadStored(Files::Data() / "coins.json"), "7");
  EXPECT_TRUE(std::filesystem::exists(Files::Data() / "unfinished.damaged"));
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(StoredFiles, StayDeleted) {
  const Files::Path data = Files::Data(), coins = Files::Private() / "coins.json", hats = Files::Public() / "hats.json";
  const auto storeAll = [&] {
    Preferences::SetInt("Volume", Preferences::GetInt("Volume") + 1);
    for (const Files::Path& file : {coins, hats}) Files::WriteSoon(file, "7");
    Files::WriteDue();
  };
  storeAll();
  Files::Write(data / "trial-store.json", "sold");
  Files::DeleteStored();
  storeAll();
  EXPECT_THAT(std::vector(std::filesystem::directory_iterator(data), {}),
              testing::ElementsAre(std::filesystem::directory_entry(data / "trial-store.json")));

  Files::SetData(data);  // the next start
  storeAll();
  EXPECT_EQ(Files::ReadStored(coins), "7");

  Files::Write(data / "deleted", "");  // the game was killed while it deleted
  EXPECT_EQ(Files::ReadStored(coins), std::nullopt);
  EXPECT_FALSE(std::filesystem::exists(hats));
}

TEST_F(StoredFiles, BelongToOneGameAtATime) {
  Files::LockData();
  EXPECT_THROW(Files::LockData(), std::runtime_error);
}

TEST_F(StoredFiles, HoldPreferences) {
  EXPECT_EQ(Preferences::GetInt("MusicEnabled", 1), 1);
  Preferences::SetInt("MusicEnabled", 0);
  Preferences::SetText("Cut", "\xE2\x82");
  Preferences::SetText("Name", "Élan \"7\"");
  EXPECT_EQ(Preferences::GetText("MusicEnabled", "a number"), "a number");

  // Another folder and back: everything comes from the file.
  const Files::Path first = Files::Data();
  Files::SetData(first / "other");
  EXPECT_FALSE(Preferences::Has("Name"));
  Files::SetData(first);
  EXPECT_EQ(Preferences::GetInt("MusicEnabled", 1), 0);
  EXPECT_EQ(Preferences::GetText("Name"), "Élan \"7\"");

  Preferences::Delete("Name");
  EXPECT_FALSE(Preferences::Has("Name"));
  EXPECT_TRUE(Preferences::Has("MusicEnabled"));
  Preferences::DeleteAll();
  EXPECT_FALSE(Preferences::Has("MusicEnabled"));
}

TEST_F(StoredFiles, OfWhereverTheGameWasStartedAreNoPreferences) {
  Files::Write(folder / "preferences.json", "{\"Volume\": 7}");
  const Files::Path here = std::filesystem::current_path();
  std::filesystem::current_path(folder);
  Files::SetData("");  // nothing is stored
  EXPECT_EQ(Preferences::GetInt("Volume", 1), 1);
  Preferences::SetInt("Volume", 2);
  EXPECT_EQ(Preferences::GetInt("Volume", 1), 2);
  Preferences::Delete("Volume");
  std::filesystem::current_path(here);
}

TEST_F(StoredFiles, SetDamagedPreferencesAside) {
  Files::Write(Files::Data() / "preferences.json", "{\"Name\": \"A");
  EXPECT_EQ(Preferences::GetText("Name", "none"), "none");
  Preferences::SetText("Name", "B");
  EXPECT_EQ(Files::Read(Files::Data() / "preferences.json.damaged"), "{\"Name\": \"A");
  EXPECT_EQ(Preferences::GetText("Name"), "B");
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(StoredFiles, MayHoldEndlesslyDeepPreferences) {
  Files::Write(Files::Data() / "preferences.json",
               "{\"Deep\": " + std::string(1'000'000, '[') + std::string(1'000'000, ']') + ", \"Volume\": 7}");
  EXPECT_EQ(Preferences::GetInt("Volume", 0), 7);
}
