#include "engine/container.h"

#include <cxxabi.h>

#include <algorithm>
#include <deque>
#include <typeindex>
#include <unordered_map>
#include <utility>

#include "engine/data/types.h"
#include "engine/lists.h"
#include "engine/log.h"

namespace Engine {

static Arguments* innermost = nullptr;  // of the service that is being made just now

// In the order of building; nullptr where one has ended. Never destroyed, because a static scope may end later.
static auto& scopes = *new std::vector<Scope*>;
// Those of them that have started and are called in every frame: few have anything to do then.
static auto& busy = *new std::vector<Scope*>;
static bool scopesChanged = false;  // one came or went

static int registrationCount = 0;

struct ScopeContents {
  struct Made {
    int number;  // of its registration
    Service* service;
  };

  std::shared_ptr<Scope> parent;
  std::deque<Registration> registrations;
  std::unordered_map<std::type_index, std::vector<const Registration*>> byType;
  std::vector<std::function<void(Scope&)>> onBuilt;
  std::unordered_map<const Registration*, Instance> instances;
  std::vector<Made> made;  // those of them that this scope disposes
  std::vector<IStartable*> startables;
  std::vector<IPostStartable*> postStartables;
  std::vector<ITickable*> tickables;
  std::vector<IFixedTickable*> fixedTickables;
  std::vector<ILateTickable*> lateTickables;
  enum { Building, Built, Starting, Started } stage = Building;
  bool disposed = false;

