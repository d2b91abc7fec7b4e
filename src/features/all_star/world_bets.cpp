/*
 * Shows the bets on a championship between servers and takes new ones, paid in silver or with a
 * token. The main panel switches between matches, champion and history; a row of the first two
 * opens the bet panel with what is to be backed, and that panel sends the bet. All pages draw from
 * the shared WorldStars state and redraw when one of the watched messages arrives. Costs and gains
 * come from table rows found by round and kind of stake, and two functions work out from the state
 * until when bets are taken.
 */
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "data_types/CrossServAllStarGuessBet.h"
#include "data_types/CrossServAllStarGuessChampion.h"
#include "data_types/CrossServAllStarGuessHistory.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/all_star/bet_choice.h"
#include "features/all_star/bonus.h"
#include "features/all_star/duels.h"
#include "features/all_star/rounds.h"
#include "features/all_star/star_player.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/CrossServerAllStarChoiceScenePanel.h"
#include "panels/CrossServerAllStarGuessAwardPanel.h"
#include "panels/CrossServerAllStarGuessMainPanel.h"
#include "protocol/send.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/all_star.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

// Bets on the matches of the World Championship, and on who will win it.
constexpr int32_t kChampionRound = 7;  // the rows of the bet on the champion
// The first argument of the bet panel and of the request to the server. It isn't the kind of a
// BetOption, which tells coins from a token.
enum BetPeriod : int32_t { kOnMatch, kOnChampion };

// Worked out at each call and not stored, as the status can move on while a panel is open.
Section RunningSection() { return WorldStars::GetUIStatus(WorldStars::State().crtStatus); }

// Takes the first row that fits, or null if the table has none for this round and kind. The
// callers then show an empty stake or no gains.
Ptr<const csbBettingTemplateVO> BetRow(int32_t round, int32_t kind) {
  const auto rows =
      AllBy<&csbBettingTemplateVO::BettingRotation, &csbBettingTemplateVO::bettingType>(round, kind);
  return rows.empty() ? nullptr : rows.front();
}
// The edition's bonus leaves the points as they are that a token brings back.
Rewards GainsOf(const csbBettingTemplateVO& row) {
  // The bonus is added to a copy, so the table's row keeps its own counts.
  Rewards gains = row.rewards();
  // Silver gets the bonus with either kind of stake, other gains only if the stake wasn't a token.
  // If a token's row brings 100 silver and 5 of an item, the 100 are raised and the 5 stay.
  for (Amount& gain : gains)
    if (gain.kind == EItemType::Silver || row.bettingType != kWithToken)
      gain.count = WithBonus(gain.count, kMoreForBets);
  return gains;
}
// Both the row and the constants are needed, as the row tells how many are paid and the constants
// which item is the token. If either is missing the stake is empty.
BetChoice::Stake StakeOfWorld(int32_t round, int32_t kind) {
  const auto row = BetRow(round, kind);
  const auto rules = WorldStars::Constants();
  if (!row || !rules) return {};
  return {kind == kWithToken ? Cost(EItemType::NormalItem, rules->bettingID, row->bettingNum)
                             : Cost(EItemType::Silver, 0, row->bettingNum),
          BetGainText(GainsOf(*row), "WorldStar_BetGain", "WorldStar_BetGainAndGold")};
}
void ShowGains(AwardGridCtrl& awards, int32_t round) {
  // The grid shows the gains of a bet with coins, also for the champion. Without a row it is
  // emptied, so that no gains of an earlier round remain.
  const auto row = BetRow(round, kWithCoins);
  awards.ShowAwards((row ? GainsOf(*row) : Rewards()).ToRewardData());
}

