#include "engine/drawing/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <mutex>

#include "engine/data/files.h"
#include "engine/drawing/painters.h"

namespace Engine::Font {

static constexpr float EmsPerLine = 0.8f;
static constexpr float BoldEms = 0.04f;      // how much thicker bold letters are
static constexpr float WiderSpaces = 0.07f;  // ems; the font's own are too narrow for outlined words

static void Check(FT_Error error, std::string_view what) {
  if (error) throw std::runtime_error(fmt::format("The font can't be used: {} failed with {}.", what, error));
}

// Each thread has its own: the library lets only one thread read a font at a time.
class Fonts {
 public:
  ~Fonts() { FT_Done_FreeType(library); }

  // Letters that the game's own font lacks, such as Greek and Cyrillic ones, come from a second one.
  static FT_Face With(char32_t letter) {
    static thread_local const Fonts fonts;
    return FT_Get_Char_Index(fonts.own, letter) ? fonts.own : fonts.others;
  }

 private:
  static FT_Library Start() {
    FT_Library library = nullptr;
    Check(FT_Init_FreeType(&library), "starting");
    return library;
  }

  FT_Face Read(const char* name) const {
    const std::string file = Files::Content() / "fonts" / name;
    FT_Face face = nullptr;
    Check(FT_New_Face(library, file.c_str(), 0, &face), "reading " + file);
    return face;
  }