  // The service that an instance is, unless other code disposes it.
  static std::shared_ptr<Service> TakeOver(const Instance& instance);
  void Keep(const Registration& registration, const Instance& instance);
  void DisposeServices();
};

// --- classes and their parts

// An interface is a base class that is neither a service nor any other kind of object.
static bool IsInterface(const std::type_info& type) {
  return type != typeid(std::enable_shared_from_this<Service>) && !DerivesFrom(type, typeid(Owner)) &&
         !DerivesFrom(type, typeid(Object));
}

static void AddInterfaces(const std::type_info& type, std::vector<const std::type_info*>& all) {
  for (auto* base : BasesOf(type)) {
    if (IsInterface(*base) && !IsIn(base, all)) all.push_back(base);
    AddInterfaces(*base, all);
  }
}

static const std::vector<const std::type_info*>& ClassAndInterfaces(const std::type_info& type) {
  static std::unordered_map<std::type_index, std::vector<const std::type_info*>> known;
  auto& all = known[type];
  if (all.empty()) {
    all.push_back(&type);
    AddInterfaces(type, all);
  }
  return all;
}

Instance Instance::As(const std::type_info& wanted) const {
  if (IsComponent() && !Refs::Readable(component)) Refs::FailGone(component, *type);
  if (*type == wanted) return *this;
  // What a cast does, for classes that are known only now.
  void* part = object.get();
  auto* base = dynamic_cast<const abi::__class_type_info*>(&wanted);
  if (!part || !base || !type->__do_upcast(base, &part)) return {};
  Instance found = *this;
  found.type = &wanted;
  found.object = std::shared_ptr<void>(object, part);
  return found;
}

void Instance::CheckComponent(bool expected) const {
  if (IsComponent() == expected) return;
  throw std::logic_error(SimpleNameOf(*type) + (expected ? " is no component: ask for a shared pointer, not for a Ref"
                                                         : " is a component: ask for a Ref, not for a shared pointer"));
}

// --- making services

static std::string PathOf(const Arguments* service) {
  auto name = SimpleNameOf(service->registration.type);
  return service->outer ? PathOf(service->outer) + " > " + name : name;
}

Arguments::Arguments(const Registration& registration)
    : scope(registration.scope), registration(registration), outer(innermost) {
  for (auto* other = outer; other; other = other->outer)
    if (&other->registration == &registration)
      throw std::logic_error(
          fmt::format("services need each other in a circle: {} > {}", PathOf(outer), SimpleNameOf(registration.type)));
  innermost = this;
}

Arguments::~Arguments() { innermost = outer; }

Arguments& Arguments::Innermost() {
  if (!innermost) throw std::logic_error("only a scope gives a service what it needs");
  return *innermost;
}

Instance Arguments::Find(const std::type_info& type) {
  for (size_t i = 0; i < registration.given.size(); ++i) {
    if (taken & (uint64_t(1) << i)) continue;
    if (auto fitting = registration.given[i].As(type)) {
      taken |= uint64_t(1) << i;
      return fitting;
    }
  }
  return scope.Find(type);
}

std::weak_ptr<Scope> Arguments::Take(std::weak_ptr<Scope>*) { return scope.weak_from_this(); }

static bool HasHooks(const Registration& registration) {
  static const std::type_info* const hooks[] = {&typeid(IInitializable), &typeid(IStartable),
                                                &typeid(IPostStartable), &typeid(ITickable),
                                                &typeid(IFixedTickable), &typeid(ILateTickable)};
  return std::ranges::any_of(registration.foundBy, [](auto* type) {
    return std::ranges::any_of(hooks, [&](auto* hook) { return *hook == *type; });
  });
}

static Instance Provide(const Registration& registration) {
  ScopeContents& contents = *registration.scope.contents;
  if (auto known = contents.instances.find(&registration); known != contents.instances.end()) return known->second;
  if (contents.disposed) throw std::logic_error("the scope of " + SimpleNameOf(registration.type) + " has ended");
  if (registration.whenNeeded && contents.stage != ScopeContents::Building && HasHooks(registration))
    throw std::logic_error(SimpleNameOf(registration.type) +
                           " would never hear anything: nobody needed it when its scope was built");

  Arguments arguments(registration);
  Instance instance = registration.make(arguments);
  if (!instance) throw std::logic_error("the factory of " + SimpleNameOf(registration.type) + " gave nothing");
  contents.Keep(registration, instance);
  return instance;
}

static Instance ProvideAs(const std::type_info& type, const Registration& registration) {
  if (auto part = Provide(registration).As(type)) return part;
  throw std::logic_error(fmt::format("{} is registered as {}, but isn't exactly one (interfaces extend virtually)",
                                     SimpleNameOf(registration.type), SimpleNameOf(type)));
}

std::shared_ptr<Service> ScopeContents::TakeOver(const Instance& instance) {
  auto part = instance.As(typeid(Service));
  if (!part) return nullptr;
  auto service = part.Shared<Service>();
  return std::exchange(service->hasScope, true) ? nullptr : service;
}

void ScopeContents::Keep(const Registration& registration, const Instance& instance) {
  instances.emplace(&registration, instance);
  if (auto service = TakeOver(instance)) made.push_back({registration.number, service.get()});
}

// --- configuring

Registration& Registration::AsSelf() {
  foundBy = {&type};
  return *this;
}

Registration& Registration::WhenNeeded() {
  whenNeeded = true;
  return *this;
}

Registration& Registration::InNoOrder() {
  inNoOrder = true;
  return *this;
}

Registration& Registration::DrivenElsewhere() {
  drivenElsewhere = true;
  return *this;
}

Registration& Builder::Add(const std::type_info& type, std::function<Instance(Arguments&)> make) {
  return scope.contents->registrations.emplace_back(
      Registration{type, std::move(make), scope, registrationCount++, ClassAndInterfaces(type), {}});
}

Registration& Builder::Register(const ServiceType& service) {
  return Add(service.type, [&service](Arguments& arguments) {
    return Instance(std::shared_ptr<Service>(service.construct(arguments)));
  });
}

Registration& Builder::RegisterInstance(Instance instance) {
  if (!instance) throw std::invalid_argument("there is no " + SimpleNameOf(instance.Type()) + " to register");
  ScopeContents::TakeOver(instance);  // from now on no scope does
  return Add(instance.Type(), [instance](Arguments&) { return instance; });
}

Registration& Builder::RegisterFactory(const std::type_info& type, std::function<Instance(Scope&)> make) {
  return Add(type, [make = std::move(make)](Arguments& arguments) { return make(arguments.scope); });
}

void Builder::OnBuilt(std::function<void(Scope&)> callback) { scope.contents->onBuilt.push_back(std::move(callback)); }

// --- the life of a scope

Scope::Scope(std::shared_ptr<Scope> parent) : contents(new ScopeContents{.parent = std::move(parent)}) {
  scopes.push_back(this);
  scopesChanged = true;
}

Scope::~Scope() { Dispose(); }

// The services of a scope that have a hook, each once.
template <class Hook>
static std::vector<Hook*> FindEntryPoints(Scope& scope) {
  std::vector<Hook*> found;
  auto own = scope.contents->byType.find(typeid(Hook));
  if (own == scope.contents->byType.end()) return found;
  for (auto* registration : own->second) {
    if (registration->drivenElsewhere) continue;
    if (registration->whenNeeded && !scope.contents->instances.contains(registration)) continue;
    auto* service = ProvideAs(typeid(Hook), *registration).template Shared<Hook>().get();
    if (!IsIn(service, found)) found.push_back(service);
  }
  return found;
}

// Makes every service with a hook. Making one also makes what it needs, and that may have hooks, too.
static void MakeThoseWithHooks(Scope& scope) {
  size_t made;
  do {
    made = scope.contents->instances.size();
    FindEntryPoints<IInitializable>(scope);
    FindEntryPoints<ITickable>(scope);
    FindEntryPoints<IStartable>(scope);
    FindEntryPoints<IPostStartable>(scope);
    FindEntryPoints<IFixedTickable>(scope);
    FindEntryPoints<ILateTickable>(scope);
  } while (made != scope.contents->instances.size());
}

template <class Hook>
static void Call(Hook& service, void (Hook::*hook)(), std::string_view name) {
  try {
    (service.*hook)();
  } catch (...) {
    Log::Caught(fmt::format("{}.{}", SimpleNameOf(typeid(service)), name));
  }
}

template <class Hook>
static void CallAll(const Scope& scope, const std::vector<Hook*>& services, void (Hook::*hook)(),
                    std::string_view name) {
  for (Hook* service : services)
    if (!scope.contents->disposed) Call(*service, hook, name);
}

std::shared_ptr<Scope> Scope::Build(std::shared_ptr<Scope> parent, const std::function<void(Builder&)>& install) {
  std::shared_ptr<Scope> scope(new Scope(std::move(parent)));
  Builder builder(*scope);
  install(builder);
  ScopeContents& contents = *scope->contents;
  for (auto& registration : contents.registrations)
    for (auto* type : registration.foundBy) contents.byType[*type].push_back(&registration);

  for (auto& callback : contents.onBuilt) callback(*scope);

  MakeThoseWithHooks(*scope);
  contents.stage = ScopeContents::Built;
  auto initializables = FindEntryPoints<IInitializable>(*scope);
  contents.startables = FindEntryPoints<IStartable>(*scope);
  contents.postStartables = FindEntryPoints<IPostStartable>(*scope);
  contents.tickables = FindEntryPoints<ITickable>(*scope);
  contents.fixedTickables = FindEntryPoints<IFixedTickable>(*scope);
  contents.lateTickables = FindEntryPoints<ILateTickable>(*scope);
  CallAll(*scope, initializables, &IInitializable::Initialize, "Initialize");
  return scope;
}

void Scope::MakeAll() {
  for (const auto& registration : contents->registrations) Provide(registration);
}

void Scope::Dispose() {
  if (std::exchange(contents->disposed, true)) return;
  for (size_t i = scopes.size(); i-- > 0;)
    if (scopes[i] && scopes[i]->contents->parent.get() == this) scopes[i]->Dispose();
  contents->DisposeServices();
  for (auto* list : {&scopes, &busy}) std::ranges::replace(*list, this, static_cast<Scope*>(nullptr));
  scopesChanged = true;
}

void ScopeContents::DisposeServices() {
  std::ranges::stable_sort(made, [](auto& a, auto& b) { return a.number < b.number; });
  for (auto& one : made) {
    if (auto* disposable = dynamic_cast<IDisposable*>(one.service)) Call(*disposable, &IDisposable::Dispose, "Dispose");
    one.service->EndOwned();
  }
  // Not freed yet: one of them may be in the middle of a call.
  Flows::FreeInSweep(std::make_shared<decltype(instances)>(std::exchange(instances, {})));
}

std::shared_ptr<Scope> Living(const std::weak_ptr<Scope>& scope) {
  if (auto living = scope.lock()) return living;
  throw std::logic_error("the scope of this service has ended");
}

// --- finding

bool Scope::Has(const std::type_info& type) const {
  return contents->byType.contains(type) || (contents->parent && contents->parent->Has(type));
}

Instance Scope::Find(const std::type_info& type) {
  for (Scope* scope = this; scope; scope = scope->contents->parent.get()) {
    auto known = scope->contents->byType.find(type);
    if (known != scope->contents->byType.end()) return ProvideAs(type, *known->second.back());
  }
  throw std::logic_error(fmt::format("nothing is registered as {}{}", SimpleNameOf(type),
                                     innermost ? ", which is needed by " + PathOf(innermost) : ""));
}

static void CheckOrder(const std::type_info& type, const std::vector<const Registration*>& registrations) {
  const Registration* first = nullptr;
  for (auto* registration : registrations) {
    if (!registration->inNoOrder) continue;
    if (first)
      throw std::logic_error(fmt::format("{} and {} are both {}, and it is written nowhere which of them comes first",
                                         SimpleNameOf(first->type), SimpleNameOf(registration->type),
                                         SimpleNameOf(type)));
    first = registration;
  }
}

static void AddAll(const std::type_info& type, const Scope& from, std::vector<Instance>& all) {
  if (from.contents->parent) AddAll(type, *from.contents->parent, all);
  auto known = from.contents->byType.find(type);
  if (known == from.contents->byType.end()) return;
  CheckOrder(type, known->second);
  for (auto* registration : known->second) all.push_back(ProvideAs(type, *registration));
}

std::vector<Instance> Scope::FindAll(const std::type_info& type) {
  std::vector<Instance> all;
  AddAll(type, *this, all);
  return all;
}

// --- the main loop

namespace Scopes {

static void (*installRoot)(Builder& builder) = nullptr;

bool SetRootInstaller(void (*install)(Builder& builder)) {
  installRoot = install;
  return true;
}

std::shared_ptr<Scope> Root() {
  static auto& root = *new std::shared_ptr<Scope>();
  if (!root || root->contents->disposed) root = Scope::Build(nullptr, installRoot);
  return root;
}

std::vector<std::shared_ptr<Scope>> All() {
  std::vector<std::shared_ptr<Scope>> all;
  for (auto* scope : scopes)
    if (scope) all.push_back(scope->shared_from_this());
  return all;
}

// Those that are built meanwhile wait for the next round, and none is freed while it is in use here.
template <class Condition, class Step>
static void Each(Condition condition, Step step) {
  for (size_t i = 0, count = scopes.size(); i < count; ++i)
    if (scopes[i] && condition(*scopes[i]->contents)) step(*scopes[i]->shared_from_this());
}

static bool IsBusy(const Scope* scope) {
  const ScopeContents& contents = *scope->contents;
  return !contents.tickables.empty() || !contents.fixedTickables.empty() || !contents.lateTickables.empty();
}

static void StartNew() {
  if (!std::exchange(scopesChanged, false)) return;
  std::erase(scopes, nullptr);
  Each([](const ScopeContents& scope) { return scope.stage == ScopeContents::Built; },
       [](Scope& scope) {
         scope.contents->stage = ScopeContents::Starting;
         CallAll(scope, scope.contents->startables, &IStartable::Start, "Start");
       });
  Each([](const ScopeContents& scope) { return scope.stage == ScopeContents::Starting; },
       [](Scope& scope) {
         scope.contents->stage = ScopeContents::Started;
         CallAll(scope, scope.contents->postStartables, &IPostStartable::PostStart, "PostStart");
       });
  busy.clear();
  for (Scope* scope : scopes)
    if (scope && scope->contents->stage == ScopeContents::Started && IsBusy(scope)) busy.push_back(scope);
}

template <class Hook>
static void CallStarted(std::vector<Hook*> ScopeContents::*services, void (Hook::*hook)(), std::string_view name) {
  for (size_t i = 0; i < busy.size(); ++i)
    if (busy[i]) CallAll(*busy[i]->shared_from_this(), (*busy[i]->contents).*services, hook, name);
}

void Tick() {
  StartNew();
  CallStarted(&ScopeContents::tickables, &ITickable::Tick, "Tick");
}

void FixedTick() {
  StartNew();
  CallStarted(&ScopeContents::fixedTickables, &IFixedTickable::FixedTick, "FixedTick");
}

void LateTick() { CallStarted(&ScopeContents::lateTickables, &ILateTickable::LateTick, "LateTick"); }

}  // namespace Scopes
}  // namespace Engine
