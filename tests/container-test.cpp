#include "engine/container.h"

#include <gmock/gmock.h>

#include "engine/data/describe.h"
#include "engine/event.h"
#include "engine/scene/scene-scope.h"
#include "tests/errors.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> calls;

struct INamed {
  virtual ~INamed() = default;
  virtual std::string Name() const = 0;
};
struct IColored : virtual INamed {};
struct ILoud : virtual INamed {};

struct Parrot : virtual Service, IColored, ILoud {
  std::string Name() const override { return "parrot"; }
};
struct Carrot : virtual Service, IColored {
  std::string Name() const override { return "carrot"; }
};
struct BigCarrot : Carrot {
  std::string Name() const override { return "big carrot"; }
};

template <class T>
struct IBox {
  virtual ~IBox() = default;
};
template <class T>
struct Crate : virtual Service, IBox<T> {};

std::string NameOfError(const std::function<void()>& code) {
  try {
    code();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "no error";
}

template <class I>
std::vector<std::string> Names(Scope& scope) {
  std::vector<std::string> names;
  for (auto& named : scope.GetAll<I>()) names.push_back(named->Name());
  return names;
}

struct ContainerTest : testing::Test {
  ContainerTest() { calls.clear(); }
  ~ContainerTest() override {
    if (room) room->Dispose();
    if (root) root->Dispose();
    Flows::EndAll();
  }

  std::shared_ptr<Scope> root, room;
};

TEST_F(ContainerTest, FindsServicesByClassAndInterface) {
  root = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Parrot>();
    builder.Register<BigCarrot>();
    builder.Register<Crate<int>>();
  });
  room = Scope::Build(root, [](Builder& builder) {
    builder.Register<Carrot>().As<INamed>();
    builder.Register<Parrot>().AsSelf();
  });
  EXPECT_EQ(root->Get<INamed>()->Name(), "big carrot");  // the last one
  EXPECT_EQ(room->Get<INamed>()->Name(), "carrot");      // the nearest one
  EXPECT_EQ(room->Get<ILoud>(), root->Get<ILoud>());
  EXPECT_NE(room->Get<Parrot>(), root->Get<Parrot>());
  EXPECT_THAT(Names<INamed>(*room), ElementsAre("parrot", "big carrot", "carrot"));
  EXPECT_THAT(Names<IColored>(*room), ElementsAre("parrot", "big carrot"));
  EXPECT_EQ(root->TryGet<Carrot>(), nullptr);  // a base class is no interface
  EXPECT_TRUE(root->TryGet<IBox<int>>());
  EXPECT_FALSE(root->TryGet<IBox<char>>());
}

struct Wishes : Object {
  int lives = 3;
};

struct Needy : virtual Service {
  Needy(std::shared_ptr<INamed> named, const std::shared_ptr<Parrot>& parrot, std::vector<std::shared_ptr<INamed>> all,
        std::vector<std::shared_ptr<IBox<int>>> none, Lazy<Needy> self, std::weak_ptr<Scope> scope, std::string folder,
        const std::string& label, std::shared_ptr<const Wishes> settings, std::vector<int> numbers,
        std::shared_ptr<IBox<char>> box, float weight)
      : self(std::move(self)),
        text(fmt::format("{} {} {} {} {} {} {} {} {} {}", named->Name(), parrot->Name(), all.size(), none.size(),
                         folder, label, settings->lives, numbers.size(), box != nullptr, weight)) {
    EXPECT_FALSE(scope.expired());
  }
  Lazy<Needy> self;
  std::string text;
};

TEST_F(ContainerTest, GivesConstructorsWhatTheyAskFor) {
  root = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Carrot>();
    builder.Register<Parrot>();
    builder.RegisterInstance(std::make_shared<Wishes>());
    builder.RegisterInstance(std::vector<int>{1, 2});
    builder.Register<Needy>().With("saves", 0.5f, "blue", std::make_shared<Crate<char>>());
  });
  auto needy = root->Get<Needy>();
  EXPECT_EQ(needy->text, "parrot parrot 2 0 saves blue 3 2 true 0.5");
  EXPECT_EQ(needy->self.Get(), needy);
  root->Dispose();
  root.reset();
  EXPECT_THAT(NameOfError([&] { needy->self->text.clear(); }), HasSubstr("has ended"));
}

TEST_F(ContainerTest, KeepsOneInstanceForItselfAndTheScopesBelow) {
  root = Scope::Build(nullptr, [](Builder& builder) { builder.Register<Parrot>(); });
  room = Scope::Build(root, [](Builder&) {});
  EXPECT_EQ(room->Get<Parrot>(), root->Get<IColored>());
}

struct Chicken;
struct Egg;
struct Farm : virtual Service {
  Farm(std::shared_ptr<Chicken>) {}
};
struct Chicken : virtual Service {
  Chicken(std::shared_ptr<Egg>) {}
};
struct Egg : virtual Service {
  Egg(std::shared_ptr<Chicken>) {}
};
struct Broken : virtual Service {
  Broken() { throw std::runtime_error("broken"); }
};

