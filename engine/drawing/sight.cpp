#include "engine/drawing/sight.h"

#include <algorithm>

#include "engine/drawing/painters.h"

namespace Engine {

// Later, farther to the front, nearer, further down the hierarchy: that covers the other.
bool Sight::Entry::operator<(const Entry& other) const {
  if (order != other.order) return order < other.order;
  if (z != other.z) return z > other.z;
  return sequence < other.sequence;
}

void Sight::Look(const Camera& camera) {
  layers = camera.layers;
  view = camera.ShakenView();
  sequence = 0;
  open.clear();
  sorted.clear();
  cuts.clear();
  for (SceneObject* object : Scenes::Roots()) Collect(*object);
  everything = Close(0, 0, 0);
}

void Sight::Collect(SceneObject& object) {
  if (!object.IsActive()) return;
  const size_t start = open.size();
  const SortingGroup* group = nullptr;
  CutMask* mask = nullptr;
  bool childrenToo = true;
  for (Component* component : object.Components()) {
    if (!component->enabled) continue;
    if (auto* renderer = As<Renderer>(*component)) {
      if (layers.Has(object.Layer())) CollectRenderer(*renderer);
      childrenToo &= !renderer->DrawsChildren();
    } else if (!group) {
      group = As<SortingGroup>(*component);
    }
    if (!mask) mask = As<CutMask>(*component);
  }
  if (childrenToo)
    for (SceneObject* child : object.Children()) Collect(*child);

  if (open.size() == start) return;
  if (mask) {
    cuts.push_back({mask, Close(start, 0, 0)});
  } else if (group) {
    open.push_back(Close(start, group->order, object.Position().z));
  }
}

void Sight::CollectRenderer(Renderer& renderer) {
  if (renderer.Bounds().Overlaps(view))
    open.push_back({renderer.order, renderer.object->Position().z, sequence++, &renderer});
}

Sight::Entry Sight::Close(size_t start, int order, float z) {
  std::sort(open.begin() + start, open.end());
  const Entry group{order, z, sequence++, nullptr, uint32_t(sorted.size()), uint32_t(open.size() - start)};
  sorted.insert(sorted.end(), open.begin() + start, open.end());
  open.resize(start);
  return group;
}

void Sight::Draw(DrawList& list) {
  Draw(everything, list);
  Painters::Await();
}

void Sight::DrawCut(size_t index, DrawList& list) {
  Draw(cuts[index].graphics, list);
  Painters::Await();
}

void Sight::Draw(const Entry& entry, DrawList& list) {
  if (entry.renderer) {
    list.cut = cuts.empty() ? nullptr : CutOf(*entry.renderer);
    list.Add(*entry.renderer);
    return;
  }
  for (uint32_t i = 0; i < entry.count; ++i) Draw(sorted[entry.first + i], list);
}

const Texture* Sight::CutOf(const Renderer& renderer) const {
  for (const Cut& cut : cuts)
    for (const Ref<Renderer>& target : cut.mask->cuts)
      if (target.GetId() == renderer.GetId()) return cut.mask->picture.get();
  return nullptr;
}

}  // namespace Engine
