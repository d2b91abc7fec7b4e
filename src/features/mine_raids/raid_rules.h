#pragma once

#include <string>

#include "data/mine_raids/grab_mine_data_center.h"
#include "tables/rows/mine_raids.h"

// Mine raids: players take mines from each other, and earn more the longer they hold them.
namespace game::mine_raids {

using Raids = GrabMineDataCenter;

enum class Relation { None, Owner, Helper };  // of the player to a mine
Relation RelationTo(const GC_Mine_Data_Msg& mine);
constexpr int32_t kMostHelpers = 3;

// What the hour that has begun says of a mine that is held for so many seconds; past the last hour, that one.
Ptr<const produceTemplateVO> HourOf(int32_t seconds);
// The longer a player holds a mine, the weaker he fights for it.
int64_t PowerAfter(int32_t seconds, int64_t power);
// The fewest hours that the owner may still choose.
int32_t LeastHours(int32_t seconds);
constexpr int32_t kMostHours = 24;

int32_t ClubBonus(int32_t members);  // of the player's club on a page; all bonuses in ten-thousandths
int32_t ClubBonusAt(const mineTemplateVO& mine);  // 0 while the map shows another page

struct Bonuses {
  int32_t time = 0;     // told, but part of the hour's output already
  int32_t helpers = 0;  // how many
  int32_t activity = 0;
  int32_t club = 0;
};
int64_t OutputPerMinute(int64_t base, int64_t ratio, const Bonuses& bonuses);
std::string BonusText(const Bonuses& bonuses);  // empty for none

// Whether the player has a mine in this area, or helps in one. With a message if so.
bool RefuseSecondIn(int32_t area);

std::string PlaceText(const mineTemplateVO& mine);  // area and page

// What an entry of the log tells, as its `status` says.
enum MineEvent : int32_t { kTookFromOwner, kFoundFree, kWasGivenUp, kWasSentAway, kAttacked };
inline bool OwnedMine(const MineLogData& entry) { return entry.type != 0; }  // the player; else he helped
inline bool WasLost(const MineLogData& entry) { return entry.result != 0; }  // by the attack
std::string LogText(const MineLogData& entry, const mineTemplateVO& mine);

}  // namespace game::mine_raids
