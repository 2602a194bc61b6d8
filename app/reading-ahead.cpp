#include "app/reading-ahead.h"

#include "engine/data/assets.h"
#include "engine/log.h"
#include "engine/scene/scene.h"
#include "engine/time.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel {

ReadingAhead::ReadingAhead() {
  const auto add = [this](const std::string& address) {
    if (!address.empty()) reads.emplace_back([address] { Assets::Template(address); });
  };
  add("Main");
  for (const UI::PresenterClass* screen : UI::PresenterClass::All()) add(std::string(screen->address));
  for (const auto& hero : heroes->characters) add(hero->characterTemplate.address);
  add("daraz");
  add("Gameplay");
  reads.emplace_back([this] { skills.Get(); });
}

void ReadingAhead::Tick() {
  constexpr int64_t CalmAfter = 30;  // frames
  if (reads.empty() || Time::Frame() < Scenes::Since() + CalmAfter) return;
  Log::Guarded("reading ahead", reads.back());
  reads.pop_back();
}

}  // namespace Talvero::Ottrel
