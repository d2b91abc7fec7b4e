/*
 * Lets the player stake on the winner or the score of a match. `ResultsOf` joins the possible
 * results with their odds and with what he has already staked, and `StakePage` keeps that list
 * with the place of the chosen one. `Show` has to come before `ShowResults`, which reads the match
 * and the bets stored by it; `ShowTime` tells whether stakes are open. `Stake` then splits the
 * price into chits and gems, asks the player and sends the stake. Odds are counted in parts of
 * `kWholeShare`, which stands for getting back the stake itself.
 */
#include "features/all_star/stakes.h"

#include <algorithm>

#include "data/items/cost.h"
#include "data/items/owned.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "enums/items.h"
#include "features/all_star/follow_step.h"
#include "framework/panels/close_when_done.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "tables/rules/shares.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show_text.h"

namespace game::all_star {
namespace {

const ComponentClass<StakeOption> kOptionClass;
const ComponentClass<ScoredFights> kFightsClass;
const ComponentClass<StakePage, &StakePage::OnChoose> kPageClass;

// Includes the stake: at odds of one and a half whole shares, 10 give 15. The division drops
// fractions, which is why `LeastStake` exists.
int64_t Gain(int64_t count, int32_t odds) { return count * odds / kWholeShare; }
bool Pays(const StakeResult& result) { return result.odds > kWholeShare; }  // else one gets the same back

}  // namespace

std::vector<StakeResult> ResultsOf(StakeOn on, const AllstarBattleInfo& match,
                                   const GC_AllStar_BetInfo_Msg& info) {
  std::vector<StakeResult> results;
  const auto& players = ItemsOf(match.allStarRoleList);
  if (on == kOnWinner) {
    for (const auto& player : players) {
      // Read before the result is added, so the players get 1 and 2 in the order of the match's
      // list.
      const auto id = static_cast<int32_t>(results.size()) + 1;
      results.push_back({id, player->roleName, id == 1 ? info.winOdds : info.loseOdds});
    }
  } else {
    for (const AllStarScoreTemplateVO& row : AllStarScoreTemplateVODataCenter::All()) {
      // The odds are taken by the row's place in the table and not by its ID, so both must be in
      // the same order.
      const auto place = static_cast<int32_t>(results.size());
      results.push_back({row.ID, TextOf("Duel_Score", row.scoreLeft, row.scoreRight),
                         EntryAt(ItemsOf(info.scoreOdds), place)});
    }
  }
  for (StakeResult& result : results) {
    // A result may have been staked on several times; the sum is later held against the limit.
    for (const auto& bet : ItemsOf(info.betInfoList)) {
      if (bet->betType == on && bet->betResult == result.id) result.staked += bet->betNum;
    }
  }
  return results;
}

std::string OddsText(int32_t odds) {
  return TextOf("AllStar_WinOdds", Format("{0:0.0}", static_cast<double>(odds) / kWholeShare));
}

// The smallest stake that wins at least one more than it costs, by rounding up the whole share
// divided by the winnings. At 1.3 times the stake, 1 / 0.3 is rounded up to 4: 4 give back 5,
// while 3 would give back 3. The 1 keeps the divisor above zero when the odds don't pay.
int64_t LeastStake(int32_t odds) {
  const int32_t won = std::max(odds - kWholeShare, 1);
  return (kWholeShare + won - 1) / won;
}

// Chits go first: for 10 with 4 owned it takes 4 chits and 6 gems, with 25 owned 10 chits and no
// gems. The count must not be negative.
StakeSplit SplitStake(int64_t count, int64_t chits_owned) {
  const int64_t chits = std::clamp<int64_t>(chits_owned, 0, count);
  return {chits, count - chits};
}

void StakeOption::Show(const StakeResult& result, bool chosen, bool open) {
  part::ShowText(choose_->node().GetComponentInChildren<UILabel>(Inactive::Include), {result.name});
  const bool pays = Pays(result);
  odds_->SetText(pays ? OddsText(result.odds)
                      : TextOf(result.odds > 0 ? "AllStar_TooSure" : "AllStar_NoChance"));
  staked_->SetText(result.staked > 0 ? TextOf("AllStar_Staked", result.staked) : "");
  chosen_->SetActive(chosen);
  // A result that doesn't pay stays visible with its reason but can't be chosen.
  choose_->SetIsEnabled(open && pays);
}

void ScoredFights::Show(int32_t won, int32_t lost) {
  for (int32_t fight = 0; const Ref<UISprite>& mark : fights_) {
    // Has to be read before the next line moves `fight` on. With 2 won and 1 lost the marks are
    // two checks and a cross, and the rest are hidden.
    const bool wins = fight < won;
    mark->node().SetActive(fight++ < won + lost);
    mark->SetSprite(wins ? "marks/glyph_check" : "marks/glyph_close");
    mark->SetColor(wins ? palette::kGain : palette::kLack);
  }
}

// Needs both players in the match's list.
void StakePage::Show(const Shared<AllstarBattleInfo>& match, const Shared<GC_AllStar_BetInfo_Msg>& info) {
  match_ = match;
  info_ = info;
  first_->Show(PlayerLook::Of(*match->allStarRoleList->at(0)));
  second_->Show(PlayerLook::Of(*match->allStarRoleList->at(1)));
  count_->onChange = {this, &StakePage::ShowGain};
}

void StakePage::ShowResults(StakeOn on) {
  on_ = on;
  results_ = ResultsOf(on, *match_, *info_);
  // The old place would point into another list, so the choice is dropped with it.
  chosen_ = -1;
  count_->Reset(1, 1, 1);
  Redraw();
}

void StakePage::ShowTime(const BetTime& time) {
  open_ = time.open;
  left_->node().SetActive(open_);
  left_->ShowAs(time.text);
  left_->StartCountDown(time.next);
  Redraw();
}

bool StakePage::TakesStakes() const { return open_ && std::ranges::any_of(results_, Pays); }

// The smaller of the limit for one stake and what is left of the limit for this result: with 50,
// 100 and 70 already staked, 30 are left. Without the rules there is no room, and `OnChoose`
// refuses.
int32_t StakePage::Room(const StakeResult& result) const {
  const auto rules = StaticDataCenter::GetAllStarVO();
  return rules ? std::min(rules->maxNote, rules->maxNoteOnce - result.staked) : 0;
}

void StakePage::OnChoose(int32_t option) {
  if (!open_ || option >= std::ssize(results_)) return;
  const int64_t room = Room(results_[option]), least = LeastStake(results_[option].odds);
  // Returns before anything is changed, so an earlier choice stays.
  if (room < least) return Toast("AllStar_StakeLimit", results_[option].staked);
  constexpr int64_t kAtFirst = 10;
  chosen_ = option;
  // An amount above 10 is carried over from the earlier choice; the 1 set by `ShowResults` is
  // raised to 10.
  count_->Reset(least, room, std::max(count_->Count(), kAtFirst));
  Redraw();
}

void StakePage::Redraw() {
  for (size_t at = 0; at < options_.size(); ++at) {
    options_[at]->node().SetActive(at < results_.size());
    if (at < results_.size()) options_[at]->Show(results_[at], static_cast<int32_t>(at) == chosen_, open_);
  }
  count_->node().SetActive(open_ && chosen_ >= 0);
  ShowFights();
  ShowGain();
}

// The second player's marks mirror the first's. Without a chosen score both get 0 and 0, which
// hides their marks.
void StakePage::ShowFights() {
  const auto score = on_ == kOnScore && chosen_ >= 0
                         ? AllStarScoreTemplateVODataCenter::GetTemplateVO(results_[chosen_].id, true)
                         : nullptr;
  first_fights_->Show(score ? score->scoreLeft : 0, score ? score->scoreRight : 0);
  second_fights_->Show(score ? score->scoreRight : 0, score ? score->scoreLeft : 0);
}

// The order matters: `chosen_` is used as an index in the last case, after the one below zero has
// been dealt with.
void StakePage::ShowGain() {
  gain_->SetText(!open_           ? TextOf(kBetsClosed)
                 : !TakesStakes() ? ""
                 : chosen_ < 0    ? TextOf("AllStarGuess_NoSelected")
                               : TextOf("AllStar_StakeGain", Gain(count_->Count(), results_[chosen_].odds)));
}

Routine StakePage::Stake(UIPanelCtrlBase& panel) {
  if (chosen_ < 0) {
    Toast("AllStarGuess_NoSelected");
    co_return;
  }
  const auto rules = StaticDataCenter::GetAllStarVO();
  const auto count = static_cast<int32_t>(count_->Count());
  // The choice is copied before the question is asked, since the page can change while the routine
  // waits.
  const int32_t result = results_[chosen_].id;
  const StakeOn on = on_;
  const StakeSplit paid = SplitStake(count, rules ? OwnedCount(EItemType::NormalItem, rules->voucherID) : 0);
  const Cost gems(EItemType::Diamond, 0, paid.gems);
  if (!gems.Check()) co_return;
  const std::string question =
      paid.chits > 0 ? TextOf("AllStarBuyWithChits", count, paid.chits) : TextOf("AllStarBuyCount", count);
  const auto asking = Ask(question, gems);
  // Tested again after the answer, because the time for stakes may have run out meanwhile.
  if (!co_await asking || !open_) co_return;
  LocalStars::Stake(on, result, count, CloseWhenDone(panel));
}

}  // namespace game::all_star
