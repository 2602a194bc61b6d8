// The shop: a shelf for each kind of thing, and a tile for everything that is offered.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/scene/scene.h"

namespace Talvero::Metagame::inline Shop {

// Names what hangs here: a shelf by the category that lies on it, a mark on a tile by the things that wear it.
class ShopTag : public Component {
 public:
  std::string tag;
  DESCRIBE(ShopTag, (Component), tag)
};

// Holds a shelf's tiles, so many in each row; what doesn't fit isn't shown.
class ShopGridPanel : public Component {
 public:
  int maxItemsPerRow = 10;
  std::vector<Ref<SceneObject>> rows;

  SceneObject* GetVacantContainer() const;  // nullptr when all rows are full
  void Clear();
  DESCRIBE(ShopGridPanel, (Component), maxItemsPerRow, rows)
};

// What some scenes sell beside the catalogue: a template with a view that does everything else by itself.
struct ShopGacha {
  std::string Address;
};

// What every scene registers from which players are sent to the shop.
struct SceneShopBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Shop
