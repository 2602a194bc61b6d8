// What a camera sees, in the order in which it is drawn.
#pragma once

#include "engine/drawing/draw-list.h"

namespace Engine {

class Sight {
 public:
  void Look(const Camera& camera);
  void Draw(DrawList& list);

  // Graphics below a cut mask don't show themselves.
  size_t CutCount() const { return cuts.size(); }
  CutMask& GetCut(size_t index) { return *cuts[index].mask; }
  void DrawCut(size_t index, DrawList& list);

 private:
  // A renderer, or a sorting group: a stretch of the sorted entries.
  struct Entry {
    int order = 0;
    float z = 0;
    uint32_t sequence = 0;
    Renderer* renderer = nullptr;
    uint32_t first = 0, count = 0;

    bool operator<(const Entry& other) const;
  };
  struct Cut {
    CutMask* mask;
    Entry graphics;
  };

  void Collect(SceneObject& object);
  void CollectRenderer(Renderer& renderer);
  Entry Close(size_t start, int order, float z);
  void Draw(const Entry& entry, DrawList& list);
  const Texture* CutOf(const Renderer& renderer) const;

  LayerMask layers = AllLayers;
  Box view;
  uint32_t sequence = 0;
  std::vector<Entry> open;  // of groups whose objects are still being visited
  std::vector<Entry> sorted;
  std::vector<Cut> cuts;
  Entry everything;
};

}  // namespace Engine