// Bets on the matches of a round are taken until its first fight is over.
BetTime TimeOfMatchBets(int32_t round) {
  // Empty if no round is running, if another round is, or if the running one is past its first
  // fight. For round 3 with fight 1 under way, bets are open until next_fight; with fight 2 they
  // are closed.
  const auto state = RoundStateOf(RunningSection());
  if (!state || state->round != round || state->fight > 1) return {};
  // Once the round is under way next_fight is the deadline. Before that it is only the next date
  // to tell, so the bets are open whatever the clock says and get a text of their own.
  if (state->progress == RoundState::kUnderWay) return BetTime::Until(state->next_fight);
  return {.open = true, .next = state->next_fight, .text = "WorldStar_BetsUntil"};
}
BetTime TimeOfChampionBets() {
  // Before the server has sent championMsg there is no deadline to go by, and the result is an
  // empty time.
  const auto guess = WorldStars::State().championMsg;
  return guess ? BetTime::Until(guess->endTime) : BetTime();
}

// Which side of a match the player has backed.
std::optional<size_t> BackedSide(const AllstarBattleInfo& match) {
  const auto bet =
      FirstWhere(WorldStars::State().BetList, [&](const auto& one) { return one->groupId == match.group; });
  // Without this check a betResult of 0 would wrap around to a huge index in the subtraction
  // below. So 0 gives no side, 1 gives index 0 and 2 gives index 1.
  if (!bet || bet->betResult < 1) return {};
  return static_cast<size_t>(bet->betResult - 1);  // the server counts the sides from 1
}

// Stakes gold or a token on a player of a match, or on the champion.
class CrossServAllStarBetPanel : public PanelOf<panels::CrossServerAllStarGuessAwardPanel> {
 public:
  void OnOpen(int32_t kind, Value backed, int32_t /*side*/) override {
    // The argument holds either a match or a player, and Or gives null for the type that it
    // doesn't hold. From here on champion_ alone tells which sort of bet this is.
    const auto match = match_ = backed.Or(Shared<AllstarBattleInfo>());
    const auto champion = champion_ = backed.Or(Shared<AllStarRoleInfo>());
    // A match needs two players, since both sides are drawn and OnConfirmBet looks up the backed
    // one by index. A kind that doesn't fit the object closes the panel as well, before anything
    // is drawn.
    const bool known = kind == kOnChampion ? !!champion : match && ItemsOf(match->allStarRoleList).size() > 1;
    if (!known) return ClosePanel();
    title_->SetText(TextOf(champion ? "interfaceId65" : "AllStar_WhoWins"));
    const int32_t round = champion ? kChampionRound : match->round;
    std::array<PlayerLook, 2> players;
    // For the champion only the first place is filled; the second look stays empty.
    if (champion) {
      players[0] = PlayerLook::Of(*champion);
    } else {
      players = LineOf(match).players;
    }
    choice_->Show(players, {StakeOfWorld(round, kWithCoins), StakeOfWorld(round, kWithToken)});
    champion ? choice_->ShowTeams(champion, nullptr)
             : choice_->ShowTeams(match->allStarRoleList->front(), match->allStarRoleList->back());
    AskWith(&CrossServAllStarBetPanel::Ask);
    Watch({EmDataType::CrossServAllStarDataUpdate, EmDataType::CrossServAllStarGuessChampion},
          &CrossServAllStarBetPanel::ShowTime);
  }

  KXTask<> OnConfirmBet() {
    // Null means that nothing has been chosen, and then no request is sent.
    const BetOption* way = choice_->Chosen("csaClickTips54");
    if (!way) co_return;
    const int32_t kind = way->kind, side = static_cast<int32_t>(way->side);
    const auto row = BetRow(champion_ ? kChampionRound : match_->round, kind);
    const int64_t player = champion_ ? champion_->roleKey : match_->allStarRoleList->at(side)->roleKey;
    // A bet on the champion is identified by the player's key, with 0 for group, round and side.
    // For a match the side is sent counted from 1: backing the second player means side 1 here and
    // 2 in the request.
    const auto betting = Send<GC_Cross_AllStar_Bet_Msg>(
        CrossallstarCGMessage::CG_Cross_AllStar_Bet, champion_ ? kOnChampion : kOnMatch,
        champion_ ? 0 : match_->group, champion_ ? 0 : match_->round, kind, champion_ ? 0 : side + 1,
        row ? row->bettingNum : 0, player);
    const auto placed = co_await betting;
    // Only a bet that was accepted closes the panel. Otherwise it stays open with the choice, and
    // the player can try again.
    if (placed) ClosePanel();
  }

