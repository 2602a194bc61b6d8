#include "gameplay/Runtime/UI/floating-texts.h"

#include "engine/data/describe.h"
#include "engine/data/format.h"
#include "engine/random.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

using FloatingTextPool = PoolableTemplatePool<FloatingText>;

// Some of each kind are there from the start: most are wanted just when much breaks.
class FloatingTextTemplates final : public virtual Service, public IPoolableTemplateProvider<FloatingText> {
 public:
  std::vector<FloatingText*> GetTemplates() override {
    std::vector<FloatingText*> texts;
    for (const SceneObject* each : Assets::Templates("floating-texts"))
      texts.push_back(each->Get<FloatingText>().TryGet());
    return texts;
  }
};

class FloatingTextSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  FloatingText& TextFor(const FloatingTextRequestContext& request);  // one that is there already, or a new one

  Needs<FloatingTextRequests> requests;
  Needs<FloatingTextPool> pool;
  std::vector<Ref<FloatingText>> floating;
};

void FloatingText::Appear(const FloatingTextRequestContext& request) {
  const auto either = [](float most) { return Random::ForShow().Range(-most, most); };
  object->SetParent(request.ParentTransform.TryGet());
  text->color = request.Color.value_or(color);
  object->SetPosition(request.Position + Vec2(either(spawnPositionNoise.x), either(spawnPositionNoise.y)));
  object->SetRotation(Random::ForShow().Range(rotationRange.Min, rotationRange.Max));
  sum = 0;
  sinceSpawn = 0;
  target = request.Target;
  arrived = request.Arrived;
  flownFrom.reset();
}

bool FloatingText::Joins(const FloatingTextRequestContext& request) const {
  return id == request.Template && !flownFrom &&
         glm::distance(Flat(object->Position()), request.Position) < combineRadius;
}

void FloatingText::Add(int64_t value) {
  sum += value;
  sinceChange = 0;
  text->text = FormatText(format, {sum});
}

bool FloatingText::Float(float seconds) {
  if (flownFrom) return Fly(seconds);
  sinceSpawn += seconds;
  sinceChange += seconds;
  if (sinceChange < duration) {
    object->SetLocalScale(spawnScaleCurve(sinceSpawn) * animationScaleCurve(sinceChange));
    SetAlpha(lifetimeAlphaCurve(sinceChange / duration));
    object->SetPosition(Flat(object->Position()) + Vec2(0, floatUpSpeed * seconds));
    return true;
  }
  if (!target) return false;
  flownFrom = Flat(object->Position());
  sinceLeaving = flown = 0;
  return true;
}

void FloatingText::SetAlpha(float alpha) { text->color.a = text->outline.a = alpha; }

bool FloatingText::Fly(float seconds) {
  if ((sinceLeaving += seconds) < flyDelay) return true;
  const Vec2 to = target();
  flown += seconds * flySpeed / std::max(glm::distance(*flownFrom, to), 0.1f);
  object->SetPosition(glm::mix(*flownFrom, to, flyCurve(flown)));
  object->SetLocalScale(flyScaleCurve(flown));
  SetAlpha(flyAlphaCurve(flown));
  if (flown < 1) return true;
  if (arrived) arrived(sum);
  return false;
}

FloatingText& FloatingTextSystem::TextFor(const FloatingTextRequestContext& request) {
  for (const Ref<FloatingText>& near : floating)
    if (near->Joins(request)) return *near;
  floating.push_back(pool->GetByAddress(request.Template));
  floating.back()->Appear(request);
  return *floating.back();
}

void FloatingTextSystem::Update(float deltaTime) {
  std::erase_if(floating, [](const Ref<FloatingText>& text) { return !text; });  // gone with what has carried it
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
ROOM_SERVICES(FloatingTextPool, FloatingTextTemplates)
ROOM_QUEUE(FloatingTextRequests, 32)

}  // namespace Talvero::Ottrel::Gameplay
