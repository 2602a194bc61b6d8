#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/window.h"

namespace Engine {

float Camera::Aspect() const {
  if (aspect > 0) return aspect;
  const Vec2 size = target ? Vec2(target->width, target->height) : Window::Size();
  return size.x / size.y;
}

Box Camera::View() const { return Box::Around(object->Drawn().origin, Vec2(Aspect(), 1) * (2 * halfHeight)); }

Box Camera::ShakenView() const {
  const Box calm = View();
  const Vec2 way = shaker ? Flat(shaker->Position()) : Vec2(0);
  return {calm.min + way, calm.max + way};
}

Vec2 Camera::ViewportToWorld(Vec2 viewport) const {
  const Box view = View();
  return view.min + viewport * view.Size();
}

Vec2 Camera::WorldToViewport(Vec2 world) const {
  const Box view = View();
  return (world - view.min) / view.Size();
}

Vec2 Camera::ScreenToWorld(Vec2 pixels) const {
  const Vec2 upperLeft = pixels / Window::Size();
  return ViewportToWorld({upperLeft.x, 1 - upperLeft.y});
}

Vec2 Camera::WorldToScreen(Vec2 world) const {
  const Vec2 viewport = WorldToViewport(world);
  return Vec2(viewport.x, 1 - viewport.y) * Window::Size();
}

Ref<Camera> Camera::Main() {
  static Ref<Camera> main;
  if (!main || !main->IsActive() || main->object->name != "MainCamera") {
    main = nullptr;
    for (const Ref<Camera>& camera : FindAll<Camera>())
      if (camera->object->name == "MainCamera") return main = camera;
  }
  return main;
}

REGISTER(Camera)

}  // namespace Engine