 private:
  void Ask() {
    champion_ ? CrossallstarCGMessage::CG_Cross_AllStar_GuessChampion() : AskForRounds(RunningSection());
  }
  void ShowTime() {
    // This runs on each update, so a panel left open closes once its match is no longer in the
    // data.
    if (!champion_ && !MatchOf(match_->group)) return ClosePanel();  // of an edition that is over
    choice_->ShowTime(champion_ ? TimeOfChampionBets() : TimeOfMatchBets(match_->round));
    // Must follow ShowTime, which gives the choice the time that IsOpen goes by.
    confirm_->SetActive(choice_->IsOpen());
  }

  Shared<AllstarBattleInfo> match_;
  Shared<AllStarRoleInfo> champion_;
  Field<UILabel> title_{"title"};
  Field<BetChoice> choice_{"choice"};
  Field<Node> confirm_{"confirm"};
};

// Opens the bet on the match of its row.
class WorldMatchBet : public Component {
 public:
  void Show(const WorldMatch& match) {
    match_ = match;
    // After a bet the button disappears, as a match is backed once. While bets are closed it stays
    // visible but disabled.
    bet_->node().SetActive(!BackedSide(*match));
    bet_->SetIsEnabled(TimeOfMatchBets(match->round).open);
  }
  void OnBet() { Open(panels::CrossServerAllStarGuessAwardPanel, kOnMatch, match_); }
  void OnNoBet() { Toast(kBetsClosed); }

 private:
  WorldMatch match_;
  Field<UIButton3> bet_{"bet"};
};

// The matches of the present round. What the crowd thinks is told to those who have bet.
class CrossServAllStarGuessWinOrLosePanel : public ScreenPart {
 public:
  void OnEnable() override {
    // Set before the first Redraw, as the rows are filled through it. Each line carries its match
    // as the entry, from which the button in the row learns what it bets on. The search includes
    // inactive nodes, so a hidden button part is found too.
    matches_->onRow = [](const DuelLine& line, Node& row) {
      row.GetComponentInChildren<WorldMatchBet>(Inactive::Include)->Show(line.entry.As<AllstarBattleInfo>());
    };
    AskWith(&CrossServAllStarGuessWinOrLosePanel::Ask);
    Watch({EmDataType::CrossServAllStarDataUpdate, EmDataType::CrossServAllStarGuessHistory,
           EmDataType::CrossServAllStarGuessBet, EmDataType::CrossServAllStarGuessChampion},
          &CrossServAllStarGuessWinOrLosePanel::Redraw);
  }

