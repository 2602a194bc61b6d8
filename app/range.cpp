// The throwing range: towers to knock down and slimes to squash, again and again, with every hero in turn.
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/describe.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Enemies/enemy-damage.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Towers/towers.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Modifiers/modifier-consumer.h"
#include "gameplay/Runtime/Rooms/room-builder.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {

// Towers that stand in the range together, each in its place.
struct RangeWave {
  std::vector<AssetReference<Tower>> towers;
  DESCRIBE(RangeWave, (), towers)
};

class RangeStage : public Component {
 public:
  Ref<RoomTerrain> terrain;
  Ref<GameplayTerrainMask> terrainMask;
  Ref<SceneObject> ground;  // grows again for each wave
  std::vector<Ref<TowerSlot>> places;
  std::vector<RangeWave> waves;
  Ref<Text> hint;  // how to play, and after the first throw what the next hero can do
  DESCRIBE(RangeStage, (Component), terrain, terrainMask, ground, places, waves, hint)
};

// Puts up the next towers when no slime is left, or when the player has enough of these and presses R.
class RangeSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    terrain->Mask = stage->terrainMask;
    terrain->Terrain = stage->terrain;
    room->Type = RoomType::BossRoom;  // as many throws as it takes
    towers->OccupiedSlots = stage->places;
    original = &Clone(*stage->ground);
    original->SetActive(false);
    Build();
  }

  void Update(float deltaTime) override {
    completion->LossDelay = 1;  // nobody loses here
    if (Input::WasPressed("R")) Build();
    if (!building.empty()) GoOnBuilding(deltaTime);
    if (enemies->AnyLeft()) return;
    if (cleared == 0) feedback->PlayFeedback("room_cleared");
    cleared += deltaTime;
    if (cleared > 1.6f) Build();
  }

 private:
  void Build() {
    cleared = 0;
    for (const TowerContext& tower : towers->Towers)
      if (tower.Tower) Destroy(*tower.Tower->object);
    for (const Ref<Fragment>& fragment : FindAll<Fragment>()) fragment->InstaKill();
    towers->Towers.clear();
    building.clear();
    blocks->Blocks.clear();
    enemies->Enemies.clear();
    RestoreGround();

    const RangeWave& wave = stage->waves[next++ % stage->waves.size()];
    for (size_t i = 0; i < std::min(wave.towers.size(), stage->places.size()); ++i)
      PutUp(wave.towers[i].Get(), *stage->places[i]);
  }

  // Heroes that lie about leave, or they would end up inside it.
  void RestoreGround() {
    for (CasterDiscardContext& hero : discards->Values()) hero.Reason = CasterDiscardReason::Ability;
    SceneObject* parent = stage->ground->Parent();
    Destroy(*stage->ground);
    stage->ground = &Clone(*original, parent);
    stage->ground->SetActive(true);
  }

  void PutUp(const Tower& plan, TowerSlot& place) {
    Tower& tower = Clone(plan, place.object);
    towers->Towers.push_back({&tower, &place});
    building.push_back(builder->Build(tower));
    for (const Ref<Enemy>& enemy : tower.object->GetAllInChildren<Enemy>()) enemies->Enemies.push_back(enemy);
  }

  void GoOnBuilding(float deltaTime) {
    for (const GameplayTaskPtr& tower : building) tower->Process(deltaTime);
    if (!std::all_of(building.begin(), building.end(), [](auto& tower) { return tower->IsDone(); })) return;
    building.clear();
    for (const TowerContext& tower : towers->Towers) {
      for (const Ref<Block>& block : tower.Tower->object->GetAllInChildren<Block>()) blocks->Blocks.push_back(block);
      for (const Ref<Damageable>& thing : tower.Tower->object->GetAllInChildren<Damageable>())
        thing->Initialized = true;
    }
  }

  NeedsRef<RangeStage> stage;
  Needs<GameplayTerrainContext> terrain;
  Needs<RoomContext> room;
  Needs<RoomBlockContext> blocks;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomCompletionContext> completion;
  Needs<CasterDiscardQueue> discards;
  Needs<RoomTowerContext> towers;
  Needs<TowerBuilder> builder;
  Needs<IFeedbackController> feedback;

  Ref<SceneObject> original;  // ground that nobody has dug in
  GameplayTasks building;
  size_t next = 0;
  float cleared = 0;  // seconds without a slime
};

// After the first throw the player reads what the waiting hero can do.
class RangeHint final : public virtual Service, public ICharacterThrowListener, public ITickable {
 public:
  void OnCharacterThrown(std::string_view characterId) override {
    stage->hint->text.clear();
    thrown = true;
  }
  void Tick() override {
    if (!thrown || !daraz->LoadedCharacter) return;
    thrown = false;
    const CharacterConfiguration& hero = *characters->TryGetCharacter(daraz->LoadedCharacter->id);
    stage->hint->text = fmt::format("<color=#ffc93c>{}</color>  {}", hero.characterName, hero.description);
  }

 private:
  Needs<DarazContext> daraz;
  Needs<ICharacterCollection> characters;
  NeedsRef<RangeStage> stage;
  bool thrown = false;
};

class RangeScope : public GameplayLifetimeScope {
 public:
  Ref<RangeStage> stage;
  std::vector<std::string> skills;  // picked already, by id
  std::vector<std::shared_ptr<IModifier>> modifiers;
  std::shared_ptr<IRoomConfiguration> room = std::make_shared<RoomRangeConfiguration>();

  void OnStart() override {
    const auto root = Scopes::Root();
    root->Get<IMusicManager>()->PlayMusic(MusicType::Game);
    Build(root, [this, &root](Builder& builder) {
      ContextQueueBinder::Bind(builder);
      builder.RegisterInstance(NewRun());
      builder.RegisterInstance(stage);
      builder.RegisterInstance(
          std::make_shared<std::vector<EnemyDamage>>(root->Get<IEnemyDamageProvider>()->GetEnemyDamage(0)));
      builder.RegisterInstance(room).As<IRoomConfiguration>();
      builder.RegisterInstance(std::make_shared<RoomRngContext>(RandomFactory().Create(1)));
      builder.Register<RangeHint>();
      BindGameplaySystem<RangeSystem>(builder);
    });
    for (const std::string& skill : skills)
      GetScope()->Get<SkillSelector>()->OnSkillSelected(*root->Get<SkillCollectionProvider>()->Get().Find(skill));
    for (const auto& modifier : modifiers) GetScope()->Get<IModifierConsumer>()->ConsumeModifier(modifier);
  }
  DESCRIBE(RangeScope, (GameplayLifetimeScope), stage, skills, modifiers, room)

 private:
  std::shared_ptr<ActiveRun> NewRun() const {
    const auto run = std::make_shared<ActiveRun>();
    for (const auto& hero : Assets::Load<CharacterCollection>("hero-catalogue")->Characters())
      run->Deck.Cards.push_back({.CharacterId = hero->id});
    return run;
  }
};

REGISTER(RangeWave)
REGISTER(RangeStage)
REGISTER(RangeScope)

}  // namespace Talvero::Ottrel::Gameplay
