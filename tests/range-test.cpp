// The throwing range, played: by a recorded player who throws every hero once, and by a machine that throws anything.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <set>
#include <sstream>

#include "engine/geometry.h"
#include "engine/random.h"
#include "engine/recording.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "tests/in-the-range.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct RangeTest : InTheRange {};

struct ThrowReport {
  std::string hero;
  float farthest = 0;  // from where it was first seen
  bool fired = false;
  int broken = 0;  // blocks, until the next throw
};

// Play drives the game frame by frame; after each frame Watch turns what it finds in the queues
// into one report per throw.
struct RecordedRangeTest : RangeTest {
  // Everything that moves, to the last bit.
  static std::vector<float> State() {
    std::vector<float> state;
    for (const Ref<Body>& body : FindAll<Body>()) {
      const Vec2 place = body->Position(), velocity = body->Velocity();
      state.insert(state.end(), {place.x, place.y, body->Rotation(), velocity.x, velocity.y});
    }
    return state;
  }

  void Watch() {
    for (const InFlightCharacterContext& flight : The<InFlightCharacterQueue>().Values()) {
      const Vec2 place = Flat(flight.Character->object->Position());
      // FireTime tells throws apart: a new value begins a report, the same one goes on with the
      // last. This needs a recording with one flight at a time.
      if (flight.FireTime != thrownAt) {
        thrownAt = flight.FireTime;
        start = place;
        throws.push_back({.hero = flight.Character->id});
      }
      throws.back().farthest = std::max(throws.back().farthest, glm::distance(start, place));
    }
    for (const AbilityExecutionContext& ability : The<AbilityExecutionQueue>().Values())
      if (ability.AbilityCastingContext.Id() == throws.back().hero) throws.back().fired = true;
    // The stats hold totals, so a report gets the growth since the frame before: from 5 to 8 adds
    // 3. Blocks that break late still fall to the latest throw.
    int all = 0;
    for (const auto& [material, count] : The<RoomStats>().BlocksDestroyed) all += count;
    if (!throws.empty()) throws.back().broken += all - broken;
    broken = all;
  }

  void Play(const Files::Path& recording = Files::Content().parent_path() / "tests/recordings/range.jsonl") {
    Recording player(recording);
    Random::Seed(1);  // however much was drawn while everything was loaded
    const double begin = Time::UnscaledNow();
    while (!player.IsOver()) {
      // Input comes before the frame that must act on it, and its time counts from the start of
      // Play, however long loading took.
      player.Play(Time::UnscaledNow() - begin);
      Application::Frame();
      Watch();
    }
  }

  std::vector<ThrowReport> throws;
  // Below any time of a throw, so that even one at 0 opens a report.
  float thrownAt = -1;
  Vec2 start{0};
  int broken = 0;
};

TEST_F(RecordedRangeTest, EveryHeroFliesFiresBreaksAndComesBack) {
  Play();
  std::set<std::string> heroes;
  for (const ThrowReport& thrown : throws) {
    heroes.insert(thrown.hero);
    EXPECT_GT(thrown.farthest, 5) << thrown.hero;
    EXPECT_TRUE(thrown.fired) << thrown.hero;
    EXPECT_GT(thrown.broken, 0) << thrown.hero;
  }
  EXPECT_EQ(heroes.size(), 7u);
  const Ref<Character> waiting = The<DarazContext>().LoadedCharacter;
  EXPECT_THAT(FindAll<Character>(), testing::ElementsAre(waiting));  // all others are back in their pool
}

// What newcomers try first.
TEST_F(RecordedRangeTest, PlaysTheExampleOfTheReadme) {
  std::istringstream readme(*Files::Read(Files::Content().parent_path() / "README.md"));
  std::string example;
  // Takes the indented lines that begin with "at", but none that mention a picture or quit. They
  // go into a file of their own because Play reads from a path.
  for (std::string line; std::getline(readme, line);)
    if (line.starts_with("    {\"at\"") && line.find("picture") == line.npos && line.find("quit") == line.npos)
      example += line + "\n";
  const Files::Path recording = Files::Data() / "readme.jsonl";
  Files::Write(recording, example);
  Play(recording);
  EXPECT_EQ(throws.size(), 1u);
  EXPECT_EQ(The<GameplayStateHandler>().State(), GameplayState::Paused);
}

