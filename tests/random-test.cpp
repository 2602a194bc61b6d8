/*
 * Holds the seeded generator, the hashes and the helpers that choose by chance to fixed results.
 * Numbers that must stay as they are stand as literals; for the helpers a second generator of the
 * same seed is stepped by hand, and equal states show equal use of it. A draw moves the state, so
 * the order of lines within a test is part of what it expects.
 */
#include <gmock/gmock.h>

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Utilities/Hashing/hashing.h"
#include "commons/Runtime/Utilities/random-choice.h"

namespace Talvero::Commons::inline Utilities {
namespace {

// Stored runs go on with these very numbers.
TEST(SeededRandom, DrawsItsSequence) {
  const auto random = RandomFactory().Create(12345);
  EXPECT_EQ(random->State(), 3336926330);
  EXPECT_EQ(random->Next(-10, 90), 67);
  // Hexadecimal literals give the exact bits, so a change in rounding shows too.
  EXPECT_EQ(random->Next(-1.5f, 2.5f), 0x1.4a82p-4f);
  EXPECT_EQ(random->NextUInt(), 2816511903);
  EXPECT_EQ(random->Next(Vec3(0, 10, -5), Vec3(1, 20, 5)), Vec3(0x1.d239p-2f, 0x1.758ed2p+3f, 0x1.529858p+1f));
  EXPECT_EQ(random->State(), 4285686168);
  EXPECT_EQ(random->Seed(), 12345);
}

TEST(SeededRandom, GoesOnFromAStoredState) {
  RandomFactory factory;
  const auto first = factory.Create(7);
  first->NextUInt();
  const auto second = factory.CreateWithSeedAndState(7, first->State());
  for (int i = 0; i < 5; ++i) EXPECT_EQ(second->Next(INT_MIN, INT_MAX), first->Next(INT_MIN, INT_MAX));

  const uint32_t before = first->State();
  // An empty range still costs a draw; otherwise later numbers would depend on the bounds asked
  // for.
  EXPECT_EQ(first->Next(5, 5), 5);
  EXPECT_NE(first->State(), before);
}

TEST(SeededRandom, OfSeedZeroDrawsTheSmallest) {
  const auto random = RandomFactory().Create(0);
  EXPECT_EQ(random->Next(3, 100), 3);
  EXPECT_EQ(random->Next(0.5f, 100.0f), 0.5f);
  EXPECT_EQ(random->NextUInt(), UINT32_MAX);
}

TEST(SeededRandom, WithoutASeedIsAnotherEachTime) {
  RandomFactory factory;
  EXPECT_NE(factory.Create()->State(), factory.Create()->State());
}

TEST(Hashes, MakeTheSeedsOfStoredEvents) {
  EXPECT_EQ(FNV1::ComputeHash({}), 2166136261);
  EXPECT_EQ(FNV1::ComputeHash({0}), 84696351);
  EXPECT_EQ(FNV1::ComputeHash({1, 2, 3}), 1456420779);

  EXPECT_EQ(HashingUtilities::Djb2(""), 5381);
  // One step multiplies by 33 and adds the character: 5381 * 33 + 97 = 177670.
  EXPECT_EQ(HashingUtilities::Djb2("a"), 177670);
  EXPECT_EQ(HashingUtilities::Djb2("daily-2026-12-23-world"), 594254694);
  // Text counts in UTF-16 units, not UTF-8 bytes: 381, 55357 and 56832 are added in turn, giving
  // 177954, 5927839 and 195675519.
  EXPECT_EQ(HashingUtilities::Djb2("Ž😀"), 195675519);

  EXPECT_EQ(StringUtility::AsUintSeed(""), 1161272754);
  EXPECT_EQ(StringUtility::AsUintSeed("loot"), 2786945639);
  EXPECT_EQ(StringUtility::AsUintSeed("Žofie"), 2290444902);
}

TEST(RandomChoice, FollowsTheGenerator) {
  const auto a = RandomFactory().Create(9), b = RandomFactory().Create(9);
  std::vector<int> first{1, 2, 3, 4, 5, 6}, second = first;
  Shuffle(first, *a);
  // The upper bound is exclusive: n = 6 draws an index from 0 to 5. Going from back to front is
  // part of the result, as another order would make another list of the same five draws.
  for (int n = 6; n > 1; --n) std::swap(second[n - 1], second[b->Next(0, n)]);
  EXPECT_EQ(first, second);
  EXPECT_EQ(Random(first, *a), second[b->Next(0, 6)]);
  EXPECT_EQ(a->State(), b->State());

  std::vector<int> one{1}, none;
  Shuffle(one, *a);
  // A list of one has nothing to swap and must not draw.
  EXPECT_EQ(a->State(), b->State());
  EXPECT_THROW(Random(none, *a), std::out_of_range);
}

TEST(RandomChoice, ByWeight) {
  const auto random = RandomFactory().Create(1);
  const auto weight = [](int item) { return float(item); };

  const std::vector<int> items{1, 0, 3};
  int drawn[4] = {};
  for (int i = 0; i < 4000; ++i) ++drawn[*WeightedChoice(*random, items, weight)];
  // The weights 1, 0 and 3 add up to 4, so the 3 should come in three quarters of 4000 draws and
  // the 0 not once.
  EXPECT_EQ(drawn[0], 0);
  EXPECT_NEAR(drawn[3], 3000, 100);

  const uint32_t before = random->State();
  const std::vector<int> weightless{0, 0}, none;
  EXPECT_EQ(WeightedChoice(*random, weightless, weight), nullptr);
  EXPECT_EQ(WeightedChoice(*random, none, weight), nullptr);
  EXPECT_EQ(random->State(), before);
}

TEST(RandomChoice, UnseededStaysWithin) {
  std::vector<int> list{1, 2, 3, 4};
  Shuffle(list);
  EXPECT_THAT(list, testing::UnorderedElementsAre(1, 2, 3, 4));
  EXPECT_THAT(list, testing::Contains(Random(list)));
  const Vec3 center(0, 15, 7), extents(3, 5, 2);
  for (int i = 0; i < 100; ++i) {
    // The third argument is a margin: extents of 3, 5 and 2 less 1 leave 2, 4 and 1 to each side.
    const Vec3 away = glm::abs(RandomPoint(center, extents, 1) - center);
    EXPECT_TRUE(away.x <= 2 && away.y <= 4 && away.z <= 1);
  }
}

TEST(RandomChoice, WithinARange) {
  const auto random = RandomFactory().Create(1), same = RandomFactory().Create(1);
  EXPECT_EQ((FloatRange{2, 5}.Random(*random)), same->Next(2.0f, 5.0f));
}

}  // namespace
}  // namespace Talvero::Commons::inline Utilities
