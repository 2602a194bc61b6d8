// The scene "Gameplay", opened by itself, is a room to try things in.
#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "gameplay/Runtime/Runs/run-loader.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {

// Stands in a room's scene. When the scene wasn't loaded for a run, it begins one that is neither stored nor lost. The
// variable ROOM says where: "2 5" is the fifth room of the second world, "2 5 77" the same for seed 77, and "1 8 1 1"
// the last room of a boss. HEROES says who comes along: "carrot bamboo".
class TestRun : public Component {
 public:
  void OnStart() override {
    if (Find<GameplayLifetimeScope>()->GetScope()) {
      begins = false;
      return;
    }
    for (SceneObject* part : object->Children()) part->SetActive(false);  // nothing can play without a run
    BeginAlone();
  }
  DESCRIBE(TestRun, (Component))

 private:
  // When a run's room couldn't be loaded, the menu takes the scene's place at once.
  Task<> BeginAlone() {
    co_await NextFrame();
    begins = !begins;
    if (begins) Begin();
  }
  void Begin() {
    int worldNumber = 1, roomNumber = 1;
    uint32_t seed = 1;
    float bossProgress = 0;
    if (const char* wanted = std::getenv("ROOM"))
      std::sscanf(wanted, "%d %d %u %f", &worldNumber, &roomNumber, &seed, &bossProgress);
    Random::Seed(seed);  // the looks of enemies and the deck come from the game's own dice
    const auto world = Scopes::Root()->Get<WorldProvider>()->GetWorld(worldNumber - 1).Get();
    const auto run = std::make_shared<ActiveRun>();
    run->WorldIndex = worldNumber - 1;
    run->CurrentRoomIndex = roomNumber - 1;
    run->BossRoomProgress = bossProgress;
    run->SeedStates = CreateSeeds(*Scopes::Root()->Get<RandomFactory>(), 100 * seed + roomNumber);
    run->TotalRoomCount = world->RoomCount();
    run->VisualRoomCount = world->VisualRoomCount();
    const char* heroes = std::getenv("HEROES");
    for (const auto& hero : Scopes::Root()->Get<CharacterCollection>()->characters)
      if (!heroes || std::string_view(heroes).find(hero->id) != std::string_view::npos)
        run->Deck.Cards.push_back({hero->id});
    Shuffle(run->Deck.Cards);
    const auto places = static_cast<size_t>(Assets::Load<DeckSettings>("deck-settings")->totalDeckSize);
    run->Deck.Cards.resize(std::min(places, run->Deck.Cards.size()));
    Scopes::Root()->Get<IRunLoader>()->LoadRunAsync(
        {.run = run,
         .world = world,
         .enemyDamage = Scopes::Root()->Get<IEnemyDamageProvider>()->GetEnemyDamage(run->WorldIndex)});
  }

  static inline bool begins = false;  // one that fails doesn't try again and again
};

REGISTER(TestRun)

}  // namespace Talvero::Ottrel::Gameplay
