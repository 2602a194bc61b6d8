/*
 * Gives each Tracked a slot, reused when one is free, and raises the slot's generation when the
 * object ends, so that an Id kept from before no longer matches.
 */
#include "engine/scene/ref.h"

#include <fmt/format.h>

#include <stdexcept>
#include <vector>

namespace Engine {

// Its generation is 1 while an unset Id has 0, so an unset Ref is never readable, even before the
// first object exists.
static constinit Slot nobody{1, false};
constinit Slot* slots = &nobody;

namespace {

// Never freed: things may still end after the program's own globals have.
uint32_t AddSlot() {
  static auto& all = *new std::vector<Slot>{nobody};
  all.emplace_back();
  // Growing may have moved the array, so the global pointer is taken anew.
  slots = all.data();
  return uint32_t(all.size() - 1);
}
std::vector<uint32_t>& FreeSlots() {
  static auto& free = *new std::vector<uint32_t>;
  return free;
}

int32_t instances = 0;

}  // namespace

Tracked::Tracked() : instance(++instances) {
  auto& free = FreeSlots();
  if (free.empty()) {
    id.slot = AddSlot();
  } else {
    id.slot = free.back();
    free.pop_back();
  }
  id.generation = slots[id.slot].generation;
  slots[id.slot].alive = true;
}

Tracked::~Tracked() {
  slots[id.slot] = {id.generation + 1, false};
  FreeSlots().push_back(id.slot);
}

void Tracked::MarkDestroyed() { slots[id.slot].alive = false; }

void Refs::FailGone(Id id, const std::type_info& type) {
  throw std::logic_error(id.slot ? fmt::format("This {} was destroyed in an earlier frame", SimpleNameOf(type))
                                 : fmt::format("There is no {} here: the reference was never set", SimpleNameOf(type)));
}

}  // namespace Engine
