#include "game-commons/Runtime/Characters/character-portraits.h"

#include "commons/Runtime/Utilities/math.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/log.h"
#include "engine/scene/animation.h"
#include "engine/window.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// In the picture.
static constexpr int heroesInARow = 4;
static constexpr float partOfItsCell = 0.86f;
static int PixelsOfAHero() { return Window::HasGraphicsCard() ? 512 : 256; }

void CharacterRenderData::ShowIn(TextureImage& image) const {
  image.texture = Texture;
  image.area = CharacterUvRect;
}

CharacterRenderData CharacterRenderDataProvider::GetRenderData(std::string_view characterId) {
  if (!studio) Build();
  const auto portrait = portraits.find(characterId);
  if (portrait != portraits.end()) {
    portrait->second.model->SetActive(true);
    return {texture, portrait->second.area};
  }
  Log::Error("No rt data found for character {}", characterId);
  return {};
}

void CharacterRenderDataProvider::Play(std::string_view characterId, std::string_view trigger) {
  const auto portrait = portraits.find(characterId);
  if (portrait == portraits.end() || !portrait->second.model) return;
  if (const Ref<Animator> animator = portrait->second.model->GetInChildren<Animator>()) animator->Play(trigger);
}

Box SeenOf(const SceneObject& figure) {
  std::optional<Box> seen;
  for (const Ref<Renderer>& renderer : figure.GetAllInChildren<Renderer>()) {
    const Box bounds = renderer->Bounds();
    seen = seen ? Box{glm::min(seen->min, bounds.min), glm::max(seen->max, bounds.max)} : bounds;
  }
  return seen.value_or(Box{{0, 0}, {1, 1}});
}

SceneObject& StandAt(SceneObject& place, const CharacterConfiguration& hero, float size) {
  SceneObject& model = Clone(hero.uiCharacterTemplate.Get(), &place);
  model.Child("Body")->Get<SpriteRenderer>()->sprite = hero.uiSprite;  // with finer lines, as it stands there so large
  const Box seen = SeenOf(model);
  const Vec2 low = place.ToLocal(Vec3(seen.min, 0)), high = place.ToLocal(Vec3(seen.max, 0));
  const float scale = size / std::max(high.x - low.x, high.y - low.y);
  model.SetLocalScale(scale);
  model.SetLocalPosition(-Vec2((low.x + high.x) / 2, low.y) * scale);
  return model;
}

// Where heroes stand for their portraits: each in the middle of its cell and as large as that allows, but for those who
// look better otherwise.
class DynamicCharactersRtRig : public Component {
 public:
  struct PositionOverride {
    HeroName characterId;
    Vec2 position{0, 0};  // from the middle, in cells
    DESCRIBE(PositionOverride, (), characterId, position)
  };
  struct ScaleOverride {
    HeroName characterId;
    float scale = 1;
    DESCRIBE(ScaleOverride, (), characterId, scale)
  };
  std::vector<PositionOverride> positionOverrides;
  std::vector<ScaleOverride> scaleOverrides;
  DESCRIBE(DynamicCharactersRtRig, (Component), positionOverrides, scaleOverrides)

  void Place(SceneObject& model, const std::string& characterId, Vec2 middle) const {
    const auto* moved = FindBy(&PositionOverride::characterId, characterId, positionOverrides);
    const auto* scaled = FindBy(&ScaleOverride::characterId, characterId, scaleOverrides);
    const Box seen = SeenOf(model);
    const Vec2 size = seen.max - seen.min, offset = (seen.min + seen.max) / 2.0f - Flat(model.Position());
    const float scale = partOfItsCell / std::max(size.x, size.y) * (scaled ? scaled->scale : 1);
    model.SetLocalScale(scale);
    model.SetLocalPosition(middle + (moved ? moved->position : Vec2(0)) - offset * scale);
  }
};

void CharacterRenderDataProvider::Build() {
  portraits.clear();
  const auto& heroes = characters->characters;
  const int count = static_cast<int>(heroes.size()), columns = std::min(count, heroesInARow),
            rows = (count + heroesInARow - 1) / heroesInARow;
  static std::weak_ptr<Texture> before;  // of the scene that is about to leave
  texture = before.lock();
  if (!texture)
    before = texture = Texture::Target(MathUtil::NextPowerOfTwo(columns) * PixelsOfAHero(), rows * PixelsOfAHero());
  studio = &Clone(Assets::NeedTemplate("hero-studio"));
  const auto rig = studio->Get<DynamicCharactersRtRig>();
  const Ref<Camera> camera = studio->GetInChildren<Camera>();
  camera->target = texture;
  camera->halfHeight = static_cast<float>(rows) / 2;
  camera->aspect = static_cast<float>(columns) / static_cast<float>(rows);

  const Vec2 grid(columns, rows);
  for (int i = 0; i < count; ++i) {
    const Vec2 cell(i % heroesInARow, i / heroesInARow);
    SceneObject& model = Clone(heroes[i]->uiCharacterTemplate.Get(), studio.TryGet());
    rig->Place(model, heroes[i]->id, cell + Vec2(0.5f) - grid / 2.0f);
    model.SetActive(false);  // until GetRenderData asks for this hero
    portraits[heroes[i]->id] = {&model, {cell / grid, (cell + Vec2(1)) / grid}};
  }
}

REGISTER(DynamicCharactersRtRig::PositionOverride)
REGISTER(DynamicCharactersRtRig::ScaleOverride)
REGISTER(DynamicCharactersRtRig)

}  // namespace Talvero::Ottrel::Commons::inline Characters
