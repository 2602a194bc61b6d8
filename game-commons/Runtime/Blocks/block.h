#pragma once

namespace Talvero::Ottrel::Commons::inline Blocks {

// A block of a tower, to those who build towers.
struct IBlock {
  virtual void Initialize() = 0;  // from now on it can be hurt
};

}  // namespace Talvero::Ottrel::Commons::inline Blocks
