#include "main-menu/Runtime/PlayScreen/menu-stage.h"

#include "engine/data/describe.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Characters/character-portraits.h"

namespace Talvero::Ottrel::MainMenu {

static constexpr float heroSize = 5.8f;  // however large it is in a room

static constexpr float largestGrowth = 1.2f;

// Squarer windows see more of the sky, into which the hero grows.
static constexpr float halfHeight = 5, halfWidth = halfHeight * 16 / 9;

void MenuStage::Update() {
  const Ref<Camera> camera = Camera::Main();
  camera->halfHeight = std::max(halfHeight, halfWidth / camera->Aspect());
  camera->object->SetPosition(Vec2(0, camera->halfHeight - halfHeight));
  place->SetLocalScale(std::min(camera->halfHeight / halfHeight, largestGrowth));
}

void MenuStage::ShowWorld(const WorldConfiguration& world) {
  if (landscape) Destroy(*landscape);
  if (world.mainMenuBackgroundGraphic) landscape = &Clone(world.mainMenuBackgroundGraphic.Get(), &*scenery);
}

void MenuStage::ShowHero(const CharacterConfiguration& hero) {
  HideHero();
  figure = &StandAt(*place, hero, heroSize);
}

void MenuStage::HideHero() {
  if (figure) Destroy(*figure);
}

void MenuStage::Cheer() {
  if (figure) figure->GetInChildren<Animator>()->Play("LevelUp");
}

REGISTER(MenuStage)

}  // namespace Talvero::Ottrel::MainMenu
