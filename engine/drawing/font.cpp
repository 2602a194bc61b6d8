#include "engine/drawing/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H

#include "engine/data/files.h"
#include "engine/drawing/atlas.h"
#include "engine/geometry.h"

namespace Engine::Font {

static constexpr float EmsPerLine = 0.8f;
static constexpr float BoldEms = 0.04f;      // how much thicker bold letters are
static constexpr float WiderSpaces = 0.07f;  // ems; the font's own are too narrow for outlined words

static void Check(FT_Error error, std::string_view what) {
  if (error) throw std::runtime_error(fmt::format("The font can't be used: {} failed with {}.", what, error));
}

static FT_Library Library() {
  struct Started {
    FT_Library library = nullptr;
    Started() { Check(FT_Init_FreeType(&library), "starting"); }
    ~Started() { FT_Done_FreeType(library); }
  };
  static const Started started;
  return started.library;
}

static FT_Face Read(const char* name) {
  const std::string file = Files::Content() / "fonts" / name;
  FT_Face face = nullptr;
  Check(FT_New_Face(Library(), file.c_str(), 0, &face), "reading " + file);
  return face;
}

// Letters that the game's own font lacks, such as Greek and Cyrillic ones, come from a second one.
static FT_Face FaceWith(char32_t letter) {
  static const FT_Face own = Read("letters.ttf"), others = Read("other-letters.otf");
  return FT_Get_Char_Index(own, letter) ? own : others;
}

float Advance(char32_t letter, bool bold) {
  static std::unordered_map<char32_t, float> advances;
  const auto [entry, isNew] = advances.try_emplace(letter);
  if (isNew) {
    const FT_Face face = FaceWith(letter);
    Check(FT_Load_Char(face, letter, FT_LOAD_NO_SCALE), "measuring a letter");
    entry->second =
        float(face->glyph->metrics.horiAdvance) / float(face->units_per_EM) + (letter == ' ' ? WiderSpaces : 0);
  }
  return (entry->second + (bold ? BoldEms : 0)) * EmsPerLine;
}

// --- pixels

struct Shape {
  uint32_t letter;
  bool bold;
  float ems;      // pixels
  float outline;  // pixels
  float shift;    // pixels
  bool operator==(const Shape&) const = default;
};

struct ShapeHash {
  size_t operator()(const Shape& shape) const {
    return (size_t(shape.letter) * 2 + shape.bold) * 1000003 + size_t(shape.ems * 64) * 8191 +
           size_t(shape.outline * 4) * 127 + size_t(int(shape.shift * 4));  // which may be negative
  }
};

struct Drawn {
  Atlas::Spot spot;
  Box pixels;          // around the pen
  bool blank = false;  // a space
};

// The library's curves as points close together, in pixels.
static Paths Flattened(const FT_Outline& outline) {
  struct Pen {
    Paths paths;
    static Vec2 Point(const FT_Vector* at) { return Vec2(at->x, at->y) / 64.0f; }
    static Path& Last(void* pen) { return static_cast<Pen*>(pen)->paths.back(); }

    static int Move(const FT_Vector* to, void* pen) {
      static_cast<Pen*>(pen)->paths.push_back({Point(to)});
      return 0;
    }
    static int Line(const FT_Vector* to, void* pen) {
      Last(pen).push_back(Point(to));
      return 0;
    }
    static int Bend(const FT_Vector* over, const FT_Vector* to, void* pen) {
      const Vec2 from = Last(pen).back(), end = Point(to), thirds = Point(over) * 2.0f / 3.0f;
      return Curve(from / 3.0f + thirds, end / 3.0f + thirds, end, pen);
    }
    static int Swing(const FT_Vector* over, const FT_Vector* under, const FT_Vector* to, void* pen) {
      return Curve(Point(over), Point(under), Point(to), pen);
    }
    static int Curve(Vec2 b, Vec2 c, Vec2 d, void* pen) {
      const Vec2 a = Last(pen).back();
      for (float t = 0.125f; t <= 1; t += 0.125f) {
        const Vec2 middle = glm::mix(b, c, t), first = glm::mix(a, b, t), last = glm::mix(c, d, t);
        Last(pen).push_back(glm::mix(glm::mix(first, middle, t), glm::mix(middle, last, t), t));
      }
      return 0;
    }
  } pen;
  const FT_Outline_Funcs ways{Pen::Move, Pen::Line, Pen::Bend, Pen::Swing, 0, 0};
  Check(FT_Outline_Decompose(const_cast<FT_Outline*>(&outline), &ways, &pen), "reading a letter's shape");
  return std::move(pen.paths);
}

// The library has an outliner of its own, but that one turns small holes inside out instead of closing them.
static void Grow(FT_Outline& outline, float pixels) {
  const Paths paths = Grown(Flattened(outline), pixels);
  size_t points = 0, contours = 0;
  for (const Path& path : paths) points += path.size();
  FT_Outline_Done(Library(), &outline);
  Check(FT_Outline_New(Library(), FT_UInt(points), int(paths.size()), &outline), "an outline");
  points = 0;
  for (const Path& path : paths) {
    for (const Vec2 point : path) {
      outline.tags[points] = FT_CURVE_TAG_ON;
      outline.points[points++] = {std::lround(point.x * 64), std::lround(point.y * 64)};
    }
    outline.contours[contours++] = short(points - 1);
  }
}

static FT_Glyph Outline(const Shape& shape) {
  const FT_Face face = FaceWith(shape.letter);
  Check(FT_Set_Char_Size(face, 0, FT_F26Dot6(shape.ems * 64), 72, 72), "a size");
  Check(FT_Load_Char(face, shape.letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP), "loading a letter");
  if (shape.bold) FT_Outline_Embolden(&face->glyph->outline, FT_Pos(shape.ems * BoldEms * 64));
  FT_Outline_Translate(&face->glyph->outline, FT_Pos(shape.shift * 64), 0);
  FT_Glyph glyph = nullptr;
  Check(FT_Get_Glyph(face->glyph, &glyph), "a letter's shape");
  if (shape.outline > 0) Grow(reinterpret_cast<FT_OutlineGlyph>(glyph)->outline, shape.outline);
  return glyph;
}

static Drawn Draw(const Shape& shape) {
  FT_Glyph glyph = Outline(shape);
  Check(FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true), "drawing a letter");
  const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
  const int width = int(drawn->bitmap.width), height = int(drawn->bitmap.rows);
  Drawn result;
  result.blank = width == 0 || height == 0;
  if (!result.blank) {
    static std::vector<uint32_t> pixels;
    pixels.resize(size_t(width) * height);
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        pixels[size_t(y) * width + x] = drawn->bitmap.buffer[y * drawn->bitmap.pitch + x] * 0x01010101u;
    result.spot = Atlas::Add(width, height, reinterpret_cast<const uint8_t*>(pixels.data()));
    result.pixels = {{drawn->left, drawn->top - height}, {drawn->left + width, drawn->top}};
  }
  FT_Done_Glyph(glyph);
  return result;
}

// A size is met within one percent, so that growing letters need few versions of themselves.
static float NearbySize(float pixels) {
  return std::exp2(std::round(std::log2(std::clamp(pixels, 4.0f, 400.0f)) * 32) / 32);
}

Glyph Find(char32_t letter, bool bold, float pixelsPerLine, float outline, float shift) {
  static std::unordered_map<Shape, Drawn, ShapeHash> all;
  const float ems = NearbySize(pixelsPerLine * EmsPerLine);
  const auto quarters = [](float pixels) { return std::round(pixels * 4) / 4; };
  const Shape shape{letter, bold, ems, quarters(outline * pixelsPerLine), quarters(shift)};
  Drawn& drawn = all[shape];
  if (!drawn.blank && !Atlas::Touch(drawn.spot)) drawn = Draw(shape);
  const float scale = EmsPerLine / ems;
  return {drawn.spot, {drawn.pixels.min * scale, drawn.pixels.max * scale}};
}

}  // namespace Engine::Font
