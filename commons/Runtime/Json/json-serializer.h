// The one way in which stored records, configuration documents and remote values become JSON text and come back.
// engine/data/json.h tells the form.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/data/describe.h"

namespace Talvero::Commons::inline Persistence {

class ConfiguredJsonSerializer final : public virtual Service {
 public:
  template <class T>
  std::string Serialize(const T& value) const {
    return Write(ValueType<T>(), &value);
  }
  // Fails on malformed text. An empty text gives an empty value: for a shared pointer, nullptr.
  template <class T>
  T Deserialize(std::string_view json) const {
    T value{};
    Read(ValueType<T>(), &value, json);
    return value;
  }

  std::string Write(const Type& type, const void* value) const;
  void Read(const Type& type, void* value, std::string_view json) const;
};

}  // namespace Talvero::Commons::inline Persistence
