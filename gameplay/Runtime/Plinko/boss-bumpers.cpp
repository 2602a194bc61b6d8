// Bumpers on the board below a boss. Each breaks after some hits, and gives what it shows.
#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "gameplay/Runtime/Plinko/plinko-bumper.h"
#include "gameplay/Runtime/Rewards/prize-counters.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"

namespace Talvero::Ottrel::Gameplay {

struct BossPlinkoBumperConfiguration {
  std::string BumperId;
  int Hp = 1;  // hits
  // One of them, or both.
  ResourceAmount ResourceReward;
  GachaReward GachaReward;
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
    return FindBy(&BossPlinkoBumperConfiguration::BumperId, id,
                  own == WorldOverrides.end() ? DefaultConfigurations : own->second);
  }
};

class BossPlinkoBumperInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    const auto bumpers = FindAll<PlinkoBumper>();
    if (bumpers.empty()) return;
    configurations = ReadConfig<BossPlinkoBumperConfigurations>("BossPlinkoBumperConfigurations");
    for (const Ref<PlinkoBumper>& bumper : bumpers)
      if (const auto* configuration = Find(*bumper))
        SetUp(*bumper, *configuration);
      else
        bumper->object->SetActive(false);
    MessageBus<PlinkoBumperDestroyedContext>::RegisterListener(
        *this, [this](const PlinkoBumperDestroyedContext& burst) { Pay(*burst.Bumper); });
  }

 private:
  const BossPlinkoBumperConfiguration* Find(const PlinkoBumper& bumper) const {
    return configurations->Get(bumper.Id, progress->GetCurrentWorldIndex() + 1);
  }

  void SetUp(PlinkoBumper& bumper, const BossPlinkoBumperConfiguration& configuration) const {
    const auto& [id, hp, resource, surprise] = configuration;
    bumper.SetHealth(hp, hp);
    if (surprise.Pulls > 0)
      bumper.DisplayRewards(surprise.IconAddress.Get(), surprise.Pulls);
    else if (resource.Amount > 0)
      bumper.DisplayRewards(icons->LoadSprite(resource.ResourceId), resource.Amount);
  }

  void Pay(const PlinkoBumper& bumper) {
    const BossPlinkoBumperConfiguration* configuration = Find(bumper);
    if (!configuration) return;
    const Vec2 place = Flat(bumper.object->Position());
    const auto pay = [&](const ResourceAmount& reward) {
      earned->Create({.Reward = reward, .ShowPop = true, .Position = place});
      if (!boss->HaveSpawnedBosslets) fountain->Show(reward, place);  // later, the counters show it
    };
    if (configuration->ResourceReward.Amount > 0) pay(configuration->ResourceReward);
    if (configuration->GachaReward.Pulls == 0) return;
    for (const auto& drawn : gachas->Resolve(configuration->GachaReward)) pay({drawn.ResourceId, drawn.Amount});
  }

  Needs<IGameProgressController> progress;
  Needs<BossRoomContext> boss;
  Needs<PrizeFountain> fountain;
  Needs<GameplayRewards> earned;
  Needs<ResourceIconLoader> icons;
  Needs<ResourceGachaResolver> gachas;
  std::shared_ptr<BossPlinkoBumperConfigurations> configurations;
};

REGISTER(BossPlinkoBumperConfiguration)
REGISTER(BossPlinkoBumperConfigurations)

ROOM_SYSTEMS(BossPlinkoBumperInitializationSystem)

}  // namespace Talvero::Ottrel::Gameplay
