#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/activities/activity_record.h"
#include "net/request_sink.h"
#include "protocol/role.h"
#include "shell/amount.h"

namespace game {
enum class EmFunctionID : int32_t;
struct constantTemplateVO;
}  // namespace game

// The three battle passes. In each the player gathers points for a season, and each tier that he reaches
// brings rewards, more of them if he has bought the pass. This is what tells the three apart.
namespace game::battle_passes {

struct Tier {
  int32_t id = 0, points = 0;          // `points`: from which on it is reached
  std::array<Amount, 4> rewards = {};  // the first one is free, the others come with the pass; kind 0: none
  std::string_view goTo = {};          // the place where to go on once all is taken
  bool great = false;                  // announced before it is reached
};

struct Settings {
  std::string_view help;                      // a text
  std::string_view earn, buyPoints, buyPass;  // places
  Amount points;                              // as goods
  int32_t price = 0, gifts = 0;               // of a point in gems; how many gifts belong to the pass
};

struct Pass {
  ActivityType type;
  ActivityType offer;  // which lists the gifts for owners
  int32_t RoleInfoBean::*points, RoleInfoBean::*owned, RoleInfoBean::*gifts;  // null without gifts
  int32_t constantTemplateVO::*product;                                       // its status id
  int64_t constantTemplateVO::*pointSale;  // how long before the end points are sold
  std::string_view points_text, unlock_text, gifts_text, done_text;
  std::string_view shop, gift_panel;  // places, empty without
  std::optional<Tier> (*tier)(int32_t id);
  std::optional<Settings> (*settings)();
  EmFunctionID earning;  // the function that brings points
  void (*order)(int32_t points, const RequestEnded& ended);

  int32_t Points() const;
  bool IsOwned() const;
  bool HasGiftsLeft() const;      // for its owners, while they are on sale
  int32_t MissingPoints() const;  // to the highest tier
};

const Pass& PassOf(int32_t type);  // the first one for an unknown type

enum class Mark { Locked, Ready, Taken };
// Of a tier's rewards, which stand in the order of `Tier::rewards`, by what the server says of the tier.
Mark MarkOf(int32_t rewardState, bool owned, size_t place);
bool CanCollect(int32_t rewardState);

// Where a tap on a tier's points leads.
enum class WayOn { Collect, Earn, BuyPass, GoTo };
WayOn WayOnFrom(int32_t rewardState);

// Where a list of tiers begins, by their states: at the first one with something to collect, or else the last
// that was collected, or the first one.
size_t PlaceToShow(const std::vector<int32_t>& rewardStates);
// The first great tier from a place on, or else the last one; null without any.
Ptr<const Tier> GreatTierFrom(size_t place, const std::vector<Tier>& tiers);

// How far the player is on the way to this tier from the one before it; both as points.
float WayTo(int32_t points, int32_t tier, int32_t before);

}  // namespace game::battle_passes
