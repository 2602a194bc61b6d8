// Services and how they find each other.
#pragma once

#include <memory>

#include "engine/task.h"

namespace Engine {

// A part of the game that does something for other parts. It is held by shared pointers.
class Service : public std::enable_shared_from_this<Service>, public Owner {
 public:
  virtual ~Service() = default;
};

}  // namespace Engine
