#include "gameplay/Runtime/Characters/character.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Physics/kill-zones.h"
#include "gameplay/announce.h"

#include <fmt/core.h>

namespace Talvero::Ottrel::Gameplay {

// Those of the run's deck are there from the start.
class CharacterPool final : public BaseSceneObjectPool<Character>, public ICharacterPool {
 public:
  static constexpr int InitialCharacterCount = 18;  // of each card

 private:
  void CreateInitialObjects() override;
  Ref<Character> CreateNew(const std::string& id) override;
  void ResetObject(Character& hero) override;

  Needs<CharacterCollection> characters;
  Needs<ActiveRun> run;
};

// --- who carries an ability

void Caster::OnCreated() {
  initialRadius = circleCollider->Radius();
  if (looks) initialLooks = looks->LocalScale();
}

void Caster::OnReset() {
  characterRigidbody->SetVelocity(Vec2(0));
  characterRigidbody->SetAngularVelocity(0);
  object->SetRotation(0);
  circleCollider->SetRadius(initialRadius);
  if (looks) looks->SetLocalScale(initialLooks);
  Collided = HasEnteredKillZone = false;
  InheritRotationFromVelocity = true;
}

bool Caster::LiesStill() const {
  constexpr float RestingSpeed = 0.1f;
  return glm::length(characterRigidbody->Velocity()) < RestingSpeed;
}

void Caster::RegisterCollision(SceneObject& other, Vec2 relativeVelocity, Vec2 position, bool hideVfx) {
  MessageBus<CollisionContext>::SendMessage({.Caster = this,
                                             .Other = &other,
                                             .OtherCollider = other.Get<Collider>(),
                                             .RelativeVelocity = relativeVelocity,
                                             .Position = position,
                                             .HideVfx = hideVfx});
}

void Caster::GrowRelative(Vec2 sizeDelta) {
  circleCollider->SetRadius(circleCollider->Radius() + sizeDelta.x * initialRadius);
  if (looks) looks->SetLocalScale(looks->LocalScale() + Vec3(sizeDelta, 0) * initialLooks);
}

void Caster::OnContactBegin(const Contact& contact) {
  RegisterCollision(*contact.otherObject, contact.relativeVelocity,
                    contact.pointCount ? contact.points[0] : characterRigidbody->Position(), false);
}

void Caster::OnTriggerEnter(Collider& other) {
  if (other.object->Get<KillZoneCollider>()) HasEnteredKillZone = true;
  if (!abilityTriggerLayers.Has(other.object->Layer())) return;
  MessageBus<CollisionContext>::SendMessage({.Caster = this,
                                             .Other = other.object,
                                             .OtherCollider = &other,
                                             .RelativeVelocity = characterRigidbody->Velocity(),
                                             .Position = characterRigidbody->Position()});
}

// --- its figure

void CharacterVisuals::Play(std::string_view state) {
  if (animator) animator->Play(state);
}

void CharacterVisuals::Set(std::string_view parameter, bool on) {
  if (animator) animator->SetBool(parameter, on);
}

void CharacterVisuals::OnReset() {
  SetActivated(false);
  SetCollided(false);
  SetActivationComplete(false);
  SetPostActivation(false);
}

// --- heroes

void Character::SetAim(Vec2 activeAim) {
  const bool aims = activeAim != Vec2(0);
  const Vec2 direction = Normalized(activeAim);
  object->SetRight(aims ? direction : Vec2(1, 0));
  FlipVertical(aims && direction.x < 0);
  if (aims != aiming) aims ? visuals->SetAiming() : visuals->SetIdle();
  aiming = aims;
}

// Heroes that fly to the left don't do so on their heads.
void Character::FlipVertical(bool flip) {
  const Vec3 scale = object->LocalScale();
  object->SetLocalScale(Vec3(std::abs(scale.x), flip ? -std::abs(scale.y) : std::abs(scale.y), scale.z));
}

void Character::FixedUpdate() {
  if (!characterRigidbody->Simulated() || Collided || !InheritRotationFromVelocity) return;
  const Vec2 velocity = characterRigidbody->Velocity();
  characterRigidbody->SetRotation(AngleOf(velocity));
  FlipVertical(velocity.x < 0);
}

void Character::SetActivationComplete(bool completed) {
  if (deathCollider) {
    deathCollider->SetEnabled(completed);
    circleCollider->SetEnabled(!completed);
  }
  visuals->SetActivationComplete(completed);
}

void Character::OnReset() {
  Caster::OnReset();
  visuals->OnReset();
  aiming = false;
  characterRigidbody->SetSimulated(false);
  circleCollider->SetEnabled(true);
  if (deathCollider) deathCollider->SetEnabled(false);
}

// --- their pool

const Character& BodyOf(const CharacterCollection& characters, const std::string& id) {
  const CharacterConfiguration* hero = characters.TryGetCharacter(id);
  if (!hero) throw std::out_of_range(fmt::format("Character configuration with ID {} not found.", id));
  return *hero->characterTemplate.Get().Get<Character>();
}

void CharacterPool::CreateInitialObjects() {
  for (const Card& card : run->Deck.Cards)
    for (int i = 0; i < InitialCharacterCount; ++i) Park(CreateNew(card.CharacterId));
}

Ref<Character> CharacterPool::CreateNew(const std::string& id) {
  Character& hero = Clone(BodyOf(*characters, id));
  hero.id = id;
  Body& body = *hero.characterRigidbody;
  if (body.Material()) body.SetMaterial(std::make_shared<PhysicsMaterial>(*body.Material()));  // throws change it
  return &hero;
}

// Abilities may have changed them while they flew.
void CharacterPool::ResetObject(Character& hero) {
  const Body& original = *BodyOf(*characters, hero.id).characterRigidbody;
  Body& body = *hero.characterRigidbody;
  body.SetMass(original.Mass());
  body.SetGravityScale(original.GravityScale());
  body.SetFixedRotation(original.FixedRotation());
  body.SetType(original.Type());
  body.SetReportsAllContacts(original.ReportsAllContacts());
  hero.circleCollider->SetTrigger(false);
}

REGISTER(Caster)
REGISTER(CharacterVisuals)
REGISTER(Character)

ROOM_SERVICES(CharacterPool)

}  // namespace Talvero::Ottrel::Gameplay
