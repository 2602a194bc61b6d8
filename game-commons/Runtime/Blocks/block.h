#pragma once

namespace Talvero::Ottrel::Commons::inline Blocks {

// A block of a tower, to those who build towers.
struct IBlock {
  virtual void EnableRenderers(bool on) = 0;  // it appears or hides
  virtual void Initialize() = 0;              // from now on it can be hurt
};

}  // namespace Talvero::Ottrel::Commons::inline Blocks
