#include "engine/drawing/particles.h"

#include <cmath>

#include "engine/data/describe.h"
#include "engine/drawing/draw-list.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "engine/ui/ui.h"

namespace Engine {

REGISTER(ParticleSystem)
REGISTER_PLAIN("min, max", &FloatSpan::min, &FloatSpan::max)

static float OneOf(FloatSpan span) { return Random::ForShow().Range(span.min, span.max); }
static float Between(FloatSpan span, float part) { return std::lerp(span.min, span.max, part); }
static float ScaleOf(const Placement& placement) { return glm::length(placement.y); }

Placement ParticleSystem::Origin() const { return worldSpace ? object->Drawn() : Placement(); }

Vec2 ParticleSystem::End() const {
  if (!target) return {};
  const Vec2 end = target->Drawn().origin;
  return worldSpace ? end : object->Drawn().InversePoint(end);
}

// --- playing

void ParticleSystem::OnEnabled() {
  waitsForPlace = onCanvas = static_cast<bool>(object->GetInParents<Canvas>());
  if (playOnEnable) Start();
}

void ParticleSystem::OnDisabled() {
  particles.clear();
  emitting = playing = false;
}

void ParticleSystem::Play() {
  for (const auto& system : object->GetAllInChildren<ParticleSystem>()) system->Start();
}

void ParticleSystem::Start() {
  below = object->GetAllInChildren<ParticleSystem>();
  particles.reserve(std::min(most, MostAtOnce()));
  emitting = playing = true;
  emitted = owed = 0;
  if (!waitsForPlace) Burst();
}

void ParticleSystem::Burst() {
  last = Origin();
  Emit(burst, last, last);
}

// By its settings: many could have 200, but puff out ten.
int ParticleSystem::MostAtOnce() const {
  const float bursts = loops ? 1 + std::ceil(lifetime.max / std::max(duration, 0.01f)) : 1;
  return static_cast<int>(static_cast<float>(burst) * bursts + std::ceil(rate * lifetime.max)) + 1;
}

void ParticleSystem::Stop(bool clear) {
  for (const auto& system : object->GetAllInChildren<ParticleSystem>()) {
    system->emitting = false;
    if (clear) system->particles.clear();
  }
}

void ParticleSystem::LateUpdate() {
  if (std::exchange(waitsForPlace, false) && emitting) {
    Ui::LayoutNow();
    Burst();
  }
  if (!playing) return;
  const float seconds = unscaled || onCanvas ? Time::UnscaledDelta() : Time::Delta();
  Move(seconds);
  if (emitting) {
    const Placement origin = Origin();
    owed += rate * std::min(seconds, loops ? seconds : duration - emitted);
    Emit(static_cast<int>(owed), last, origin);
    owed -= std::floor(owed);
    last = origin;
    emitted += seconds;
    if (emitted >= duration && loops) Emit(burst, origin, origin), emitted -= duration;
    if (emitted >= duration) emitting = false;
  }
  const auto isOver = [](const Ref<ParticleSystem>& system) {
    return !system || (!system->emitting && system->particles.empty());
  };
  if (std::ranges::all_of(below, isOver)) {
    playing = false;
    stopped.Raise();
  }
}

// --- particles

// On the way from where it was to where it is, so that a fast one leaves an even trail.
void ParticleSystem::Emit(int count, const Placement& from, const Placement& to) {
  for (int i = 0; i < count && Count() < most; ++i) {
    const float part = (i + 1.0f) / count;
    const Vec2 start(Random::ForShow().Range(-area.x, area.x), Random::ForShow().Range(-area.y, area.y));
    const float angle = direction + Random::ForShow().Range(-spread, spread) / 2;
    particles.push_back({
        .position = Lerp(from.Point(start), to.Point(start), part),
        .velocity = to.Direction(Rotated({OneOf(speed), 0}, angle)),
        .age = 0,
        .lifetime = std::max(target ? Between(lifetime, part) : OneOf(lifetime), 0.001f),
        .size = OneOf(size) * ScaleOf(to),
        .rotation = OneOf(rotation),
        .spin = OneOf(spin),
        .sprite = static_cast<uint16_t>(Random::ForShow().Range(0, static_cast<int>(sprites.size()))),
        .tint = static_cast<uint16_t>(Random::ForShow().Range(0, static_cast<int>(tints.size()))),
    });
  }
}

void ParticleSystem::Move(float seconds) {
  const float slower = std::exp(-drag * seconds), fall = gravity * seconds * ScaleOf(Origin());
  for (Particle& particle : particles) {
    particle.age += seconds;
    if (particle.lies) continue;
    particle.velocity *= slower;
    particle.velocity.y -= fall;
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
  }
  size_t gone = std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (lands.bits) Land(seconds);
  if (target)
    while (gone-- > 0) arrived.Raise();
}

// Those that have fallen into the ground hop once or twice before they lie still.
void ParticleSystem::Land(float seconds) {
  constexpr float LastHop = 1;  // units a second
  const auto falls = [](const Particle& particle) { return !particle.lies && particle.velocity.y < 0; };
  const Placement toWorld = worldSpace ? Placement() : object->World();
  Box area = Nowhere;
  for (const Particle& particle : particles)
    if (falls(particle)) area.Include(toWorld.Point(particle.position));
  if (area == Nowhere) return;

  const Physics::SolidGround ground(area, lands);
  for (Particle& particle : particles) {
    if (!falls(particle) || !ground.Covers(toWorld.Point(particle.position))) continue;
    particle.position -= particle.velocity * seconds;
    particle.velocity *= Vec2(0.5f, -0.3f);
    particle.spin *= 0.5f;
    particle.lies = particle.velocity.y < LastHop;
    if (particle.lies) particle.velocity.y = 0;  // a long one lies flat
  }
}

// --- looks

// With a target, each leaves its own way more and more for the one that ends there.
Vec2 ParticleSystem::PlaceOf(const Particle& particle, Vec2 end) const {
  const float t = particle.age / particle.lifetime;
  return target ? Lerp(particle.position, end, t * t * t) : particle.position;
}

Box ParticleSystem::LocalBounds() const {
  if (particles.empty()) return {};
  const Vec2 end = End();
  Box box = Nowhere;
  float largest = 0;
  for (const Particle& particle : particles) {
    box.Include(PlaceOf(particle, end));
    largest = std::max(largest, particle.size + stretch * glm::length(particle.velocity));
  }
  box = {box.min - largest, box.max + largest};
  if (!worldSpace) return box;

  const Placement place = object->Drawn();
  Box local{place.InversePoint(box.min), place.InversePoint(box.min)};
  for (Vec2 corner : {Vec2(box.max), Vec2(box.min.x, box.max.y), Vec2(box.max.x, box.min.y)})
    local.Include(place.InversePoint(corner));
  return local;
}

void ParticleSystem::Draw(DrawList& list) {
  static std::vector<std::pair<Picture, Vec2>> pictures;  // with their width and height, the longer one being 1
  pictures.clear();
  for (const auto& sprite : sprites) {
    const Vec2 shape = sprite->size / std::max(sprite->size.x, sprite->size.y);
    pictures.emplace_back(list.PictureOf(*sprite, shape * size.max), shape);
  }
  if (pictures.empty()) pictures.emplace_back(Picture(), Vec2(1));
  if (worldSpace) list.place = {};

  // What is shown larger has no thicker outline.
  const float outline = worldSpace ? rim : rim / std::max(ScaleOf(object->Drawn()), 0.01f);
  const Vec2 end = End();
  const auto add = [&](const Particle& particle, bool isRim) {
    const float t = particle.age / particle.lifetime, shown = sizeOverLife(t);
    const auto& [picture, shape] = pictures[particle.sprite];
    Vec2 scale = shape * (particle.size * shown);
    float angle = particle.rotation;
    if (stretch > 0) {
      scale.x += stretch * glm::length(particle.velocity);
      angle = AngleOf(particle.velocity);
    }
    if (isRim) scale += 2 * outline * std::min(shown, 1.0f);
    Color color = colors(t);
    if (isRim)
      color = {rimColor.r, rimColor.g, rimColor.b, rimColor.a * color.a};
    else if (!tints.empty())
      color = color * tints[particle.tint];
    list.AddQuad(picture, Placement::At(PlaceOf(particle, end), angle, scale), color);
  };
  if (rim > 0)
    for (const Particle& particle : particles) add(particle, true);
  for (const Particle& particle : particles) add(particle, false);
}

}  // namespace Engine
