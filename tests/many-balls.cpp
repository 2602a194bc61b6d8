// Lets very many balls fall through each of the event's boards, and tells where they land and what they bring: what
// boards are built and balanced with.
#include <fmt/core.h>

#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/log.h"
#include "engine/random.h"
#include "gameplay/Runtime/Plinko/plinko-scope.h"
#include "gameplay/Runtime/Plinko/plinko-waves.h"
#include "tests/command-line.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {

struct FallenBalls {
  int balls = 0, waves = 0, outside = 0, pushes = 0;
  std::vector<int> slots;
  std::vector<float> seconds;
  std::map<BumperSize, int> hits, bursts;
  std::map<std::string, int> won;
  float longestWave = 0, allWaves = 0, longestAfterLaunch = 0;
};

class BallCounter : public Component {
 public:
  FallenBalls sum;
  DESCRIBE(BallCounter, (Component))

  void Listen() {
    MessageBus<PlinkoSlotTriggerContext>::RegisterListener(*this, [this](const PlinkoSlotTriggerContext& fallen) {
      const PlinkoBall& ball = *fallen.Collider->object->GetInParents<PlinkoBall>();
      ++sum.balls;
      ++sum.slots.at(fallen.SlotIndex);
      sum.seconds.push_back(ball.seconds);
      sum.pushes += ball.pushes;
    });
    MessageBus<PlinkoBumperDamageContext>::RegisterListener(
        *this, [this](const PlinkoBumperDamageContext& hit) { ++sum.hits[hit.Bumper->bumperSize]; });
    MessageBus<PlinkoBumperDestroyedContext>::RegisterListener(
        *this, [this](const PlinkoBumperDestroyedContext& burst) { ++sum.bursts[burst.Bumper->bumperSize]; });
  }
};
REGISTER(BallCounter)

static void Frame() { Application::Frame(0.1); }

// The event with one of its boards.
static void Load(int wave, const AssetReference<SceneObject>& shape, PlinkoLayoutConfiguration layout) {
  layout.ShapeIds = {shape};
  const auto progress = std::make_shared<Events::PlinkoEventProgress>();
  progress->Id = {"many-balls", "many-balls"};
  for (const auto& bumper : layout.LargeBumpers) progress->BumperStates.push_back({.Id = bumper.BumperId});
  const auto instance = std::make_shared<Events::ActivePlayerEvent>();
  instance->Id = progress->Id;
  static const Events::Event event;
  auto& loader = The<Events::IPlinkoRunLoader>();
  const Task<> load = loader.LoadPlinkoRunAsync({.StartingBalls = wave,
                                                 .MinimumLoadCount = wave,
                                                 .Event = {instance, &event},
                                                 .Layout = std::make_shared<PlinkoLayoutConfiguration>(layout),
                                                 .Progress = progress});
  for (int i = 0; i < 5; ++i) Frame();
  load.Result();
}