 private:
  // Three answers are needed: the player's bets for the marks and the count, the champion guess
  // for the second clock, and the running section's rounds for the matches. They may come in any
  // order, as Redraw starts from the whole state each time.
  void Ask() {
    CrossallstarCGMessage::CG_Cross_AllStar_BetInfo(true);
    CrossallstarCGMessage::CG_Cross_AllStar_GuessChampion();
    AskForRounds(RunningSection());
  }
  void Redraw() {
    const auto state = RoundStateOf(RunningSection());
    // Without a running round this is 0, and TimeOfMatchBets then returns an empty time as well.
    const int32_t round = state ? state->round : 0;
    const auto matches = WorldStars::GetBattleInfo(round);
    std::vector<DuelLine> lines;
    for (const WorldMatch& match : matches) {
      DuelLine line = LineOf(match);
      line.hasReplay = false;
      // The support of both sides is filled in only if the player has backed one, and his own side
      // gets the note in front. With index 1 backed, the second mark holds the note and the
      // support, the first only the support.
      if (const auto backed = BackedSide(*match)) {
        line.marks = {SupportText(ItemsOf(match->betList), 0), SupportText(ItemsOf(match->betList), 1)};
        line.marks[*backed] = Join(TextOf("WorldStar_YourBet"), " · ", line.marks[*backed]);
      }
      lines.push_back(std::move(line));
    }
    matches_->Show(lines);
    own_bets_->SetActive(!matches.empty());
    placed_->SetText(TextOf("interfaceId54", WorldStars::GetAlreadyBetNum(round), matches.size()));
    ShowGains(*gains_, round);
    // Before the first fight, the clock of the round tells when it begins.
    const BetTime time = TimeOfMatchBets(round);
    // The state needs no null check of its own: without one TimeOfMatchBets gives no open time,
    // and the test of time.open comes first.
    const bool ends = time.open && state->progress == RoundState::kUnderWay;
    left_->node().SetActive(ends);
    left_->ShowAs(time.text);
    left_->StartCountDown(time.next);
    closed_->SetActive(!time.open);
    const BetTime on_champion = TimeOfChampionBets();
    champion_left_->node().SetActive(on_champion.open);
    champion_left_->ShowAs("WorldStar_ChampionBetsLeft");
    champion_left_->StartCountDown(on_champion.next);
  }

  Field<DuelList> matches_{"matches"};
  Field<UILabel> placed_{"placedBets"};
  Field<UICountDownTimer> left_{"betsLeft"}, champion_left_{"championBetsLeft"};
  Field<Node> own_bets_{"ownBets"}, closed_{"betsClosed"};
  Field<AwardGridCtrl> gains_{"gains"};
};

// A player who can still become champion. Only one can be bet on.
class ChampionCandidateItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto player = Data<AllStarRoleInfo>();
    const auto guess = WorldStars::State().championMsg;
    // 0 stands for no bet yet, also while the guess hasn't arrived.
    const int64_t backed = guess ? guess->championId : 0;
    star_->ShowStar(*player);
    backed_->SetActive(backed == player->roleKey);
    bet_->node().SetActive(backed != player->roleKey);
    // There are three cases. The backed player has the mark and no button, the others then have a
    // disabled button, and with nobody backed the buttons work as long as bets are open.
    bet_->SetIsEnabled(backed < 1 && TimeOfChampionBets().open);
  }
  void OnClickBetButton() {
    Open(panels::CrossServerAllStarGuessAwardPanel, kOnChampion, Data<AllStarRoleInfo>());
  }
  // Gives the reason why no bet is possible: somebody is backed already, or the time is over.
  void OnNoBet() {
    const auto guess = WorldStars::State().championMsg;
    Toast(guess && guess->championId > 0 ? "allstarBetsAlready" : kBetsClosed);
  }

 private:
  Field<StarPlayer> star_{"star"};
  Field<Node> backed_{"backed"};
  Field<UIButton3> bet_{"bet"};
};

// Who will be the champion?
class CrossServAllStarGuessChampionPanel : public ScreenPart {
 public:
  void OnEnable() override {
    AskWith(&CrossServAllStarGuessChampionPanel::Ask);
    Watch({EmDataType::CrossServAllStarGuessChampion, EmDataType::CrossServAllStarDataUpdate},
          &CrossServAllStarGuessChampionPanel::Redraw);
  }

