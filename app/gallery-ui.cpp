// The gallery's pages of small things that move by themselves: counters, drawers, switches, words that pop up.
#include "engine/random.h"
#include "ui/feedback-settings.h"
#include "ui/overlay-text.h"
#include "ui/pop-text.h"
#include "ui/ramping.h"
#include "ui/sliding-drawers.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel {

class CountersPage : public Presenter {
 public:
  void Prepare() override {
    health->SetMaxValue(100);
    health->SetValue(80, true);
    gold->SetValue(250, true);
    // Starts from the value the bar is heading for and not from the one it shows, so quick clicks
    // add up: 80, 50, 20, and then 0, as the maximum stops it from going to -10.
    hit->clicked.Add(*this, [this] { health->SetValue(std::max(0.0f, health->TargetValue() - 30), false); });
    heal->clicked.Add(*this, [this] { health->SetValue(100, false); });
    // Here too the target counts: from 250 two quick clicks lead to 12,750 and 25,250.
    earn->clicked.Add(*this, [this] { gold->SetValue(gold->TargetValue() + 12'500, false); });
    openDrawers->clicked.Add(*this, [this] { ShowNext(); });
    closeDrawers->clicked.Add(*this, [this] { drawers->HideAll(); });
    for (const char* name : {"First", "Second", "Third"}) {
      waiting.push_back(view->Part(name).Get<Rect>());
      drawers->AddDrawer(waiting.back(), false);
    }
  }

 private:
  // The remainder leads from the third drawer back to the first. Closing all drawers doesn't reset
  // next, so the round goes on where it stopped.
  void ShowNext() { drawers->ShowDrawer(waiting[next++ % waiting.size()]); }

  Element<RampingBarView> health{"Health"};
  Element<RampingText> gold{"Gold/Amount"};
  Element<Button> hit{"Hit"}, heal{"Heal"}, earn{"Earn"}, openDrawers{"Open"}, closeDrawers{"CloseAll"};
  Element<SlidingDrawerContainerView> drawers{"Drawers"};
  std::vector<Ref<Rect>> waiting;
  size_t next = 0;
};
PRESENTER(CountersPage)

class HeroShelf : public Presenter {};
// The class is empty and only gives CreateOverlay a type to ask for.
PRESENTER(HeroShelf, "hero-shelf")

class WindowPage : public Presenter {
 public:
  void Prepare() override {
    open->clicked.Add(*this, [this] { ui->CreateOverlay<HeroShelf>(); });
  }

 private:
  Element<Button> open{"Open"};
  Needs<UiFactory> ui;
};
PRESENTER(WindowPage)

class WordsPage : public Presenter {
 public:
  void Prepare() override {
    // This text is placed by an object and an offset from it, while the next button gives a
    // position alone, drawn anew at each click.
    pop->clicked.Add(*this, [this] { texts->Show("+50", *pop->object, {0, 60}); });
    place->clicked.Add(*this, [this] { texts->Show("Here!", {Random::Range(-4, 4), Random::Range(-2, 2)}); });
    // The three buttons pass the same key, so that only the type of the message differs.
    notice->clicked.Add(*this, [this] { notices->Show("character_not_unlocked", OverlayTextType::Info); });
    warning->clicked.Add(*this, [this] { notices->Show("character_not_unlocked", OverlayTextType::Warning); });
    error->clicked.Add(*this, [this] { notices->Show("character_not_unlocked", OverlayTextType::Error); });
  }

 private:
  Element<Button> pop{"Pop"}, place{"Place"}, notice{"Notice"}, warning{"Warning"}, error{"Error"};
  Needs<PopTextController> texts;
  NeedsRef<OverlayTextContainer> notices;
};
PRESENTER(WordsPage)

}  // namespace Talvero::Ottrel
