/*
 * Lets the player bet on a knockout match and look back at his bets. The betting panel takes the
 * match from the shared curGuessBattle, and the odds and an earlier bet from the message it opens
 * with, so the match must be in the state first. Plain bets go through the choice of four ways,
 * bets by odds through the stake page, and one confirm button serves both. The history panel turns
 * the bet log into duel lines. The functions at the end translate server records into the order
 * and words the screens use.
 */
#include "features/all_star/guess.h"

#include "core/calendar.h"
#include "data/items/cost.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/ALLSTAR_CHAMPION_DETAIL.h"
#include "data_types/ALLSTAR_GETSTEP.h"
#include "data_types/ALLSTAR_GUESSHISTORY.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "enums/items.h"
#include "features/all_star/bet_choice.h"
#include "features/all_star/duels.h"
#include "features/all_star/follow_step.h"
#include "features/all_star/knockout.h"
#include "features/all_star/stakes.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AllStarGuessHistoryPanel.h"
#include "panels/AllStarGuessPanel.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/all_star.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/price.h"

namespace game::all_star {
namespace {

// The first table row for the round and kind sets the price. A token stake is counted in the item
// that the rules name, a coin stake in silver. Without a row or the rules the stake stays empty.
BetChoice::Stake StakeOf(int32_t round, int32_t kind) {
  const auto rows =
      AllBy<&AllstarBettingTemplateVO::BettingRotation, &AllstarBettingTemplateVO::bettingType>(round, kind);
  const auto rules = StaticDataCenter::GetAllStarVO();
  if (rows.empty() || !rules) return {};
  const AllstarBettingTemplateVO& row = *rows.front();
  return {kind == kWithToken ? Cost(EItemType::NormalItem, rules->guessItemId, row.bettingNum)
                             : Cost(EItemType::Silver, 0, row.bettingNum),
          BetGainText(row.rewards(), "allstarsTips003", "AllStar_BetGainAndGold")};
}

// Who will win a match? Everybody may bet once on each, until its round begins.
class UIAllStarGuessPanel : public PanelOf<panels::AllStarGuessPanel> {
 public:
  void OnOpen(Shared<GC_AllStar_BetInfo_Msg> bets) override {
    const auto match = LocalStars::State().curGuessBattle;
    if (!match || ItemsOf(match->allStarRoleList).size() < 2) return ClosePanel();
    // An entry doesn't yet mean a bet: with a betNum of 0 it still brings the powers of the two
    // players, so these are used even when nothing is placed.
    const auto bet = EntryAt(ItemsOf(bets->betInfoList), 0);
    const auto& players = *match->allStarRoleList;
    const int64_t first = players[0]->roleKey;
    const bool placed = bet && bet->betNum > 0;
    std::array<PlayerLook, 2> looks;
    for (size_t side = 0; side < looks.size(); ++side) {
      // The power in the player's record gives way to that of the answer. The answer orders its
      // two powers by the backed player, so PowerOf has to match them to the sides shown here.
      looks[side] = PlayerLook::Of(*players[side]);
      if (bet) looks[side].power = PowerOf(*bet, first, side);
    }
    choice_->Show(looks, {StakeOf(Round(), kWithCoins), StakeOf(Round(), kWithToken)},
                  placed ? WayOf(*bet, first) : -1);
    choice_->ShowTeams(players[0], players[1]);
    stakes_->Show(match, bets);
    // None are taken on the player's own match, and a result that can't come has none.
    tabs_->node().SetActive(bets->winOdds > 0 || bets->loseOdds > 0);
    // The handler is set before the first tab is selected, so that the selection finds it in
    // place.
    tabs_->OnTabSelected = {this, &UIAllStarGuessPanel::ShowKind};
    tabs_->SelectTab(0);
    Watch({EmDataType::ALLSTAR_CHAMPION_DETAIL, EmDataType::ALLSTAR_GETSTEP}, &UIAllStarGuessPanel::ShowTime);
  }

