// Numbers and words that pop up in the room and float away: what the launcher loses and wins, a lucky shot.
//
//   texts->Create({.Template = "damage-text", .Value = -12, .Position = place});
#pragma once

#include <functional>

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/drawing/render.h"
#include "game-commons/Runtime/Pools/scene-object-pool.h"

namespace Talvero::Ottrel::Gameplay {

struct FloatingTextRequestContext {
  std::string Template;  // a template with a FloatingText
  int64_t Value = 0;     // joins the same kind of text close by: the player sees the sum
  Vec2 Position{0};
  std::function<Vec2()> Target = nullptr;          // where it flies at its end, if anywhere
  std::function<void(int64_t)> Arrived = nullptr;  // gets the sum there
  std::optional<Engine::Color> Color = {};         // instead of its template's
  Ref<SceneObject> ParentTransform = nullptr;      // that carries it along
};
using FloatingTextRequests = ReferenceContextCollectionBase<FloatingTextRequestContext>;

class FloatingText : public Component, public IStringPoolableObject {
 public:
  std::string id;  // its template's name
  Ref<Text> text;
  std::string format = "{0}";  // "+{0}", or a word
  float floatUpSpeed = 1;
  float combineRadius = 1;
  Vec2 spawnPositionNoise{0};  // how far from its place it may appear
  FloatRange rotationRange;    // degrees
  float duration = 1.5f;       // seconds after its value last changed until it is gone, or flies
  Curve spawnScaleCurve;       // over the seconds since it appeared
  Curve animationScaleCurve;   // over the seconds since its value last changed: it swells with each new one
  Curve lifetimeAlphaCurve;    // over 0..1 of its duration
  float flySpeed = 14;
  float flyDelay = 0;  // seconds until it sets off
  Curve flyCurve = Curve::Linear(0, 1), flyScaleCurve = Curve::Constant(1), flyAlphaCurve = Curve::Constant(1);

  std::string Id() const override { return id; }
  void OnReset() override {}
  void OnCreated() override { color = text->color; }
  void Appear(const FloatingTextRequestContext& request);
  bool Joins(const FloatingTextRequestContext& request) const;
  void Add(int64_t value);
  bool Float(float seconds);  // false once it is over
  DESCRIBE(FloatingText, (Component), id, text, format, floatUpSpeed, combineRadius, spawnPositionNoise, rotationRange,
           duration, spawnScaleCurve, animationScaleCurve, lifetimeAlphaCurve, flySpeed, flyDelay, flyCurve,
           flyScaleCurve, flyAlphaCurve)

 private:
  bool Fly(float seconds);
  void SetAlpha(float alpha);

  Color color;  // unless it is asked for in another one
  int64_t sum = 0;
  float sinceSpawn = 0, sinceChange = 0;
  std::function<Vec2()> target;
  std::function<void(int64_t)> arrived;
  std::optional<Vec2> flownFrom;
  float sinceLeaving = 0, flown = 0;  // the second: a part of the way
};

}  // namespace Talvero::Ottrel::Gameplay
