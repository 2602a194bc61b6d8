#include "gameplay/Runtime/UI/floating-texts.h"

#include "engine/describe.h"
#include "engine/format.h"
#include "engine/random.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

using FloatingTextPool = PoolableTemplatePool<FloatingText>;

class FloatingTextSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  FloatingText& TextFor(const FloatingTextRequestContext& request);  // one that is there already, or a new one

  Needs<FloatingTextRequests> requests;
  Needs<FloatingTextPool> pool;
  std::vector<Ref<FloatingText>> floating;
};

void FloatingText::Appear(Vec2 place) {
  const auto either = [](float most) { return Random::Range(-most, most); };
  object->SetPosition(place + Vec2(either(spawnPositionNoise.x), either(spawnPositionNoise.y)));
  object->SetRotation(Random::Range(rotationRange.Min, rotationRange.Max));
  sum = 0;
}

void FloatingText::Add(int64_t value) {
  sum += value;
  sinceChange = 0;
  text->text = FormatText(format, {sum});
}

bool FloatingText::Float(float seconds) {
  sinceChange += seconds;
  if (sinceChange >= scaleCurve.Duration()) return false;
  object->SetLocalScale(scaleCurve(sinceChange));
  object->SetPosition(Flat(object->Position()) + Vec2(0, floatUpSpeed * seconds));
  return true;
}

FloatingText& FloatingTextSystem::TextFor(const FloatingTextRequestContext& request) {
  for (const Ref<FloatingText>& near : floating)
    if (near->id == request.Template &&
        glm::distance(Flat(near->object->Position()), request.Position) < near->combineRadius)
      return *near;
  floating.push_back(pool->GetByAddress(request.Template));
  floating.back()->Appear(request.Position);
  return *floating.back();
}

void FloatingTextSystem::Update(float deltaTime) {
  for (const FloatingTextRequestContext& request : requests->Values()) TextFor(request).Add(request.Value);
  requests->Clear();
  std::erase_if(floating, [&](const Ref<FloatingText>& text) {
    const bool over = !text->Float(deltaTime);
    if (over) pool->Discard(text);
    return over;
  });
}

REGISTER(FloatingText)

ROOM_SYSTEMS(FloatingTextSystem)
ROOM_SERVICES(FloatingTextPool)
ROOM_QUEUE(FloatingTextRequests, 32)

}  // namespace Talvero::Ottrel::Gameplay
