#include "engine/drawing/atlas.h"

#include <GLES3/gl3.h>

#include <bitset>

#include "engine/time.h"
#include "engine/window.h"

namespace Engine::Atlas {

static constexpr int PageSize = 1024;
static constexpr int Cell = 8;  // pixels; pictures begin at multiples of it
static constexpr int Cells = PageSize / Cell;
static constexpr int Edge = 1;  // clear pixels that are shown around each picture, so that its rim is smooth
static constexpr int Gap = 2;   // clear pixels around it: what was there before must not shine through
static constexpr size_t FirstPages = 10;
static constexpr size_t Plenty = 85'000'000;  // bytes that all textures may take before some are given back

// A picture that wasn't drawn for so many frames makes room for others: the second one counts when there is none.
static constexpr int64_t Rest = 30, ShortRest = 2;

static std::shared_ptr<Texture> NewTexture(int width, int height, bool isPattern = false) {
  auto texture = std::make_shared<Texture>(width, height, isPattern);
  texture->Handle();
  // A pattern's smaller sizes are seldom seen, and a processor takes half as long again to choose among them.
  if (!Window::HasGraphicsCard()) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  return texture;
}

// --- pages that many small pictures share

// Cells from the lower left.
struct Place {
  int x, y, width, height;
};

class Page {
 public:
  std::shared_ptr<Texture> texture = NewTexture(PageSize, PageSize);

  bool IsEmpty() const { return pictures.empty(); }

  std::optional<Place> FindRoom(int width, int height) const {
    for (int y = 0; y + height <= Cells; ++y) {
      Row taken;
      for (int row = y; row < y + height; ++row) taken |= rows[row];
      Row free = ~taken;  // and so are as many to the right of each
      for (int length = 1; length < width && free.any();) {
        const int more = std::min(length, width - length);
        free &= free >> more;
        length += more;
      }
      for (int x = 0; free.any(); ++x)
        if (free[x]) return Place{x, y, width, height};
    }
    return std::nullopt;
  }

  std::shared_ptr<int64_t> Take(const Place& place) {
    for (int row = place.y; row < place.y + place.height; ++row) rows[row] |= Columns(place);
    return pictures.emplace_back(place, std::make_shared<int64_t>(Time::Frame())).second;
  }

  void Sweep(int64_t rest) {
    std::erase_if(pictures, [&](const auto& picture) {
      const auto& [place, lastSeen] = picture;
      if (*lastSeen + rest >= Time::Frame()) return false;
      for (int row = place.y; row < place.y + place.height; ++row) rows[row] &= ~Columns(place);
      return true;
    });
  }

 private:
  using Row = std::bitset<Cells>;
  static Row Columns(const Place& place) { return ~Row() >> (Cells - place.width) << place.x; }

  std::array<Row, Cells> rows;                                       // which cells are taken
  std::vector<std::pair<Place, std::shared_ptr<int64_t>>> pictures;  // with the frame in which each was last seen
};

static std::vector<Page> pages;

static void Sweep(int64_t rest) {
  static int64_t frame = -1, shortest = 0;
  if (frame == Time::Frame() && shortest <= rest) return;
  frame = Time::Frame();
  shortest = rest;
  for (Page& page : pages) page.Sweep(rest);
}

static Spot Take(Page& page, const Place& place) {
  const std::shared_ptr<int64_t> lastSeen = page.Take(place);
  return {{page.texture.get(), {Vec2(place.x * Cell + Gap, place.y * Cell + Gap) / float(PageSize), Vec2(1)}},
          lastSeen};
}

static Page& AddPage() {
  Page page;  // its texture may have others given back, also pages
  return pages.emplace_back(std::move(page));
}

// Small ones gather in the first pages, large ones in the last: a letter in the middle of a page would leave no room
// for them.
static Spot Share(int width, int height) {
  // Memory for a new texture takes longer than all that is drawn into it. So some are made before anything is seen.
  while (pages.size() < FirstPages) AddPage();

  const bool isLarge = std::max(width, height) > Cells / 4;
  for (const int64_t rest : {Rest, ShortRest}) {
    Sweep(rest);
    for (size_t i = 0; i < pages.size(); ++i) {
      Page& page = pages[isLarge ? pages.size() - 1 - i : i];
      if (const auto place = page.FindRoom(width, height)) return Take(page, *place);
    }
  }
  return Take(AddPage(), {0, 0, width, height});
}

// --- large pictures and patterns, each with a texture of its own

struct Single {
  std::shared_ptr<Texture> texture;
  bool isPattern;
  std::shared_ptr<int64_t> lastSeen = std::make_shared<int64_t>(Time::Frame());

