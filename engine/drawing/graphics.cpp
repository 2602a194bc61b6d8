// A frame: what each camera sees, sorted, as triangles, on the graphics card.
#include <GLES3/gl3.h>
#include <SDL_image.h>

#include <ranges>

#include "engine/application.h"
#include "engine/drawing/atlas.h"
#include "engine/drawing/changes.h"
#include "engine/drawing/effects.h"
#include "engine/drawing/sight.h"
#include "engine/drawing/surroundings.h"
#include "engine/time.h"
#include "engine/window.h"

namespace Engine {

// --- textures

Texture::Texture(int width, int height, bool shrinks) : width(width), height(height), shrinks(shrinks) {}

static size_t textureBytes = 0;

static size_t BytesOf(const Texture& texture, bool shrinks) {
  const size_t largest = size_t(texture.width) * texture.height * 4;
  return shrinks ? largest * 4 / 3 : largest;
}

size_t TextureBytes() { return textureBytes; }

Texture::~Texture() {
  if (!handle) return;
  textureBytes -= BytesOf(*this, shrinks);
  glDeleteTextures(1, &handle);
}

uint32_t Texture::Handle() const {
  if (handle) return handle;
  Atlas::MakeRoom(BytesOf(*this, shrinks));
  glGenTextures(1, &handle);
  textureBytes += BytesOf(*this, shrinks);
  glBindTexture(GL_TEXTURE_2D, handle);
  const int levels = shrinks ? int(std::log2(std::max(width, height))) + 1 : 1;
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, width, height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinks ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
  return handle;
}

std::shared_ptr<Texture> Texture::Target(int width, int height) {
  return std::make_shared<Texture>(width, height, true);
}

namespace {

// --- what is drawn into

int drawCalls = 0;
std::vector<const Texture*> newTextures;  // that were drawn into in this frame

struct DrawingSurface {
  const Texture* texture = nullptr;  // none: the window
  Vec2 size{0};
};

void DrawInto(const DrawingSurface& surface) {
  static uint32_t frame = 0;
  if (!frame) glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, surface.texture ? frame : 0);
  if (surface.texture) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, surface.texture->Handle(), 0);
    newTextures.push_back(surface.texture);
  }
  glViewport(0, 0, int(surface.size.x), int(surface.size.y));
}

void Flood(Color color) {
  glDisable(GL_SCISSOR_TEST);
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glClear(GL_COLOR_BUFFER_BIT);
}

// What has been drawn so far, for effects that bend it.
void CopyFrame(Vec2 size) {
  static std::shared_ptr<Texture> copy;
  if (!copy || copy->width != int(size.x) || copy->height != int(size.y))
    copy = std::make_shared<Texture>(int(size.x), int(size.y));
  glActiveTexture(GL_TEXTURE0 + Effects::FrameUnit);
  glBindTexture(GL_TEXTURE_2D, copy->Handle());
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, copy->width, copy->height);
}

void BindVertices(const DrawList& list) {
  using Vertex = DrawList::Vertex;
  static uint32_t places = 0, buffers[2] = {};
  if (!places) {
    glGenVertexArrays(1, &places);
    glGenBuffers(2, buffers);
  }
  glBindVertexArray(places);
  glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.Vertices().size_bytes()), list.Vertices().data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(list.Indices().size_bytes()), list.Indices().data(), GL_STREAM_DRAW);
  auto floats = [](int place, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, 2, GL_FLOAT, false, sizeof(Vertex), reinterpret_cast<void*>(offset));
  };
  floats(0, offsetof(Vertex, point));
  floats(1, offsetof(Vertex, texturePoint));
  floats(2, offsetof(Vertex, local));
  glEnableVertexAttribArray(3);
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, color)));
}

void Clip(Box clip, Box view, Vec2 size) {
  const bool whole = clip == Everywhere;
  whole ? glDisable(GL_SCISSOR_TEST) : glEnable(GL_SCISSOR_TEST);
  if (whole) return;
  const Vec2 scale = size / view.Size();
  const Vec2 min = glm::round(glm::clamp((clip.min - view.min) * scale, Vec2(0), size));
  const Vec2 max = glm::round(glm::clamp((clip.max - view.min) * scale, Vec2(0), size));
  glScissor(int(min.x), int(min.y), std::max(int(max.x - min.x), 0), std::max(int(max.y - min.y), 0));
}

