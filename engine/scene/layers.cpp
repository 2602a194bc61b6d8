/*
 * Reads layers.json once, at first use, into a table of names and of which layers meet, and
 * answers all questions from it. A layer's number is its place among the names and also its bit in
 * a LayerMask. Describe lets authored data give a mask as a list of names.
 */
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace Engine {
namespace {

struct Table {
  std::vector<std::string> names;
  std::array<uint32_t, 32> meets;

  Table() {
    meets.fill(AllLayers.bits);
    const std::filesystem::path file = Files::Content() / "layers.json";
    const Json layers = Json::ParseAuthored(Files::Read(file).value_or("{}"), "content/layers.json");
    // All names are gathered before any list is read, so a layer may name one that comes after it.
    for (const auto& [name, passed] : layers.AsObject()) names.push_back(name);
    if (names.size() > meets.size()) layers.Fail("there can't be more than 32 layers");
    int layer = 0;
    for (const auto& [name, passed] : layers.AsObject()) {
      for (const Json& other : passed.AsList()) {
        const int found = Find(other.AsText());
        if (found < 0) other.Fail(fmt::format("there is no layer \"{}\"", other.AsText()));
        // Cleared both ways, so a pair needs listing only once: if layer 2 lists layer 5, bit 5
        // leaves meets[2] and bit 2 leaves meets[5].
        meets[layer] &= ~(1u << found);
        meets[found] &= ~(1u << layer);
      }
      ++layer;
    }
  }

  int Find(std::string_view name) const {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : int(found - names.begin());
  }
};

const Table& Authored() {
  static const Table table;
  return table;
}

}  // namespace

int Layers::Find(std::string_view name) {
  const int layer = Authored().Find(name);
  if (layer < 0) throw std::invalid_argument(fmt::format("There is no layer \"{}\".", name));
  return layer;
}

const std::string& Layers::Name(int layer) { return Authored().names.at(layer); }

LayerMask Layers::Mask(std::initializer_list<std::string_view> names) {
  LayerMask mask;
  for (std::string_view name : names) mask = mask | LayerMask::Of(Find(name));
  return mask;
}

std::vector<std::string> Layers::Names(LayerMask mask) {
  std::vector<std::string> names;
  // Bits beyond the named layers are skipped, so AllLayers with three layers gives three names.
  for (int layer = 0; layer < int(Authored().names.size()); ++layer)
    if (mask.Has(layer)) names.push_back(Name(layer));
  return names;
}

void Describe(Type& type, LayerMask*) {
  type.kind = Kind::Names;
  type.toNames = [](const void* mask) { return Layers::Names(*static_cast<const LayerMask*>(mask)); };
  type.addName = [](void* value, std::string_view name) {
    LayerMask& mask = *static_cast<LayerMask*>(value);
    mask = mask | LayerMask::Of(Layers::Find(name));
  };
}

LayerMask Layers::MetBy(int layer) { return {Authored().meets[layer]}; }

}  // namespace Engine
