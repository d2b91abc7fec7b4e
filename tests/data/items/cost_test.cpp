/*
 * Compares prices in silver with what the player owns, which is kept in shared role data and
 * therefore reset before and after.
 */
#include "data/items/cost.h"

#include <gmock/gmock.h>

#include <limits>

#include "core/lifetime.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"

namespace game {
namespace {

TEST(Costs, AreHeldAgainstWhatThePlayerOwns) {
  ResetPerLogin();
  RoleDataCenter::Resources().gold = 100;
  const Cost price(EItemType::Silver, 0, 60);
  EXPECT_TRUE(price.Enough());
  EXPECT_EQ(price.Times(2).Lacking(), 20);
  EXPECT_FALSE(price.Times(std::numeric_limits<int64_t>::max()).Enough());
  // Prices of one kind are summed first: 60 + 60 exceeds 100, though either alone is affordable.
  EXPECT_FALSE(Enough({price, price}));
  RoleDataCenter::Resources().gold = -5;  // in debt
  // Debt counts as owning nothing, so 60 is lacking and not 65.
  EXPECT_EQ(price.Lacking(), 60);
  EXPECT_TRUE(price.Times(0).Enough());
  ResetPerLogin();
}

}  // namespace
}  // namespace game