void BindTexture(Effects::Unit unit, const Texture* texture) {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, texture ? texture->Handle() : 0);
}

void DrawTriangles(const DrawList& list, Box view, Vec2 size, uint32_t from = 0) {
  BindVertices(list);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  const Vec2 scale = Vec2(2) / view.Size(), offset = -view.Center() * scale;
  for (const DrawList::Batch& batch : list.Batches()) {
    const uint32_t first = std::max(batch.firstIndex, from), end = batch.firstIndex + batch.indexCount;
    if (first >= end) continue;
    const Effects::Program& program = Effects::Find(batch.material, batch.cut, batch.fog.a > 0, batch.isPlain);
    if (program.usesFrame && Application::Quality() == 0) continue;  // weak machines are spared the copy
    if (program.usesFrame) CopyFrame(size);
    glUseProgram(program.handle);
    glUniform4f(program.view, scale.x, scale.y, offset.x, offset.y);
    glUniform2f(program.screen, size.x, size.y);
    glUniform1f(program.seconds, Time::Now());
    if (program.fog >= 0) glUniform4fv(program.fog, 1, &batch.fog.r);
    if (program.light >= 0) glUniform4fv(program.light, 3, &Graphics::Around().Light.Above.r);
    if (batch.material) Effects::SetNumbers(program, *batch.material);
    BindTexture(Effects::PictureUnit, batch.texture);
    if (batch.cut) BindTexture(Effects::CutUnit, batch.cut);
    Clip(batch.clip, view, size);
    glDrawElements(GL_TRIANGLES, int(end - first), GL_UNSIGNED_INT, reinterpret_cast<void*>(first * sizeof(uint32_t)));
    ++drawCalls;
  }
}

// The graphics of a cut mask, alone on a surface as large as the camera's.
void DrawCut(Sight& sight, size_t index, DrawList& list, Box view, Vec2 size) {
  std::shared_ptr<Texture>& picture = sight.GetCut(index).picture;
  if (!picture || picture->width != int(size.x) || picture->height != int(size.y))
    picture = std::make_shared<Texture>(int(size.x), int(size.y));
  list.Clear(view.min, view.Size().y / size.y);
  sight.DrawCut(index, list);
  DrawInto({picture.get(), size});
  Flood({0, 0, 0, 0});
  DrawTriangles(list, view, size);
}

// Where the last plain box begins that covers all of the view: a sky, or the background of a screen. What lies
// below it isn't seen.
std::optional<uint32_t> CoverIn(const DrawList& list, Box view) {
  const Vec2 slack = view.Size() * 1e-4f;  // far less than a pixel
  const Box seen{view.min + slack, view.max - slack};
  const auto covers = [&](std::span<const uint32_t> triangles) {
    const auto [first, last] = std::ranges::minmax(triangles);
    if (last != first + 3) return false;
    // They fill the box when the corners that each of them leaves out face each other.
    const auto sum = [&](int from) { return int(triangles[from] + triangles[from + 1] + triangles[from + 2]); };
    if (std::abs(sum(0) - sum(3)) != 2) return false;
    const auto corners = list.Vertices().subspan(first, 4);
    const Box box{corners[0].point, corners[2].point};
    if (seen.Within(box) != seen) return false;
    const Vec2 points[] = {box.min, {box.max.x, box.min.y}, box.max, {box.min.x, box.max.y}};
    for (int i = 0; i < 4; ++i) {
      const DrawList::Vertex& corner = corners[i];
      if (corner.point != points[i] || corner.texturePoint != DrawList::NoTexture || corner.color < 0xff000000)
        return false;
    }
    return true;
  };
  for (const DrawList::Batch& batch : std::views::reverse(list.Batches())) {
    if (batch.material || batch.cut || batch.fog.a > 0 || batch.clip != Everywhere) continue;
    for (uint32_t i = batch.firstIndex + batch.indexCount; i >= batch.firstIndex + 6; i -= 3)
      if (covers(list.Indices().subspan(i - 6, 6))) return i - 6;
  }
  return std::nullopt;
}

