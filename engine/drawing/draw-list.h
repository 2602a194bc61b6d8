// The triangles of one camera's picture, in the order in which they cover each other.
//
// Renderers add to it in their object's own space. Neighbours with the same texture, material and clip become one call
// to the graphics card, and nothing is allocated once the list has been as long before.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/render.h"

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

struct LinePoint {
  Vec2 point;
  float width;
  Color color;
};

class DrawList {
 public:
  static constexpr Vec2 NoTexture{-1e5f};

  // Draws a renderer: at its place, in its colour and material. What it throws is logged.
  void Add(Renderer& renderer, float opacity = 1);

  // --- set from the renderer before its Draw, which may change them for what it adds next
  Placement place;                     // from the space of what is added to the world; {} adds in the world
  Color color;                         // multiplies everything: the renderer's colour with its opacity
  const Material* material = nullptr;  // none: plain
  Box clip = Everywhere;               // in the world; nothing shows outside. Code that changes it puts it back
  float restScale = 0;                 // of the canvas that is drawn, whose screens grow up to it; 0: in the room
  const Texture* cut = nullptr;        // as large as the view: nothing is seen below what it shows
  Color fog{0, 0, 0, 0};               // between it and the viewer; its alpha is how much that covers
  void ResetLook();                    // for what no renderer adds: plain, in the world, with nothing over it

  // --- what renderers add; all edges are smooth

  // A sprite over a box, whatever its pivot. Sliced keeps its border's size, tiled repeats it at its own size. Only the
  // given part of the box is shown, as of a bar that isn't full.
  void AddSprite(const Sprite& sprite, Box box, DrawMode mode = DrawMode::Simple, Box shown = Everywhere);
  // A part of a picture (0..1) over a box.
  void AddBox(const Picture& picture, Box part, Box box, Color color = {});
  // The square from -0.5 to 0.5 after a placement: a particle, a dot.
  void AddQuad(const Picture& picture, const Placement& square, Color color = {});
  // A band along a line, half of it on each side, with round joints and ends.
  void AddLine(std::span<const LinePoint> points, bool closed = false);
  void AddLine(std::span<const Vec2> points, float width, Color color, bool closed = false);
  // As they are: draw a line along their outline to make it smooth.
  void AddTriangles(const Picture& picture, std::span<const Corner> corners, std::span<const uint32_t> indices);

  // The pixels of a sprite, sharp when the whole of it is shown at this size (in the space of what is added).
  Picture PictureOf(const Sprite& sprite, Vec2 shownSize);
  // The same without end: texture points count in whole sprites, and may lie anywhere.
  Picture PatternOf(const Sprite& sprite);
  // For a renderer that costs much to add and seldom changes, such as a text:
  //   if (list.Repeat(copy)) return;  // it is seen exactly as it was
  //   ...                             // add everything anew
  //   list.Remember(copy);
  struct Copy;
  bool Repeat(Copy& copy);
  void Remember(Copy& copy) const;

  float Growth() const;            // how many times as large it will be once its screen has come in
  float Pixel() const;             // the size of a pixel, in the space of what is added; endless in a flat one
  Vec2 OnPixel(Vec2 point) const;  // moved to the nearest corner of a pixel, unless the space is turned

  // --- for the renderer, which turns it into a picture

  struct Vertex {
    Vec2 point;         // in the world
    Vec2 texturePoint;  // in the whole texture, or NoTexture
    Vec2 local;         // as it was added: effects draw their patterns by it
    uint32_t color;     // red first, multiplied by its alpha
  };
  struct Batch {
    const Texture* texture;
    const Material* material;
    Box clip;
    const Texture* cut;
    Color fog;
    uint32_t firstIndex, indexCount;
    bool isPlain;  // without any texture
  };

  void Clear(Vec2 lowerLeft, float worldPerPixel);
  std::span<const Vertex> Vertices() const { return vertices.View(); }
  std::span<const uint32_t> Indices() const { return indices.View(); }
  std::span<const Batch> Batches() const { return batches; }

 private:
  // Room for vertices with the present state, to be filled by the caller. Indices count from the first of them.
  // Small plain ones go together with others that have a texture.
  std::span<Vertex> Add(const Texture* texture, size_t vertexCount, std::span<const uint32_t> pieceIndices,
                        bool isPlain = false);
  void AddSliced(const Sprite& sprite, Box box, Box left);
  void AddPatch(const Picture& picture, Box part, const Placement& patch, Color color);
  void AddPieces(const Picture& picture, Box part, const Placement& patch, Box shown, uint32_t color);
  Vertex MakeVertex(Vec2 point, Vec2 texturePoint, uint32_t color) const {
    return {place.Point(point), texturePoint, point, color};
  }
  uint32_t Packed(Color color) const;
  class Band;

  // Keeps its memory, and never fills it with zeros first.
  template <class T>
  class Pile {
   public:
    std::span<const T> View() const { return std::span(all).first(count); }
    void Clear() { count = 0; }
    std::span<T> Add(size_t more) {
      if (count + more > all.size()) all.resize(std::max(2 * all.size(), count + more));
      return std::span(all).subspan(std::exchange(count, count + more), more);
    }

   private:
    std::vector<T> all;
    size_t count = 0;
  };

  Pile<Vertex> vertices;
  Pile<uint32_t> indices;
  std::vector<Batch> batches;
  Vec2 lowerLeft{0};
  float worldPerPixel = 0.01f;
};

struct DrawList::Copy {
  // How it was seen.
  Placement place;
  Color color;
  Vec2 lowerLeft{0};
  float worldPerPixel = 0;

  size_t firstVertex = 0, firstIndex = 0;  // in the list that it was added to
  bool isWhole = false;                    // it went into one batch
  const Texture* texture = nullptr;
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
};

size_t TextureBytes();                 // that all textures take on the graphics card
void AddDebugDrawing(DrawList& list);  // lines and colliders that developers asked for

}  // namespace Engine
