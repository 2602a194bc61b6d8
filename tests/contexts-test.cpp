#include "commons/Runtime/Utilities/Contexts/contexts.h"

#include <gmock/gmock.h>

namespace Talvero::Commons {
namespace {

using testing::ElementsAre;

struct Ball {
  int number = 0, Key = 0;
};
using Balls = ReferenceContextCollectionBase<Ball>;
using Reports = ValueContextCollectionBase<Ball>;

template <class Collection>
std::vector<int> Numbers(Collection& balls) {
  std::vector<int> numbers;
  for (Ball& ball : balls.Values()) numbers.push_back(ball.number);
  return numbers;
}

TEST(Contexts, KeepTheirPlaceAndAreUsedAgain) {
  Balls balls(1);
  Ball& first = balls.Create({1});
  for (int i = 2; i < 100; ++i) balls.Create({i});
  EXPECT_EQ(first.number, 1);
  balls.Remove(first);
  EXPECT_EQ(balls.Count(), 98);
  Ball& again = balls.Create({.Key = 7});
  EXPECT_EQ(&again, &first);
  EXPECT_EQ(again.number, 0) << "nothing is left of its last use";
}

TEST(Contexts, RemovalsWaitForTheOutermostLoop) {
  Balls balls;
  for (int i = 1; i <= 4; ++i) balls.Create({i});
  for (Ball& ball : balls.Values()) {
    if (ball.number % 2) balls.SafeRemove(ball);
    if (ball.number == 1) balls.SafeRemove(ball);
    for (Ball& inner : balls.Values()) (void)inner;
    EXPECT_EQ(balls.Count(), 4);
  }
  EXPECT_THAT(Numbers(balls), ElementsAre(2, 4));
  balls.SafeRemove(*balls.First());
  EXPECT_THAT(Numbers(balls), ElementsAre(4)) << "at once when no loop is running";
}

TEST(Contexts, ARemovalIsForgottenWhenTheContextIsGoneAlready) {
  Balls balls;
  Ball& ball = balls.Create({1});
  for (Ball& visited : balls.Values()) {
    balls.SafeRemove(visited);
    balls.Remove(visited);
    EXPECT_EQ(&balls.Create({2}), &ball);
    break;
  }
  EXPECT_THAT(Numbers(balls), ElementsAre(2));
}

TEST(Contexts, ALoopVisitsWhatIsCreatedMeanwhile) {
  Balls balls;
  balls.Create({1});
  std::vector<int> visited;
  for (Ball& ball : balls.Values()) {
    visited.push_back(ball.number);
    if (ball.number < 50) balls.Create({ball.number + 1});
  }
  EXPECT_EQ(visited.size(), 50);
  balls.RemoveAll([](Ball& ball) { return ball.number > 3; });
  EXPECT_THAT(Numbers(balls), ElementsAre(1, 2, 3));
  EXPECT_EQ(balls.Sum([](const Ball& ball) { return float(ball.number); }), 6);
  balls.Clear();
  EXPECT_FALSE(balls.Any());
}

TEST(Contexts, ReportsHaveKeys) {
  Reports reports;
  Ball& first = reports.Create({1});
  reports.Create({2});
  EXPECT_EQ(first.Key, 1);
  reports.SafeRemove(first);
  reports.SafeRemove(first);
  EXPECT_EQ(reports.ActiveCount(), 2);
  int visited = 0;
  for (Ball& report : reports.Values()) {
    if (report.number < 3) reports.Create({3});
    Numbers(reports);
    EXPECT_GE(reports.ActiveCount(), 3) << "removals wait for the outermost loop";
    ++visited;
  }
  EXPECT_EQ(visited, 2) << "new ones wait for the next loop";
  EXPECT_EQ(reports.ActiveCount(), 3);
  EXPECT_EQ(reports.Create({5}).Key, 1) << "a freed key is used again";
  reports.Clear();
  EXPECT_EQ(reports.Create({6}).Key, 5) << "but not after everything was cleared";
}

TEST(Contexts, OneOfItsKind) {
  ContextSingleton<Ball> ball;
  ball.Create({1});
  EXPECT_THROW(ball.Create({2}), std::logic_error);
  ball.Delete();
  EXPECT_EQ(ball.Value(), nullptr);
  EXPECT_EQ(ball.Create({2}).number, 2);
}

}  // namespace
}  // namespace Talvero::Commons
