// Tells the player in the menu when nothing can be stored, or when something of his was lost.
#pragma once

#include "engine/data/files.h"
#include "engine/time.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel::MainMenu {

class StorageNotice final : public virtual Service, public ITickable {
 public:
  void Tick() override {
    static int told = 0;  // lost files
    if (root->TopOverlay()) next = std::max(next, Time::UnscaledNow() + 1);
    const Files::Trouble& trouble = Files::GetTrouble();
    const bool isFailing = !trouble.whyNothingIsStored.empty();
    if ((!isFailing && trouble.lostFiles == told) || Time::UnscaledNow() < next) return;
    next = Time::UnscaledNow() + 120;  // seconds
    if (isFailing)
      return Tell("Nothing is saved!", "Your disk is full or locked. Make some room, or all you reach now is lost.");
    told = trouble.lostFiles;
    Files::TellLoss();
    Tell("Something is damaged", "A part of your saved game can't be read any more. All the rest is still here.");
  }

 private:
  void Tell(std::string title, std::string text) const {
    ui->CreateOverlay<YesNoPresenter>(
        YesNoContext{.Title = std::move(title), .Text = std::move(text), .YesText = "Ok"});
  }

  double next = Time::UnscaledNow() + 1;  // when the menu has come in, and whatever else is open has closed
  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::Ottrel::MainMenu
