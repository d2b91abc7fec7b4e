/*
 * Tests references, values, the ordered map and signals, mostly where something goes or changes
 * while it is in use: an object dies under its reference, a map is edited during a walk, a
 * listener is removed during a call. Thing is both the object that is referred to and the
 * listener. Its Hear writes a name into a log owned by the test and then runs a hook, through
 * which a listener can change the signal in the middle of a call.
 */
#include <gmock/gmock.h>

#include "engine/base/ordered_map.h"
#include "engine/base/signal.h"
#include "engine/base/value.h"

namespace game {
namespace {

using testing::ElementsAre;

struct Thing : Object {
  std::vector<std::string>* log = nullptr;
  std::string name;
  std::function<void()> then = [] {};
  void Hear() {
    log->push_back(name);
    then();
  }
};
enum class Fruit { Apple, Pear };
enum class Stone { Ruby };

TEST(Ref, ReadsAsNoneOnceTheObjectIsGoneAlsoAsKey) {
  auto thing = std::make_unique<Thing>();
  const Ref<Thing> ref = thing.get();
  std::unordered_map<Ref<Thing>, int> map = {{ref, 7}};
  thing = std::make_unique<Thing>();  // may take the same place
  EXPECT_EQ(ref, nullptr);
  EXPECT_THROW(ref->name.size(), GameError);
  EXPECT_EQ(map.at(ref), 7);
  EXPECT_EQ(map.count(thing.get()), 0u);
}

TEST(Value, TypesAreExact) {
  EXPECT_TRUE(Value(5).Is<int32_t>());
  EXPECT_FALSE(Value(5).Is<int64_t>());
  EXPECT_NE(Value(5), Value(int64_t{5}));
  EXPECT_FALSE(Value(Fruit::Apple).Is<Stone>());
  EXPECT_NE(Value(Fruit::Apple), Value(Stone::Ruby));
  EXPECT_EQ(Value(Fruit::Pear).As<Fruit>(), Fruit::Pear);
  EXPECT_THROW(Value("x").As<int32_t>(), GameError);
  Thing thing;
  EXPECT_EQ(Value(&thing).As<Ref<Thing>>(), &thing);
}

TEST(OrderedMap, WalksInOrderOfInsertionWhileItChanges) {
  OrderedMap<char, int> map;
  for (char key : {'c', 'a', 'b'}) map[key] = key;
  map.Erase('a');
  map['a'] = 1;
  map['c'] = 2;
  std::string order;
  // The order is c, b, a by now: erasing and adding again moves a to the end, while assigning to c
  // keeps its place. At c the walk loses b, at a it gains d, hence "cad".
  for (auto& [key, value] : map) {
    order += key;
    if (key == 'c') map.Erase('b');
    if (key == 'a') map['d'] = 4;
  }
  EXPECT_EQ(order, "cad");
  for (int i = 0; i < 100; ++i) map.Erase('a'), map['a'] = i;
  order.clear();
  for (auto& [key, value] : map) order += key;
  EXPECT_EQ(order, "cda");
  EXPECT_EQ(map.At('a'), 99);

  // Being replaced in the middle of a walk leaves no trace in later walks.
  for (auto& [key, value] : map) {
    if (key == 'c') map = {};
  }
  for (char key = 'A'; key < 'U'; ++key) map[key] = 0;
  order.clear();
  for (auto& [key, value] : map) {
    order += key;
    // The current entry goes as well, yet S, T and the new U must still come, so key isn't read
    // after this.
    if (key == 'R') {
      for (char gone = 'A'; gone < 'S'; ++gone) map.Erase(gone);
      map['U'] = 0;
    }
  }
  EXPECT_EQ(order, "ABCDEFGHIJKLMNOPQRSTU");
}

TEST(Signal, ACallWalksWhatWasThereWhenItBegan) {
  std::vector<std::string> log;
  Thing a, b, c, d;
  for (auto [thing, name] : {std::pair(&a, "A"), {&b, "B"}, {&c, "C"}, {&d, "D"}})
    thing->log = &log, thing->name = name;
  Signal<> signal;
  for (Thing* thing : {&a, &b, &c}) signal.Add(thing, &Thing::Hear);
  // a is listed already, so this adds no second A to a call, nor does it end the first listing
  // after one call.
  signal.AddOnce(&a, &Thing::Hear);
  a.then = [&] {
    signal.Remove(&b, &Thing::Hear);
    signal.AddOnce(&d, &Thing::Hear);
  };
  signal();
  EXPECT_THAT(log, ElementsAre("A", "B", "C"));
  log.clear();
  signal();
  EXPECT_THAT(log, ElementsAre("A", "C", "D"));
}

TEST(Signal, AListenerCanBeRemovedAfterItsOwnerIsGone) {
  int heard = 0;
  auto owner = std::make_unique<Thing>();
  const Callback<> late(owner.get(), [&] { ++heard; });
  Signal<> signal;
  signal.Add([&] { ++heard; });
  signal.Add(late);
  owner = nullptr;
  signal.Remove(late);
  signal();
  EXPECT_EQ(heard, 1);
}

}  // namespace
}  // namespace game
