/*
 * Draws a match with its players and the ways to bet on it, and keeps the choice until the caller
 * asks for it with Chosen. Show sets the stakes and a bet already placed, ShowTime sets whether
 * bets are still taken, and both end in Redraw; OnClickBet changes way_ only while IsOpen holds.
 * way_ is an index into kBetWays, whose kind in turn picks one of the two stakes.
 */
#include "features/all_star/bet_choice.h"

#include "engine/scene/component_class.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/items/price.h"

namespace game::all_star {
namespace {

const ComponentClass<BetWay> kWayClass;
const ComponentClass<BetChoice, &BetChoice::OnClickBet> kChoiceClass;

}  // namespace

std::string BetGainText(const Rewards& gains, std::string_view points, std::string_view points_and_gold) {
  if (gains.empty()) return "";
  return gains.size() > 1 ? TextOf(points_and_gold, gains[0].count, gains[1].count)
                          : TextOf(points, gains[0].count);
}

void BetWay::Show(const Cost& stake, bool chosen, bool open) {
  choose_->node().GetComponent<PriceCtrl>()->Show(stake);
  chosen_->SetActive(chosen);
  // The chosen way stays enabled even after a bet is placed, when OnClickBet ignores a click on
  // it.
  choose_->SetIsEnabled(open || chosen);
}

void BetChoice::Show(const std::array<PlayerLook, 2>& players, std::array<Stake, 2> stakes, int32_t placed) {
  stakes_ = std::move(stakes);
  placed_ = placed >= 0;
  way_ = placed;
  first_->Show(players[0]);
  second_side_->SetActive(!players[1].name.empty());
  if (!players[1].name.empty()) second_->Show(players[1]);
  Redraw();
}

void BetChoice::ShowTeams(const Shared<AllStarRoleInfo>& first, const Shared<AllStarRoleInfo>& second) {
  if (first) first_team_->Show(first->heroInfoList);
  if (second) second_team_->Show(second->heroInfoList);
}

void BetChoice::ShowTime(const BetTime& time) {
  open_ = time.open;
  // A choice that was not placed is dropped when bets close; a placed one stays marked.
  if (!open_ && !placed_) way_ = -1;
  left_->node().SetActive(IsOpen());
  left_->ShowAs(time.text);
  left_->StartCountDown(time.next);
  Redraw();
}

void BetChoice::OnClickBet(int32_t way) {
  if (!IsOpen()) return;
  way_ = way;
  Redraw();
}

const BetOption* BetChoice::Chosen(std::string_view no_token) const {
  if (!IsOpen()) return nullptr;
  if (way_ < 0) {
    Toast(Hint());
    return nullptr;
  }
  const BetOption& way = kBetWays[way_];
  const Cost& cost = stakes_[way.kind].cost;
  // Tested before Check so that a lack of tokens gets the caller's own words.
  if (way.kind == kWithToken && !cost.Enough()) {
    Toast(no_token);
    return nullptr;
  }
  return cost.Check() ? &way : nullptr;
}

std::string_view BetChoice::Hint() const {
  return second_side_->IsActive() ? "allstarWinOrLose1" : "AllStar_ChooseStake";
}

void BetChoice::Redraw() {
  int32_t way = 0;
  // ways_ must be in the order of kBetWays, as one index serves both.
  for (const Ref<BetWay>& shown : ways_) {
    shown->Show(stakes_[kBetWays[way].kind].cost, way == way_, IsOpen());
    ++way;
  }
  const bool missed = !open_ && !placed_;
  gain_->SetText(missed     ? TextOf(kBetsClosed)
                 : way_ < 0 ? TextOf(Hint())
                            : stakes_[kBetWays[way_].kind].gain);
  placed_mark_->SetActive(placed_);
}

}  // namespace game::all_star
