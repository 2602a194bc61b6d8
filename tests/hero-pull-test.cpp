#include "game-commons/Runtime/Characters/UI/hero-pull.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/scene-scope.h"

namespace Talvero::Ottrel::Commons {
namespace {

// Packs as they are opened on a screen, by someone who taps all the time.
struct PackTest : testing::Test {
  PackTest() {
    Application::Close();
    Files::SetData(folder);
    Application::StartHeadless();
    Scenes::Load("Gallery");
    Application::Frame();
    Application::Frame();
  }
  ~PackTest() override {
    Application::Close();
    Files::SetData(before);
    std::filesystem::remove_all(folder);
  }

  template <class T>
  static T& The() {
    return *Find<SceneScope>()->GetScope()->Get<T>();
  }
  static int Keys() { return The<Talvero::Commons::IPlayerResourceHandler>().GetAdjustedResourceAmount("hero_keys"); }
  static int Shards() {
    int shards = 0;
    for (const auto& token : The<HeroTokenRepository>().GetAll()) shards += token->Amount;
    return shards;
  }
  static void Open(int cards) {
    const Task<> opened = The<HeroGachaFlow>().Show(cards);
    for (int i = 0; i < 3000 && !opened.IsDone(); ++i) {
      for (const Ref<Button>& button : FindAll<Button>())
        if (button->object->name == "Anywhere" || button->object->name == "Fine") button->clicked.Raise();
      Application::Frame();
    }
    EXPECT_TRUE(opened.IsDone());
  }

  const Files::Path before = Files::Data(), folder = before / "pack-test";
  const int errors = Log::ErrorCount();
};

TEST_F(PackTest, EachCardTakesAKeyAndGivesShards) {
  The<Talvero::Commons::IPlayerResourceHandler>().Update("hero_keys", 3);
  int shards = Shards();
  Open(2);
  EXPECT_EQ(Keys(), 1);
  EXPECT_GT(Shards(), shards);
  shards = Shards();
  Open(5);
  EXPECT_EQ(Keys(), 0);
  EXPECT_GT(Shards(), shards);
  shards = Shards();
  Open(1);
  EXPECT_EQ(Shards(), shards) << "nothing comes without a key";
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(PackTest, AHeroIsWelcomedOnceThereAreShardsEnough) {
  for (const auto& hero : The<ICharacterCollection>().Characters()) {
    const auto token = std::make_shared<HeroToken>();
    token->Id = hero->id;
    token->Amount = hero->id == "pomegranate" ? 9 : 100'000;  // nobody else has any use for more
    The<HeroTokenRepository>().Update(token);
  }
  The<ForcedGachaPulls>().pulls.clear();
  The<Talvero::Commons::IPlayerResourceHandler>().Update("hero_keys", 1);
  EXPECT_FALSE(The<PlayerCharacterProvider>().HasUnlockedCharacter("pomegranate"));
  Open(1);
  EXPECT_TRUE(The<PlayerCharacterProvider>().HasUnlockedCharacter("pomegranate"));
  EXPECT_EQ(Log::ErrorCount(), errors);
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
