#include "engine/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/atlas.h"
#include "engine/files.h"

namespace Engine::Font {

static constexpr float EmsPerLine = 0.8f;
static constexpr float BoldEms = 0.04f;      // how much thicker bold letters are
static constexpr float WiderSpaces = 0.07f;  // ems; the font's own are too narrow for outlined words

static void Check(FT_Error error, std::string_view what) {
  if (error) throw std::runtime_error(fmt::format("The font can't be used: {} failed with {}.", what, error));
}

struct Face {
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  FT_Stroker stroker = nullptr;

  Face() {
    const std::string file = Files::Content() / "fonts/letters.otf";
    Check(FT_Init_FreeType(&library), "starting");
    Check(FT_New_Face(library, file.c_str(), 0, &face), "reading " + file);
    Check(FT_Stroker_New(library, &stroker), "outlines");
  }
  ~Face() {
    FT_Stroker_Done(stroker);
    FT_Done_FreeType(library);
  }
};

static Face& TheFace() {
  static Face face;
  return face;
}

float Advance(char32_t letter, bool bold) {
  static std::unordered_map<char32_t, float> advances;
  const auto [entry, isNew] = advances.try_emplace(letter);
  if (isNew) {
    const FT_Face face = TheFace().face;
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
           size_t(shape.outline * 4) * 127 + size_t(shape.shift * 4 + 4);
  }
};

struct Drawn {
  Atlas::Spot spot;
  Box pixels;          // around the pen
  bool blank = false;  // a space
};

static FT_Glyph Outline(const Shape& shape) {
  Face& face = TheFace();
  Check(FT_Set_Char_Size(face.face, 0, FT_F26Dot6(shape.ems * 64), 72, 72), "a size");
  Check(FT_Load_Char(face.face, shape.letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP), "loading a letter");
  if (shape.bold) FT_Outline_Embolden(&face.face->glyph->outline, FT_Pos(shape.ems * BoldEms * 64));
  FT_Outline_Translate(&face.face->glyph->outline, FT_Pos(shape.shift * 64), 0);
  FT_Glyph glyph = nullptr;
  Check(FT_Get_Glyph(face.face->glyph, &glyph), "a letter's shape");
  if (shape.outline > 0) {
    FT_Stroker_Set(face.stroker, FT_Fixed(shape.outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    Check(FT_Glyph_StrokeBorder(&glyph, face.stroker, false, true), "an outline");
  }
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
  return {drawn.spot.picture, {drawn.pixels.min * scale, drawn.pixels.max * scale}};
}

}  // namespace Engine::Font
