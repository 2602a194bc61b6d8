// Services and how they find each other.
//
//   class RunLoader : public virtual Service, public IRunLoader, public IInitializable {
//     Needs<ISceneLoader> scenes;
//     NeedsAll<IRunListener> listeners;
//     ...
//   };
//
//   void RunBindings::Configure(Builder& builder) { builder.Register<RunLoader>(); }
//
// That is all: the scope finds the interfaces by itself, and makes the loader when it is first needed. What a service
// needs are members, filled before its constructor's body runs:
//
//   Needs<I>       a service, settings or a record: the last one registered, in the nearest scope
//   NeedsAll<I>    all of them: those of the outer scopes first, each in the order of registration
//   NeedsRef<C>    a component of the scene
//   Lazy<I>        a service that is looked up when it is used, which also opens a circle
//
// A service that wants more than that (the scope itself as std::weak_ptr<Scope>, a value given by With()) asks for it
// with the arguments of its one constructor. Interfaces extend interfaces virtually.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/scene/ref.h"
#include "engine/task.h"

namespace Engine {

class Scope;
struct ScopeContents;
template <class I>
class Lazy;

// A part of the game that does something for other parts. It is held by shared pointers: when its scope is disposed,
// what it owns ends, but it is freed only when the last flow that uses it is over.
class Service : public std::enable_shared_from_this<Service>, public Owner {
 public:
  virtual ~Service() = default;

 private:
  friend struct ScopeContents;
  bool hasScope = false;  // a scope disposes it; otherwise the code that made it does
};

// --- what a scope calls on its services, in the order of registration

struct IInitializable {
  virtual void Initialize() = 0;  // once the scope is built
};
struct IStartable {
  virtual void Start() = 0;  // before the scope's first frame
};
struct IPostStartable {
  virtual void PostStart() = 0;  // after everything that starts in the same frame
};
struct ITickable {
  virtual void Tick() = 0;  // every frame
};
struct IFixedTickable {
  virtual void FixedTick() = 0;  // every physics step, before the world moves
};
struct ILateTickable {
  virtual void LateTick() = 0;  // every frame, after the ticks of all scopes
};
struct IDisposable {
  virtual void Dispose() = 0;  // when the scope that made it ends
};

// --- what can be registered

// Anything at hand: a service, settings, a record, a component of the scene, a plain value. It is known by its own
// class, also when it comes as a base or an interface.
class Instance {
 public:
  Instance() = default;
  template <class T>
  Instance(std::shared_ptr<T> object) : Instance(std::move(object), Id()) {}
  template <class T>
  Instance(Ref<T> component)
      : Instance(std::shared_ptr<T>(std::shared_ptr<void>(), component.TryGet()), component.GetId()) {}
  template <class T>
  Instance(T value) : Instance(std::make_shared<T>(std::move(value))) {}
  Instance(const char* text) : Instance(std::string(text)) {}

  explicit operator bool() const { return object != nullptr; }
  bool IsComponent() const { return component != Id(); }
  const std::type_info& Type() const { return *type; }
  Instance As(const std::type_info& wanted) const;  // the part of it that is this class or interface, if any

  // For a type that it was found as.
  template <class I>
  std::shared_ptr<I> Shared() const {
    CheckComponent(false);
    return std::static_pointer_cast<I>(object);
  }
  template <class C>
  Ref<C> Component() const {
    CheckComponent(true);
    return Ref<C>(static_cast<C*>(object.get()), component);
  }

 private:
  template <class T>
  Instance(std::shared_ptr<T> part, Id component) : type(&typeid(T)), component(component) {
    void* whole = const_cast<std::remove_const_t<T>*>(part.get());
    if constexpr (std::is_polymorphic_v<T>) {
      if (!part) return;
      T& reference = *part;
      type = &typeid(reference);
      whole = const_cast<void*>(dynamic_cast<const void*>(part.get()));
    }
    object = std::shared_ptr<void>(std::move(part), whole);
  }
  void CheckComponent(bool expected) const;