TEST_F(ContainerTest, ErrorsNameTheWayToThem) {
  const size_t before = Scopes::All().size();
  root = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Farm>();
    builder.Register<Chicken>();
    builder.Register<Broken>();
  });
  EXPECT_EQ(NameOfError([&] { root->Get<Farm>(); }), "nothing is registered as Egg, which is needed by Farm > Chicken");
  EXPECT_EQ(NameOfError([&] { root->Get<Broken>(); }), "broken");
  room = Scope::Build(root, [](Builder& builder) {
    builder.Register<Farm>();
    builder.Register<Egg>();
    builder.Register<Chicken>();
  });
  EXPECT_EQ(NameOfError([&] { room->Get<Farm>(); }),
            "services need each other in a circle: Farm > Chicken > Egg > Chicken");
  EXPECT_EQ(NameOfError([&] { Scope::Build(root, [](Builder& b) { b.OnBuilt([](Scope& s) { s.Get<Broken>(); }); }); }),
            "broken");
  EXPECT_EQ(Scopes::All().size(), before + 2);
}

TEST_F(ContainerTest, FactoriesRunOnceWhenNeededFirst) {
  int made = 0;
  root = Scope::Build(nullptr, [&](Builder& builder) {
    builder.Register<Parrot>();
    builder.RegisterFactory([&](Scope& scope) -> std::shared_ptr<IColored> {
      ++made;
      return scope.Get<Parrot>();
    });
  });
  EXPECT_EQ(made, 0);
  EXPECT_EQ(root->Get<IColored>(), root->Get<Parrot>());
  EXPECT_EQ(root->Get<INamed>()->Name(), "parrot");
  EXPECT_EQ(made, 1);
}

TEST_F(ContainerTest, ServicesChosenAsData) {
  const ServiceType& type = ServiceTypeOf<Carrot>();
  root = Scope::Build(nullptr, [&](Builder& builder) {
    builder.Register(type);
    builder.Register<Parrot>();
  });
  EXPECT_EQ(root->Find(type.type).As(typeid(INamed)).Shared<INamed>()->Name(), "carrot");
}

struct NamedLamp : Component, INamed {
  std::string Name() const override { return "lamp"; }
};
struct Reader : virtual Service {
  explicit Reader(Ref<INamed> named) : named(named) {}
  Ref<INamed> named;
};

TEST_F(ContainerTest, ComponentsComeAsRefs) {
  auto lamp = std::make_unique<NamedLamp>();
  root = Scope::Build(nullptr, [&](Builder& builder) {
    builder.RegisterInstance(Ref<Component>(lamp.get()));
    builder.Register<Reader>();
  });
  EXPECT_EQ(root->Get<Reader>()->named->Name(), "lamp");
  EXPECT_THAT(NameOfError([&] { root->Get<INamed>(); }), HasSubstr("ask for a Ref"));
  lamp.reset();
  EXPECT_FALSE(root->Get<Reader>()->named);
  EXPECT_THAT(NameOfError([&] { root->GetComponent<NamedLamp>(); }), HasSubstr("NamedLamp"));
}

// --- hooks

struct Worker : virtual Service,
                IInitializable,
                IStartable,
                IPostStartable,
                IFixedTickable,
                ITickable,
                ILateTickable,
                IDisposable {
  explicit Worker(std::string name) : name(std::move(name)) {}
  void Initialize() override { Note("initialize"); }
  void Start() override { Note("start"); }
  void PostStart() override { Note("post-start"); }
  void FixedTick() override { Note("fixed"); }
  void Tick() override {
    Note("tick");
    if (onTick) std::exchange(onTick, nullptr)();
  }
  void LateTick() override { Note("late"); }
  void Dispose() override { Note("dispose"); }
  void Note(std::string_view hook) {
    calls.push_back(fmt::format("{} {}", name, hook));
    if (name == "bad") throw std::runtime_error("bad worker");
  }

  std::string name;
  std::function<void()> onTick;
};

struct Boss : Worker {
  Boss() : Worker("boss") {}
};

std::vector<std::string> Calls() { return std::exchange(calls, {}); }

TEST_F(ContainerTest, CallsHooksInOrderOverAllScopes) {
  auto guest = std::make_shared<Worker>("guest");
  root = Scope::Build(nullptr, [&](Builder& builder) {
    builder.Register<Worker>().With("bad");
    builder.Register<Boss>();
    builder.RegisterFactory([](Scope& scope) -> std::shared_ptr<ITickable> { return scope.Get<Boss>(); });
    builder.RegisterInstance(guest).As<ITickable>();
    builder.Register<Worker>().With("hidden").AsSelf();
    builder.OnBuilt([](Scope&) { calls.push_back("built"); });
  });
  EXPECT_THAT(Calls(), ElementsAre("built", "bad initialize", "boss initialize"));
  room = Scope::Build(root, [&](Builder& builder) { builder.Register<Worker>().With("room"); });
  EXPECT_THAT(Calls(), ElementsAre("room initialize"));

  Scopes::FixedTick();
  EXPECT_THAT(Calls(), ElementsAre("bad start", "boss start", "room start", "bad post-start", "boss post-start",
                                   "room post-start", "bad fixed", "boss fixed", "room fixed"));
  Scopes::Tick();
  Scopes::LateTick();
  EXPECT_THAT(Calls(),
              ElementsAre("bad tick", "boss tick", "guest tick", "room tick", "bad late", "boss late", "room late"));
  root->Dispose();
  EXPECT_THAT(Calls(), ElementsAre("room dispose", "bad dispose", "boss dispose"));
  Scopes::Tick();
  EXPECT_THAT(Calls(), ElementsAre());
  EXPECT_EQ(TakeErrors(), 7);
}