  // The button works for the page that is showing. The stake page runs its own routine; the plain
  // choice sends one stake on the chosen player. Without a match or a usable choice nothing is
  // sent and the panel stays open.
  void OnConfirmBet() {
    if (stakes_->node().IsActive()) {
      StartRoutine(stakes_->Stake(*this));
      return;
    }
    const auto match = LocalStars::State().curGuessBattle;
    const BetOption* way = match ? choice_->Chosen("allstarItem9100NotEnough") : nullptr;
    if (!way) return;
    // The match is held by a local pointer, so its players can still be read for the request once
    // the panel has closed.
    ClosePanel();
    constexpr int32_t kStakes = 1;
    LocalStars::GuessToServer(kBetOnMatch, way->kind, match->allStarRoleList->at(way->side)->roleKey,
                              kStakes);
  }

 private:
  // Tab 0 is the plain choice, tab 1 stakes on the winner, and a later one stakes on the score.
  // ShowTime comes last because the confirm button depends on which of the two pages is active.
  void ShowKind(int kind) {
    choice_->node().SetActive(kind == 0);
    stakes_->node().SetActive(kind > 0);
    if (kind > 0) stakes_->ShowResults(kind == 1 ? kOnWinner : kOnScore);
    ShowTime();
  }
  void ShowTime() {
    const auto knockout = LocalStars::State().allStarChampionGameData;
    const auto match = LocalStars::State().curGuessBattle;
    if (!match) return ClosePanel();  // of an edition that is over
    // Runs again with each new step or knockout answer, so a match that stops taking bets while
    // the panel is open passes an empty time to both pages.
    const bool open = knockout && TakesBets(*knockout, *match);
    const BetTime time = open ? BetTime::Until(knockout->battleCountdown) : BetTime();
    choice_->ShowTime(time);
    stakes_->ShowTime(time);
    confirm_->SetActive(stakes_->node().IsActive() ? stakes_->TakesStakes() : choice_->IsOpen());
  }
  static int32_t Round() {
    const auto knockout = LocalStars::State().allStarChampionGameData;
    return knockout ? knockout->curRound : 0;
  }

  Field<BetChoice> choice_{"choice"};
  Field<StakePage> stakes_{"stakes"};
  Field<UITabCtrl> tabs_{"kinds"};
  Field<Node> confirm_{"confirm"};
};

// What was staked: gold, the token of plain bets, or gems by their odds.
class PlacedStake : public Component {
 public:
  // The kind of stake is read from the odds first: odds above 0 mean gems, whatever the betType
  // says. Without odds the betType tells the token from silver, and the line for the odds stays
  // blank.
  void Show(const AllStarBetLog& bet) {
    const auto rules = StaticDataCenter::GetAllStarVO();
    const bool clover = bet.odds == 0 && bet.betType == kWithToken && rules;
    price_->ShowGain(bet.odds > 0 ? Amount(EItemType::Diamond, 0, bet.betNum)
                     : clover     ? Amount(EItemType::NormalItem, rules->guessItemId, bet.betNum)
                                  : Amount(EItemType::Silver, 0, bet.betNum));
    odds_->SetText(bet.odds > 0 ? OddsText(bet.odds) : "");
  }

 private:
  Field<PriceCtrl> price_{"stake"};
  Field<UILabel> odds_{"stakeOdds"};
};

// The player's bets, the latest first.
class UIAllStarGuessHistoryPanel : public PanelOf<panels::AllStarGuessHistoryPanel> {
 public:
  void OnOpen() override {
    bets_->onRow = ShowStake;
    AskWith(&UIAllStarGuessHistoryPanel::Ask);
    Watch(EmDataType::ALLSTAR_GUESSHISTORY, &UIAllStarGuessHistoryPanel::Redraw);
  }

 private:
  void Ask() { AllstarCGMessage::CG_AllStar_BetLog(true); }
  static void ShowStake(const DuelLine& line, Node& row) {
    row.GetComponentInChildren<PlacedStake>(Inactive::Include)->Show(*line.entry.As<AllStarBetLog>());
  }

