// The throwing range: towers to knock down and slimes to squash, again and again, with every hero in turn.
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Enemies/enemy-damage.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Towers/towers.h"
#include "gameplay/Runtime/Bamboo/jointed-growth.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/cooldowns.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Modifiers/modifier-consumer.h"
#include "gameplay/Runtime/Projectiles/guided-projectiles.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/Runtime/UI/floating-texts.h"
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
    completion->LossDelay = 1;  // the range can't be lost
    if (Input::WasPressed("R")) Build();
    if (!building.empty()) return GoOnBuilding(deltaTime);
    if (enemies->AnyLeft()) return;
    if (cleared == 0) Celebrate();
    cleared += deltaTime;
    if (cleared > 2.6f) Build();
  }

 private:
  // Confetti from where the towers stood; then what is left of them pops away, piece by piece.
  void Celebrate() {
    feedback->PlayFeedback("room_cleared");
    texts->Create({.Template = "cleared-text", .Position = {0, 2}});
    float wait = 0;
    for (const Ref<TowerSlot>& place : stage->places)
      delayed->Create({.Delay = wait += 0.12f, .Action = [this, place] {
                         vfxPools->Show("confetti-burst", place->object->Position() + Vec3(0, 0.5f, -3));
                       }});
    wait = 1.4f;
    for (const Ref<Block>& block : blocks->Blocks)
      delayed->Create({.Delay = wait += 0.9f / static_cast<float>(blocks->Blocks.size()), .Action = [this, block] {
                         if (block) PopAway(*block);
                       }});
  }

  void PopAway(Block& block) {
    vfxPools->Show("hero-puff", block.object->Position());
    feedback->PlayFeedbackCustom("character_remove", 0.5f);
    Destroy(*block.object);
  }

  void Build() {
    cleared = 0;
    for (const TowerContext& tower : towers->Towers)
      if (tower.Tower) Destroy(*tower.Tower->object);
    towers->Towers.clear();
    building.clear();
    blocks->Blocks.clear();
    enemies->Enemies.clear();
    CleanUp();
    RestoreGround();

    const RangeWave& wave = stage->waves[next++ % stage->waves.size()];
    for (size_t i = 0; i < std::min(wave.towers.size(), stage->places.size()); ++i)
      PutUp(wave.towers[i].Get(), *stage->places[i]);
  }

  // Takes away all heroes, and what they have left behind, so that nothing knocks over the new towers.
  void CleanUp() {
    for (const Ref<Fragment>& fragment : FindAll<Fragment>()) fragment->InstaKill();
    for (const Ref<Projectile>& seed : FindAll<Projectile>()) seed->OnOutOfBounds();
    for (GrowJointedContext& bamboo : growing->Values()) bamboo.Lifetime = 0;
    for (ActiveJointedSegment& bamboo : grown->Values()) bamboo.Lifetime = 0;
    for (const GuidedProjectileContext& rocket : rockets->Values()) Destroy(*rocket.ProjectileObject);
    rockets->Clear();
    rocketSpawns->Clear();
    for (const AbilityExecutionContext& ability : abilities->Values())
      if (ability.HasBegun()) endings->Create({ability.Serial});  // its end may be what takes the hero away
    for (const InFlightCharacterContext& hero : inFlight->Values()) hero.Character->HasEnteredKillZone = true;
    for (CasterDiscardContext& hero : discards->Values()) hero.Reason = CasterDiscardReason::Ability;
  }

  void RestoreGround() {
    SceneObject* parent = stage->ground->Parent();
    Destroy(*stage->ground);
    stage->ground = &Clone(*original, parent);
    stage->ground->SetActive(true);
  }

  void PutUp(const Tower& plan, TowerSlot& place) {
    Tower& tower = Clone(plan, place.object);
    towers->Towers.push_back({&tower, &place});
    building.push_back(builder->Build(tower));
  }

  // Without enemies nothing can be thrown, so that no hero flies through towers that don't stand yet.
  void GoOnBuilding(float deltaTime) {
    for (const GameplayTaskPtr& tower : building) tower->Process(deltaTime);
    if (!std::ranges::all_of(building, [](auto& tower) { return tower->IsDone(); })) return;
    building.clear();
    for (const TowerContext& tower : towers->Towers) {
      for (const Ref<Block>& block : tower.Tower->object->GetAllInChildren<Block>()) blocks->Blocks.push_back(block);
      for (const Ref<Enemy>& enemy : tower.Tower->object->GetAllInChildren<Enemy>()) enemies->Enemies.push_back(enemy);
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
  Needs<InFlightCharacterQueue> inFlight;
  Needs<CasterDiscardQueue> discards;
  Needs<AbilityExecutionQueue> abilities;
  Needs<AbilityDeactivationQueue> endings;
  Needs<GrowJointedCasters> growing;
  Needs<ActiveJointedSegments> grown;
  Needs<GuidedProjectiles> rockets;
  Needs<GuidedProjectileSpawns> rocketSpawns;
  Needs<RoomTowerContext> towers;
  Needs<TowerBuilder> builder;
  Needs<DelayedExecutionQueue> delayed;
  Needs<FloatingTextRequests> texts;
  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;

  Ref<SceneObject> original;  // the ground without holes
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
  Needs<CharacterCollection> characters;
  NeedsRef<RangeStage> stage;
  bool thrown = false;
};

class RangeScope : public GameplayLifetimeScope {
 public:
  Ref<RangeStage> stage;
  std::shared_ptr<CharacterCollection> heroes;  // that can be thrown; none: all of the game
  std::vector<SkillName> skills;                // picked already, by id
  std::vector<std::shared_ptr<IModifier>> modifiers;
  std::shared_ptr<IRoomConfiguration> room = std::make_shared<RoomRangeConfiguration>();

  void OnStart() override {
    const auto root = Scopes::Root();
    root->Get<IMusicManager>()->PlayMusic(MusicType::Game);
    Build(root, [this, &root](Builder& builder) {
      ContextQueueBinder::Bind(builder);
      if (!heroes) heroes = Assets::Load<CharacterCollection>("hero-catalogue");
      builder.RegisterInstance(heroes);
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
  DESCRIBE(RangeScope, (GameplayLifetimeScope), stage, heroes, skills, modifiers, room)

 private:
  std::shared_ptr<ActiveRun> NewRun() const {
    const auto run = std::make_shared<ActiveRun>();
    for (const auto& hero : heroes->characters) run->Deck.Cards.push_back({.CharacterId = hero->id});
    return run;
  }
};

REGISTER(RangeWave)
REGISTER(RangeStage)
REGISTER(RangeScope)

}  // namespace Talvero::Ottrel::Gameplay
