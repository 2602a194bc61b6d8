// A bumper with a prize in it: it cracks with every hit and bursts at the last one. It only sends messages; the code
// that has put it on the board pays the prize.
#pragma once

#include "engine/ui/ui.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "gameplay/Runtime/Mechanics/bouncing.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoBumper : public Component {
 public:
  Events::BumperSize bumperSize{};
  std::string Id;  // of what it gives
  Ref<Bumper> bumper;
  std::vector<Ref<SceneObject>> cracks;  // switched on one after the other
  EffectName burst;
  FeedbackName burstFeedback;
  Ref<Image> progressImage;  // the hits that it still stands
  Ref<SpriteRenderer> icon;  // of its prize; none: it doesn't tell
  Ref<Text> amount;

  int Hp() const { return bumper->HitsLeft(); }
  int MaxHp() const { return bumper->maxHits; }
  float Left() const { return Clamp01(static_cast<float>(Hp()) / static_cast<float>(MaxHp())); }  // as a part of it
  void SetHealth(int hp, int maxHp);
  void SetProgress(float left);  // as a part of the whole
  void DisplayRewards(std::shared_ptr<Sprite> icon, int amount);

  void OnCreated() override;
  DESCRIBE(PlinkoBumper, (Component), bumperSize, Id, bumper, cracks, burst, burstFeedback, progressImage, icon, amount)

 private:
  void ShowHealth();
  void Burst();
};

// Messages. At its last hit, both are sent.
struct PlinkoBumperDamageContext {
  Ref<PlinkoBumper> Bumper;
};
struct PlinkoBumperDestroyedContext {
  Ref<PlinkoBumper> Bumper;
};

}  // namespace Talvero::Ottrel::Gameplay
