// Bodies and figures that a room shows many times over: heroes, projectiles, texts. Each pool keeps its objects by an
// id, makes some before the room starts, and parks those that aren't needed. They live as long as the scene.
#pragma once

#include <map>

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/event.h"

namespace Talvero::Ottrel::Commons::inline Pools {

struct IPoolableObject {
  virtual ~IPoolableObject() = default;
  virtual void OnReset() = 0;  // when it is handed out again; a new one isn't reset
};
template <class TId>
struct IPoolableObjectOf : virtual IPoolableObject {
  virtual TId Id() const = 0;
};
using IStringPoolableObject = IPoolableObjectOf<std::string>;

// Any pool, for code that only wants to give something back.
struct IGamePool {
  virtual bool CanHandle(const Component& object) const = 0;
  virtual bool TryDiscard(Component& object) = 0;  // false when it isn't for this pool
};

template <class T, class TId = std::string>
struct IGamePoolOf : virtual IGamePool {
  virtual Ref<T> Get(const TId& id) = 0;
  virtual void Discard(const Ref<T>& item) = 0;
};

template <class T, class TId = std::string>
class BaseSceneObjectPool : public virtual Service, public virtual IGamePoolOf<T, TId>, public IInitializable {
 public:
  void Initialize() override {
    inactiveParent = &CreateObject("Inactive" + SimpleNameOf<T>() + "Parent");
    CreateInitialObjects();
  }

  Ref<T> Get(const TId& id) override {
    const auto found = std::ranges::find_if(inactive, [&](auto& object) { return object->Id() == id; });
    if (found == inactive.end()) {
      active.push_back(CreateNew(id));
    } else {
      active.push_back(*found);
      inactive.erase(found);
      ResetObject(*active.back());
      active.back()->OnReset();
      active.back()->object->SetParent(nullptr);
    }
    const Ref<T> object = active.back();
    object->object->SetActive(true);
    return object;
  }

  void Discard(const Ref<T>& item) override {
    const auto found = std::ranges::find(active, item);
    if (found == active.end()) return Log::Error("{} not found in active pool.", item->Id());
    active.erase(found);
    Park(item);
  }

  // One that was there without the pool. It goes to the others when it is discarded.
  void Adopt(const Ref<T>& item) { active.push_back(item); }

  bool CanHandle(const Component& object) const override { return dynamic_cast<const T*>(&object); }
  bool TryDiscard(Component& object) override {
    T* item = dynamic_cast<T*>(&object);
    if (item) Discard(item);
    return item;
  }

 protected:
  virtual void CreateInitialObjects() = 0;  // parks what is made before the room starts
  virtual Ref<T> CreateNew(const TId& id) = 0;
  virtual void ResetObject(T& object) {}  // what the pool itself puts right before it is handed out again
  void Park(const Ref<T>& item) {
    item->object->SetActive(false);
    item->object->SetParent(inactiveParent.TryGet());
    inactive.push_back(item);
  }

 private:
  std::vector<Ref<T>> active, inactive;
  Ref<SceneObject> inactiveParent;
};

template <class T>
struct IPoolableTemplateProvider {
  virtual std::vector<T*> GetTemplates() = 0;
};

// Copies of templates that others name, by the id on the template.
template <class T>
class PoolableTemplatePool : public BaseSceneObjectPool<T> {
 public:
  static constexpr int Prewarm = 10;  // of each template

  // Also of a template that wasn't prepared.
  Ref<T> GetCopy(T& loaded) {
    templates.try_emplace(loaded.Id(), &loaded);
    return this->Get(loaded.Id());
  }
  Ref<T> GetByAddress(std::string_view address) { return GetCopy(Assets::Component<T>(address)); }

  // Makes copies in advance, unless there are some already.
  void Prepare(T& loaded) {
    if (!templates.try_emplace(loaded.Id(), &loaded).second) return;
    for (int i = 0; i < Prewarm; ++i) this->Park(CreateNew(loaded.Id()));
  }

 protected:
  void CreateInitialObjects() override {
    for (const auto& provider : templateProviders)
      for (T* loaded : provider->GetTemplates()) Prepare(*loaded);
  }

  Ref<T> CreateNew(const std::string& id) override {
    const auto found = templates.find(id);
    if (found == templates.end()) throw std::out_of_range("Gadget with ID " + id + " not found.");
    return &Clone(*found->second);
  }

 private:
  std::map<std::string, T*> templates;
  NeedsAll<IPoolableTemplateProvider<T>> templateProviders;
};

}  // namespace Talvero::Ottrel::Commons::inline Pools
