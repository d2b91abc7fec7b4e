/*
 * Searches for an opponent, gathers the grounds of the match and plays them one after another.
 * StartMatching() asks the server, and GC_Matching_Fight() either ends the search or asks again
 * after a second. The grounds come separately through kGroundRoute into pvpBattleDatas, and once
 * the match is decided MatchSuccess is published. StartFight() and SwitchGround() then walk
 * through them by curGroundIndex. A report uses the same list but starts as soon as its ground
 * arrives.
 */
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data/pvp/pvp_data_center.h"
#include "data_types/CrossArenaSetMatchStatus.h"
#include "enums/modes.h"
#include "panels/CrossArenaPanel.h"
#include "protocol/answers.h"
#include "protocol/message_ids.h"

namespace game {
namespace {

constexpr int32_t kNoOpponentYet = -2091;               // a feedback
constexpr char kAskTimer[] = "CrossArenaMatch";         // which asks again
constexpr int64_t kNextAsk = 1000;                      // milliseconds after that
constexpr bool kFromMatch = false, kFromReport = true;  // how the player comes back to CrossArenaPanel

// Also used for success: the flag says that the search is over, not why. It is set before
// publishing, so that listeners find the state settled.
void EndMatching(MatchStatus how) {
  CrossArenaDataCenter::State().IsMatchCancelled = true;
  Publish(EmDataType::CrossArenaSetMatchStatus, {how});
}

// Without the loading sign, which would cover the way out.
void AskForOpponent() {
  const auto send = [](RequestEnded ended) {
    int32_t& transaction = CrossArenaDataCenter::State().transactionId;
    transaction = Requests().GenAsnycTransactionId(NetMessageType::CG_Matching_Fight);
    CrossArenaCGMessage::CG_Matching_Fight(transaction, false, std::move(ended));
  };
  CrossArenaDataCenter::State().search.Ask(
      {.pvpType = EmPVPType::CrossArena, .back = {panels::CrossArenaPanel, {kFromMatch}}}, send, [] {
        // Keeps a search that is already over from publishing a second status.
        if (!CrossArenaDataCenter::State().IsMatchCancelled) EndMatching(MatchStatus::CancelMatch);
      });
}

// False if the match has no such ground.
bool ReplayGround(int32_t index) {
  // The index moves even if there is no such ground: after the last of two grounds it becomes 2
  // and the result is false.
  CrossArenaDataCenter::State().curGroundIndex = index;
  const auto ground = EntryAt(CrossArenaDataCenter::State().pvpBattleDatas, index);
  if (ground) PvpDataCenter::SetPvpBattleInfo(*ground);
  return ground != nullptr;
}

// A match is won with more than half of its fights.
template <class Fights, class Fight>
CrossArenaDataCenter::Result ResultIn(const Fights& fights, int32_t Fight::*won) {
  int32_t wins = 0;
  for (const auto& fight : fights) wins += (*fight).*won;
  // The division drops the remainder. Three fights give 1, so two wins are needed; two fights also
  // give 1, so one win each is not a victory. Without fights the match isn't won.
  return {std::ssize(fights) / 2 < wins, wins};
}

void GC_Matching_Fight(const Shared<GC_Matching_Fight_Msg>& msg) {
  CrossArenaState& state = CrossArenaDataCenter::State();
  state.search.End(msg->feedback == kSuccess);
  if (msg->feedback == kSuccess) {
    state.scoreChangeValue = msg->changePoint;
    // Compared with the main data from before the match, so without that data no change of dan is
    // reported.
    const auto before = state.crossArenaMainPanelData;
    state.danIsChange = before && before->sectionId != msg->sectionId;
  } else if (msg->feedback != kNoOpponentYet) {
    EndMatching(MatchStatus::CancelMatch);
  } else {
    StartLoginTimer(kAskTimer, kNextAsk, [] {
      // Looks at the flag again when the timer fires, as the player may have cancelled during the
      // wait.
      if (!CrossArenaDataCenter::State().IsMatchCancelled) AskForOpponent();
    });
  }
}

const AnswerHandlers kMatchHandlers{GC_Matching_Fight};

const FightRoute kGroundRoute(EmPVPType::CrossArena, [](const Shared<GC_PVP_Battle_Msg>& ground) {
  CrossArenaDataCenter::UpdatePvpBattleGroundData(ground);
  return true;
});

}  // namespace

// A search that was given up may still bring its match, which is then shown instead of another one.
void CrossArenaDataCenter::StartMatching() {
  // Must precede the request, since the repeated ask does nothing while the flag is set.
  State().IsMatchCancelled = false;
  State().pvpBattleDatas.clear();
  StopLoginTimer(kAskTimer);  // of a search that was given up
  AskForOpponent();
}

void CrossArenaDataCenter::WatchGround(const CrossArenaRankReportBean& ground) {
  // Grounds of an earlier match would otherwise be counted, and this one has to be the first.
  State().pvpBattleDatas.clear();
  CrossArenaCGMessage::CG_CrossArena_PlayReport(ground.battleReportId, true,
                                                BeginFight({.pvpType = EmPVPType::CrossArena,
                                                            .back = {panels::CrossArenaPanel, {kFromReport}},
                                                            .report = Join(ground.battleReportId),
                                                            .isWon = ground.isWin == 1}));
}

void CrossArenaDataCenter::UpdatePvpBattleGroundData(const Shared<GC_PVP_Battle_Msg>& msg) {
  State().pvpBattleDatas.push_back(msg);
  const auto grounds = std::ssize(State().pvpBattleDatas);
  if (CurrentFight().IsReport()) {
    // For a report, the result comes from the report's own record, as WatchGround() passed it on,
    // and replaces the one in the message.
    if (grounds == 1) msg->iswin = CurrentFight().isWon.value_or(false);
    return StartFight();
  }
  const int32_t wins = WinsOnFirstTwoGrounds();
  // After two grounds, 0 or 2 wins settle the match and a third isn't awaited. With 1 win the
  // third decides.
  const bool decided_early = grounds == groundNumber - 1 && (wins == 0 || wins == grounds);
  if (decided_early || grounds >= groundNumber) EndMatching(MatchStatus::MatchSuccess);
}

void CrossArenaDataCenter::StartFight() { ReplayGround(0); }
void CrossArenaDataCenter::GoToLastGround() {
  // Moves the index without playing anything, so the next SwitchGround() returns false. With no
  // grounds the index is 0.
  State().curGroundIndex = std::max(static_cast<int32_t>(State().pvpBattleDatas.size()) - 1, 0);
}

bool CrossArenaDataCenter::SwitchGround() { return ReplayGround(State().curGroundIndex + 1); }

int32_t CrossArenaDataCenter::WinsOnFirstTwoGrounds() {
  int32_t wins = 0;
  for (const int32_t index : {0, 1}) {
    if (const auto ground = EntryAt(State().pvpBattleDatas, index)) wins += ground->iswin;
  }
  return wins;
}

CrossArenaDataCenter::Result CrossArenaDataCenter::ResultNow() {
  return ResultIn(State().pvpBattleDatas, &GC_PVP_Battle_Msg::iswin);
}

CrossArenaDataCenter::Result CrossArenaDataCenter::ResultOf(
    std::span<const Shared<CrossArenaRankReportBean>> grounds) {
  return ResultIn(grounds, &CrossArenaRankReportBean::isWin);
}

}  // namespace game
