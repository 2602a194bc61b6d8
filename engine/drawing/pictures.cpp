// From the files of sprites to pixels on the graphics card, at the size in which they are shown.
#include <SDL_image.h>

#include <charconv>
#include <filesystem>
#include <numeric>

#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/drawing/painters.h"
#include "engine/drawing/picture-cache.h"
#include "engine/lists.h"

namespace Engine {

using Atlas::Raster;

static constexpr float PixelsPerUnit = 100;  // unless the file tells otherwise

struct Sprite::Pixels {
  struct Size {
    float scale;  // pixels for each authored one
    Atlas::Spot spot;
  };

  std::string file, content;
  bool vector = false;
  Vec2 natural{0};       // pixels as authored
  float largest = 1000;  // as many pixels are enough at any size
  std::vector<Size> sizes;
  Atlas::Spot pattern;  // by itself, to be repeated without end

  float ReadSvg(Sprite& sprite);  // both give how many pixels of the file are one unit
  float ReadPng();
  void Draw(const Atlas::Spot& spot, Vec2 size, bool isPattern) const;
  Picture Add(float scale);
  void AddPattern(float width);
};

// --- files

static std::string_view Attribute(std::string_view tag, std::string_view name) {
  const std::string start = fmt::format(" {}=\"", name);
  const size_t from = tag.find(start);
  if (from == tag.npos) return {};
  tag.remove_prefix(from + start.size());
  return tag.substr(0, tag.find('"'));
}

// The first tag of an SVG file, which tells how large the sprite is and more.
struct FirstTag {
  const std::string& file;
  std::string_view tag;

  FirstTag(std::string_view svg, const std::string& file) : file(file) {
    const size_t from = svg.find("<svg");
    if (from != svg.npos) tag = svg.substr(from, svg.find('>', from) - from);
  }

  bool Has(std::string_view name) const { return !Attribute(tag, name).empty(); }
  float Number(std::string_view name) const { return Numbers(name, 1)[0]; }
  float Number(std::string_view name, float otherwise) const { return Has(name) ? Number(name) : otherwise; }

