// How installers register stored records and configuration documents.
#pragma once

#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Json/json-file-repository.h"
#include "engine/data/files.h"

namespace Talvero::Commons::inline Persistence {

// Records that only the game itself should touch.
template <class TRepository>
void RegisterPrivateRepository(Builder& builder) {
  builder.Register<TRepository>().With(Files::Private());
}
// Records that the player may copy.
template <class TRepository>
void RegisterPublicRepository(Builder& builder) {
  builder.Register<TRepository>().With(Files::Public());
}

// The document named after its record. It is read when the record is needed for the first time.
template <class TConfig>
void RegisterJsonConfig(Builder& builder) {
  builder.RegisterFactory([](Scope&) { return ReadConfig<TConfig>(SimpleNameOf<TConfig>()); });
}

struct JsonBindings {
  static void Configure(Builder& builder) { builder.Register<ConfiguredJsonSerializer>(); }
};

}  // namespace Talvero::Commons::inline Persistence