struct Pupil final : Worker {
  Pupil() : Worker("pupil") {}
};
struct Teacher final : virtual Service, IStartable {
  void Start() override { calls.push_back("teacher start"); }
  Needs<Pupil> pupil;
};

TEST_F(ContainerTest, WhoeverIsNeededHearsOfEverythingOrFails) {
  root = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Pupil>().WhenNeeded();
    builder.Register<Boss>().WhenNeeded();
    builder.Register<Teacher>();
  });
  EXPECT_THAT(Calls(), ElementsAre("pupil initialize")) << "only one who starts later needs him";
  EXPECT_THROW(root->Get<Boss>(), std::logic_error) << "it is too late for its hooks";
}

struct IListener {
  virtual ~IListener() = default;
};
template <int number>
struct Hearer final : virtual Service, IListener {};

TEST_F(ContainerTest, ListenersNeedAnOrder) {
  root = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Hearer<1>>();
    builder.Register<Hearer<2>>().InNoOrder();
  });
  EXPECT_EQ(root->GetAll<IListener>().size(), 2u);
  room = Scope::Build(root, [](Builder& builder) {
    builder.Register<Hearer<3>>().InNoOrder();
    builder.Register<Hearer<4>>().InNoOrder();
  });
  EXPECT_THROW(room->GetAll<IListener>(), std::logic_error);
}

TEST_F(ContainerTest, ScopesComeAndGoInsideATick) {
  auto addWorkers = [](Builder& builder) {
    builder.Register<Worker>().With("first");
    builder.Register<Boss>();
  };
  root = Scope::Build(nullptr, addWorkers);
  std::weak_ptr<Worker> first = std::dynamic_pointer_cast<Worker>(root->GetAll<ITickable>()[0]);
  first.lock()->onTick = [&] {
    room = Scope::Build(nullptr, addWorkers);
    root->Dispose();
    root.reset();
    EXPECT_FALSE(first.expired());  // it is in the middle of its tick
  };
  Scopes::Tick();
  calls.clear();
  Flows::Sweep();
  EXPECT_TRUE(first.expired());
  Scopes::LateTick();
  EXPECT_THAT(Calls(), ElementsAre());  // not started yet
  Scopes::Tick();
  EXPECT_THAT(Calls(), ElementsAre("first start", "boss start", "first post-start", "boss post-start", "first tick",
                                   "boss tick"));
}

class Room : public SceneScope {
 public:
  void Configure(Builder& builder) override { builder.Register<Boss>(); }
  DESCRIBE(Room, (SceneScope))
};
REGISTER(Room)

TEST_F(ContainerTest, ASceneScopeEndsWithItsObject) {
  auto& room = CreateObject("Room").Add<Room>();
  Scope& scope = room.Build(nullptr, [](Builder& builder) { builder.Register<Worker>().With("extra"); });
  EXPECT_EQ(scope.Get<Worker>()->name, "extra");
  Destroy(*room.object);
  Scenes::EndFrame();
  EXPECT_THAT(Calls(), ElementsAre("boss initialize", "extra initialize", "boss dispose", "extra dispose"));
  EXPECT_THAT(Scopes::All(), testing::IsEmpty());
}

// --- what outlives a scope

Event<> bell;

struct Helper : virtual Service {
  int rings = 0;
};
struct Loader : virtual Service {
  explicit Loader(std::shared_ptr<Helper> helper) : helper(std::move(helper)) {
    bell.Add(*this, [this] { ++this->helper->rings; });
  }
  Task<int> ReplaceScene(Task<> loaded) {
    co_await loaded;
    co_return helper->rings;
  }
  std::shared_ptr<Helper> helper;
};

TEST_F(ContainerTest, AFlowOutlivesItsScopeButSubscriptionsDoNot) {
  root = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Loader>();
    builder.Register<Helper>();
  });
  Source<> loaded;
  std::weak_ptr<Helper> helper = root->Get<Helper>();
  auto rings = root->Get<Loader>()->ReplaceScene(loaded);
  bell.Raise();
  root->Dispose();
  root.reset();
  bell.Raise();
  Flows::Sweep();
  EXPECT_FALSE(helper.expired());
  loaded.Complete();
  EXPECT_EQ(rings.Result(), 1);
  Flows::Sweep();
  EXPECT_TRUE(helper.expired());
}

}  // namespace
