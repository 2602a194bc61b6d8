// Everything that is seen: cameras, and components that draw themselves into a list of triangles.
//
// Within a camera things are drawn by sorting order, then from far to near (greater z first), then in hierarchy order.
// Neighbours with the same texture and material go to the graphics card in one call.
//
// The other headers here follow a frame on its way. sight.h finds and sorts what a camera sees, and each renderer adds
// its triangles to the list of draw-list.h. Pictures and letters that are seen for the first time are drawn meanwhile
// (painters.h) into textures that they share (atlas.h). Then graphics.cpp hands the list to the graphics card, with the
// shaders of effects.h. On computers without one it draws only what has changed (changes.h),
// and large pictures in pieces (atlas.cpp).
#pragma once

#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/curve.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace Engine {

class DrawList;
struct Trimmings;

// A picture on the graphics card: loaded, or drawn into by a camera.
class Texture : public Asset {
 public:
  struct Piece {
    Box area;                       // 0..1 from the lower left
    std::optional<uint32_t> color;  // as pixels have it; none: several
  };

  const int width, height;
  std::vector<Piece> pieces;  // all that isn't clear of a large picture, without a graphics card; none: draw it whole

  Texture(int width, int height, bool shrinks = false);  // shrinks: it stays clean when it is shown much smaller
  ~Texture() override;
  static std::shared_ptr<Texture> Target(int width, int height);  // for a camera to draw into
  uint32_t Handle() const;                                        // for the graphics card; taken when first asked for

 private:
  const bool shrinks;
  mutable uint32_t handle = 0;
};

// A picture with its size in the world, from an SVG or PNG file. Its pixels are made when and as large as it is shown.
//
// 100 pixels of a file are one unit, and the pivot is the middle; an SVG file's first tag may tell otherwise:
//   <svg width="240" height="80" data-pixels-per-unit="1" data-pivot="0.5 0" data-border="30 30 30 30" ...>
// with the border in pixels: left, bottom, right, top. data-over="button-rim" names a picture beside it that images
// draw over it, in its own colours whatever theirs is.
class Sprite : public Asset {
 public:
  std::string name;
  Vec2 size{1, 1};               // world units; canvas units in the user interface
  Vec2 pivot{0.5f, 0.5f};        // 0..1 from the lower left
  Vec4 border{0};                // left, bottom, right, top that stay unstretched when sliced, in its units
  std::shared_ptr<Sprite> over;  // outline, light and shade that take no colour; none: that is all

  static std::shared_ptr<Sprite> FromFile(const std::string& file);
  Box Area() const { return {-pivot * size, (Vec2(1) - pivot) * size}; }  // where it lies around its pivot

 private:
  friend class DrawList;
  struct Pixels;
  std::shared_ptr<Pixels> pixels;
};

BOOST_DEFINE_ENUM_CLASS(MaterialEffect, Plain, Greyscale, Silhouette, Glow, Damage, Ripple, Shockwave, Cover,
                        Saturation, Sky, Lit, ShockwaveLight)

// How a surface looks beyond its texture: an effect (effects.cpp shows them) and its numbers by name ("_DamageValue").
class Material : public Asset {
 public:
  MaterialEffect effect = MaterialEffect::Plain;
  std::map<std::string, float, std::less<>> floats;
  std::map<std::string, Color, std::less<>> colors;
  std::map<std::string, std::vector<Vec4>, std::less<>> vectors;
  DESCRIBE(Material, (), effect, floats, colors, vectors)

  float GetFloat(std::string_view name) const;
  void SetFloat(std::string_view name, float value);
  Color GetColor(std::string_view name) const;
  void SetColor(std::string_view name, Color value);
  void SetVectors(std::string_view name, std::span<const Vec4> values);
  bool operator==(const Material& other) const;  // whether both look the same
  bool ShowsNothing() const;                     // like damage before the first blow
};