// The colour of such a box, when it has only one.
std::optional<Color> ColorOf(const DrawList& list, uint32_t cover) {
  const auto colorAt = [&](uint32_t index) { return list.Vertices()[index].color; };
  const std::span<const uint32_t> triangles = list.Indices().subspan(cover, 6);
  const uint32_t color = colorAt(triangles[0]);
  if (!std::ranges::all_of(triangles, [&](uint32_t index) { return colorAt(index) == color; })) return {};
  const auto part = [&](int shift) { return float(color >> shift & 255) / 255; };
  return Color{part(0), part(8), part(16)};
}

// Behind everything.
void AddSky(DrawList& list, const Material& sky, Box view) {
  list.ResetLook();
  list.material = &sky;
  list.AddBox({}, {{0, 0}, {1, 1}}, {view.min - view.Size(), view.max + view.Size()});
}

// What a camera sees, ready to be drawn.
struct Shot {
  DrawList list;
  Box view;
  std::optional<Color> background;
  uint32_t firstIndex = 0;   // of what is drawn over the background
  bool hidesOthers = false;  // that come before it

  void Look(const Camera& camera, Vec2 size) {
    static Sight sight;
    view = camera.ShakenView();
    background = camera.clears ? std::optional(camera.background) : std::nullopt;
    sight.Look(camera);
    for (size_t i = 0; i < sight.CutCount(); ++i) DrawCut(sight, i, list, view, size);
    list.Clear(view.min, view.Size().y / size.y);
    if (camera.sky) AddSky(list, *camera.sky, view);
    sight.Draw(list);
    if (&camera == Camera::Main().TryGet()) AddDebugDrawing(list);
    const std::optional<uint32_t> cover = CoverIn(list, view);
    const std::optional<Color> color = cover ? ColorOf(list, *cover) : std::nullopt;
    firstIndex = cover.value_or(0);
    if (color) {  // to clear with it takes a tenth of the time
      background = color;
      firstIndex += 6;
    }
    hidesOthers = cover || camera.clears;
  }

  void Draw(Vec2 size) const { DrawTriangles(list, view, size, firstIndex); }
};

void DrawIntoTexture(const Camera& camera) {
  static Shot shot;
  const Texture& target = *camera.target;
  const Vec2 size(target.width, target.height);
  shot.Look(camera, size);
  DrawInto({&target, size});
  if (shot.background) Flood(*shot.background);
  shot.Draw(size);
  BindTexture(Effects::PictureUnit, &target);
  glGenerateMipmap(GL_TEXTURE_2D);
}

// First those that draw into textures, since the window shows them.
bool ComesBefore(const Ref<Camera>& a, const Ref<Camera>& b) {
  if (!a->target != !b->target) return bool(a->target);
  return a->order < b->order;
}

std::span<const Ref<Camera>> Cameras() {
  static std::vector<Ref<Camera>> cameras;
  static uint32_t foundAt = 0;
  if (std::exchange(foundAt, Scenes::Switches()) != Scenes::Switches()) cameras = FindAll<Camera>();
  // Keeps the order of equals, and unlike the library's way takes no memory.
  for (auto next = cameras.begin(); next != cameras.end(); ++next)
    std::rotate(std::upper_bound(cameras.begin(), next, *next, ComesBefore), next, next + 1);
  return cameras;
}

// --- the window

void DrawAll(std::span<const Shot> shots) {
  DrawInto({nullptr, Window::Size()});
  Flood({0, 0, 0, 1});
  for (const Shot& shot : shots) {
    if (shot.background) Flood(*shot.background);
    shot.Draw(Window::Size());
  }
}

