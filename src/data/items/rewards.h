#pragma once

#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "shell/amount.h"

namespace game {

struct RewardData;

// One thing as reward cells and tips take it.
Shared<RewardData> MakeRewardData(const Amount& amount);

// A list of things, from a row's numbered columns, a table's text or an answer.
class Rewards : public std::vector<Amount> {
 public:
  using vector::vector;
  Rewards(std::vector<Amount> amounts) : vector(std::move(amounts)) {}
  template <size_t max>
  Rewards(const Entries<Reward, max>& columns) : vector(columns.begin(), columns.end()) {}
  Rewards(const Shared<List<Shared<RewardData>>>& answer);  // null is empty

  // "kind,id,count;kind,id,count". An entry that is no three numbers is logged and left out.
  static Rewards Parse(std::string_view text, char between = ';', char within = ',');

  Rewards Merged() const;  // each thing once, where it first stood
  // As reward cells and grids take them.
  Shared<List<Shared<RewardData>>> ToRewardData() const;
};

}  // namespace game
