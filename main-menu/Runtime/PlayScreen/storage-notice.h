// Tells the player in the menu when nothing can be stored, or when something of his was lost.
#pragma once

#include "engine/data/files.h"
#include "engine/time.h"
#include "ui/ui-factory.h"
#include "ui/ui-root.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel::MainMenu {

class StorageNotice final : public virtual Service, public ITickable {
 public:
  void Tick() override;

 private:
  Task<> TellLoss(std::vector<std::string> files) const;
  std::shared_ptr<YesNoPresenter> Tell(std::string title, std::string text) const;

  double next = Time::UnscaledNow() + 1;  // when the menu has come in, and whatever else is open has closed
  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::Ottrel::MainMenu
