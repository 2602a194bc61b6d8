// Short-lived records of what is going on: a throw that was asked for, a hero in flight, an action that waits. One part
// of the game creates them in a named collection, another one acts on them in its own time and removes them.
//
//   struct ThrowContext { std::string hero; Vec2 aim{0}; };
//   using ThrowQueue = ReferenceContextCollectionBase<ThrowContext>;
//
//   throws->Create({.hero = "carrot", .aim = aim});
//   for (ThrowContext& wanted : throws->Values())
//     if (Throw(wanted)) throws->SafeRemove(wanted);
//
// Contexts keep their place while they live, and nothing is allocated once a collection has been as full before.
#pragma once

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "commons/talvero.h"
#include "engine/data/types.h"
#include "engine/lists.h"

namespace Talvero::Commons::inline Contexts {

struct IContextCollection {
  virtual ~IContextCollection() = default;
  virtual void Clear() = 0;
  virtual int ActiveCount() const = 0;
};

// Contexts in the order in which they were created.
template <class TContext>
class ReferenceContextCollectionBase : public IContextCollection {
 public:
  explicit ReferenceContextCollectionBase(int initialSize = 0) {
    live.reserve(initialSize);
    for (int i = 0; i < initialSize; ++i) Free(*slots.emplace_back(std::make_unique<Slot>()));
  }

  TContext& Create(TContext context) {
    live.push_back(&TakeFree());
    return live.back()->context = std::move(context);
  }

  void Remove(const TContext& context) {  // at once; a loop over the contexts may then miss the next one
    const auto found = Find(context);
    if (found != live.end()) RemoveAt(found);
  }
  void SafeRemove(const TContext& context) {  // when no loop is running any more
    if (!walks) return Remove(context);
    const auto found = Find(context);
    if (found != live.end()) (*found)->removed = someRemoved = true;
  }
  template <class Filter>
  void RemoveAll(Filter&& filter) {  // at once
    for (size_t i = live.size(); i-- > 0;)
      if (filter(live[i]->context)) RemoveAt(live.begin() + i);
  }
  void Clear() override {
    for (Slot* slot : live) Free(*slot);
    live.clear();
  }

  int ActiveCount() const override { return static_cast<int>(live.size()); }
  int Count() const { return ActiveCount(); }
  bool Any() const { return !live.empty(); }
  template <class Predicate>
  bool Any(Predicate&& predicate) const {
    return std::ranges::any_of(live, [&](auto& slot) { return predicate(slot->context); });
  }
  TContext* First() { return live.empty() ? nullptr : &live[0]->context; }
  template <class Filter>
  TContext* FirstOrDefault(Filter&& filter) {
    const auto found = std::ranges::find_if(live, [&](auto& slot) { return filter(slot->context); });
    return found == live.end() ? nullptr : &(*found)->context;
  }
  template <class Selector>
  float Sum(Selector&& selector) const {
    float sum = 0;
    for (auto& slot : live) sum += selector(slot->context);
    return sum;
  }

  // For loops. What is created meanwhile is visited too; what is removed safely stays until the outermost loop ends.
  class Walk {
   public:
    explicit Walk(ReferenceContextCollectionBase& collection) : collection(collection) { ++collection.walks; }
    ~Walk() {
      if (--collection.walks == 0 && collection.someRemoved) collection.ApplyRemovals();
    }
    Walk(const Walk&) = delete;

    struct End {};
    struct Step {
      ReferenceContextCollectionBase& collection;
      size_t index = 0;
      bool operator!=(End) const { return index < collection.live.size(); }
      void operator++() { ++index; }
      TContext& operator*() const { return collection.live[collection.visited = index]->context; }
    };
    Step begin() const { return {collection}; }
    End end() const { return {}; }

   private:
    ReferenceContextCollectionBase& collection;
  };
  Walk Values() { return Walk(*this); }

 private:
  struct Slot {
    TContext context{};
    bool removed = false;
    Slot* next = nullptr;  // while it waits to be used again
  };
  using Live = std::vector<Slot*>;