class Camera : public Component {
 public:
  float halfHeight = 5;  // world units from the middle to the upper edge
  float aspect = 0;      // width by height; 0: that of what it draws into
  LayerMask layers = AllLayers;
  Color background{0, 0, 0, 1};
  bool clears = true;               // fills with the background first
  std::shared_ptr<Material> sky;    // over the background; none: it stays plain
  int order = 0;                    // later ones draw over earlier ones
  std::shared_ptr<Texture> target;  // none: the window
  Ref<SceneObject> shaker;          // its place shakes the picture, and nothing else
  DESCRIBE(Camera, (Component), halfHeight, aspect, layers, background, clears, sky, order, shaker)

  float Aspect() const;
  Box View() const;                           // what it sees, in the world
  Box ShakenView() const;                     // what is drawn of it
  Vec2 ViewportToWorld(Vec2 viewport) const;  // 0..1 from the lower left
  Vec2 WorldToViewport(Vec2 world) const;
  Vec2 ScreenToWorld(Vec2 pixels) const;  // window pixels from the upper left
  Vec2 WorldToScreen(Vec2 world) const;

  static Ref<Camera> Main();  // the one on an object named "MainCamera"
};

// The base of what can be seen.
class Renderer : public Component {
 public:
  int order = 0;                       // within its sorting group; greater is nearer
  Color color;                         // multiplies what it shows
  std::shared_ptr<Material> material;  // shared; none: plain
  Material& OwnMaterial();             // a copy of its own, made when first asked for
  virtual Box LocalBounds() const = 0;
  Box Bounds() const;                                   // in the world
  virtual void Draw(DrawList& list) = 0;                // called by DrawList::Add
  virtual bool DrawsChildren() const { return false; }  // a canvas: it adds all renderers below it by itself
  DESCRIBE(Renderer, (Component), order, color, material)

 private:
  std::shared_ptr<Material> own;
};

// Everything below it is sorted as one thing.
class SortingGroup : public Component {
 public:
  int order = 0;
  DESCRIBE(SortingGroup, (Component), order)
};

BOOST_DEFINE_ENUM_CLASS(DrawMode, Simple, Sliced, Tiled)

class SpriteRenderer : public Renderer {
 public:
  std::shared_ptr<Sprite> sprite;
  DrawMode mode = DrawMode::Simple;
  Vec2 size{1, 1};  // when sliced or tiled
  bool flipX = false, flipY = false;
  Box LocalBounds() const override;
  void Draw(DrawList& list) override;
  DESCRIBE(SpriteRenderer, (Renderer), sprite, mode, size, flipX, flipY)
};

// The outline of a thing: a block, a splinter, a hill. Shared, and compared by identity.
class Mesh : public Asset {
 public:
  Paths paths;  // outlines within others are holes
  DESCRIBE(Mesh, (), paths)

  std::span<const Vec2> Points() const;         // of all paths
  std::span<const uint32_t> Triangles() const;  // that fill them, counted in Points

 private:
  friend class ShapeRenderer;
  struct Filling;
  const Filling& Filled() const;
  mutable std::shared_ptr<Filling> filling;  // of the paths as they were when it was last needed
  Paths grown;                               // as ShapeRenderer has it
};

// What a thing is made of, to the eye: earth under grass, planks, ice.
class Surface : public Asset {
 public:
  Color fill;
  std::shared_ptr<Sprite> pattern;  // repeated over the fill
  Color edge{0, 0, 0, 1};
  float edgeWidth = 0.1f;
  Color top{1, 1, 1, 0};  // a band inside, along edges that face up: grass, snow, light
  float topWidth = 0;
  Color topEdge{0, 0, 0, 0};  // of the band's lower side
  bool round = false;         // outlines bend smoothly, a few hundredths beside their points' straight connections
  // Scattered by chance, but always the same at a place: tufts that hang from the band by their pivot, and what lies
  // buried inside.
  std::vector<std::shared_ptr<Sprite>> fringe, buried;
  DESCRIBE(Surface, (), fill, pattern, edge, edgeWidth, top, topWidth, topEdge, round, fringe, buried)
};

