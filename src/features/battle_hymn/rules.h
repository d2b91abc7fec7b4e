#pragma once

#include <cstdint>
#include <string_view>

#include "data/battle_hymn/lost_battle_hymn_data_center.h"

// The lost Battle Hymn, "elegy" in messages, is a book that the player puts together again. Its chapters have
// a few verses each, which data and tables call levels; a hero holds each verse, and whoever beats his team
// wins it. Beside the book there are rooms, in which the player's heroes practise the hymn by themselves for
// a time and bring things; names call that "on hook".
namespace game::battle_hymn {

using Hymn = LostBattleHymnDataCenter;

constexpr int32_t kFunction = 201;  // its id among the game's functions

// What a request to the hymn is about.
enum Asks : int32_t { kInit = 1, kReward, kFight, kReports };
// After a refusal, since the rooms are no longer as they were shown.
inline void LookAtRooms(RequestEnd end) {
  if (end == RequestEnd::Refused) ElegyCGMessage::CG_Elegy_Auto_Init(true);
}
inline void AskForHymn() { ElegyCGMessage::CG_Request_Elegy(kInit, 0, {}); }

// The state of a verse's box.
enum BoxState : int32_t { kClosed, kReady, kOpened };
BoxState BoxOf(const OneLevelData& level);

// The picture of the next goal for so many won verses. Beyond the last goal that one stays.
int32_t NextGoalIcon(int32_t won, std::string_view goals, std::string_view icons);

// What an arrow does on the page of a chapter.
enum class Turn { Goes, IsFirst, IsLast, NotReached };
Turn TurnFrom(int32_t page, int32_t step, int32_t pages, bool all_written);

// The book for the panels above it, through its ScreenSlot.
class Book {
 public:
  virtual ~Book() = default;
  virtual void Celebrate() = 0;  // a verse that was won, once the player looks at the page again
};

}  // namespace game::battle_hymn
