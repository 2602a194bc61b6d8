#include "engine/scene/scene.h"

#include <benchmark/benchmark.h>

#include "engine/data/describe.h"

namespace Engine {
namespace {

class Look : public Component {
 public:
  std::string label = "a label";
  std::shared_ptr<Asset> picture;
  Color color;
  Vec2 size{1, 1};
  int order = 0;
  DESCRIBE(Look, (Component), label, picture, color, size, order)
};
REGISTER(Look)

class Joints : public Component {
 public:
  Ref<Look> own, neighbour;
  std::vector<Ref<SceneObject>> parts;
  std::vector<Vec2> outline{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  DESCRIBE(Joints, (Component), own, neighbour, parts, outline)
};
REGISTER(Joints)

class Rare : public Component {
 public:
  DESCRIBE(Rare, (Component))
};
REGISTER(Rare)

// 30 objects in three levels, each with a look; the limbs refer to what is around them.
SceneObject& MakeFigure() {
  SceneObject& figure = CreateTemplate("Figure");
  figure.Add<Look>();
  CreateObject("Head", &figure).Add<Look>();
  for (int i = 0; i < 4; ++i) {
    SceneObject& limb = CreateObject("Limb", &figure);
    limb.Add<Look>();
    auto& joints = limb.Add<Joints>();
    joints.own = limb.Get<Look>();
    joints.neighbour = figure.Get<Look>();
    for (int part = 0; part < 6; ++part) joints.parts.push_back(CreateObject("Part", &limb).Add<Look>().object);
  }
  return figure;
}

void CloneAFigureOf30Objects(benchmark::State& state) {
  const SceneObject& figure = MakeFigure();
  for (auto _ : state) {
    SceneObject& copy = Clone(figure);
    state.PauseTiming();
    Destroy(copy);
    Scenes::EndFrame();
    state.ResumeTiming();
  }
}
BENCHMARK(CloneAFigureOf30Objects)->Unit(benchmark::kMicrosecond);

void FillScene(int objects) {
  const SceneObject& figure = MakeFigure();
  for (int i = 0; i < objects / 30; ++i) Clone(figure, Vec3(i, 0, 0), 0);
  CreateObject("last").Add<Rare>();
}

void FindOneAmong1000Objects(benchmark::State& state) {
  FillScene(1000);
  for (auto _ : state) benchmark::DoNotOptimize(Find<Rare>());
  Scenes::Close();
}
BENCHMARK(FindOneAmong1000Objects);

void FindAllOf130Among1000Objects(benchmark::State& state) {
  FillScene(1000);
  for (auto _ : state) benchmark::DoNotOptimize(FindAll<Joints>());
  Scenes::Close();
}
BENCHMARK(FindAllOf130Among1000Objects);

void PlaceAndDraw2000MovedObjects(benchmark::State& state) {
  FillScene(2000);
  std::vector<Ref<Look>> looks = FindAll<Look>();
  float x = 0;
  for (auto _ : state) {
    x += 1;
    for (SceneObject* root : Scenes::Roots()) root->SetPosition({x, 0});
    for (auto& look : looks) benchmark::DoNotOptimize(look->object->Drawn());
  }
  Scenes::Close();
}
BENCHMARK(PlaceAndDraw2000MovedObjects)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
