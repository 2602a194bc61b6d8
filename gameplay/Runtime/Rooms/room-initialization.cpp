// The first thing in a room's life: what kind of room it is, its ground and background, and what the camera shows.
#include "engine/random.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Runs/run-music.h"
#include "game-commons/Runtime/Skills/skill.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Rooms/boss-intro.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

template <class TConfiguration>
static const TConfiguration* As(const IRoomConfiguration& room) {
  return dynamic_cast<const TConfiguration*>(&room);
}

class RoomInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    if (Find<RoomTerrain>()) return;  // the scene has its own
    FillRoomContext();
    PlayMusicOfRoom(*music, *world, run->CurrentRoomIndex);
    Clone(Background(), playArea->object->Parent());
    LoadTerrain();
    FitCamera();
  }

  // The first room of a boss begins with his intro.
  GameplayTaskPtr OnGameplayStart() override {
    if (!As<BossRoomConfiguration>(*configuration) || run->BossRoomProgress > 0) return nullptr;
    return std::make_shared<AsyncGameplayTask>(
        [this] { return ui->CreateOverlay<BossRoomIntroPresenter>()->WaitForExit(); });
  }

 private:
  void FillRoomContext() {
    if (const auto* boss = As<BossRoomConfiguration>(*configuration)) {
      const bool isFinal = run->BossRoomProgress >= 1;
      room->Type = isFinal ? RoomType::BossRoom : RoomType::BossSubRoom;
      if (isFinal) room->Terrain = boss->finalBossRoom;
      room->TerrainType = boss->subRoomTerrainType;
    } else if (const auto* range = As<RoomRangeConfiguration>(*configuration)) {
      room->Terrain = range->terrain;
      room->TerrainType = range->terrainType;
    } else if (const auto* gift = As<RewardRoomConfiguration>(*configuration)) {
      room->Type = RoomType::RewardRoom;
      room->RewardRoomPool = gift->skillPool;
      room->Terrain = gift->rewardRoom;
      room->TerrainType = {TerrainType::Reward};
    }
    const int mostAttempts = 2;
    room->NumberOfAttempts = run->RunType == RunType::Test   ? 999
                             : run->RunType == RunType::Main ? std::min(int(run->Deck.Cards.size()), mostAttempts)
                                                             : mostAttempts;
  }

  const SceneObject& Background() const {
    if (room->Type == RoomType::RewardRoom) {
      const bool heals = skillPools->GetCategoryForPool(*room->RewardRoomPool) == SkillPoolCategory::Heals;
      const auto& own = heals ? world->healBackground : world->specialBackground;
      return (own ? own : heals ? visuals->HealBackground : visuals->SpecialBackground).Get();
    }
    if (room->Type != RoomType::Normal)
      return (world->bossBackground ? world->bossBackground : visuals->BossBackground).Get();
    const auto& range = dynamic_cast<const RoomRangeConfiguration&>(*configuration);
    const auto& backgrounds = range.backgrounds.empty() ? world->backgrounds : range.backgrounds;
    if (backgrounds.empty()) return visuals->DefaultBackground.Get();
    return backgrounds[Random::ForShow().Range(0, int(backgrounds.size()))].Get();
  }

  // --- terrain

  void LoadTerrain() {
    const TerrainMetadata* chosen = room->Terrain ? nullptr : ChooseTerrain();
    RoomTerrain& loaded = Clone((chosen ? chosen->Terrain : room->Terrain).Get(), playArea->object);
    run->LastLoadedTerrain = chosen ? chosen->Name : loaded.object->name;
    loaded.object->SetLocalPosition(Vec3(0));
    terrain->Terrain = &loaded;
    terrain->Mask = loaded.object->GetInChildren<GameplayTerrainMask>();
    if (!terrain->Mask) throw std::runtime_error("No GameplayTerrainMask found in the scene.");
  }

  // When nothing fits, first the theme gives way, then the kind. What remains at last is one of the kind.
  const TerrainMetadata* ChooseTerrain() const {
    const auto isOfType = [&](const TerrainMetadata& one) { return one.TerrainType.AllWithin(room->TerrainType); };
    const auto isFresh = [&](const TerrainMetadata& one) {
      return one.Name != run->LastLoadedTerrain &&
             configuration->BuildingConfiguration().TerrainDifficultyRange.Contains(one.Difficulty);
    };
    const auto fitsTheme = [&](const TerrainMetadata& one) {
      const auto* range = As<RoomRangeConfiguration>(*configuration);
      return !range || one.Theme.AllWithin(range->theme.Empty() ? world->theme : range->theme);
    };
    for (int attempt = 0; attempt < 3; ++attempt) {
      std::vector<const TerrainMetadata*> fitting;
      for (const TerrainMetadata& one : terrains->terrains)
        if (isFresh(one) && (attempt > 1 || isOfType(one)) && (attempt > 0 || fitsTheme(one))) fitting.push_back(&one);
      if (!fitting.empty()) return fitting[random->GetRng(SeedType::Terrain).Next(0, int(fitting.size()))];
    }
    for (const TerrainMetadata& one : terrains->terrains)
      if (isOfType(one)) return &one;
    throw std::runtime_error("There is no terrain for this room");
  }

  void FitCamera() {
    if (terrain->Terrain->cameraFocuses.empty()) throw std::runtime_error("No CameraFocus found in the terrain.");
    const CameraFocus& focus = *terrain->Terrain->cameraFocuses[0];
    Camera& camera = *rendering->GameCamera;
    camera.object->SetPosition(focus.Center());
    camera.halfHeight = std::max(focus.Size().x / camera.Aspect(), focus.Size().y) / 2;
    playArea->levelVisibleBounds->SetSize(Vec2(camera.Aspect(), 1) * 2.0f * camera.halfHeight);
  }

  Needs<RoomContext> room;
  Needs<IRoomConfiguration> configuration;
  Needs<WorldConfiguration> world;
  Needs<ActiveRun> run;
  Needs<RoomRngContext> random;
  Needs<GameplayTerrainContext> terrain;
  Needs<TerrainCollection> terrains;
  Needs<RoomVisualSettings> visuals;
  Needs<SkillPoolCategorizations> skillPools;
  Needs<UiFactory> ui;
  Needs<IMusicManager> music;
  NeedsRef<PlayArea> playArea;
  NeedsRef<RenderingStack> rendering;
};

ROOM_SYSTEMS(RoomInitializationSystem)

}  // namespace Talvero::Ottrel::Gameplay
