// What a canvas has gathered from the hierarchy below it, for its layout, its drawing and its pointers.
#pragma once

#include <span>

#include "engine/ui/ui.h"

namespace Engine {

// An object on a canvas, or one more renderer of the object before it.
struct UiElement {
  SceneObject* object = nullptr;
  int parent = -1;  // its place in the list; -1: none
  int next = 0;     // the place of the first one that doesn't hang below it

  Rect* rect = nullptr;
  Renderer* renderer = nullptr;
  Graphic* graphic = nullptr;
  Text* text = nullptr;
  const LayoutRules* layout = nullptr;
  LayoutElement* wishes = nullptr;
  CanvasGroup* group = nullptr;
  ScrollView* window = nullptr;
  bool isArranged = false;  // by a layout

  // What the groups and windows above it leave of it.
  float alpha = 1;
  bool touchable = true;
  Box clip, clipBelow;  // in the world
};

// Gives the rectangles their sizes and places, as far as others than before may follow from what has changed.
void Settle(std::span<UiElement> elements);

}  // namespace Engine