// A filled outline: terrain that is cut, blocks, their fragments.
class ShapeRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;        // none: it has paths of its own
  Paths paths;                       // as a mesh has them
  std::shared_ptr<Surface> surface;  // none: plain white
  float edge = 1;                    // by that of the surface: small things look better with a thinner one
  Paths grown;                       // the paths before anything was cut out: no grass grows along cuts
  Box LocalBounds() const override;
  void Draw(DrawList& list) override;
  DESCRIBE(ShapeRenderer, (Renderer), mesh, paths, surface, edge, grown)

 private:
  const Mesh& Shape() const;
  const Trimmings& Trimmed() const;
  mutable Mesh own;
  mutable Paths angular;                         // its paths before they were rounded
  mutable std::shared_ptr<Trimmings> trimmings;  // of the shape and surface as they were when it was last needed
};

class LineRenderer : public Renderer {
 public:
  std::vector<Vec2> points;
  bool worldSpace = false;
  float width = 0.1f;
  Curve widthOverLength = Curve::Constant(1);
  Gradient colors;
  std::shared_ptr<Sprite> dot;  // repeated along the line, as high as it is wide, instead of a band
  float dotSpacing = 0.5f;
  std::shared_ptr<Sprite> texture;  // lies along the band
  float textureScale = 1;           // how long one of its pictures is
  bool tileUV = true;               // false: a single picture, from end to end
  Box LocalBounds() const override;
  void Draw(DrawList& list) override;
  DESCRIBE(LineRenderer, (Renderer), points, worldSpace, width, widthOverLength, colors, dot, dotSpacing, texture,
           textureScale, tileUV)

 private:
  void AddBand(DrawList& list) const;
  void AddDots(DrawList& list) const;
  void AddTexture(DrawList& list) const;
};

class TrailRenderer : public Renderer {
 public:
  float seconds = 0.5f, width = 0.2f;
  Curve widthOverLength = Curve::Linear(1, 0);
  Gradient colors;
  bool emitting = true;
  void Clear();
  void OnEnabled() override;
  void LateUpdate() override;
  Box LocalBounds() const override;
  void Draw(DrawList& list) override;
  DESCRIBE(TrailRenderer, (Renderer), seconds, width, widthOverLength, colors, emitting)

 private:
  struct Mark {
    Vec2 point;
    float time;
  };
  std::vector<Mark> marks;  // the newest last
};

BOOST_DEFINE_ENUM_CLASS(Align, Left, Center, Right)

// Text in the world or on a canvas, with tags that may nest: <color=#RRGGBB>, <size=50>, <b>, <link=id>, each ended by
// </color> and so on. Anything else in brackets is shown as it is.
class Text : public Renderer {
 public:
  std::string text;
  float size = 1;               // height of a line, in its object's units
  Align align = Align::Center;  // of lines: within the box, or around its object
  Box box;                      // wraps into it and stands in its middle; empty: free. A Rect on its object sets it
  bool fit = false;             // shrinks until it fits the box
  Color outline{0, 0, 0, 0};
  float outlineWidth = 0;
  Vec2 TextSize() const;                 // what it takes
  float ShownSize() const;               // of its lines, after shrinking
  std::string LinkAt(Vec2 local) const;  // id of the link under a point; empty: none
  Box LocalBounds() const override;
  void Draw(DrawList& list) override;
  DESCRIBE(Text, (Renderer), text, size, align, box, fit, outline, outlineWidth)

 private:
  struct Layout;
  const Layout& LaidOut() const;
  void DrawLetters(DrawList& list) const;
  mutable std::shared_ptr<Layout> layout;  // of the fields as they were when it was last needed
};

// Graphics below this object cut holes into everything of the renderers named here.
class CutMask : public Component {
 public:
  std::vector<Ref<Renderer>> cuts;
  std::shared_ptr<Texture> picture;  // of the graphics, as large as the view; made in every frame
  DESCRIBE(CutMask, (Component), cuts)
};

namespace Graphics {

void DrawFrame();                                          // all cameras, into the window; for the main loop
void SavePicture(const std::string& file);                 // a PNG of what was drawn last, as the player sees it
void SetScreenEffect(std::shared_ptr<Material> material);  // over the whole frame ("_Saturation"); none: off
int DrawCalls();                                           // of the last frame

// For developers: shown above everything the main camera sees.
void DebugLine(Vec2 from, Vec2 to, Color color, float seconds = 0);  // 0: in this frame
void ShowColliders(bool on);
bool ShowsColliders();

}  // namespace Graphics
}  // namespace Engine
