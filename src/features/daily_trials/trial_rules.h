#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"

namespace game {
struct DailyInstanceTemplateVO;
}

// Daily trials are dungeons that open on some weekdays, each in several difficulties.
namespace game::daily_trials {

// What decides which trials a player may enter.
struct Visitor {
  int32_t level = 0, vipLevel = 0;
  std::string_view vipTrials = {};  // the types that this VIP level opens, with commas between them

  static Visitor Player();
};

// One kind of trial; each of its difficulties is a row.
struct Trial : Record {
  int32_t type = 0;
  Ptr<const DailyInstanceTemplateVO> row = nullptr;  // the first one, which names the kind
  int32_t openLevel = 0;                             // of its easiest difficulty
  int32_t vipLevel = 0;                              // that opens it; 0: the player's does
  bool isOpen = false;
};

// The open ones come first, and among them the latest types. The game's settings may hide those for VIPs from
// others.
std::vector<Shared<Trial>> TrialsFor(const Visitor& visitor, std::span<const int32_t> openToday);

struct Difficulties {
  std::vector<Ptr<const DailyInstanceTemplateVO>> rows;
  int32_t hardestOpen = -1;  // an index
};
Difficulties DifficultiesOf(int32_t type, int32_t level);

// How much a sweep brings: as much as the best result, which the server tells.
int64_t SweepReward(const DailyInstanceTemplateVO& trial, int32_t best);

// Further tries for a day: how many the VIP level and the monthly card allow, and how many of these are left.
struct MoreTries {
  enum class Answer { Offer, SeeCard, SeeVip, NoneLeft };

  int32_t byVip = 0, byCard = 0, left = 0;

  static MoreTries Of(int32_t type);
  Answer Asked() const;
  int32_t Price() const;  // of the next one, in diamonds
};

}  // namespace game::daily_trials