  std::shared_ptr<void> object;
  const std::type_info* type = &typeid(void);
  Id component;  // empty for everything else
};

struct Registration;

// The constructor arguments of a service that is being made: each becomes what the constructor asks for there.
class Arguments {
 public:
  explicit Arguments(const Registration& registration);
  ~Arguments();

  template <class T>
  requires(!std::is_base_of_v<Owner, T>) operator T() { return Take(static_cast<T*>(nullptr)); }

  static Arguments& Innermost();  // of the service that is being made just now

  Scope& scope;
  const Registration& registration;
  Arguments* outer;  // of the service that needs this one

 private:
  Instance Find(const std::type_info& type);

  template <class I>
  std::shared_ptr<I> Take(std::shared_ptr<I>*) {
    return Find(typeid(I)).template Shared<I>();
  }
  template <class C>
  Ref<C> Take(Ref<C>*) {
    return Find(typeid(C)).template Component<C>();
  }
  template <class I>
  std::vector<std::shared_ptr<I>> Take(std::vector<std::shared_ptr<I>>*);
  template <class I>
  Lazy<I> Take(Lazy<I>*);
  std::weak_ptr<Scope> Take(std::weak_ptr<Scope>*);
  template <class T>
  T Take(T*) {
    return *Find(typeid(T)).template Shared<T>();
  }

  uint64_t taken = 0;  // which of the values given by hand, as bits
};

// What a service needs, as its members.
template <class I>
struct Needs : std::shared_ptr<I> {
  Needs() : std::shared_ptr<I>(static_cast<std::shared_ptr<I>>(Arguments::Innermost())) {}
};
template <class I>
struct NeedsAll : std::vector<std::shared_ptr<I>> {
  NeedsAll() : std::vector<std::shared_ptr<I>>(static_cast<std::vector<std::shared_ptr<I>>>(Arguments::Innermost())) {}
};
template <class C>
struct NeedsRef : Ref<C> {
  NeedsRef() : Ref<C>(static_cast<Ref<C>>(Arguments::Innermost())) {}
};

// A service's class as data, for those who choose it while the game runs.
struct ServiceType {
  const std::type_info& type;
  Service* (*construct)(Arguments& arguments);
};
template <class T>
const ServiceType& ServiceTypeOf();

// One line of an installer. Without more it stands for one service of the scope, found by its class and interfaces.
struct Registration {
  // Found by these alone.
  template <class... T>
  Registration& As() {
    foundBy = {&typeid(T)...};
    return *this;
  }
  template <class T>
  Registration& AlsoAs() {  // a base that is no interface
    foundBy.push_back(&typeid(T));
    return *this;
  }
  Registration& AsSelf();  // found by its own class alone

  // Made only when it is needed. If it has hooks, that must happen by the time the scope is built: one that isn't
  // needed would never hear anything, so one that is asked for later fails.
  Registration& WhenNeeded();

  Registration& InNoOrder();  // NeedsAll fails for a kind of which there are several like this

  Registration& DrivenElsewhere();  // what it is belongs to another scope, which also initializes and ticks it

  // Constructor arguments given by hand; each goes where it fits, the others are looked up.
  template <class... T>
  Registration& With(T... values) {
    (given.emplace_back(std::move(values)), ...);
    return *this;
  }

  const std::type_info& type;
  std::function<Instance(Arguments& arguments)> make;
  Scope& scope;
  int number;  // counts up over all scopes
  std::vector<const std::type_info*> foundBy;
  std::vector<Instance> given;
  bool drivenElsewhere = false, whenNeeded = false, inNoOrder = false;
};

// What installers write into.
class Builder {
 public:
  explicit Builder(Scope& scope) : scope(scope) {}

  template <class T>
  Registration& Register() {
    return Register(ServiceTypeOf<T>());
  }
  Registration& Register(const ServiceType& service);

  // What exists already. The scope doesn't dispose it.
  Registration& RegisterInstance(Instance instance);

  // A function from Scope& to a shared pointer or a Ref, called when the result is first needed.
  template <class Make>
  Registration& RegisterFactory(Make make) {
    using Made = std::remove_reference_t<decltype(*make(std::declval<Scope&>()))>;
    return RegisterFactory(typeid(Made), std::function<Instance(Scope&)>(std::move(make)));
  }
  Registration& RegisterFactory(const std::type_info& type, std::function<Instance(Scope& scope)> make);