// Two copies of this moment play on by themselves.
TEST_F(RecordedRangeTest, EndsTheSameEachTime) {
  // The parent itself doesn't play, so the second call starts from the same state as the first.
  // The floats come back as raw bytes, which makes the comparison exact.
  const auto playInACopy = [this] {
    int ends[2];
    EXPECT_EQ(pipe(ends), 0);
    const pid_t copy = fork();
    if (copy == 0) {
      Play();
      const std::vector<float> state = State();
      const size_t size = state.size() * sizeof(float);
      // _exit leaves at once; a plain return would carry the child on into the rest of the tests.
      _exit(write(ends[1], state.data(), size) == static_cast<ssize_t>(size) ? 0 : 1);
    }
    // With its own writing end still open, the parent would never see the end of the data.
    close(ends[1]);
    std::string state;
    char part[4096];
    for (ssize_t size; (size = read(ends[0], part, sizeof part)) > 0;) state.append(part, size);
    close(ends[0]);
    int status = 0;
    // Waiting comes after reading, as a child with more bytes than the pipe holds stays in write
    // until they are fetched.
    waitpid(copy, &status, 0);
    EXPECT_EQ(status, 0);
    return state;
  };
  const std::string first = playInACopy();
  // Two empty answers would be equal as well.
  EXPECT_FALSE(first.empty());
  EXPECT_TRUE(playInACopy() == first);
}

// Drags and taps without sense: with two fingers, past the edges, while heroes vanish or towers come up. THROWS=2000
// makes it a long one.
TEST_F(RangeTest, TakesAnyInput) {
  const char* wanted = std::getenv("THROWS");
  const int throws = wanted ? std::atoi(wanted) : 60;
  // Inactive heroes count too, and the number must be the same at the end: none lost, none made on
  // top.
  const size_t heroes = FindAll<Character>(Inactive::Include).size();
  const auto anywhere = [] { return Vec2(Random::Range(-200.0f, 1500.0f), Random::Range(-200.0f, 900.0f)); };
  const auto wait = [](float most) {
    // The most is in seconds of 60 frames. Counting down to 0 inclusive gives at least one frame,
    // so 1.5 means 1 to 91.
    for (int frames = static_cast<int>(Random::Range(0.0f, most) * 60); frames >= 0; --frames) Application::Frame();
  };

  for (int i = 0; i < throws; ++i) {
    const int finger = Random::Value() < 0.8f ? 0 : 1;
    const Vec2 press = Random::Value() < 0.8f ? Vec2(400, 400) : anywhere();
    Input::Point(PointerChange::Down, press, finger);
    for (int moves = Random::Range(0, 4); moves > 0; --moves) {
      wait(0.1f);
      Input::Point(PointerChange::Move,
                   Random::Value() < 0.8f ? press + Vec2(Random::Range(-260.0f, 10.0f), Random::Range(-150.0f, 200.0f))
                                          : anywhere(),
                   finger);
    }
    // This finger is not lifted here: it stays down into later throws, until one of them lifts it
    // or ReleaseAll comes.
    if (Random::Value() < 0.1f) Input::Point(PointerChange::Down, anywhere(), 1 - finger);
    Input::Point(PointerChange::Up, Random::Value() < 0.9f ? Vec2(200, 500) : anywhere(), finger);
    if (Random::Value() < 0.1f) Input::ReleaseAll();
    // Nine of the values, -8 to 0, press nothing, so most throws go without this.
    for (int fresh = Random::Range(-8, 3); fresh > 0; --fresh) {
      Input::Press("R");
      Input::Release("R");
      wait(0.5f);
    }
    wait(1.5f);
    // Looked at after each throw, so that a NaN or an infinity is caught near its cause.
    for (const Ref<Body>& body : FindAll<Body>())
      ASSERT_TRUE(IsFinite(body->Position()) && IsFinite(body->Velocity())) << body->object->name;
  }

  Input::ReleaseAll();
  const Ref<Character>& waiting = The<DarazContext>().LoadedCharacter;
  const auto isAlone = [&] { return waiting && FindAll<Character>().size() == 1; };
  // 3600 frames are the limit: a hero that never comes back fails the checks below instead of
  // hanging the test.
  for (int i = 0; i < 60 * 60 && !isAlone(); ++i) Application::Frame();  // some roll far
  EXPECT_THAT(FindAll<Character>(), testing::ElementsAre(waiting));
  EXPECT_EQ(FindAll<Character>(Inactive::Include).size(), heroes);
  EXPECT_LT(FindAll<Body>(Inactive::Include).size(), 900u);
  // Proof that the random input did lead to shots: 60 throws need at least 7.
  EXPECT_GT(The<RoomStats>().ShotsFired, throws / 10);
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