  const FT_Library library = Start();
  const FT_Face own = Read("letters.ttf"), others = Read("other-letters.otf");
};

// A letter's outline, so high that an em has this many pixels.
static FT_GlyphSlot Load(char32_t letter, bool bold, float ems) {
  const FT_Face face = Fonts::With(letter);
  Check(FT_Set_Char_Size(face, 0, FT_F26Dot6(ems * 64), 72, 72), "a size");
  Check(FT_Load_Char(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP), "loading a letter");
  if (bold) FT_Outline_Embolden(&face->glyph->outline, FT_Pos(ems * BoldEms * 64));
  return face->glyph;
}

// All in ems, from its pen position.
struct Measures {
  float advance;
  Box box;  // around what is seen of it; empty: nothing
};

static const Measures& MeasuresOf(char32_t letter, bool bold) {
  static std::unordered_map<char32_t, Measures> plain, thick;
  const auto [entry, isNew] = (bold ? thick : plain).try_emplace(letter);
  if (!isNew) return entry->second;
  constexpr float Ems = 1000, Unit = 64 * Ems;
  const FT_GlyphSlot glyph = Load(letter, bold, Ems);
  FT_BBox box;
  FT_Outline_Get_CBox(&glyph->outline, &box);
  const float wider = (bold ? BoldEms : 0) + (letter == ' ' ? WiderSpaces : 0);
  entry->second = {float(glyph->metrics.horiAdvance) / Unit + wider,
                   {Vec2(box.xMin, box.yMin) / Unit, Vec2(box.xMax, box.yMax) / Unit}};
  return entry->second;
}

float Advance(char32_t letter, bool bold) { return MeasuresOf(letter, bold).advance * EmsPerLine; }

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

// A letter as it is drawn: how much of each pixel it covers, 0..255, the top row first.
struct Cover {
  int left = 0, top = 0, width = 0, height = 0;  // from the pen
  std::vector<uint8_t> pixels;
};

// All pixels that a shape may touch, still clear.
static Cover Around(const Shape& shape) {
  const Box& letter = MeasuresOf(shape.letter, shape.bold).box;
  if (letter.min.x >= letter.max.x) return {};
  const float more = shape.outline > 0 ? shape.outline + 1 : 0.25f;
  const Vec2 pen(shape.shift, 0);
  const Vec2 min = glm::floor(letter.min * shape.ems + pen - more),
             max = glm::ceil(letter.max * shape.ems + pen + more);
  return {int(min.x), int(max.y), int(max.x - min.x), int(max.y - min.y), {}};
}

static Cover Filled(char32_t letter, bool bold, float ems, float shift) {
  const FT_GlyphSlot glyph = Load(letter, bold, ems);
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

// Squared distances along one row or column: each place takes the least that any other one offers it. What one offers
// is a parabola around it, and only those that are lowest somewhere are kept, each with the place where that begins.
static void Spread(float* first, int count, int step) {
  static thread_local std::vector<float> own, begins;
  static thread_local std::vector<int> offers;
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

// Measured by the first thread that needs it.
static std::shared_ptr<const Surroundings> SurroundingsOf(char32_t letter, bool bold, int margin) {
  static std::mutex changing;
  static std::unordered_map<char32_t, std::shared_ptr<const Surroundings>> plain, thick;
  auto& all = bold ? thick : plain;
  {
    const std::lock_guard lock(changing);
    if (const auto known = all.find(letter); known != all.end() && known->second->margin >= margin)
      return known->second;
  }
  auto measured = std::make_shared<const Surroundings>(Surrounded(letter, bold, std::max(margin, 12)));
  const std::lock_guard lock(changing);
  return all[letter] = std::move(measured);
}

static void DrawOutline(const Shape& shape, Cover& cover) {
  const float scale = Surroundings::Ems / shape.ems;
  const auto around = SurroundingsOf(shape.letter, shape.bold, int(std::ceil((shape.outline + 1) * scale)) + 1);
  static thread_local std::vector<Surroundings::Between> columns;
  columns.clear();
  for (int x = 0; x < cover.width; ++x)
    columns.push_back(around->Column((float(cover.left + x) + 0.5f - shape.shift) * scale));
  cover.pixels.reserve(size_t(cover.width) * cover.height);
  for (int y = 0; y < cover.height; ++y) {
    const Surroundings::Between row = around->Row((float(cover.top - y) - 0.5f) * scale);
    const float* upper = &around->distances[size_t(row.before) * around->width];
    const float* lower = upper + around->width;
    for (const auto [before, part] : columns) {
      const float distance = glm::mix(glm::mix(upper[before], upper[before + 1], part),
                                      glm::mix(lower[before], lower[before + 1], part), row.part) /
                             scale;
      cover.pixels.push_back(uint8_t(Clamp01(shape.outline - distance + 0.5f) * 255 + 0.5f));
    }
  }
}

static void DrawFilling(const Shape& shape, Cover& cover) {
  const Cover drawn = Filled(shape.letter, shape.bold, shape.ems, shape.shift);
  const int right = drawn.left - cover.left, down = cover.top - drawn.top;
  cover.pixels.resize(size_t(cover.width) * cover.height);
  const int from = std::max(-right, 0), until = std::min(drawn.width, cover.width - right);
  for (int y = std::max(-down, 0); y < std::min(drawn.height, cover.height - down); ++y)
    std::copy_n(&drawn.pixels[size_t(y) * drawn.width + from], std::max(until - from, 0),
                &cover.pixels[size_t(y + down) * cover.width + right + from]);
}

// --- letters that are seen for the first time

struct Drawn {
  Atlas::Spot spot;
  Box pixels;          // around the pen
  bool blank = false;  // a space
};

struct Wanted {
  Shape shape;
  Cover cover;
  Atlas::Spot spot;

  Painters::Painting Draw() {
    shape.outline > 0 ? DrawOutline(shape, cover) : DrawFilling(shape, cover);
    Atlas::Raster white{cover.width, cover.height, {}};
    white.pixels.reserve(cover.pixels.size());
    for (const uint8_t covered : cover.pixels) white.pixels.push_back(covered * 0x01010101u);
    return {spot, {std::move(white)}};
  }
};
static std::vector<Wanted> wanted;

static Drawn Want(const Shape& shape) {
  const Cover cover = Around(shape);
  if (cover.width == 0) return {.blank = true};
  const Atlas::Spot spot = Atlas::Add(cover.width, cover.height);
  wanted.push_back({shape, cover, spot});
  return {spot, {{cover.left, cover.top - cover.height}, {cover.left + cover.width, cover.top}}};
}

void DrawWanted() {
  if (wanted.empty()) return;
  Painters::Begin([letters = std::exchange(wanted, {})]() mutable {
    std::vector<Painters::Painting> paintings;
    for (Wanted& letter : letters) paintings.push_back(letter.Draw());
    return paintings;
  });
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
  if (!drawn.blank && !Atlas::Touch(drawn.spot)) drawn = Want(shape);
  const float scale = EmsPerLine / ems;
  return {drawn.spot, {drawn.pixels.min * scale, drawn.pixels.max * scale}};
}

}  // namespace Engine::Font