  // Most belong to one scene, and the next one may have their textures at once.
  bool Rests(int64_t rest) const {
    return *lastSeen + rest < Time::Frame() || (*lastSeen <= Scenes::Since() && *lastSeen < Time::Frame());
  }
};
static std::vector<Single> singles;

static Spot AddSingle(int width, int height, bool isPattern) {
  const auto fits = [&](const Single& single) {
    return single.texture->width == width && single.texture->height == height && single.isPattern == isPattern &&
           single.Rests(Rest);
  };
  std::shared_ptr<Texture> texture;
  if (const auto old = std::ranges::find_if(singles, fits); old != singles.end()) {
    texture = old->texture;
    texture->pieces.clear();
    singles.erase(old);
  } else {
    texture = NewTexture(width, height, isPattern);
  }
  const Single& single = singles.emplace_back(Single{texture, isPattern});
  return {{texture.get(), {{0, 0}, {1, 1}}}, single.lastSeen};
}

Spot AddPattern(int width, int height) { return AddSingle(width, height, true); }

// --- both

void MakeRoom(size_t bytes) {
  const auto isTight = [&] { return TextureBytes() + bytes > Plenty; };
  for (size_t i = 0; i < singles.size() && isTight();)
    singles[i].Rests(ShortRest) ? void(singles.erase(singles.begin() + i)) : void(++i);
  while (isTight() && pages.size() > FirstPages && pages.back().IsEmpty()) pages.pop_back();
}

Spot Add(int width, int height) {
  const auto cells = [](int pixels) { return (pixels + 2 * Gap + Cell - 1) / Cell; };
  const bool isShared = std::max(width, height) + 2 * Gap <= PageSize;
  Spot spot = isShared ? Share(cells(width), cells(height)) : AddSingle(width + 2 * Gap, height + 2 * Gap, false);
  Picture& picture = spot.picture;
  const Vec2 size(width, height), whole(picture.texture->width, picture.texture->height);
  if (!isShared) picture.area.min = Vec2(Gap) / whole;
  picture.area.max = picture.area.min + size / whole;
  picture.margin = float(Edge) / size;
  return spot;
}

// --- pixels

static int GapOf(const Spot& spot) { return spot.picture.margin.x > 0 ? Gap : 0; }

// Without a graphics card a texture takes three times as long to draw as a colour, and most of a landscape is clear or
// plain. So it is parted into squares, of which neighbours in a row go together when they are alike.
static std::vector<Texture::Piece> PiecesOf(const Raster& framed) {
  constexpr int Square = 16;
  const auto& [width, height, pixels, ignored] = framed;
  const auto colorOf = [&](int left, int low) -> std::optional<uint32_t> {
    const uint32_t color = pixels[size_t(low) * width + left];
    // Smooth pixels also show a bit of those beside them.
    for (int y = low - 1; y <= std::min(low + Square, height); ++y)
      for (int x = left - 1; x <= std::min(left + Square, width); ++x)
        if (pixels[size_t((y + height) % height) * width + (x + width) % width] != color) return std::nullopt;
    return color;
  };
  std::vector<Texture::Piece> pieces;
  const Vec2 size(width, height);
  for (int y = 0; y < height; y += Square)
    for (int x = 0; x < width; x += Square) {
      const std::optional<uint32_t> color = colorOf(x, y);
      const Box area{Vec2(x, y) / size, glm::min(Vec2(x + Square, y + Square) / size, Vec2(1))};
      const bool goesOn = !pieces.empty() && pieces.back().color == color && pieces.back().area.max.x == area.min.x &&
                          pieces.back().area.min.y == area.min.y;
      goesOn ? void(pieces.back().area.max.x = area.max.x) : pieces.push_back({area, color});
    }
  std::erase_if(pieces, [](const Texture::Piece& piece) { return piece.color == 0; });
  return pieces;
}

Raster Framed(const Spot& spot, const Raster& raster) {
  const int gap = GapOf(spot);
  Raster framed{raster.width + 2 * gap, raster.height + 2 * gap, {}};
  framed.pixels.resize(size_t(framed.width) * framed.height);
  for (int row = 0; row < raster.height; ++row)
    std::copy_n(&raster.pixels[size_t(row) * raster.width], raster.width,
                &framed.pixels[size_t(framed.height - 1 - gap - row) * framed.width + gap]);
  const bool isShared = gap > 0 && std::max(framed.width, framed.height) <= PageSize;
  if (!isShared && !Window::HasGraphicsCard()) framed.pieces = PiecesOf(framed);
  return framed;
}

void Fill(const Spot& spot, std::span<const Raster> sizes) {
  const auto& [texture, area, margin] = spot.picture;
  const Vec2 corner = glm::round(area.min * Vec2(texture->width, texture->height)) - Vec2(GapOf(spot));
  const auto single = std::ranges::find(singles, texture, [](const Single& each) { return each.texture.get(); });
  if (single != singles.end()) single->texture->pieces = sizes[0].pieces;
  glBindTexture(GL_TEXTURE_2D, texture->Handle());
  for (int level = 0; level < int(sizes.size()); ++level)
    glTexSubImage2D(GL_TEXTURE_2D, level, int(corner.x), int(corner.y), sizes[level].width, sizes[level].height,
                    GL_RGBA, GL_UNSIGNED_BYTE, sizes[level].pixels.data());
}

bool Touch(const Spot& spot) {
  const std::shared_ptr<int64_t> lastSeen = spot.lastSeen.lock();
  if (lastSeen) *lastSeen = Time::Frame();
  return bool(lastSeen);
}

}  // namespace Engine::Atlas
