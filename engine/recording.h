// A player written down: pointers, keys and pictures by time, one JSON object a line.
//
//   {"at": 1, "down": [0.2, 0.6]}
//   {"at": 1.5, "move": [0.1, 0.7]}
//   {"at": 1.6, "up": [0.1, 0.7]}
//   {"at": 1.8, "tap": "Play"}        a button by its object's name, as soon as it can be tapped; the rest waits
//   {"at": 2, "key": "Space"}
//   {"at": 3, "picture": "throw.png"}
//   {"at": 3, "quit": true}
//
// Places are 0..1 of the window from its upper left; a second finger has an "id" of its own.
#pragma once

#include <string>
#include <vector>

#include "engine/data/files.h"
#include "engine/math.h"

namespace Engine {

class Button;

// The middle of a button, 0..1 of the window, unless something lies over it.
std::optional<Vec2> PlaceToTap(const Button& button);

class Recording {
 public:
  Recording() = default;
  explicit Recording(const Files::Path& file);

  void Play(double now);  // does what is due
  bool IsOver() const { return next == entries.size(); }

 private:
  struct Entry {
    double at = 0;
    std::string action;  // "down", "move", "up", "tap", "key", "picture" or "quit"
    std::string name;    // of the button, the key or the picture
    Vec2 place{0};
    int id = 0;
  };
  static Entry Read(std::string_view line);
  void Do(const Entry& entry);
  bool Tap(const Entry& entry);  // false: it can't be tapped yet

  std::vector<Entry> entries;
  size_t next = 0;
  double late = 0;    // seconds spent waiting for buttons,
  double waited = 0;  // and for the next one
};

}  // namespace Engine