 private:
  void Ask() {
    CrossallstarCGMessage::CG_Cross_AllStar_GuessChampion(true);
    // The candidates are taken from the matches of this stage, so it is requested whatever stage
    // is running now.
    WorldStars::RequestDataByStatus(Stage::CSASS_Teambattle);
  }
  void Redraw() {
    WorldStars::Players players;
    // Turns the pairs into a single list, both players of a match next to each other: eight
    // matches give sixteen rows.
    for (const WorldMatch& match : WorldStars::GetPlayer16()) {
      const auto& both = ItemsOf(match->allStarRoleList);
      players.insert(players.end(), both.begin(), both.end());
    }
    // Comes before the check for the guess, so the candidates appear even if it hasn't arrived.
    // Each row reads the guess for itself.
    candidates_->SetInfoList(players, candidate_);
    ShowGains(*gains_, kChampionRound);
    const auto guess = WorldStars::State().championMsg;
    const bool open = TimeOfChampionBets().open;
    left_->node().SetActive(open);
    if (!guess) return;
    const auto backed =
        FirstWhere(players, [&](const auto& player) { return player->roleKey == guess->championId; });
    // The name is chosen by a player, so it is escaped; otherwise markup in it would format the
    // label. With nobody backed the text asks for a choice, or says that bets are closed.
    choice_->SetText(backed ? TextOf("interfaceId66", EscapeMarkup(backed->roleName))
                            : TextOf(open ? "interfaceId65" : kBetsClosed));
    left_->ShowAs("WorldStar_Left");
    left_->StartCountDown(guess->endTime);
  }

  Field<UISuperGrid> candidates_{"candidates"};
  Field<ChampionCandidateItem> candidate_{"candidate"};
  Field<UILabel> choice_{"championChoice"};
  Field<UICountDownTimer> left_{"left"};
  Field<AwardGridCtrl> gains_{"gains"};
};

// All bets of the player, with the fights that have decided them.
class CrossServAllStarGuessHistoryPanel : public ScreenPart {
 public:
  void OnEnable() override {
    bets_->onReplay = [](const DuelLine& line) {
      // Matches are looked up at the click. If the match isn't in the data, nothing opens.
      if (const auto match = MatchOf(line.entry.As<CrossAllStarBetLog>()->groupId))
        Open(panels::CrossServerAllStarChoiceScenePanel, nullptr, match,
             static_cast<int32_t>(EmBattleResultStatus::CROSS_ALLSTAR_GUESS_SUCCESS));
    };
    AskWith(&CrossServAllStarGuessHistoryPanel::Ask);
    Watch({EmDataType::CrossServAllStarGuessHistory, EmDataType::CrossServAllStarDataUpdate},
          &CrossServAllStarGuessHistoryPanel::Redraw);
  }

 private:
  void Ask() {
    CrossallstarCGMessage::CG_Cross_AllStar_BetInfo(true);
    // Only sections that have been reached are requested: while the Teambattle runs that one
    // alone, during the Champoinbattle both. This relies on the order of the Section values.
    for (const Section section : {Section::CSASSUI_Teambattle, Section::CSASSUI_Champoinbattle})
      if (section <= RunningSection()) AskForRounds(section);
  }
  void Redraw() {
    std::vector<DuelLine> lines;
    for (const auto& bet : WorldStars::State().BetList) {
      // The match may be null. The bet is still listed from its own record, but without score or
      // replay.
      const auto match = MatchOf(bet->groupId);
      DuelLine line = DuelOf(bet, "home", "guest");
      line.title = OutcomeText(bet->resultStatus);
      // An open bet keeps the plain colour. Of the decided ones only kWrong gets the colour of a
      // loss.
      if (bet->resultStatus != kOpenBet)
        line.title =
            MUtils::Colored(bet->resultStatus == kWrong ? palette::kLack : palette::kGain, line.title);
      line.note = MUtils::GetTimeDescription(ServerNow() - bet->time);
      // A betResult of 2 means the second side, anything else the first. That covers bets on the
      // champion, which are sent with side 0. If the backed index is 1 and the bet was wrong, the
      // winner is index 0.
      const size_t backed = bet->betResult == 2 ? 1 : 0;  // who is backed as champion stands first
      line.marks[backed] =
          TextOf(bet->period == kChampionRound ? "WorldStar_YourChampion" : "WorldStar_YourBet");
      // An open bet has no winner yet.
      if (bet->resultStatus != kOpenBet) line.winner = bet->resultStatus == kRight ? backed : 1 - backed;
      if (match) {
        const auto wins = WinsOf(*match);
        // A replay needs at least one decided fight. Wins of 2 and 1 give a score and a replay, 0
        // and 0 give neither.
        line.hasReplay = wins[0] + wins[1] > 0;
        if (line.hasReplay) line.score = TextOf("Duel_Score", wins[0], wins[1]);
      }
      lines.push_back(std::move(line));
    }
    bets_->Show(lines);
  }

