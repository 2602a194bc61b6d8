#include "engine/drawing/atlas.h"

#include <GLES3/gl3.h>

#include "engine/time.h"

namespace Engine::Atlas {

static constexpr int PageSize = 1024;
static constexpr int Edge = 1;  // clear pixels that are shown around each picture, so that its rim is smooth
static constexpr int Gap = 2;   // clear pixels around it: what was there before must not shine through
static constexpr size_t MostSpares = 6;
static constexpr int64_t RestFrames = 120;  // what nobody has looked at for so long makes room for others

// Pictures stand side by side on shelves; a shelf is as high as its first picture.
struct Shelf {
  int y, height, used;
  int filling;  // no two have the same
  int64_t lastSeen;

  bool Rests() const { return lastSeen + RestFrames < Time::Frame(); }
};

struct Page {
  std::shared_ptr<Texture> texture;  // none: its memory was given back
  std::vector<Shelf> shelves;
  bool isPattern = false;  // which takes all of it

  bool Rests() const { return std::all_of(shelves.begin(), shelves.end(), std::mem_fn(&Shelf::Rests)); }
};

static std::vector<Page>& Pages() {
  static std::vector<Page> pages;
  return pages;
}

static Shelf Empty(int y, int height) {
  static int fillings = 0;
  return {y, height, 0, ++fillings, Time::Frame()};
}

// Where a picture can be put: the shelf that wastes the least height takes it, also one that rests.
static Shelf* FindRoom(Page& page, int width, int height) {
  if (!page.texture || page.isPattern || width > page.texture->width) return nullptr;
  Shelf* best = nullptr;
  for (Shelf& shelf : page.shelves) {
    const bool hasRoom = shelf.used + width <= page.texture->width || shelf.Rests();
    if (shelf.height >= height && hasRoom && (!best || shelf.height < best->height)) best = &shelf;
  }
  const int top = page.shelves.empty() ? 0 : page.shelves.back().y + page.shelves.back().height;
  const bool wasteful = best && best->height > height * 4 / 3;
  if ((!best || wasteful) && top + height <= page.texture->height)
    return &page.shelves.emplace_back(Empty(top, height));
  if (best && best->used + width > page.texture->width) *best = Empty(best->y, best->height);
  return best;
}

// Clearing a new texture takes longer than all that is drawn into it. So a few are made before anything is seen, and
// pages that rest come back here.
static std::vector<std::shared_ptr<Texture>>& Spares() {
  static std::vector<std::shared_ptr<Texture>> spares = [] {
    std::vector<std::shared_ptr<Texture>> made(MostSpares);
    for (auto& texture : made) {
      texture = std::make_shared<Texture>(PageSize, PageSize);
      texture->Handle();
    }
    return made;
  }();
  return spares;
}

// Pages that rest give back their memory, or their texture, first.
static Page& NewPage(int width, int height, bool isPattern = false) {
  const auto isUsual = [](int width, int height, bool isPattern) {
    return width == PageSize && height == PageSize && !isPattern;
  };
  for (Page& page : Pages()) {
    if (!page.texture || !page.Rests()) continue;
    if (Spares().size() < MostSpares && isUsual(page.texture->width, page.texture->height, page.isPattern))
      Spares().push_back(page.texture);
    page = {};
  }
  const auto free = std::find_if(Pages().begin(), Pages().end(), [](const Page& page) { return !page.texture; });
  Page& page = free != Pages().end() ? *free : Pages().emplace_back();
  page.isPattern = isPattern;
  if (isUsual(width, height, isPattern) && !Spares().empty()) {
    page.texture = std::move(Spares().back());
    Spares().pop_back();
  } else {
    page.texture = std::make_shared<Texture>(width, height, isPattern);
  }
  return page;
}

// Copies a picture with its gap; textures start with their lowest row.
static void Upload(Texture& texture, int x, int y, int width, int height, const uint8_t* pixels) {
  static std::vector<uint32_t> rows;
  const int fullWidth = width + 2 * Gap;
  rows.assign(fullWidth * (height + 2 * Gap), 0);
  for (int row = 0; row < height; ++row)
    std::copy_n(reinterpret_cast<const uint32_t*>(pixels) + row * width, width,
                rows.begin() + (height - 1 - row + Gap) * fullWidth + Gap);
  glBindTexture(GL_TEXTURE_2D, texture.Handle());
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, fullWidth, height + 2 * Gap, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
}

static Spot Place(Page& page, Shelf& shelf, int width, int height, const uint8_t* pixels) {
  const int x = std::exchange(shelf.used, shelf.used + width + 2 * Gap);
  Upload(*page.texture, x, shelf.y, width, height, pixels);
  shelf.lastSeen = Time::Frame();
  const Vec2 whole(page.texture->width, page.texture->height), size(width, height), corner(x + Gap, shelf.y + Gap);
  return {{page.texture.get(), {corner / whole, (corner + size) / whole}, float(Edge) / size},
          int(&page - Pages().data()),
          int(&shelf - page.shelves.data()),
          shelf.filling};
}

Spot Add(int width, int height, const uint8_t* pixels) {
  const int fullWidth = width + 2 * Gap, fullHeight = height + 2 * Gap;
  for (Page& page : Pages())
    if (Shelf* shelf = FindRoom(page, fullWidth, fullHeight)) return Place(page, *shelf, width, height, pixels);

  const bool large = std::max(fullWidth, fullHeight) > PageSize / 2;  // gets a page of its own
  Page& page = NewPage(large ? fullWidth : PageSize, large ? fullHeight : PageSize);
  return Place(page, *FindRoom(page, fullWidth, fullHeight), width, height, pixels);
}

Spot AddPattern(int width, int height, std::span<const std::vector<uint8_t>> halves) {
  Page& page = NewPage(width, height, true);
  page.shelves = {Empty(0, height)};
  glBindTexture(GL_TEXTURE_2D, page.texture->Handle());
  for (int level = 0; level < int(halves.size()); ++level) {
    const int columns = std::max(width >> level, 1), rows = std::max(height >> level, 1);
    for (int row = 0; row < rows; ++row)  // textures start with their lowest one
      glTexSubImage2D(GL_TEXTURE_2D, level, 0, rows - 1 - row, columns, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                      halves[level].data() + size_t(row) * columns * 4);
  }
  return {{page.texture.get()}, int(&page - Pages().data()), 0, page.shelves[0].filling};
}

bool Touch(const Spot& spot) {
  if (spot.page < 0) return false;
  std::vector<Shelf>& shelves = Pages()[spot.page].shelves;
  if (size_t(spot.shelf) >= shelves.size() || shelves[spot.shelf].filling != spot.filling) return false;
  shelves[spot.shelf].lastSeen = Time::Frame();
  return true;
}

}  // namespace Engine::Atlas