  void Redraw() {
    const auto history = LocalStars::State().allStarBetLogData;
    if (!history) return;
    auto bets = ItemsOf(history->betLogList);
    // The sort is stable, so bets with the same time keep the order in which the log has them.
    std::ranges::stable_sort(bets, std::ranges::greater(), [](const auto& bet) { return bet->time; });
    std::vector<DuelLine> lines;
    for (const auto& bet : bets) {
      DuelLine line = DuelOf(bet, "home", "guest");
      line.title = RoundText(bet->period);
      line.note = MUtils::GetTime(bet->time);
      // A scoreBetId of 0 means that no score was bet on, and the line then shows none.
      const auto score = bet->scoreBetId > 0
                             ? AllStarScoreTemplateVODataCenter::GetTemplateVO(bet->scoreBetId, true)
                             : nullptr;
      if (score) line.score = TextOf("Duel_Score", score->scoreLeft, score->scoreRight);
      // Side 0 is the home player, side 1 the guest. The mark and the sign of a loss go to the
      // side that was backed, which need not be the side that won.
      const size_t backed = bet->betUid == bet->homeRoleKey ? 0 : 1;
      line.marks[backed] =
          bet->resultStatus == kOpenBet ? TextOf("WorldStar_YourBet") : OutcomeText(bet->resultStatus);
      line.losses[backed] = bet->resultStatus == kWrong;
      // A result of 0 leaves the winner unset. Of the others, 1 is a win for the home player, and
      // a higher number one for the guest.
      if (bet->result > 0) line.winner = bet->result == 1 ? 0 : 1;
      lines.push_back(std::move(line));
    }
    bets_->Show(lines);
  }

  Field<DuelList> bets_{"betsPlaced"};
};

Args SampleBets() {
  const auto knockout = LocalStars::State().allStarChampionGameData;
  if (knockout && !ItemsOf(knockout->championGameList).empty())
    LocalStars::RequestGuessInfo(knockout->championGameList->front(), kBetOnMatch);
  const auto bets = MakeShared<GC_AllStar_BetInfo_Msg>();
  // Odds above zero make the betting panel show its tabs, so the sample can reach the stake pages
  // too.
  bets->winOdds = 13'500;
  bets->loseOdds = 27'000;
  *bets->scoreOdds = {21'000, 36'000, 45'000, 82'000};
  return {bets};
}

const ComponentClass<PlacedStake> kPlacedClass;
const PanelClass<UIAllStarGuessPanel, &UIAllStarGuessPanel::OnConfirmBet> kGuessPanel(
    panels::AllStarGuessPanel);
const PanelClass<UIAllStarGuessHistoryPanel> kHistoryPanel(panels::AllStarGuessHistoryPanel);
const PanelSample kGuessSample(panels::AllStarGuessPanel,
                               {.player = "star2",
                                .before = [] { AllstarCGMessage::CG_AllStar_ChampionGame(); },
                                .args = SampleBets});
const PanelSample kHistorySample(panels::AllStarGuessHistoryPanel, {.player = "star8"});

}  // namespace

// Looks for the way with the same side and the same kind of stake; a betType other than the token
// counts as coins. A token bet on the second player gives side 1 and kWithToken, which is place 2
// in kBetWays.
int32_t WayOf(const AllStarBetInfo& bet, int64_t first_player) {
  const size_t side = bet.homeUid == first_player ? 0 : 1;
  return IndexWhere(kBetWays, [&](const BetOption& way) {
    return way.side == side && (way.kind == kWithToken) == (bet.betType == kWithToken);
  });
}

// The home values belong to homeUid. If that is the second player, first_is_home is false: side 0
// then gets guestPowerValue and side 1 homePowerValue. A homeUid of 0 means that nobody is backed,
// and the values are already in the order shown.
int64_t PowerOf(const AllStarBetInfo& bet, int64_t first_player, size_t side) {
  const bool first_is_home = bet.homeUid == 0 || bet.homeUid == first_player;
  return first_is_home == (side == 0) ? bet.homePowerValue : bet.guestPowerValue;
}

std::string RoundText(int32_t round) {
  constexpr std::string_view kNames[] = {"allstarTop16Knockout", "allstarTop8Knockout", "allstarTop4Knockout",
                                         "allstarTop2Knockout"};
  // Rounds count from 1 and the names from 0: round 2 takes kNames[1]. A round outside 1 to 4,
  // such as the 0 of a knockout that isn't known yet, gives an empty text.
  return 1 <= round && round <= std::ssize(kNames) ? TextOf(kNames[round - 1]) : "";
}

std::string OutcomeText(int32_t result) {
  // The order follows BetResult, so a new result there needs its name at the same place here. An
  // unknown number gives an empty text.
  constexpr std::string_view kNames[] = {"allstarWaitForResults", "allstarGuessing", "allstarNotGuessed"};
  return 0 <= result && result < std::ssize(kNames) ? TextOf(kNames[result]) : "";
}

}  // namespace game::all_star
