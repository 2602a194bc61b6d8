#include "app/reading-ahead.h"

#include "engine/data/assets.h"
#include "engine/log.h"
#include "engine/scene/scene.h"
#include "engine/time.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel {

ReadingAhead::ReadingAhead() : addresses{"Gameplay", "Main"} {
  for (const UI::PresenterClass* screen : UI::PresenterClass::All())
    if (!screen->address.empty()) addresses.emplace_back(screen->address);
}

void ReadingAhead::Tick() {
  constexpr int64_t CalmAfter = 30;  // frames
  if (addresses.empty() || Time::Frame() < Scenes::Since() + CalmAfter) return;
  Log::Guarded("reading ahead", [this] { Assets::Template(addresses.back()); });
  addresses.pop_back();
}

}  // namespace Talvero::Ottrel
