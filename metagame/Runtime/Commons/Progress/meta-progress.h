// How far the player has come, for what is offered only from some point on.
#pragma once

namespace Talvero::Metagame::Commons::inline Progress {

struct IMetaProgressProvider {
  virtual int Level() const = 0;
};

}  // namespace Talvero::Metagame::Commons::inline Progress
