#pragma once

#include <cstdint>
#include <vector>

#include "protocol/christma.h"
#include "protocol/christmaparty.h"
#include "protocol/common.h"
#include "protocol/trevi.h"

// The ladder of rewards that the three wish events share.
namespace game {

struct christmasJackpotTemplateVO;
struct treviJackpotTemplateVO;

// One step. Without a row its numbers are 0 and it has no rewards.
template <class Bean, class Row>
struct WishProgressData : Record {
  using ServerRecord = Bean;
  explicit WishProgressData(Shared<Bean> record);

  int32_t RewardId() const;
  int32_t RewardState() const;  // an ActivityRewardState
  int32_t GetShowTargetNum() const;
  int32_t GetTargetProgressNum() const;  // the width of its part of the slider

  Shared<Bean> wishProgressState;  // shared with the answer that it came in
  Ptr<const Row> wishTemplate;
  int32_t prevProgressNum = 0;  // the target of the step before
  bool IsLastProgress = false;
  Shared<RewardData> rewardData;                // what it brings
  Shared<List<Shared<RewardData>>> rewardList;  // what screens show of it
};

template <class Step>
class WishLadder : public std::vector<Shared<Step>> {
 public:
  // Sorts the answer's own list by reward id.
  void Rebuild(List<Shared<typename Step::ServerRecord>>& records);
  bool SetRewardState(int32_t rewardId, int32_t state);  // false for an unknown step

  Shared<Step> StepAhead(int64_t wishes) const;  // null once all are passed
  Shared<Step> Current(int64_t wishes) const;    // that one, or else the last
  bool IsAllReached() const;
  int32_t LastRewardState() const { return this->empty() ? 0 : this->back()->RewardState(); }
  bool IsLastClaimed() const;
  // The first step ahead, or else the last claimable one, or else the last; -1 without steps.
  int32_t ShowIndex() const;
};

using WishingWellProgressData = WishProgressData<TreviRewardBean, treviJackpotTemplateVO>;
using SpringFestivalProgressData = WishProgressData<ChristmaPartyRewardInfo, christmasJackpotTemplateVO>;
using ChristmasProgressData = WishProgressData<ChristmaRewardInfo, christmasJackpotTemplateVO>;

}  // namespace game