  std::vector<float> Numbers(std::string_view name, size_t count) const {
    const std::string_view text = Attribute(tag, name);
    std::vector<float> numbers;
    const char *at = text.data(), *end = at + text.size();
    while (at != end) {
      float number = 0;
      const auto [next, error] = std::from_chars(at, end, number);
      if (error != std::errc()) break;
      numbers.push_back(number);
      for (at = next; at != end && (*at == ' ' || *at == ','); ++at) continue;
    }
    if (at != end || numbers.size() != count)
      throw std::runtime_error(fmt::format("{}: {}=\"{}\" should be {} numbers.", file, name, text, count));
    return numbers;
  }
};

// The library draws what it understands of a file and leaves out the rest without telling anybody. So each tag must be
// one that it draws, and the file must be whole.
static void CheckTags(std::string_view svg, const std::string& file) {
  static constexpr std::string_view drawn[] = {
      "svg",   "g",        "defs",    "path", "rect", "circle",   "ellipse",        "line",
      "title", "polyline", "polygon", "stop", "desc", "metadata", "linearGradient", "radialGradient"};
  std::vector<std::string_view> open;
  size_t at = 0;
  const auto fail = [&](const std::string& problem) {
    const std::string_view before = svg.substr(0, at);
    throw std::runtime_error(fmt::format("{}:{}: {}", file, std::ranges::count(before, '\n') + 1, problem));
  };
  while ((at = svg.find('<', at)) != svg.npos) {
    const bool comment = svg.substr(at).starts_with("<!--");
    const size_t end = svg.find(comment ? "-->" : ">", at);
    if (end == svg.npos) fail("the file is cut off here.");
    const std::string_view tag = svg.substr(at + 1, end - at - 1);
    const std::string_view name = tag.substr(0, tag.find_first_of(" \t\r\n/", 1));
    if (name.starts_with('/')) {
      if (open.empty() || open.back() != name.substr(1)) fail(fmt::format("<{}> ends nothing.", name));
      open.pop_back();
    } else if (!name.starts_with('!') && !name.starts_with('?')) {
      if (!IsIn(name, drawn) || (name == "svg") != open.empty()) fail(fmt::format("<{}> isn't drawn here.", name));
      if (!tag.ends_with('/')) open.push_back(name);
    }
    at = end;
  }
  if (!open.empty()) fail(fmt::format("<{}> has no end.", open.back()));
}

static SDL_Surface* Decoded(const std::string& content, const std::string& file, int width, int height) {
  SDL_RWops* stream = SDL_RWFromConstMem(content.data(), int(content.size()));
  SDL_Surface* read = width > 0 ? IMG_LoadSizedSVG_RW(stream, width, height) : IMG_Load_RW(stream, 0);
  SDL_RWclose(stream);
  if (!read) throw std::runtime_error(fmt::format("{}: {}", file, IMG_GetError()));
  SDL_Surface* surface = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(read);
  return surface;
}

float Sprite::Pixels::ReadSvg(Sprite& sprite) {
  CheckTags(content, file);
  const FirstTag tag(content, file);
  natural = {tag.Number("width"), tag.Number("height")};
  largest = tag.Number("data-largest", largest);
  const float perUnit = tag.Number("data-pixels-per-unit", PixelsPerUnit);
  if (tag.Has("data-pivot")) {
    const std::vector<float> pivot = tag.Numbers("data-pivot", 2);
    sprite.pivot = {pivot[0], pivot[1]};
  }
  if (tag.Has("data-border")) {
    const std::vector<float> border = tag.Numbers("data-border", 4);
    sprite.border = Vec4(border[0], border[1], border[2], border[3]) / perUnit;
  }
  if (tag.Has("data-over")) {
    const std::string over = fmt::format("{}.svg", Attribute(tag.tag, "data-over"));
    sprite.over = FromFile(std::filesystem::path(file).replace_filename(over));
  }
  return perUnit;
}

float Sprite::Pixels::ReadPng() {
  SDL_Surface* surface = Decoded(content, file, 0, 0);
  natural = {surface->w, surface->h};
  SDL_FreeSurface(surface);
  return PixelsPerUnit;
}

std::shared_ptr<Sprite> Sprite::FromFile(const std::string& file) {
  const std::optional<std::string> content = Files::Read(file);
  if (!content) throw std::runtime_error(fmt::format("There is no picture {}.", file));

  auto sprite = std::make_shared<Sprite>();
  sprite->name = std::filesystem::path(file).stem();
  sprite->pixels =
      std::make_shared<Pixels>(Pixels{.file = file, .content = *content, .vector = file.ends_with(".svg")});
  Pixels& pixels = *sprite->pixels;
  const float perUnit = pixels.vector ? pixels.ReadSvg(*sprite) : pixels.ReadPng();
  if (!(pixels.natural.x > 0 && pixels.natural.y > 0 && perUnit > 0))
    throw std::runtime_error(fmt::format("{}: the size of a picture must be greater than 0.", file));
  sprite->size = pixels.natural / perUnit;
  return sprite;
}

// --- pixels

static Raster FromSurface(SDL_Surface* surface) {
  Raster raster{surface->w, surface->h, std::vector<uint32_t>(size_t(surface->w) * surface->h)};
  auto* out = reinterpret_cast<uint8_t*>(raster.pixels.data());
  for (int y = 0; y < surface->h; ++y) {
    const uint8_t* in = static_cast<const uint8_t*>(surface->pixels) + size_t(y) * surface->pitch;
    for (int x = 0; x < surface->w; ++x, in += 4, out += 4) {
      for (int i = 0; i < 3; ++i) out[i] = uint8_t((in[i] * in[3] + 127) / 255);
      out[3] = in[3];
    }
  }
  SDL_FreeSurface(surface);
  return raster;
}

static Raster Halved(const Raster& from) {
  const int width = std::max(from.width / 2, 1), height = std::max(from.height / 2, 1);
  Raster to{width, height, std::vector<uint32_t>(size_t(width) * height)};
  auto* out = reinterpret_cast<uint8_t*>(to.pixels.data());
  const size_t row = size_t(from.width) * 4;
  const size_t right = from.width > 1 ? 4 : 0, below = from.height > 1 ? row : 0;
  for (int y = 0; y < height; ++y) {
    const uint8_t* in = reinterpret_cast<const uint8_t*>(from.pixels.data()) + 2 * y * row;
    for (int x = 0; x < width; ++x, in += 8)
      for (int i = 0; i < 4; ++i)
        *out++ = uint8_t((in[i] + in[i + right] + in[i + below] + in[i + below + right] + 2) / 4);
  }
  return to;
}

// Drawing an SVG file takes many times as long as reading its pixels, so they are kept: by content and size.
static std::string KeptAs(const std::string& svg, int width, int height) {
  return fmt::format("{:016x}-{}x{}", std::hash<std::string>()(svg), width, height);
}

static Raster FromSvg(const std::string& svg, const std::string& file, int width, int height) {
  Raster raster{width, height, std::vector<uint32_t>(size_t(width) * height)};
  const std::string name = KeptAs(svg, width, height);
  if (PictureCache::Read(name, raster.pixels)) return raster;

  // The library rounds up and may give a pixel more.
  const Raster drawn = FromSurface(Decoded(svg, file, width, height));
  for (int y = 0; y < std::min(height, drawn.height); ++y)
    std::copy_n(&drawn.pixels[size_t(y) * drawn.width], std::min(width, drawn.width),
                &raster.pixels[size_t(y) * width]);
  PictureCache::Write(name, raster.pixels);
  return raster;
}

// A PNG file comes in halves, quarters and so on: drawn much smaller than it is, it would flicker when it moves.
static Raster FromPng(const std::string& content, const std::string& file, int width) {
  Raster raster = FromSurface(Decoded(content, file, 0, 0));
  while (raster.width > width) raster = Halved(raster);
  return raster;
}

// --- as large as it is seen

// Seen for the first time, it is drawn while the rest of the frame is listed.
void Sprite::Pixels::Draw(const Atlas::Spot& spot, Vec2 size, bool isPattern) const {
  const int width = int(size.x), height = int(size.y);
  Painters::Begin([=, content = content, file = file, vector = vector] {
    std::vector<Raster> sizes{vector ? FromSvg(content, file, width, height) : FromPng(content, file, width)};
    while (isPattern && sizes.back().pixels.size() > 1) sizes.push_back(Halved(sizes.back()));
    return std::vector<Painters::Painting>{{spot, std::move(sizes)}};
  });
}

Picture Sprite::Pixels::Add(float scale) {
  std::erase_if(sizes, [](const Size& size) { return !Atlas::Touch(size.spot); });
  const Vec2 exact = natural * scale, whole = vector ? glm::ceil(exact - 0.01f) : glm::max(glm::floor(exact), Vec2(1));
  Atlas::Spot spot = Atlas::Add(int(whole.x), int(whole.y));
  Draw(spot, whole, false);
  // The last row and column may be covered only in part.
  Box& area = spot.picture.area;
  const Vec2 size = area.Size() * glm::min(exact / whole, Vec2(1));
  area = {{area.min.x, area.max.y - size.y}, {area.min.x + size.x, area.max.y}};
  return sizes.emplace_back(Size{scale, spot}).spot.picture;
}

// Eight sizes from one to its double are enough. More would fill the cache: what moves is seen in any size.
static float NextSize(float size) { return std::exp2(std::ceil(std::log2(size) * 8 - 0.01f) / 8); }

// Pixels serve from the size they were made for down to half of it, and for a bit more: heroes breathe. What grows to
// an unknown size is made anew with room to grow.
Picture DrawList::PictureOf(const Sprite& sprite, Vec2 shownSize) {
  if (!sprite.pixels) return {};
  Sprite::Pixels& pixels = *sprite.pixels;
  const Vec2 shown = glm::abs(shownSize) * Vec2(glm::length(place.x), glm::length(place.y)) / worldPerPixel;
  const float longest = std::max(pixels.natural.x, pixels.natural.y);
  const float least = 4 / longest, most = pixels.vector ? pixels.largest / longest : 1;
  const auto held = [&](float scale) { return std::clamp(scale, least, most); };
  const float scale = std::max(shown.x / pixels.natural.x, shown.y / pixels.natural.y), growth = Growth();
  const float needed = held(scale * std::min(growth, 1.0f));

  bool grows = false;
  for (const Sprite::Pixels::Size& size : pixels.sizes) {
    const bool fits = needed <= size.scale * 1.08f && needed >= size.scale * 0.49f;
    if (fits && Atlas::Touch(size.spot)) return size.spot.picture;
    grows |= needed > size.scale && needed < size.scale * 2;
  }
  const float wanted = held(scale * (growth > 1 ? growth : grows ? 1.3f : 1));
  return pixels.Add(pixels.vector ? std::min(NextSize(wanted), most) : std::exp2(std::ceil(std::log2(wanted))));
}

Picture DrawList::PatternOf(const Sprite& sprite) {
  if (!sprite.pixels) return {};
  constexpr float Most = 1500;  // what is wider lies far away
  Sprite::Pixels& pixels = *sprite.pixels;
  const float scale = std::max(glm::length(place.x), restScale > 0 ? restScale : 1);  // things in the room pop up
  const float shown = std::clamp(scale / worldPerPixel * sprite.size.x, 1.0f, Most);
  const bool isThere = Atlas::Touch(pixels.pattern);
  const bool grows = isThere && pixels.vector && shown > pixels.pattern.picture.texture->width * 1.5f;
  if (!isThere || grows) pixels.AddPattern(std::exp2(std::round(std::log2(shown) * 8) / 8));
  return pixels.pattern.picture;
}

// Its width and height must both be whole numbers, or seams would show. A smaller one before it stays for a while: what
// has been added to this frame already still shows it.
void Sprite::Pixels::AddPattern(float width) {
  const int common = vector ? std::gcd(int(natural.x), int(natural.y)) : 1;
  const float scale = vector ? std::ceil(width * common / natural.x) / common : 1;
  const Vec2 whole = glm::round(natural * scale);
  pattern = Atlas::AddPattern(int(whole.x), int(whole.y));
  Draw(pattern, whole, true);
}

[[maybe_unused]] static const bool spritesAreLoaded = Assets::AddLoader<Sprite>(
    {".svg", ".png"},
    [](const std::filesystem::path& file) -> std::shared_ptr<Object> { return Sprite::FromFile(file); });

}  // namespace Engine
