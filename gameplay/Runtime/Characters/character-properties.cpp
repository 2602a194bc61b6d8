#include "gameplay/Runtime/Characters/character-properties.h"

#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class CharacterProperties final : public virtual Service, public ICharacterProperties {
 public:
  float GetMass(std::string_view characterId) const override;
  float GetFiringSpeed() const override;
  float GetAimLineDistance() const override;
  float GetBounciness(std::string_view characterId) const override;
  float GetScale(std::string_view characterId) const override;

 private:
  Needs<DarazGameplaySettings> settings;
  Needs<IStatProvider> stats;
  Needs<IPowerScaleProvider> powerScale;
};

float CharacterProperties::GetMass(std::string_view characterId) const {
  return stats->Get<float>(StatIds::CHARACTER_MASS, characterId) * powerScale->Get();
}
float CharacterProperties::GetFiringSpeed() const {
  return stats->Get<float>(StatIds::THROW_MULTIPLIER) * settings->Speed;
}
float CharacterProperties::GetAimLineDistance() const { return stats->Get<float>(StatIds::AIM_LINE_LENGTH); }
float CharacterProperties::GetBounciness(std::string_view characterId) const {
  return stats->Get<float>(StatIds::CHARACTER_BOUNCINESS, characterId);
}
float CharacterProperties::GetScale(std::string_view characterId) const {
  return stats->Get<float>(StatIds::CHARACTER_SIZE, characterId);
}

void Launch(Character& hero, const ICharacterProperties& properties, Vec2 from, Vec2 velocity) {
  Body& body = *hero.characterRigidbody;
  hero.object->SetParent(nullptr);
  body.SetPosition(from);
  body.SetMass(properties.GetMass(hero.id));
  if (body.Material()) body.Material()->bounciness = properties.GetBounciness(hero.id);
  hero.object->SetLocalScale(properties.GetScale(hero.id));
  hero.OnThrow();
  body.SetSimulated(true);
  body.SetVelocity(velocity);
}

ROOM_SERVICES(CharacterProperties)

}  // namespace Talvero::Ottrel::Gameplay
