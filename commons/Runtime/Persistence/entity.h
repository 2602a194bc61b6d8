// Stored records: what all of them have. The members' names are those in the files.
#pragma once

#include "commons/talvero.h"
#include "engine/data/types.h"
#include "engine/guid.h"
#include "engine/time.h"

namespace Talvero::Commons::inline Persistence {

template <class TId>
class IEntity : public Object {
 public:
  TId Id{};            // its key within its file
  DateTime Updated{};  // when a list repository last created or updated it
  DESCRIBE(IEntity, (), Id, Updated)
};

// A key of two parts.
template <class TPart1, class TPart2>
struct CompositeId {
  TPart1 Id1{};
  TPart2 Id2{};

  bool operator==(const CompositeId&) const = default;
  DESCRIBE(CompositeId, (), Id1, Id2)
};

using StringIdEntityBase = IEntity<std::string>;
using GuidEntityBase = IEntity<Guid>;
template <class TId1, class TId2>
using CompositeIdEntityBase = IEntity<CompositeId<TId1, TId2>>;

}  // namespace Talvero::Commons::inline Persistence
