// Reads in advance what the player may open next.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Skills/skill.h"

namespace Talvero::Ottrel {

// A template takes a millisecond or more to read, and some screens consist of several. In a calm frame that isn't
// noticed.
class ReadingAhead final : public virtual Service, public ITickable {
 public:
  ReadingAhead();
  void Tick() override;  // one of them, once a scene has come in

 private:
  Needs<CharacterCollection> heroes;
  Lazy<SkillCollectionProvider> skills;
  std::vector<std::function<void()>> reads;  // the last one comes first
};

}  // namespace Talvero::Ottrel
