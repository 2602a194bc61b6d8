// What a canvas has gathered from the hierarchy below it, for its layout, its drawing and its pointers.
#pragma once

#include <span>
#include <tuple>

#include "engine/ui/ui.h"

namespace Engine {

// What the layout and the look of an element follow from. While none of it changes on a canvas, all there stays.
struct UiInput {
  std::array<uint64_t, 6> rect{};  // the bits of its fields, and of where its object stands
  Placement window;
  std::tuple<float, bool> group;
  std::tuple<Direction, float, Vec4, Vec2, Vec2, bool, bool> layout;
  std::tuple<bool, bool, float, float> wishes;
  std::string text;
  float textSize = 0;
};

// An object on a canvas, or one more renderer of the object before it.
struct UiElement {
  SceneObject* object = nullptr;
  int parent = -1;  // its place in the list; -1: none
  int next = 0;     // the place of the first one that doesn't hang below it

  Rect* rect = nullptr;
  Renderer* renderer = nullptr;
  Graphic* graphic = nullptr;
  Text* text = nullptr;
  Layout* layout = nullptr;
  LayoutElement* wishes = nullptr;
  CanvasGroup* group = nullptr;
  ScrollView* window = nullptr;
  bool isArranged = false;  // by a layout

  UiInput input;  // as it was last noted

  // What the groups and windows above it leave of it.
  float alpha = 1;
  bool touchable = true;
  Box clip, clipBelow;  // in the world
};

// Some that follow each other in the list.
struct UiRange {
  int first = 0, end = 0;
};

struct UiChange {
  UiRange layout;     // whose places and sizes may no longer be right
  bool look = false;  // whether other parts of them are seen and touched
};
UiChange NoteInput(std::span<UiElement> elements, UiRange among);  // since this was called last

// Gives the rectangles among these their sizes and places.
void Settle(std::span<UiElement> elements, UiRange among);

}  // namespace Engine