// A picture that stays from frame to frame, with a depth for each of its pixels.
void DrawIntoKept(Vec2 size) {
  static uint32_t frame = 0, color = 0, depth = 0;
  static Vec2 present{0};
  if (!frame) {
    glGenFramebuffers(1, &frame);
    glGenRenderbuffers(1, &color);
    glGenRenderbuffers(1, &depth);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glViewport(0, 0, int(size.x), int(size.y));
  if (std::exchange(present, size) == size) return;
  const auto attach = [&](uint32_t buffer, uint32_t format, uint32_t place) {
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorage(GL_RENDERBUFFER, format, int(size.x), int(size.y));
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  attach(color, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  attach(depth, GL_DEPTH_COMPONENT16, GL_DEPTH_ATTACHMENT);
}

void Flood(std::span<const Changes::Area> areas, Color color, uint32_t buffers = GL_COLOR_BUFFER_BIT) {
  glEnable(GL_SCISSOR_TEST);
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  for (const auto& [x, y, width, height] : areas) {
    glScissor(x, y, width, height);
    glClear(buffers);
  }
}

// Without a graphics card. All is drawn anew where something has changed; elsewhere the depth lets nothing through, and
// the processor is spared most of the work. While everything moves it goes straight into the window.
void DrawChanges(std::span<const Shot> shots) {
  static Changes changes;
  static bool allMoved = false, isKept = false;  // the second: what the last frame showed
  const Vec2 size = Window::Size();
  changes.Begin(size);
  for (const Shot& shot : shots)
    changes.Add(shot.list, shot.firstIndex, shot.view, shot.background.value_or(Color(0, 0, 0, 0)), newTextures);
  std::span<const Changes::Area> areas = changes.Find();

  const Changes::Area whole{0, 0, int(size.x), int(size.y)};
  const bool allMoves = areas.size() == 1 && areas[0].width >= whole.width && areas[0].height >= whole.height;
  const bool goesOn = std::exchange(allMoved, allMoves) && allMoves;
  const bool wasKept = std::exchange(isKept, !goesOn);
  if (goesOn) return DrawAll(shots);
  if (!wasKept) areas = {&whole, 1};

  DrawIntoKept(size);
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(true);
  glClearDepthf(0);
  glClear(GL_DEPTH_BUFFER_BIT);
  glClearDepthf(1);
  Flood(areas, {0, 0, 0, 1}, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  glDepthMask(false);
  glEnable(GL_DEPTH_TEST);
  for (const Shot& shot : shots) {
    if (shot.background) Flood(areas, *shot.background);
    shot.Draw(size);
  }
  glDisable(GL_DEPTH_TEST);

  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, int(size.x), int(size.y), 0, 0, int(size.x), int(size.y), GL_COLOR_BUFFER_BIT, GL_NEAREST);
  DrawInto({nullptr, size});
}

// --- over the whole frame

std::shared_ptr<Material> screenEffect;

void DrawScreenEffect() {
  static DrawList list;
  const Box view{{0, 0}, {1, 1}};
  list.Clear({0, 0}, 1 / Window::Size().y);
  list.material = screenEffect.get();
  list.AddBox({}, view, {{-1, -1}, {2, 2}});
  DrawTriangles(list, view, Window::Size());
}

}  // namespace

namespace Graphics {

int DrawCalls() { return drawCalls; }
void SetScreenEffect(std::shared_ptr<Material> material) { screenEffect = std::move(material); }

void DrawFrame() {
  static std::vector<Shot> shots;  // of the cameras that the window shows; they keep their memory
  drawCalls = 0;
  newTextures.clear();
  size_t count = 0;
  for (const Ref<Camera>& camera : Cameras()) {
    if (!camera->IsActive()) continue;
    if (camera->target) {
      DrawIntoTexture(*camera);
      continue;
    }
    if (count == shots.size()) shots.emplace_back();
    shots[count++].Look(*camera, Window::Size());
  }
  size_t lowest = count;
  while (lowest > 0 && (lowest == count || !shots[lowest].hidesOthers)) --lowest;
  const std::span<const Shot> seen = std::span(shots).subspan(lowest, count - lowest);
  Window::HasGraphicsCard() ? DrawAll(seen) : DrawChanges(seen);
  if (screenEffect) DrawScreenEffect();
}

void SavePicture(const std::string& file) {
  const int width = int(Window::Size().x), height = int(Window::Size().y);
  std::vector<uint32_t> pixels(size_t(width) * height), rows(pixels.size());
  DrawInto({nullptr, Window::Size()});
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  for (int y = 0; y < height; ++y)
    std::copy_n(&pixels[size_t(height - 1 - y) * width], width, &rows[size_t(y) * width]);
  for (uint32_t& pixel : rows) pixel |= 0xff000000;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(rows.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
  const bool saved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
  SDL_FreeSurface(surface);
  if (!saved) throw std::runtime_error(fmt::format("The picture {} can't be written: {}", file, SDL_GetError()));
}

}  // namespace Graphics
}  // namespace Engine
