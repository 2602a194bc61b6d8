/*
 * Follows numbered things through a pool to see that what came back goes out before anything new
 * is made, that no more are kept than the limit allows, and that what was destroyed meanwhile is
 * passed over.
 */
#include "engine/pool.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/scene.h"

namespace Engine {
namespace {

using testing::ElementsAre;

TEST(Pool, HandsOutWhatCameBackBeforeMakingMore) {
  int made = 0;
  std::vector<std::string> told;
  const auto tell = [&](const char* what) {
    return [&told, what](int& number) { told.push_back(what + std::to_string(number)); };
  };
  Pool<int> pool({[&] { return ++made; }, tell("take "), tell("release "), tell("destroy ")}, 2);
  pool.Warm(5);
  EXPECT_EQ(pool.Kept(), 2);
  const int a = pool.Take(), b = pool.Take(), c = pool.Take();
  EXPECT_EQ(made, 3);
  told.clear();
  pool.Release(a);
  EXPECT_THROW(pool.Release(a), std::logic_error);
  pool.Release(b);
  pool.Release(c);
  // Warming kept 1 and 2, and the last kept goes out first, so a is 2, b is 1 and c is a new 3.
  // Returned last, 3 finds both places taken.
  EXPECT_THAT(told, ElementsAre("release 2", "release 1", "release 3", "destroy 3"));
  EXPECT_NE(pool.Take(), pool.Take());
  EXPECT_EQ(made, 3);
}

TEST(Pool, LeavesOutWhatWasDestroyedMeanwhile) {
  Pool<Ref<SceneObject>> pool({[] { return Ref(&CreateObject("splash")); }});
  const auto first = pool.Take();
  pool.Release(first);
  Destroy(*first);
  EXPECT_TRUE(pool.Take());
  Scenes::Close();
}

}  // namespace
}  // namespace Engine
