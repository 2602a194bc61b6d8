#include "engine/drawing/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/data/files.h"
#include "engine/drawing/atlas.h"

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

// A letter as it is drawn: how much of each pixel it covers, 0..255, the top row first.
struct Cover {
  int left = 0, top = 0, width = 0, height = 0;  // from the pen
  std::vector<uint8_t> pixels;
};

static Cover Filled(char32_t letter, bool bold, float ems, float shift) {
  const FT_Face face = FaceWith(letter);
  Check(FT_Set_Char_Size(face, 0, FT_F26Dot6(ems * 64), 72, 72), "a size");
  Check(FT_Load_Char(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP), "loading a letter");
  const FT_GlyphSlot glyph = face->glyph;
  if (bold) FT_Outline_Embolden(&glyph->outline, FT_Pos(ems * BoldEms * 64));
  FT_Outline_Translate(&glyph->outline, FT_Pos(shift * 64), 0);
  Check(FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL), "drawing a letter");
  const FT_Bitmap& bitmap = glyph->bitmap;
  Cover cover{glyph->bitmap_left, glyph->bitmap_top, int(bitmap.width), int(bitmap.rows), {}};
  for (int y = 0; y < cover.height; ++y)
    cover.pixels.insert(cover.pixels.end(), bitmap.buffer + y * bitmap.pitch,
                        bitmap.buffer + y * bitmap.pitch + cover.width);
  return cover;
}

// --- outlines: every size and width of them comes from one drawing that knows how far all around lies from the letter

struct Surroundings {
  static constexpr float Ems = 48;  // pixels
  int left = 0, top = 0, width = 0, height = 0, margin = -1;
  std::vector<float> distances;  // in pixels, the top row first

  // The pixel before a place, and how far the place lies on the way from its middle to that of the next one.
  struct Between {
    int before;
    float part;
    Between(float place, int pixels) {
      const float held = std::clamp(place - 0.5f, 0.0f, float(pixels) - 1.001f);
      before = int(held);
      part = held - float(before);
    }
  };
  Between Column(float x) const { return {x - float(left), width}; }
  Between Row(float y) const { return {float(top) - y, height}; }
};

// Squared distances along one row or column: each place takes the least that any other one offers it.
static void Spread(float* first, int count, int step) {
  static std::vector<float> own, begins;
  static std::vector<int> offers;
  own.resize(count);
  begins.resize(count);
  offers.resize(count);
  for (int i = 0; i < count; ++i) own[i] = first[i * step];
  int last = -1;
  for (int i = 0; i < count; ++i) {
    float begin = -INFINITY;
    for (; last >= 0; --last) {
      const int other = offers[last];
      begin = (own[i] - own[other] + float(i * i - other * other)) / float(2 * (i - other));
      if (begin > begins[last]) break;
      begin = -INFINITY;
    }
    offers[++last] = i;
    begins[last] = begin;
  }
  for (int i = 0, offer = 0; i < count; ++i) {
    while (offer < last && begins[offer + 1] < float(i)) ++offer;
    const int other = offers[offer];
    first[i * step] = own[other] + float((i - other) * (i - other));
  }
}

static Surroundings Surrounded(char32_t letter, bool bold, int margin) {
  constexpr float Far = 1e9f;
  const Cover cover = Filled(letter, bold, Surroundings::Ems, 0);
  Surroundings around{
      cover.left - margin, cover.top + margin, cover.width + 2 * margin, cover.height + 2 * margin, margin, {}};
  around.distances.assign(size_t(around.width) * around.height, Far);
  for (int y = 0; y < cover.height; ++y)
    for (int x = 0; x < cover.width; ++x)
      if (const uint8_t covered = cover.pixels[size_t(y) * cover.width + x]) {
        const float distance = std::max(0.5f - float(covered) / 255, 0.0f);
        around.distances[size_t(y + margin) * around.width + x + margin] = distance * distance;
      }
  for (int x = 0; x < around.width; ++x) Spread(&around.distances[x], around.height, around.width);
  for (int y = 0; y < around.height; ++y) Spread(&around.distances[size_t(y) * around.width], around.width, 1);
  for (float& distance : around.distances) distance = std::sqrt(distance);
  return around;
}

static Cover Outlined(const Shape& shape) {
  static std::unordered_map<char32_t, Surroundings> plain, thick;
  Surroundings& around = (shape.bold ? thick : plain)[shape.letter];
  const float scale = Surroundings::Ems / shape.ems;
  const int margin = int(std::ceil((shape.outline + 1) * scale)) + 1;
  if (around.margin < margin) around = Surrounded(shape.letter, shape.bold, std::max(margin, 12));
  if (around.width == 2 * around.margin) return {};  // a space

  const float spare = float(around.margin - margin);  // of the margin, which was made for thicker ones
  Cover cover;
  cover.left = int(std::floor((float(around.left) + spare) / scale + shape.shift));
  cover.top = int(std::ceil((float(around.top) - spare) / scale));
  cover.width = int(std::ceil((float(around.left + around.width) - spare) / scale + shape.shift)) - cover.left;
  cover.height = cover.top - int(std::floor((float(around.top - around.height) + spare) / scale));
  cover.pixels.reserve(size_t(cover.width) * cover.height);
  static std::vector<Surroundings::Between> columns;
  columns.clear();
  for (int x = 0; x < cover.width; ++x)
    columns.push_back(around.Column((float(cover.left + x) + 0.5f - shape.shift) * scale));
  for (int y = 0; y < cover.height; ++y) {
    const Surroundings::Between row = around.Row((float(cover.top - y) - 0.5f) * scale);
    const float* upper = &around.distances[size_t(row.before) * around.width];
    const float* lower = upper + around.width;
    for (const auto [before, part] : columns) {
      const float distance = glm::mix(glm::mix(upper[before], upper[before + 1], part),
                                      glm::mix(lower[before], lower[before + 1], part), row.part) /
                             scale;
      cover.pixels.push_back(uint8_t(Clamp01(shape.outline - distance + 0.5f) * 255 + 0.5f));
    }
  }
  return cover;
}

static Drawn Draw(const Shape& shape) {
  const Cover cover = shape.outline > 0 ? Outlined(shape) : Filled(shape.letter, shape.bold, shape.ems, shape.shift);
  if (cover.pixels.empty()) return {.blank = true};
  static Atlas::Raster white;
  white.width = cover.width;
  white.height = cover.height;
  white.pixels.clear();
  for (const uint8_t covered : cover.pixels) white.pixels.push_back(covered * 0x01010101u);
  const Atlas::Spot spot = Atlas::Add(cover.width, cover.height);
  Atlas::Fill(spot, {&white, 1});
  return {spot, {{cover.left, cover.top - cover.height}, {cover.left + cover.width, cover.top}}};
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
