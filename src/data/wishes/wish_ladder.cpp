/*
 * Turns the server's reward records into sorted steps joined with their table rows, and finds the
 * step that a count or the reward states point to. Rebuild makes the steps and gives each the
 * target before it; StepAhead and Current rely on those numbers, the state queries on the records.
 * The records stay shared, so a change by SetRewardState shows in later queries without a rebuild.
 */
#include "data/wishes/wish_ladder.h"

#include <algorithm>

#include "data/items/rewards.h"
#include "data/lists.h"
#include "enums/activities.h"
#include "tables/rows/wishes.h"

namespace game {
namespace {

// The wishing well's record has other names for the same two fields.
int32_t WishStepId(const TreviRewardBean& step) { return step.treviRewardId; }
int32_t WishStepId(const auto& step) { return step.rewardId; }
int32_t& WishStepState(TreviRewardBean& step) { return step.status; }
int32_t& WishStepState(auto& step) { return step.rewardState; }

template <ActivityRewardState kState>
constexpr auto kIsInState =
    [](const auto& step) { return ActivityRewardState{step->RewardState()} == kState; };

}  // namespace

// The members are initialized in their order of declaration, which matters here: RewardId() reads
// wishProgressState, and rewardList reads wishTemplate.
template <class Bean, class Row>
WishProgressData<Bean, Row>::WishProgressData(Shared<Bean> record)
    : wishProgressState(std::move(record)),
      wishTemplate(DataCenter<Row>::GetTemplateVO(RewardId(), false)),
      rewardList((wishTemplate ? Rewards(wishTemplate->shown()) : Rewards()).ToRewardData()) {
  if (wishTemplate)
    rewardData = MakeRewardData({wishTemplate->itemType, wishTemplate->itmeId, wishTemplate->num});
}

template <class Bean, class Row>
int32_t WishProgressData<Bean, Row>::RewardId() const {
  return WishStepId(*wishProgressState);
}

template <class Bean, class Row>
int32_t WishProgressData<Bean, Row>::RewardState() const {
  return WishStepState(*wishProgressState);
}

template <class Bean, class Row>
int32_t WishProgressData<Bean, Row>::GetShowTargetNum() const {
  return wishTemplate ? wishTemplate->TargetNum : 0;
}

template <class Bean, class Row>
int32_t WishProgressData<Bean, Row>::GetTargetProgressNum() const {
  return wishTemplate ? wishTemplate->TargetNum - prevProgressNum : 0;
}

template <class Step>
void WishLadder<Step>::Rebuild(List<Shared<typename Step::ServerRecord>>& records) {
  std::ranges::stable_sort(records, {}, [](const auto& record) { return WishStepId(*record); });
  this->clear();
  int32_t target_before = 0;
  for (const auto& record : records) {
    Step& step = *this->emplace_back(MakeShared<Step>(record));
    // Targets 10, 30 and 60 give the starts 0, 10 and 30. A step without a row has target 0, so
    // the one after it starts at 0 again.
    step.prevProgressNum = std::exchange(target_before, step.GetShowTargetNum());
    step.IsLastProgress = this->size() == records.size();
  }
}

template <class Step>
bool WishLadder<Step>::SetRewardState(int32_t rewardId, int32_t state) {
  const auto step = FirstWhere(*this, [=](const auto& one) { return one->RewardId() == rewardId; });
  if (step) WishStepState(*step->wishProgressState) = state;
  return bool(step);
}

template <class Step>
Shared<Step> WishLadder<Step>::StepAhead(int64_t wishes) const {
  return FirstWhere(*this, [=](const auto& step) {
    return step->prevProgressNum <= wishes && wishes < step->GetShowTargetNum();
  });
}

template <class Step>
Shared<Step> WishLadder<Step>::Current(int64_t wishes) const {
  const Shared<Step> ahead = StepAhead(wishes);
  // Null comes back just for an empty ladder; otherwise a count that no step spans falls back to
  // the last step.
  return ahead || this->empty() ? ahead : this->back();
}

template <class Step>
bool WishLadder<Step>::IsAllReached() const {
  return std::ranges::none_of(*this, kIsInState<ActivityRewardState::unFinish>);
}

template <class Step>
bool WishLadder<Step>::IsLastClaimed() const {
  return ActivityRewardState{LastRewardState()} == ActivityRewardState::Gained;
}

template <class Step>
int32_t WishLadder<Step>::ShowIndex() const {
  if (!IsAllReached()) return IndexWhere(*this, kIsInState<ActivityRewardState::unFinish>);
  const auto claimable = std::find_if(this->rbegin(), this->rend(), kIsInState<ActivityRewardState::Finish>);
  // The distance from a step's reverse iterator to rend() is its index plus one. Of four steps
  // with only the third claimable the distance is 3, so the index is 2; without steps it is 0 - 1
  // = -1.
  return static_cast<int32_t>(this->rend() - (claimable == this->rend() ? this->rbegin() : claimable)) - 1;
}

// The template bodies live in this file, so a new kind of step needs its two instantiations here,
// or its users won't link.
template struct WishProgressData<TreviRewardBean, treviJackpotTemplateVO>;
template struct WishProgressData<ChristmaPartyRewardInfo, christmasJackpotTemplateVO>;
template struct WishProgressData<ChristmaRewardInfo, christmasJackpotTemplateVO>;
template class WishLadder<WishingWellProgressData>;
template class WishLadder<SpringFestivalProgressData>;
template class WishLadder<ChristmasProgressData>;

}  // namespace game
