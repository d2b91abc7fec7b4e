/*
 * Checks that Shared counts owners across related types, destroys the object with the last of
 * them, and throws on a wrong cast or a null access.
 */
#include "engine/base/shared.h"

#include <gtest/gtest.h>

namespace game {
namespace {

struct Pet : Record {
  explicit Pet(int* alive) : alive(alive) { ++*alive; }
  ~Pet() override { --*alive; }
  int* alive;
};
struct Cat : Pet {
  using Pet::Pet;
};

TEST(Shared, LivesAsLongAsAnyOwnerAndNoneThrows) {
  int alive = 0;
  Shared<Pet> pet = MakeShared<Cat>(&alive);
  {
    Shared<Cat> cat = pet.As<Cat>();
    EXPECT_EQ(cat, pet);
    EXPECT_EQ(pet->Owners(), 2u);
    pet = nullptr;
    // The Cat survives this reset because cat still owns it.
    EXPECT_EQ(alive, 1);
    pet = cat;
  }
  pet = MakeShared<Pet>(&alive);
  EXPECT_EQ(alive, 1);
  EXPECT_THROW(pet.As<Cat>(), GameError);
  pet = nullptr;
  EXPECT_EQ(alive, 0);
  EXPECT_THROW(pet->Owners(), GameError);
}

}  // namespace
}  // namespace game
