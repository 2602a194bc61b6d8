// The triangles of one camera's picture, in the order in which they cover each other.
//
// Renderers add to it in their object's own space. Neighbours with the same texture, material and clip become one call
// to the graphics card, and nothing is allocated once the list has been as long before.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/render.h"

namespace Engine {

// Where the pixels of a sprite lie for now. Ask again in every Draw: they move when they are shown larger.
struct Picture {
  const Texture* texture = nullptr;  // none: plain white
  Box area{{0, 0}, {1, 1}};          // in the texture, 0..1 from the lower left
  Vec2 margin{0, 0};                 // clear pixels around the area, as a part of its size: they smooth a quad's edges
};

struct Corner {
  Vec2 point;
  Vec2 texturePoint{0, 0};  // 0..1 of the picture
  Color color;
};

class DrawList {
 public:
  // --- set from the renderer before its Draw, which may change them for what it adds next
  Placement place;                     // from the space of what is added to the world; {} adds in the world
  Color color;                         // multiplies everything: the renderer's colour and the opacity of its groups
  const Material* material = nullptr;  // none: plain
  Box clip = Everywhere;               // in the world; nothing shows outside

  // --- what renderers add

  // A sprite over a box, whatever its pivot. Sliced keeps its border's size, tiled repeats it at its own size.
  void AddSprite(const Sprite& sprite, Box box, DrawMode mode = DrawMode::Simple);
  // The square from -0.5 to 0.5 after a placement: a particle, a dot.
  void AddQuad(const Picture& picture, const Placement& square, Color color = {});
  // A part of a picture (0..1) over a box.
  void AddBox(const Picture& picture, Box part, Box box, Color color = {});
  void AddTriangles(const Picture& picture, std::span<const Corner> corners, std::span<const uint32_t> indices);
  // A band along a line with smooth edges and joints, half of it on each side.
  void AddLine(std::span<const Vec2> points, float width, bool closed, Color color = {});

  // The pixels of a sprite, sharp when the whole of it is shown at this size (in the space of what is added).
  Picture PictureOf(const Sprite& sprite, Vec2 shownSize);
  float Pixel() const;  // the size of a pixel, in the space of what is added

  // --- for whoever turns it into a picture

  struct Vertex {
    Vec2 point;         // in the world
    Vec2 texturePoint;  // in the whole texture
    Vec2 local;         // as it was added: effects draw their patterns by it
    uint32_t color;     // red first, multiplied by its alpha
  };
  struct Batch {
    const Texture* texture;
    const Material* material;
    Box clip;
    uint32_t firstIndex, indexCount;
  };

  void Clear(float worldPerPixel);
  std::span<const Vertex> Vertices() const { return vertices; }
  std::span<const uint32_t> Indices() const { return indices; }
  std::span<const Batch> Batches() const { return batches; }

 private:
  // Room for a piece with one state; the returned vertices are filled by the caller.
  Vertex* Add(const Texture* texture, size_t vertexCount, std::span<const uint32_t> pieceIndices);

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Batch> batches;
  float worldPerPixel = 0.01f;
};

}  // namespace Engine
