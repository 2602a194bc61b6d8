// Copies of one template for what comes and goes all the time, such as texts that pop up. Returned ones wait in a
// graveyard, switched off, and are handed out again.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/pool.h"

namespace Talvero::Commons {

// On every copy: which factory it comes from.
class SpawnSource : public Component {
 public:
  std::string source;
  DESCRIBE(SpawnSource, (Component), source)
};

template <class T>
class TemplateObjectFactory {
 public:
  TemplateObjectFactory(T& source, SceneObject& graveyard)
      : TemplateObjectFactory(source, graveyard, SimpleNameOf<T>()) {}
  TemplateObjectFactory(const AssetReference<T>& source, SceneObject& graveyard)
      : TemplateObjectFactory(source.Get(), graveyard, source.address) {}

  Ref<T> Spawn() {
    const Ref<T> copy = pool.Take();
    const Ref<SpawnSource> stamp = copy->object->template Get<SpawnSource>();
    (stamp ? *stamp : copy->object->template Add<SpawnSource>()).source = key;
    return copy;
  }
  void Return(const Ref<T>& copy) { pool.Release(copy); }  // once

 private:
  TemplateObjectFactory(T& source, SceneObject& graveyard, std::string key)
      : key(std::move(key)),
        pool({.create = [source = Ref(&source)] { return Ref(&Clone(*source)); },
              .take = [](Ref<T>& copy) { copy->object->SetActive(true); },
              .release =
                  [graveyard = Ref(&graveyard)](Ref<T>& copy) {
                    copy->object->SetActive(false);
                    copy->object->SetParent(graveyard.TryGet());
                  }}) {}

  const std::string key;  // the address of its template, or the class
  Pool<Ref<T>> pool;
};

}  // namespace Talvero::Commons
