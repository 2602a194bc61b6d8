// A data folder that only this test knows, for a player who has never played before.
#pragma once

#include "engine/application.h"
#include "engine/data/files.h"

namespace Engine {

struct OwnData {
  OwnData() {
    Application::Close();  // the test before stores the rest in its own folder
    Files::SetData(folder);
  }
  ~OwnData() {
    Application::Close();
    Files::SetData(before);
    std::filesystem::remove_all(folder);
  }
  OwnData(const OwnData&) = delete;

  static inline int count = 0;
  const Files::Path before = Files::Data(), folder = before / fmt::format("own-data-{}", ++count);
};

}  // namespace Engine
