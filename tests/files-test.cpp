#include "engine/files.h"

#include <gtest/gtest.h>

#include "engine/preferences.h"

using namespace Engine;

class StoredFiles : public testing::Test {
 protected:
  void SetUp() override { Files::SetData(before / testing::UnitTest::GetInstance()->current_test_info()->name()); }
  void TearDown() override {
    std::filesystem::remove_all(Files::Data());
    Files::SetData(before);
  }
  const Files::Path before = Files::Data();
};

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

TEST_F(StoredFiles, SetDamagedPreferencesAside) {
  Files::Write(Files::Data() / "preferences.json", "{\"Name\": \"A");
  EXPECT_EQ(Preferences::GetText("Name", "none"), "none");
  Preferences::SetText("Name", "B");
  EXPECT_EQ(Files::Read(Files::Data() / "preferences.json.damaged"), "{\"Name\": \"A");
  EXPECT_EQ(Preferences::GetText("Name"), "B");

  const Files::Path first = Files::Data();
  Files::SetData(first / "other");
  std::filesystem::create_directories(Files::Data() / "preferences.json");
  EXPECT_EQ(Preferences::GetText("Name", "none"), "none") << "what is no file is damaged too";
  Files::SetData(first);
}
