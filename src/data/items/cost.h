#pragma once

#include <string_view>
#include <vector>

#include "shell/amount.h"

namespace game {

// A price: Cost{EItemType::Silver, 0, 500}, or from a row's columns.
struct Cost : Amount {
  using Amount::Amount;
  Cost(const Amount& amount) : Amount(amount) {}

  Cost Times(int64_t quantity) const;  // saturates
  int64_t Owned() const;
  bool Enough() const { return Lacking() == 0; }  // what is free can be had in debt, too
  int64_t Lacking() const;
  // Opens the screen that shows where to get the thing.
  void ShowOrigin() const;
  // True if the player has enough; otherwise shows where to get more.
  bool Check() const;
};

// The same for a price of several things; one that is named twice is needed twice.
bool Enough(const std::vector<Amount>& costs);
bool CheckCosts(const std::vector<Amount>& costs);

}  // namespace game
