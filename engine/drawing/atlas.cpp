#include "engine/drawing/atlas.h"

#include <GLES3/gl3.h>

#include "engine/time.h"

namespace Engine::Atlas {

static constexpr int PageSize = 2048;
static constexpr int Gap = 1;               // clear pixels around each picture
static constexpr int64_t RestFrames = 600;  // after that long without a look a page may be emptied

// Pictures stand side by side on shelves; a shelf is as high as its first picture.
struct Shelf {
  int y, height, used;
};

struct Page {
  std::shared_ptr<Texture> texture;
  std::vector<Shelf> shelves;
  int filling = 0;
  int64_t lastSeen = 0;
};

static std::vector<Page>& Pages() {
  static std::vector<Page> pages;
  return pages;
}

// The lower left corner of free room; the shelf that wastes the least height takes it.
static bool FindRoom(Page& page, int width, int height, int& x, int& y) {
  if (width > page.texture->width) return false;
  Shelf* best = nullptr;
  for (Shelf& shelf : page.shelves)
    if (shelf.height >= height && shelf.used + width <= page.texture->width && (!best || shelf.height < best->height))
      best = &shelf;
  const int top = page.shelves.empty() ? 0 : page.shelves.back().y + page.shelves.back().height;
  const bool wasteful = best && best->height > height * 4 / 3;
  if ((!best || wasteful) && top + height <= page.texture->height)
    best = &page.shelves.emplace_back(Shelf{top, height, 0});
  if (!best) return false;
  x = best->used;
  y = best->y;
  best->used += width;
  return true;
}

static Page& EmptyPage(int width, int height) {
  auto rested = [](const Page& page) { return page.lastSeen + RestFrames < Time::Frame(); };
  auto found = std::find_if(Pages().begin(), Pages().end(), rested);
  Page& page = found != Pages().end() ? *found : Pages().emplace_back();
  if (!page.texture || page.texture->width != width || page.texture->height != height)
    page.texture = std::make_shared<Texture>(width, height);
  page.shelves.clear();
  ++page.filling;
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

static Spot Place(Page& page, int x, int y, int width, int height, const uint8_t* pixels) {
  Upload(*page.texture, x, y, width, height, pixels);
  page.lastSeen = Time::Frame();
  const Vec2 whole(page.texture->width, page.texture->height), size(width, height), corner(x + Gap, y + Gap);
  return {{page.texture.get(), {corner / whole, (corner + size) / whole}, float(Gap) / size},
          int(&page - Pages().data()),
          page.filling};
}

Spot Add(int width, int height, const uint8_t* pixels) {
  const int fullWidth = width + 2 * Gap, fullHeight = height + 2 * Gap;
  int x = 0, y = 0;
  for (Page& page : Pages())
    if (FindRoom(page, fullWidth, fullHeight, x, y)) return Place(page, x, y, width, height, pixels);

  const bool large = std::max(fullWidth, fullHeight) > PageSize / 2;  // gets a page of its own
  const int side = Pages().size() < 2 ? PageSize / 2 : PageSize;  // the very first picture needn't wait for much room
  Page& page = EmptyPage(large ? fullWidth : side, large ? fullHeight : side);
  FindRoom(page, fullWidth, fullHeight, x, y);
  return Place(page, x, y, width, height, pixels);
}

bool Touch(const Spot& spot) {
  if (spot.page < 0) return false;
  Page& page = Pages()[spot.page];
  if (page.filling != spot.filling) return false;
  page.lastSeen = Time::Frame();
  return true;
}

int PageCount() { return int(Pages().size()); }

}  // namespace Engine::Atlas
