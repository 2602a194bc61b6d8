#include "engine/event.h"

#include <gmock/gmock.h>

#include "tests/errors.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

struct Listener : Owner {
  using Owner::EndOwned;
};

struct EventTest : testing::Test {
  Event<int> event;
  Listener first, second, third;
  std::vector<int> heard;

  auto Hear(int who) {
    return [this, who](int value) { heard.push_back(who * 10 + value); };
  }
};

TEST_F(EventTest, RaisesInOrderUntilOwnersEnd) {
  event.Add(first, Hear(1));
  event.Add(second, Hear(2));
  event.Add(first, Hear(3));
  event.Raise(5);
  event.Remove(first);
  event.Raise(6);
  second.EndOwned();
  event.Raise(7);
  EXPECT_THAT(heard, ElementsAre(15, 25, 35, 26));
  event.Add(third, Hear(4));
  event.Clear();
  event.Raise(8);
  EXPECT_EQ(heard.size(), 4);
}

TEST_F(EventTest, ChangesDuringARaiseAreSafe) {
  event.Add(first, [this](int value) {
    heard.push_back(value);
    event.Remove(first);
    second.EndOwned();
    event.Add(third, Hear(3));
    if (value == 1) event.Raise(2);
  });
  event.Add(second, Hear(2));
  event.Raise(1);
  EXPECT_THAT(heard, ElementsAre(1, 32));
  event.Raise(4);
  EXPECT_THAT(heard, ElementsAre(1, 32, 34));
}

TEST_F(EventTest, SettingReplacesAllListeners) {
  event.Add(first, Hear(1));
  event.Set(second, Hear(2));
  event.Set(third, Hear(3));
  event.Raise(1);
  EXPECT_THAT(heard, ElementsAre(31));
}

TEST_F(EventTest, AFailingListenerIsLoggedAndTheNextOneCalled) {
  event.Add(first, [](int) { throw std::runtime_error("broken listener"); });
  event.Add(second, Hear(2));
  event.Raise(1);
  EXPECT_THAT(heard, ElementsAre(21));
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(EventTest, WhatACallbackHeldMayEndOtherListeners) {
  auto held = std::make_shared<Listener>();
  event.Add(*held, Hear(2));
  event.Add(first, [held = std::move(held)](int) {});
  event.Add(third, Hear(3));
  first.EndOwned();
  event.Raise(1);
  EXPECT_THAT(heard, ElementsAre(31));
}

TEST(EventLifetime, EitherSideMayGoFirst) {
  Listener listener;
  {
    Event<> event;
    event.Add(listener, [] {});
  }
  listener.EndOwned();
  Event<> event;
  {
    Listener brief;
    event.Add(brief, [] { ADD_FAILURE(); });
  }
  event.Raise();
}

}  // namespace
