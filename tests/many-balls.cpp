// Lets very many balls fall through each of the event's boards, and tells where they land: what boards are built and
// balanced with.
//
//   tools/build release many-balls && nice build/release/many-balls 200000
//
// They come in waves of five, as in the game; "many-balls 2000 50" takes waves of fifty.
#include <fmt/core.h>

#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/log.h"
#include "engine/random.h"
#include "gameplay/Runtime/Plinko/plinko-look.h"

namespace Talvero::Ottrel::Gameplay {

struct FallenBalls {
  int balls = 0, waves = 0, outside = 0, pushes = 0;
  std::vector<int> slots;
  std::vector<float> seconds;
  std::map<std::string, int> hits;  // by the bumper's name
  std::map<std::string, int> bursts;
  float longestWave = 0, allWaves = 0, longestAfterLaunch = 0;
};

class BallCounter : public Component {
 public:
  FallenBalls sum;
  DESCRIBE(BallCounter, (Component))

  void Listen(PlinkoLook& look) {
    look.landed.Add(*this, [this](const PlinkoBall& ball, int slot) {
      ++sum.balls;
      ++sum.slots.at(slot);
      sum.seconds.push_back(ball.seconds);
      sum.pushes += ball.pushes;
    });
  }
  // Bumpers come back after a wave.
  void ListenToBumpers() {
    for (const Ref<PlinkoBumper>& one : FindAll<PlinkoBumper>()) {
      one->bumper->hit.Remove(*this);
      one->bumper->hit.Add(*this, [this, name = one->object->name](int left) {
        ++sum.hits[name];
        sum.bursts[name] += left == 0;
      });
    }
  }
};
REGISTER(BallCounter)

static size_t boards = 1;  // of the event

static void Frame() { Application::Frame(0.1); }

static FallenBalls Drop(int count, int wave, size_t board) {
  Application::StartHeadless();
  Random::Seed(1 + board);
  Scenes::Load("PlinkoLook");
  Frame();
  Frame();
  const Ref<PlinkoLook> look = Find<PlinkoLook>();
  boards = look->shapes.size();
  look->UseShape(board);
  look->counters->SetActive(false);  // nothing has to fly there
  look->balls = wave;
  BallCounter& counter = CreateObject("Counter").Add<BallCounter>();
  counter.sum.slots.resize(look->tubes.size());
  counter.Listen(*look);
  while (counter.sum.balls + counter.sum.outside < count) {
    counter.ListenToBumpers();
    for (int wait = Random::Range(1, 35); wait-- > 0;) Application::Frame(Random::Range(0.02f, 0.1f));  // it swings
    look->Launch();
    float seconds = 0, alone = 0;
    for (Frame(); !look->CanLaunch(); Frame()) {
      const auto balls = FindAll<PlinkoBall>();
      if (balls.empty() && seconds > 1) continue;  // the board is being tidied up
      seconds += 0.1f;
      alone = seconds - static_cast<float>(wave - 1) * look->ballLaunchInterval;
      for (const Ref<PlinkoBall>& ball : balls) {
        const Vec2 place = Flat(ball->object->Position());
        if (std::abs(place.x) < 9.1f && place.y > -3 && place.y < 16 && ball->seconds < 120) continue;
        fmt::print("A ball is at {:.2f}, {:.2f} after {:.1f} s\n", place.x, place.y, ball->seconds);
        ++counter.sum.outside;
        if (counter.sum.outside > 20) std::exit(1);
      }
    }
    ++counter.sum.waves;
    counter.sum.allWaves += seconds;
    counter.sum.longestWave = std::max(counter.sum.longestWave, seconds);
    counter.sum.longestAfterLaunch = std::max(counter.sum.longestAfterLaunch, alone);
  }
  const FallenBalls sum = counter.sum;
  Application::Close();
  return sum;
}

static void Print(FallenBalls& sum, int wave, size_t board) {
  std::sort(sum.seconds.begin(), sum.seconds.end());
  const auto part = [&](double share) { return sum.seconds[static_cast<size_t>(share * (sum.seconds.size() - 1))]; };
  float all = 0;
  for (const float one : sum.seconds) all += one;
  fmt::print("\nBoard {}: {} balls in {} waves of {}. {} left it or lay still, {} were pushed on.\n", board + 1,
             sum.balls, sum.waves, wave, sum.outside, sum.pushes);
  fmt::print("slots       ");
  for (const int slot : sum.slots) fmt::print(" {:5.1f}%", 100.0 * slot / sum.balls);
  fmt::print("\nhits a ball  ");
  for (const auto& [name, hits] : sum.hits)
    fmt::print("{} {:.2f} ({} burst), ", name, static_cast<double>(hits) / sum.balls, sum.bursts[name]);
  fmt::print(
      "\na ball falls  {:.1f} s on average, half of them {:.1f} to {:.1f}, nine of ten {:.1f} to {:.1f}, longest "
      "{:.1f}\n",
      all / static_cast<float>(sum.balls), part(0.25), part(0.75), part(0.05), part(0.95), part(1));
  fmt::print("a wave lasts  {:.1f} s on average, longest {:.1f}; after its last ball was launched at most {:.1f}\n",
             sum.allWaves / static_cast<float>(sum.waves), sum.longestWave, sum.longestAfterLaunch);
}

}  // namespace Talvero::Ottrel::Gameplay

int main(int argumentCount, char** arguments) {
  using namespace Talvero::Ottrel::Gameplay;
  const int count = argumentCount > 1 ? std::atoi(arguments[1]) : 10000;
  const int wave = argumentCount > 2 ? std::atoi(arguments[2]) : 5;
  Engine::Files::SetData({});  // nothing is stored
  for (size_t board = 0; board < boards; ++board) {
    FallenBalls sum = Drop(count, wave, board);
    Print(sum, wave, board);
  }
  return Engine::Log::ErrorCount() > 0;
}
