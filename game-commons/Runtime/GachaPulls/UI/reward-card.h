// A card of a pack: it comes in, trembles, turns over, and its bar fills. A tap anywhere hurries it, or sends it off.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Characters/UI/star-display.h"
#include "game-commons/Runtime/Skills/skill-pool.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

struct RewardCardContext {
  std::string Id;                            // of the hero or the talent
  int CardsGiven = 0, CardsInInventory = 0;  // shards or copies: of this pull, and before it
  bool SkipAnimations = false;               // the first card takes its time, the others come fast
};

class RewardCardPresenter : public UI::Presenter {
 public:
  void Prepare() override;
  void OnFeedbackEvent(std::string_view name) override { feedbacks->PlayFeedback(name); }
  Task<> PlayAcceptAsync() { return view->Play("Accept"); }
  Task<> ProgressToAsync(int amount);
  Task<> WaitForClickAsync() const { return clicked; }  // one that came earlier counts

 protected:
  virtual void ShowProgress(int amount) = 0;  // calls SetProgress
  void SetProgress(int reached, int limit);

  const Needs<RewardCardContext> context;
  UI::Element<Text> name{"Name"};
  UI::Element<StarDisplay> stars{"Stars"};

 private:
  void SetSpeed(float speed);

  UI::Element<Text> amount{"Amount"}, count{"Shards/Label"};
  UI::Element<Image> bar{"Shards/Fill"};
  UI::Element<SceneObject> isNew{"New"};
  UI::Element<Button> anywhere{"Anywhere"};
  Needs<Talvero::Commons::IFeedbackController> feedbacks;
  Source<> clicked{*this};
};

// The stage on which packs are opened.
class GachaPresenter final : public UI::Presenter {
 public:
  const UI::Element<SceneObject> CardContainer{"CardContainer"};
};

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