  // Called once the scope is built, before its services initialize.
  void OnBuilt(std::function<void(Scope& scope)> callback);

 private:
  Registration& Add(const std::type_info& type, std::function<Instance(Arguments&)> make);

  Scope& scope;
};

// --- finding

// Services with a common life: those of the application, of a scene, of a popup.
class Scope : public std::enable_shared_from_this<Scope> {
 public:
  // Runs the installers. What they or a constructor throws is passed on, and nothing of the scope remains.
  static std::shared_ptr<Scope> Build(std::shared_ptr<Scope> parent, const std::function<void(Builder&)>& install);
  ~Scope();

  // Makes every service now, so that one with a missing collaborator is found.
  void MakeAll();

  // Ends the scopes below it, then its services.
  void Dispose();

  template <class I>
  std::shared_ptr<I> Get() {
    return Find(typeid(I)).template Shared<I>();
  }
  template <class I>
  std::shared_ptr<I> TryGet() {  // nullptr when none is registered
    return Has(typeid(I)) ? Get<I>() : nullptr;
  }
  template <class I>
  std::vector<std::shared_ptr<I>> GetAll() {
    std::vector<std::shared_ptr<I>> all;
    for (auto& found : FindAll(typeid(I))) all.push_back(found.template Shared<I>());
    return all;
  }
  template <class C>
  Ref<C> GetComponent() {
    return Find(typeid(C)).template Component<C>();
  }

  bool Has(const std::type_info& type) const;
  Instance Find(const std::type_info& type);
  std::vector<Instance> FindAll(const std::type_info& type);

  const std::unique_ptr<ScopeContents> contents;  // for container.cpp

 private:
  explicit Scope(std::shared_ptr<Scope> parent);
};

std::shared_ptr<Scope> Living(const std::weak_ptr<Scope>& scope);  // fails when it has ended

// A service that is looked up when it is used. It keeps nothing alive.
template <class I>
class Lazy {
 public:
  Lazy() : Lazy(Arguments::Innermost().scope.weak_from_this()) {}  // as a member of a service
  explicit Lazy(std::weak_ptr<Scope> scope) : scope(std::move(scope)) {}

  std::shared_ptr<I> Get() const { return Living(scope)->template Get<I>(); }
  std::shared_ptr<I> operator->() const { return Get(); }

 private:
  std::weak_ptr<Scope> scope;
};

namespace Scopes {

// The scope of the whole game: every scene's scope lies below it, and it ends with the game. It is built when it
// is first needed, by the installer that the program has set.
std::shared_ptr<Scope> Root();
bool SetRootInstaller(void (*install)(Builder& builder));

std::vector<std::shared_ptr<Scope>> All();  // that live, parents first

// For the main loop.
void Tick();
void FixedTick();
void LateTick();

}  // namespace Scopes

// --- how constructors are called

template <class I>
std::vector<std::shared_ptr<I>> Arguments::Take(std::vector<std::shared_ptr<I>>*) {
  return scope.GetAll<I>();
}
template <class I>
Lazy<I> Arguments::Take(Lazy<I>*) {
  return Lazy<I>(scope.weak_from_this());
}

template <class T, size_t... Argument>
[[gnu::cold]] Service* Construct(Arguments& arguments, std::index_sequence<Argument...>) requires requires {
  new T((void(Argument), arguments)...);
}
{ return new T((void(Argument), arguments)...); }

template <class T, size_t count = 0>
Service* Construct(Arguments& arguments) {
  static_assert(count < 24, "no constructor takes what a scope can give");
  if constexpr (requires { Construct<T>(arguments, std::make_index_sequence<count>()); })
    return Construct<T>(arguments, std::make_index_sequence<count>());
  else
    return Construct<T, count + 1>(arguments);
}

template <class T>
const ServiceType& ServiceTypeOf() {
  static const ServiceType service{typeid(T), &Construct<T>};
  return service;
}

}  // namespace Engine
