#include "commons/Runtime/Vfx/vfx-graph-preloader.h"

#include "engine/data/assets.h"
#include "engine/drawing/particles.h"
#include "engine/log.h"
#include "engine/scene/layers.h"

namespace Talvero::Commons::inline Vfx {

constexpr float SecondsSeen = 2;

static Task<> MoveAway(Ref<SceneObject> effect) {
  constexpr float Way = 5;  // units
  for (float passed = 0; effect && passed < SecondsSeen; passed += Time::UnscaledDelta()) {
    effect->SetLocalPosition({Way * passed / SecondsSeen, 0, 0});
    co_await NextFrame();
  }
  if (effect) Destroy(*effect);
}

Task<> VfxGraphPreloader::PreloadAsync(std::string label) {
  constexpr size_t AtOnce = 5;
  std::vector<const SceneObject*> missing;
  for (const SceneObject* effect : Assets::Templates(label))
    if (!played->Get(effect->name)) missing.push_back(effect);
  for (size_t i = 0; i < missing.size(); ++i) {
    Play(*missing[i]);
    if ((i + 1) % AtOnce == 0 || i + 1 == missing.size()) co_await RealSeconds(SecondsSeen);
  }
}

void VfxGraphPreloader::Play(const SceneObject& effect) {
  SceneObject& shown = Clone(effect);
  shown.SetLayer(Layers::Find("PreloadVfx"), true);
  for (const Ref<ParticleSystem>& particles : shown.GetAllInChildren<ParticleSystem>()) {
    Log::Info("[PreloadVfx] Loaded {}", particles->object->name);
    particles->Play();
  }
  MoveAway(&shown);
  const auto key = std::make_shared<PreloadVfxKey>();
  key->Id = effect.name;
  played->Update(key);
}

REGISTER(PreloadVfxKey)

}  // namespace Talvero::Commons::inline Vfx
