#include "engine/drawing/atlas.h"

#include <GLES3/gl3.h>

#include "engine/time.h"

namespace Engine::Atlas {

static constexpr int PageSize = 1024;
static constexpr int Edge = 1;  // clear pixels that are shown around each picture, so that its rim is smooth
static constexpr int Gap = 2;   // clear pixels around it: what was there before must not shine through
static constexpr size_t FirstSpares = 8;
static constexpr int64_t RestFrames = 30;     // what nobody has looked at for so long makes room for others
static constexpr size_t Plenty = 70'000'000;  // bytes; once textures take more, it does so after two frames

static int64_t FramesToRest() { return TextureBytes() > Plenty ? 2 : RestFrames; }

// A page is full of shelves, one above the other, and a shelf of slots from left to right: each for a picture, or free.
struct Slot {
  int length;
  std::shared_ptr<int64_t> lastSeen = nullptr;  // the frame; none: free

  bool Rests() const { return !lastSeen || *lastSeen + FramesToRest() < Time::Frame(); }
};

struct Shelf {
  int length;  // its height
  std::vector<Slot> slots = {};

  bool Rests() const { return std::all_of(slots.begin(), slots.end(), std::mem_fn(&Slot::Rests)); }
};

// Makes one part of this length from neighbours that rest; what is left of them is free. -1: there is no room.
template <class Part>
static int MakeRoom(std::vector<Part>& parts, int length) {
  int first = 0, together = 0;
  for (int i = 0; i < int(parts.size()); ++i) {
    together += parts[i].length;
    if (!parts[i].Rests()) {
      first = i + 1;
      together = 0;
    } else if (together >= length) {
      parts.erase(parts.begin() + first + 1, parts.begin() + i + 1);
      parts[first] = Part{length};
      if (together > length) parts.insert(parts.begin() + first + 1, Part{together - length});
      return first;
    }
  }
  return -1;
}

template <class Part>
static int Start(const std::vector<Part>& parts, int index) {
  int start = 0;
  for (int i = 0; i < index; ++i) start += parts[i].length;
  return start;
}

struct Page {
  std::shared_ptr<Texture> texture;  // none: its memory was given back
  std::vector<Shelf> shelves;
  bool isPattern = false;  // which takes all of it

  bool IsShared() const { return texture->width == PageSize && texture->height == PageSize && !isPattern; }

  // What is large and by itself mostly belongs to one scene, and is too much to be kept beside that of the next one.
  bool Rests() const {
    if (std::all_of(shelves.begin(), shelves.end(), std::mem_fn(&Shelf::Rests))) return true;
    if (IsShared() || texture->width * texture->height < PageSize * PageSize / 4) return false;
    const int64_t lastSeen = *shelves[0].slots[0].lastSeen;
    return lastSeen <= Scenes::Since() && lastSeen < Time::Frame();
  }
};

static std::vector<Page>& Pages() {
  static std::vector<Page> pages;
  return pages;
}

// Clearing a new texture takes longer than all that is drawn into it. So a few are made before anything is seen, and
// pages that rest come back here.
static std::vector<std::shared_ptr<Texture>>& Spares() {
  static std::vector<std::shared_ptr<Texture>> spares = [] {
    std::vector<std::shared_ptr<Texture>> made(FirstSpares);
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
  for (Page& page : Pages()) {
    if (!page.texture || !page.Rests()) continue;
    if (TextureBytes() < Plenty && page.IsShared()) Spares().push_back(page.texture);
    page = {};
  }
  const auto free = std::find_if(Pages().begin(), Pages().end(), [](const Page& page) { return !page.texture; });
  Page& page = free != Pages().end() ? *free : Pages().emplace_back();
  page.isPattern = isPattern;
  page.shelves = {{height, {{width}}}};
  if (width == PageSize && height == PageSize && !isPattern && !Spares().empty()) {
    page.texture = std::move(Spares().back());
    Spares().pop_back();
  } else {
    page.texture = std::make_shared<Texture>(width, height, isPattern);
  }
  return page;
}

static Spot Take(Page& page, int shelf, int slot, int gap) {
  Shelf& taken = page.shelves[shelf];
  taken.slots[slot].lastSeen = std::make_shared<int64_t>(Time::Frame());
  const Vec2 whole(page.texture->width, page.texture->height);
  const Vec2 corner(Start(taken.slots, slot) + gap, Start(page.shelves, shelf) + gap);
  return {{page.texture.get(), {corner / whole, Vec2(1)}}, taken.slots[slot].lastSeen};
}

// On a shelf of about this height, or on a new one.
static std::optional<Spot> FindRoom(Page& page, int width, int height) {
  if (!page.texture || page.isPattern || width > page.texture->width) return std::nullopt;
  for (int i = 0; i < int(page.shelves.size()); ++i) {
    Shelf& shelf = page.shelves[i];
    if (shelf.length < height || shelf.length > height * 3 / 2) continue;
    if (const int slot = MakeRoom(shelf.slots, width); slot >= 0) return Take(page, i, slot, Gap);
  }
  const int made = MakeRoom(page.shelves, height);
  if (made < 0) return std::nullopt;
  page.shelves[made].slots = {{page.texture->width}};
  return Take(page, made, MakeRoom(page.shelves[made].slots, width), Gap);
}

static Spot FindRoom(int width, int height) {
  for (Page& page : Pages())
    if (const auto spot = FindRoom(page, width, height)) return *spot;
  const bool large = std::max(width, height) > PageSize;  // gets a page of its own
  return *FindRoom(NewPage(large ? width : PageSize, large ? height : PageSize), width, height);
}

Spot Add(int width, int height) {
  Spot spot = FindRoom(width + 2 * Gap, height + 2 * Gap);
  Picture& picture = spot.picture;
  const Vec2 size(width, height);
  picture.area.max = picture.area.min + size / Vec2(picture.texture->width, picture.texture->height);
  picture.margin = float(Edge) / size;
  return spot;
}

Spot AddPattern(int width, int height) { return Take(NewPage(width, height, true), 0, 0, 0); }

// Textures start with their lowest row.
static void CopyUpsideDown(const Raster& raster, uint32_t* lowest, int rowLength) {
  for (int row = 0; row < raster.height; ++row)
    std::copy_n(&raster.pixels[size_t(row) * raster.width], raster.width,
                lowest + size_t(raster.height - 1 - row) * rowLength);
}

void Fill(const Spot& spot, std::span<const Raster> sizes) {
  static std::vector<uint32_t> rows;
  const auto& [texture, area, margin] = spot.picture;
  const int gap = margin.x > 0 ? Gap : 0;
  const Vec2 corner = glm::round(area.min * Vec2(texture->width, texture->height)) - Vec2(gap);
  glBindTexture(GL_TEXTURE_2D, texture->Handle());
  for (int level = 0; level < int(sizes.size()); ++level) {
    const int width = sizes[level].width + 2 * gap, height = sizes[level].height + 2 * gap;
    rows.assign(size_t(width) * height, 0);
    CopyUpsideDown(sizes[level], &rows[size_t(gap) * width + gap], width);
    glTexSubImage2D(GL_TEXTURE_2D, level, int(corner.x), int(corner.y), width, height, GL_RGBA, GL_UNSIGNED_BYTE,
                    rows.data());
  }
}

bool Touch(const Spot& spot) {
  const std::shared_ptr<int64_t> lastSeen = spot.lastSeen.lock();
  if (lastSeen) *lastSeen = Time::Frame();
  return bool(lastSeen);
}

}  // namespace Engine::Atlas
