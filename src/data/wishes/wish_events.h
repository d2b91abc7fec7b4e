/*
 * Keeps the counts of wishes and the reward ladders of three events, and answers what screens ask
 * about them. Two events share one template for state and queries; the third reuses just the
 * personal half, since its server-wide fields have other names. Queries work on State() at the
 * moment of the call and cache nothing, so a new count or ladder shows at the next call. Counts
 * choose the step ahead, while reached and claimed follow from the reward states in the ladder's
 * records, so both must be kept up to date.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "data/wishes/wish_ladder.h"

// Three events in which wishes raise a personal and a server-wide count, each with its ladder of rewards.
namespace game {

enum class WishingWellType : int32_t { PersonWishingWell = 1, AllServerWishingWell };
using SpringFestivalType = WishingWellType;
using ChristmasWishType = WishingWellType;

template <class Step>
struct PersonalWishState {
  int32_t PayGivenWishingCoinNum = 0;
  int64_t PersonWishNum = 0;
  WishLadder<Step> PersonWishDataList;
  bool WishingWellActivityEnd = false;  // set by the screens
};

// What the wishing well and the spring festival have in common.
template <class Step, class Rank>
class WishEventDataCenter {
 public:
  struct Wishes : PersonalWishState<Step> {
    WishingWellType WishType = WishingWellType::PersonWishingWell;  // of the last list
    int64_t AllServerWishNum = 0;
    std::vector<Shared<Rank>> AllServerWishRankList;
    WishLadder<Step> AllServerWishDataList;
  };
  static Wishes& State();

  static Shared<Step> GetPersonCurrentProgressData() { return Own().Current(State().PersonWishNum); }
  static Shared<Step> GetAllServerCurrentProgressData() { return Common().Current(State().AllServerWishNum); }
  // With targets 10 and 30, a count of 10 gives 30, because a target that is met belongs to the
  // next step; a count of 30 gives 0.
  static int64_t GetAllServerWishCurrentTargetNum() {  // 0 once all are passed
    const Shared<Step> ahead = Common().StepAhead(State().AllServerWishNum);
    return ahead ? ahead->GetShowTargetNum() : 0;
  }
  // Asks the reward states, not the count, so a count beyond the last target isn't enough while a
  // step is still marked unfinished. An empty ladder counts as reached.
  static bool IsPersonWishReached() { return Own().IsAllReached(); }
  static bool IsAllServerWishReached() { return Common().IsAllReached(); }
  static bool IsPersonLastAwardClaimed() { return Own().IsLastClaimed(); }
  static bool IsAllServerLastAwardClaimed() { return Common().IsLastClaimed(); }
  static int32_t GetShowItemIndex() { return Own().ShowIndex(); }

 private:
  static const WishLadder<Step>& Own() { return State().PersonWishDataList; }
  static const WishLadder<Step>& Common() { return State().AllServerWishDataList; }
};

class WishingWellDataCenter : public WishEventDataCenter<WishingWellProgressData, TreviRankBean> {
 public:
  static void ReceiveWishingWellMsg(const Shared<GC_Show_TreviInfo_List_Msg>& msg);
};

class SpringFestivalDataCenter
    : public WishEventDataCenter<SpringFestivalProgressData, ChristmaPartyRankInfo> {
 public:
  static void GC_Show_Role_ChristmaParty_Info(const Shared<GC_Show_Role_ChristmaParty_Info_Msg>& msg);
  static void GC_Show_Server_ChristmaParty_Info(const Shared<GC_Show_Server_ChristmaParty_Info_Msg>& msg);
  static void UpdateRewardStatus(const Shared<GC_Fecth_ChristmaParty_Reward_Msg>& msg);
};

// Its queries take the ladder, so that one panel serves both tabs.
class ChristmasWishDataCenter {
 public:
  using Ladder = WishLadder<ChristmasProgressData>;
  struct Wishes : PersonalWishState<ChristmasProgressData> {
    int64_t serverChristmaNum = 0;
    std::vector<Shared<ChristmaRankInfo>> CrossServerWishRankList;
    Ladder CrossServerWishDataList;
  };
  static Wishes& State();

  static void ReceiveSelfWishingMsg(const Shared<GC_Show_Role_Christma_Info_Msg>& msg);
  static void ReceiveCrossServerWishingMsg(const Shared<GC_Show_Server_Christma_Info_Msg>& msg);
  static void UpdateRewardStatus(const Shared<GC_Fecth_Christma_Reward_Msg>& msg);

  // An empty ladder reports state 0 and so isn't reached, unlike IsAllReached, which is true for
  // one.
  static bool IsLastAwardReached(const Ladder& list) { return list.LastRewardState() > 0; }  // claimed or not
  static int32_t GetShowItemIndex(const Ladder& list) { return list.ShowIndex(); }
};

}  // namespace game
