// Reads what the player may open next before anybody asks for it.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel {

// A template takes a millisecond or more to read, and some screens consist of several. In a calm frame nobody notices.
class ReadingAhead final : public virtual Service, public ITickable {
 public:
  ReadingAhead();
  void Tick() override;  // one template, once a scene has come in

 private:
  std::vector<std::string> addresses;
};

}  // namespace Talvero::Ottrel
