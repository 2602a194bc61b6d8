// Bumpers on the board below a boss. Each breaks after some hits, and gives what it shows.
#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/scene/animation.h"
#include "engine/ui/ui.h"
#include "gameplay/Runtime/Mechanics/bouncing.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoBumper : public Component {
 public:
  std::string id;  // of what it gives
  Ref<Bumper> bumper;
  Ref<Image> progressImage;  // the hits that it still stands
  Ref<SpriteRenderer> icon;
  Ref<Text> amount;
  DESCRIBE(PlinkoBumper, (Component), id, bumper, progressImage, icon, amount)
};

struct BossPlinkoBumperConfiguration {
  std::string BumperId;
  int Hp = 1;  // hits
  // One of them, or both.
  ResourceAmount ResourceReward;
  Talvero::Commons::GachaReward GachaReward;
  DESCRIBE(BossPlinkoBumperConfiguration, (), BumperId, Hp, ResourceReward, GachaReward)
};
class BossPlinkoBumperConfigurations : public Object {  // a document
 public:
  using List = std::vector<BossPlinkoBumperConfiguration>;
  List DefaultConfigurations;
  std::map<int, List> WorldOverrides;  // by the world's number, from 1: they take the place of all others
  DESCRIBE(BossPlinkoBumperConfigurations, (), DefaultConfigurations, WorldOverrides)

  const BossPlinkoBumperConfiguration* Get(std::string_view id, int world) const {
    const auto own = WorldOverrides.find(world);
    for (const auto& one : own == WorldOverrides.end() ? DefaultConfigurations : own->second)
      if (one.BumperId == id) return &one;
    return nullptr;
  }
};

class BossPlinkoBumperInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    const auto bumpers = FindAll<PlinkoBumper>();
    if (bumpers.empty()) return;
    configurations = ReadConfig<BossPlinkoBumperConfigurations>("BossPlinkoBumperConfigurations");
    for (const Ref<PlinkoBumper>& bumper : bumpers)
      if (const auto* configuration = configurations->Get(bumper->id, run->WorldIndex + 1))
        SetUp(*bumper, *configuration);
      else
        bumper->object->SetActive(false);
  }

 private:
  void SetUp(PlinkoBumper& bumper, const BossPlinkoBumperConfiguration& configuration) {
    const bool isSurprise = configuration.GachaReward.Pulls > 0;
    bumper.icon->sprite = isSurprise ? configuration.GachaReward.IconAddress.Get()
                                     : icons->LoadSprite(configuration.ResourceReward.ResourceId);
    bumper.amount->text =
        std::to_string(isSurprise ? configuration.GachaReward.Pulls : configuration.ResourceReward.Amount);
    bumper.bumper->maxHits = configuration.Hp;
    bumper.bumper->hit.Add(*this, [this, &bumper, &configuration](int hitsLeft) {
      bumper.progressImage->fillAmount = static_cast<float>(hitsLeft) / static_cast<float>(configuration.Hp);
      if (hitsLeft == 0) Pay(configuration, Flat(bumper.object->Position()));
    });
  }

  void Pay(const BossPlinkoBumperConfiguration& configuration, Vec2 place) {
    const auto pay = [&](const ResourceAmount& reward) {
      earned->Create({.Reward = reward, .ShowPop = true, .Position = place});
    };
    if (configuration.ResourceReward.Amount > 0) pay(configuration.ResourceReward);
    if (configuration.GachaReward.Pulls == 0) return;
    for (const auto& drawn : gachas->Resolve(configuration.GachaReward)) pay({drawn.ResourceId, drawn.Amount});
  }

  Needs<ActiveRun> run;
  Needs<GameplayRewards> earned;
  Needs<IResourceIconLoader> icons;
  Needs<Metagame::Commons::ResourceGachaResolver> gachas;
  std::shared_ptr<BossPlinkoBumperConfigurations> configurations;
};

REGISTER(PlinkoBumper)
REGISTER(BossPlinkoBumperConfiguration)
REGISTER(BossPlinkoBumperConfigurations)

ROOM_SYSTEMS(BossPlinkoBumperInitializationSystem)

}  // namespace Talvero::Ottrel::Gameplay