  Field<DuelList> bets_{"betsPlaced"};
};

// The bets, in three pages: matches, champion, history. Opened with the page, and with where from: 1 is the
// groups, 2 the final.
class CrossServAllStarGuessPanel : public PanelOf<panels::CrossServerAllStarGuessMainPanel> {
 public:
  void OnOpen(int32_t page, int32_t /*from*/) override {
    tabs_->CheckTabCanSelected = {this, &CrossServAllStarGuessPanel::Choose};
    // The wanted page takes the same way as a click on a tab, so a page that is refused there is
    // refused on opening too.
    Choose(page);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarGuessPanel::LeaveMatches);
  }

 private:
  static constexpr int kMatches = 0, kHistory = 2;

  static bool HasMatches() { return WorldStars::State().crtStatus != Stage::CSASS_Championbattle_Over; }
  void LeaveMatches() {  // for how the bets have ended
    // The stage can end while the matches are being looked at. Only then is the page changed;
    // somebody on another page is left alone.
    if (tabs_->curSelect() == kMatches && !HasMatches()) tabs_->SelectTab(kHistory);
  }
  void Choose(int page) {
    if (page == kMatches && !HasMatches()) {
      Toast("csaClickTips1");  // no more bets
      // A refused click leaves the player on page 1 or 2 if he is there. From page 0, or with no
      // page selected yet, he goes to the history.
      page = tabs_->curSelect() > kMatches ? tabs_->curSelect() : kHistory;
    }
    tabs_->SelectTab(page);
  }

  Field<UITabCtrl> tabs_{"tabs"};
};

// With no matches in the data an empty one is passed, and OnOpen then closes the panel, as there
// aren't two players.
Args SampleMatch() {
  const auto matches = WorldStars::GetPlayer16();
  return {kOnMatch, matches.empty() ? MakeShared<AllstarBattleInfo>() : matches.front()};
}

const ComponentClass<WorldMatchBet, &WorldMatchBet::OnBet, &WorldMatchBet::OnNoBet> kMatchBetClass;
const ComponentClass<CrossServAllStarGuessWinOrLosePanel> kMatchBetsClass;
const ComponentClass<ChampionCandidateItem, &ChampionCandidateItem::OnClickBetButton,
                     &ChampionCandidateItem::OnNoBet>
    kCandidateClass;
const ComponentClass<CrossServAllStarGuessChampionPanel> kChampionBetsClass;
const ComponentClass<CrossServAllStarGuessHistoryPanel> kBetHistoryClass;
const PanelClass<CrossServAllStarBetPanel, &CrossServAllStarBetPanel::OnConfirmBet> kBetPanel(
    panels::CrossServerAllStarGuessAwardPanel);
const PanelClass<CrossServAllStarGuessPanel> kBetsPanel(panels::CrossServerAllStarGuessMainPanel);
// SampleMatch takes the first match out of the state, so the matches are requested before it is
// called.
const PanelSample kBetSample(panels::CrossServerAllStarGuessAwardPanel,
                             {.player = "star6",
                              .before = [] { WorldStars::RequestDataByStatus(Stage::CSASS_Teambattle_Show); },
                              .args = SampleMatch});
const PanelSample kBetsSample(panels::CrossServerAllStarGuessMainPanel, {.player = "star6", .args = [] {
                                                                           return Args{0, 1};
                                                                         }});

}  // namespace
}  // namespace game::all_star