static FallenBalls Drop(int count, int wave, size_t board) {
  Application::StartHeadless();
  The<CloudServicesController>().StartAsync();  // analytics would warn of each event that has to wait
  Random::Seed(1 + board);
  const auto layout = ReadConfig<PlinkoLayoutConfiguration>("dozovuvi-board");
  Load(wave, layout->ShapeIds[board], *layout);
  auto& launcher = The<PlinkoBallLauncher>();
  auto& balls = The<ActivePlinkoBalls>();
  auto& resources = The<PlayerResourceHandler>();
  const float interval = The<PlinkoGameplaySettings>().ballLaunchInterval;
  BallCounter& counter = CreateObject("Counter").Add<BallCounter>();
  FallenBalls& sum = counter.sum;
  sum.slots.resize(layout->Tubes.size());
  counter.Listen();
  while (sum.balls + sum.outside < count) {
    resources.Update("balls", 2 * wave);
    for (int wait = Random::Range(1, 35); wait-- > 0;) Application::Frame(Random::Range(0.02f, 0.1f));  // it swings
    launcher.LaunchLoadedBalls();
    float seconds = 0;
    for (Frame(); !launcher.CanLaunch(); Frame()) {
      if (balls.Balls.empty() && seconds > 1) continue;  // the wave is being paid
      seconds += 0.1f;
      for (const Ref<PlinkoBall>& ball : balls.Balls) {
        const Vec2 place = Flat(ball->object->Position());
        if (std::abs(place.x) < 9.1f && place.y > -3 && place.y < 16 && ball->seconds < 120) continue;
        fmt::print("A ball is at {:.2f}, {:.2f} after {:.1f} s\n", place.x, place.y, ball->seconds);
        if (++sum.outside > 20) std::exit(1);
      }
    }
    ++sum.waves;
    // Each wave is a visit of its own: what a long one has won is too much for analytics.
    for (const ResourceAmount& reward : std::exchange(The<EarnedResources>(), {}))
      sum.won[reward.ResourceId] += reward.Amount;
    sum.allWaves += seconds;
    sum.longestWave = std::max(sum.longestWave, seconds);
    sum.longestAfterLaunch = std::max(sum.longestAfterLaunch, seconds - static_cast<float>(wave - 1) * interval);
  }
  const FallenBalls all = sum;
  Application::Close();
  return all;
}

static void Print(FallenBalls& sum, int wave, size_t board) {
  std::ranges::sort(sum.seconds);
  const auto part = [&](double share) { return sum.seconds[static_cast<size_t>(share * (sum.seconds.size() - 1))]; };
  const auto each = [&](int number) { return static_cast<double>(number) / sum.balls; };
  float all = 0;
  for (const float one : sum.seconds) all += one;
  fmt::print("\nBoard {}: {} balls in {} waves of {}. {} left it or lay still, {} were pushed on.\n", board + 1,
             sum.balls, sum.waves, wave, sum.outside, sum.pushes);
  fmt::print("slots        ");
  for (const int slot : sum.slots) fmt::print(" {:5.1f}%", 100 * each(slot));
  fmt::print("\nhits a ball   ");
  for (const auto& [size, hits] : sum.hits)
    fmt::print("{} {:.2f} ({} burst), ", NameOf(size), each(hits), sum.bursts[size]);
  fmt::print("\na ball brings ");
  for (const auto& [resource, amount] : sum.won) fmt::print("{:.3f} {}, ", each(amount), resource);
  fmt::print(
      "\na ball falls  {:.1f} s on average, half of them {:.1f} to {:.1f}, nine of ten {:.1f} to {:.1f}, longest "
      "{:.1f}\n",
      all / static_cast<float>(sum.balls), part(0.25), part(0.75), part(0.05), part(0.95), part(1));
  fmt::print("a wave lasts  {:.1f} s on average, longest {:.1f}; after its last ball was launched at most {:.1f}\n",
             sum.allWaves / static_cast<float>(sum.waves), sum.longestWave, sum.longestAfterLaunch);
}

}  // namespace Talvero::Ottrel::Gameplay

constexpr char usage[] = R"(many-balls [BALLS [WAVE]]

many-balls 200000     that many through each board, in waves of five as in the game
many-balls 2000 50    in waves of fifty
)";

int main(int count, char** given) {
  using namespace Talvero::Ottrel::Gameplay;
  const auto arguments = Talvero::ReadArguments(count, given, "([1-9][0-9]{0,8}( [1-9][0-9]{0,3})?)?", usage);
  const int balls = arguments.size() > 0 ? std::stoi(arguments[0]) : 10000;
  const int wave = arguments.size() > 1 ? std::stoi(arguments[1]) : 5;
  Engine::Files::SetData({});  // nothing is stored
  const size_t boards = Talvero::Commons::ReadConfig<PlinkoLayoutConfiguration>("dozovuvi-board")->ShapeIds.size();
  for (size_t board = 0; board < boards; ++board) {
    FallenBalls sum = Drop(balls, wave, board);
    Print(sum, wave, board);
  }
  return Engine::Log::ErrorCount() > 0;
}
