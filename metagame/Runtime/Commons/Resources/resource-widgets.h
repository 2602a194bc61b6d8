// Purses: how much the player has of a resource, and when the next one comes by itself. They hang in a bar above
// everything. Each screen tells which ones it needs while it is open:
//
//   purses->AddRequest(*this, {price.ResourceId});
//
// Those of the screen that opened last are seen, and when it leaves, those of the one below. What still flies towards a
// purse counts once it has arrived.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/event.h"
#include "ui/ui-root.h"

namespace Talvero::Metagame::Commons::inline Resources {

struct ResourceWidgetDisplayRequest {
  std::vector<std::string> ResourceIds;  // of the purses, from left to right
  bool IsAboveOverlays = false;          // a popup or another screen asked for them, and they lie above it
};

class DynamicResourceWidgets final : public virtual Service {
 public:
  // Stands until the requester ends or takes it back. The next one of the same requester takes its place.
  void AddRequest(const Owner& requester, std::vector<std::string> resourceIds);
  void RemoveRequest(const Owner& requester);

  const ResourceWidgetDisplayRequest& Current() const;  // the last one that stands
  Event<> Changed;

 private:
  struct Standing;

  std::vector<std::shared_ptr<Standing>> requests;
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::Metagame::Commons::inline Resources
