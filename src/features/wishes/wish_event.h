#pragma once

#include "widgets/items/reward_list.h"
#include "widgets/players/ranking.h"

namespace game {
enum class ActivityType : int32_t;
enum class DataType : int32_t;
}  // namespace game

namespace game::wishes {

// How far the player, or all players together, have come with their wishes.
struct Ladder {
  int64_t wishes = 0;
  std::vector<RewardLine> steps = {};
  bool all_reached = false;
  AwardList next = {};  // what the step in progress holds; null once there is no more to look forward to
  int64_t missing = 0;
};

constexpr int32_t kOwnLadder = 1, kCommonLadder = 2;  // as the server numbers them

// The three events differ in their messages, constants and texts.
struct WishEvent {
  ActivityType activity;
  DataType own_changed, common_changed;
  Ladder (*own)();
  Ladder (*common)();
  void (*show_ranking)(Ranking& ranking);
  bool& (*ended)();  // its time has run out before the player's eyes
  int32_t (*coin)();
  int32_t (*coins_to_buy)();  // that purchases still bring
  void (*ask_own)();
  void (*ask_common)();
  void (*wish)(int32_t count, const RequestEnded& done);
  void (*claim)(int32_t ladder, int32_t step);
  bool asks_at_end;  // for what it has come to
  std::string_view popup;
  // Keys.
  std::string_view help, from_purchases, wished_so_far, next_step, all_steps, ended_text, wish_done;
  std::string_view claim_too_late = {};  // where claims end with the event
};

extern const WishEvent kWishingWell, kSpringFestival, kChristmas;

}  // namespace game::wishes
