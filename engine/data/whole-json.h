// A record for others, who don't know what a fresh one holds: with all of its members.
#pragma once

#include "engine/data/json.h"

namespace Engine {

std::string WriteWholeJson(const Type& type, const void* value);

}  // namespace Engine
