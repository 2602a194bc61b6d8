// Entities that are only numbers, with at most one component of each type.
#pragma once

#include <optional>
#include <typeindex>
#include <unordered_map>

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/log.h"

namespace Talvero::Commons::Ecs {

using EntityId = uint32_t;
constexpr EntityId DeactivatedEntityId = UINT32_MAX;  // no entity

struct IComponentStore {
  virtual ~IComponentStore() = default;
  virtual bool Contains(EntityId id) const = 0;
  virtual void RemoveIfContains(EntityId id) = 0;
};

// The components of one type. The deactivated entity seems to have every component: an empty one, with a warning when
// it is used.
template <class T>
class ComponentStore final : public IComponentStore {
 public:
  explicit ComponentStore(uint32_t capacity) : components(capacity) {}

  bool Contains(EntityId id) const override {
    return id == DeactivatedEntityId || (id < components.size() && components[id]);
  }

  void RemoveIfContains(EntityId id) override {
    if (!IsNobody(id) && Contains(id)) components[id].reset();
  }

  void Add(EntityId id, T component) {
    if (IsNobody(id)) return;
    if (Contains(id))
      throw std::logic_error(fmt::format("Entity {} already has a component of type {}", id, SimpleNameOf<T>()));
    if (id >= components.size())
      throw std::out_of_range(fmt::format("Entity id is out of range. Max is {}", components.size() - 1));
    components[id] = std::move(component);
  }

  T Get(EntityId id) const {
    if (IsNobody(id)) return T{};
    if (!Contains(id))
      throw std::logic_error(fmt::format("Entity {} does not have a component of type {}", id, SimpleNameOf<T>()));
    return *components[id];
  }

  std::vector<EntityId> GetAll() const {
    std::vector<EntityId> ids;
    for (EntityId id = 0; id < components.size(); ++id)
      if (components[id]) ids.push_back(id);
    return ids;
  }

 private:
  static bool IsNobody(EntityId id) {
    if (id == DeactivatedEntityId) Log::Warning("Deactivated entity accessed.");
    return id == DeactivatedEntityId;
  }

  std::vector<std::optional<T>> components;  // by entity
};

class World final : public virtual Service {
 public:
  explicit World(uint32_t capacity) : capacity(capacity) {}

  uint32_t MaxEntityCount() const { return capacity; }
  EntityId Create();  // fails once as many as that were made, even if some are gone again
  void Destroy(EntityId id);

  template <class T>
  ComponentStore<T>& GetStore() {
    auto& store = stores[typeid(T)];
    if (!store) store = std::make_unique<ComponentStore<T>>(capacity);
    return static_cast<ComponentStore<T>&>(*store);
  }
  template <class T>
  void AddComponent(EntityId id, T component) {
    GetStore<T>().Add(id, std::move(component));
  }
  template <class T>
  T GetComponent(EntityId id) {
    return GetStore<T>().Get(id);
  }
  template <class T>
  bool HasComponent(EntityId id) {
    return GetStore<T>().Contains(id);
  }
  template <class T>
  void RemoveComponent(EntityId id) {
    GetStore<T>().RemoveIfContains(id);
  }
  bool HasComponent(EntityId id, const std::type_info& type) const;

 private:
  const uint32_t capacity;
  uint32_t entitiesCount = 0;                 // that were ever made
  std::vector<EntityId> deactivatedEntities;  // the last one comes back first
  std::unordered_map<std::type_index, std::unique_ptr<IComponentStore>> stores;
};

struct EcsBindings {
  static void Configure(Builder& builder, uint32_t maxEntityCount) { builder.Register<World>().With(maxEntityCount); }
};

}  // namespace Talvero::Commons::Ecs
