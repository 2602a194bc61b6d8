// A card of a pack. It comes in as one of many, turns from one face to another while the light behind it tells its
// rarity, and stops at what was drawn. Then its bar fills. A tap anywhere hurries it, or sends it off.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Characters/UI/star-display.h"
#include "game-commons/Runtime/GachaPulls/UI/gacha-progress.h"
#include "game-commons/Runtime/Skills/skill-pool.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

struct RewardCardContext {
  std::string Id;                            // of the hero or the talent
  int CardsGiven = 0, CardsInInventory = 0;  // shards or copies: of this pull, and before it
  bool SkipAnimations = false;               // the first card takes its time, the others come fast
};

class RewardCardPresenter : public Presenter {
 public:
  void Prepare() override;
  void OnAnimationEvent(std::string_view name) override;

  Task<> PlayAcceptAsync();            // until the player has seen what it is
  Task<> ProgressToAsync(int amount);  // what the player has of it now
  Task<> WaitForClickAsync();          // one that came earlier counts

  const Needs<RewardCardContext> context;
  virtual Commons::Rarity Rarity() const = 0;
  virtual void Reveal() = 0;  // at once

 protected:
  virtual void ShowAnother(size_t turn) = 0;  // that might have come as well
  virtual Task<> Progress(int amount) = 0;
  Task<> FlipAsync(std::function<void()> change);  // while the card is edge-on
  Task<> FillAsync(int from, int to, int limit) { return progress->FillAsync(from, to, limit, speed); }

  Element<SceneObject> face{"Face"};
  Element<Text> name{"Name"};
  Element<StarDisplay> stars{"Stars"};
  Element<GachaProgress> progress{"Progress"};

 private:
  void SetSpeed(float times);

  Element<Animator> moves, amount{"Amount"};
  Element<Text> amountText{"Amount/Number"};
  Element<SceneObject> light{"Light"}, isNew{"New"};
  Element<Button> anywhere{"Anywhere"};
  Needs<IFeedbackController> feedbacks;
  std::function<void()> whenHidden;
  size_t turned = 0;
  float speed = 1;
  Source<> clicked{*this};
};

// The stage on which packs are opened.
class GachaPresenter final : public Presenter {
 public:
  void Prepare() override { purses->AddRequest(*this, {}); }  // none: nothing distracts
  const Element<SceneObject> CardContainer{"CardContainer"};

 private:
  Needs<DynamicResourceWidgets> purses;
};

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