  typename Live::iterator Find(const TContext& context) {
    if (visited < live.size() && &live[visited]->context == &context) return live.begin() + visited;
    return std::ranges::find_if(live, [&](Slot* slot) { return &slot->context == &context; });
  }
  void RemoveAt(typename Live::iterator place) {
    Free(**place);
    live.erase(place);
  }
  void ApplyRemovals() {
    someRemoved = false;
    std::erase_if(live, [this](Slot* slot) {
      const bool removed = slot->removed;
      if (removed) Free(*slot);
      return removed;
    });
  }

  // The one that was given back first is used first.
  void Free(Slot& slot) {
    slot.removed = false;
    slot.next = nullptr;
    (firstFree ? lastFree->next : firstFree) = &slot;
    lastFree = &slot;
  }
  Slot& TakeFree() {
    if (!firstFree) return *slots.emplace_back(std::make_unique<Slot>());
    return *std::exchange(firstFree, firstFree->next);
  }

  std::vector<std::unique_ptr<Slot>> slots;  // all there are
  Live live;
  Slot *firstFree = nullptr, *lastFree = nullptr;
  size_t visited = 0;  // where a loop was last, and so what is mostly asked for
  int walks = 0;
  bool someRemoved = false;
};

// Contexts that are messages too: copies of what was reported, each with a key of its own (TContext::Key) while it is
// here. What is created during a loop waits for the next one; removals happen when the outermost loop ends.
template <class TContext>
class ValueContextCollectionBase : public IContextCollection {
 public:
  explicit ValueContextCollectionBase(int initialSize = 0) {
    for (int i = 0; i < initialSize; ++i) slots.push_back(std::make_unique<TContext>());
  }

  TContext& Create(TContext context) {
    if (count == slots.size()) slots.push_back(std::make_unique<TContext>());
    TContext& created = *slots[count++];
    created = std::move(context);
    created.Key = TakeKey();
    return created;
  }
  void SafeRemove(const TContext& context) {
    if (!IsIn(context.Key, marked)) marked.push_back(context.Key);
  }
  void Clear() override {
    count = 0;
    marked.clear();
    freeKeys.clear();
  }
  int ActiveCount() const override { return static_cast<int>(count); }

  class Walk {
   public:
    explicit Walk(ValueContextCollectionBase& collection) : collection(collection), count(collection.count) {
      ++collection.walks;
    }
    ~Walk() {
      if (--collection.walks == 0) collection.ApplyRemovals();
    }
    Walk(const Walk&) = delete;

    struct End {};
    struct Step {
      const Walk& walk;
      size_t index = 0;
      bool operator!=(End) const { return index < std::min(walk.count, walk.collection.count); }
      void operator++() { ++index; }
      TContext& operator*() const { return *walk.collection.slots[index]; }
    };
    Step begin() const { return {*this}; }
    End end() const { return {}; }

   private:
    ValueContextCollectionBase& collection;
    const size_t count;
  };
  Walk Values() { return Walk(*this); }

 private:
  int TakeKey() {
    if (freeKeys.empty()) return nextKey++;
    const int key = freeKeys.front();
    freeKeys.erase(freeKeys.begin());
    return key;
  }

  void ApplyRemovals() {
    for (const int key : marked) {
      const auto end = slots.begin() + count;
      const auto found = std::find_if(slots.begin(), end, [&](auto& slot) { return slot->Key == key; });
      if (found == end) continue;
      std::swap(*found, slots[--count]);
      freeKeys.push_back(key);
    }
    marked.clear();
  }

  std::vector<std::unique_ptr<TContext>> slots;  // the first `count` are live
  size_t count = 0;
  std::vector<int> marked, freeKeys;  // the longest free one is used first
  int nextKey = 1;
  int walks = 0;
};

// At most one of its kind at a time.
template <class TContext>
class ContextSingleton {
 public:
  bool Exists() const { return exists; }
  TContext* Value() { return exists ? &context : nullptr; }
  TContext& Create(TContext value) {
    if (exists)
      throw std::logic_error("Cannot create instance of type " + SimpleNameOf<TContext>() +
                             " when one already exists.");
    exists = true;
    return context = std::move(value);
  }
  void Delete() { exists = false; }

 private:
  TContext context{};
  bool exists = false;
};

}  // namespace Talvero::Commons::inline Contexts
