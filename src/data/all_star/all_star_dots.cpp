/*
 * Works out the red dots of both championships from the state that their data centers keep.
 * DispatchCrossServAllStarRedPoint is the broad check and also runs the two narrower ones for the
 * challenge box and the hall of fame. Its helpers may send requests on the way, and the answers
 * about bets run the check again, so the helpers remember what has already been asked.
 */
#include "data/all_star/all_star_dots.h"

#include <utility>

#include "core/lifetime.h"
#include "data/all_star/all_star_data_center.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/dots/dots.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "tables/rows/all_star.h"

namespace game {
namespace {

constexpr int32_t kFirstOpenStep = 2, kLastOpenStep = 26;

PerLogin<std::optional<EmCrossServAllStarStatus>> preliminaries_asked_in;

// Asks once in each stage: every stage answer checks the dots, also one that lacks the preliminaries.
Shared<GC_Cross_Prebattle_msg_Msg> Preliminaries() {
  using Store = CrossServAllStarDataCenter;
  // The exchange stores the current stage and hands back the one before. On the first check after
  // login that is an empty optional, which differs from any stage, so the request goes out.
  const auto stage = Store::State().crtStatus;
  Store::GetDataByStatus(Store::Stage::CSASS_Prebattle,
                         std::exchange(*preliminaries_asked_in, stage) != stage);
  return Store::GetPlayerPerBattle(Store::Stage::CSASS_Prebattle);
}

// The matches and the player's bets on them are asked for once an edition, as soon as there are any.
bool HasOpenBets() {
  using enum EmCrossServAllStarStatus;
  CrossAllStarState& state = CrossServAllStarDataCenter::State();
  if (state.crtStatus <= CSASS_Teambattle_Loot || state.crtStatus >= CSASS_Championbattle_Over) return false;
  // The flag is set before the requests, so a check that runs again while the answers are on their
  // way does not ask twice.
  if (!std::exchange(state.bets_asked, true)) {
    CrossServAllStarDataCenter::GetDataByStatus(state.crtStatus, true);
    CrossallstarCGMessage::CG_Cross_AllStar_BetInfo();
  }
  // Until ReceiveGuessHistoryData has set bets_known, every match would look as if it had no bet
  // and the dot would light too early.
  return state.bets_known && CrossServAllStarDataCenter::GetRemainBetNum() > 0;
}

}  // namespace

void DispatchAllStarRedPoint() {
  if (!AllStarDataCenter::GetAllStarData()) return;
  const int32_t step = AllStarDataCenter::CurrentStep();
  // The flag holds the previous value of is_open. The first open step lights the dot, and further
  // open steps leave it alone, even if it has gone out since. A step outside 2 to 26 clears it and
  // makes the flag ready for the next championship.
  const bool is_open = kFirstOpenStep <= step && step <= kLastOpenStep;
  // Once for each login and championship.
  if (std::exchange(AllStarDataCenter::State().AllStarRedPointFlag, is_open) != is_open || !is_open)
    SetDot(EmRedPointType::AllStarOpen, is_open);
}

void DispatchCrossServAllStarRedPoint() {
  using enum EmCrossServAllStarStatus;
  const CrossAllStarState& state = CrossServAllStarDataCenter::State();
  const auto rules = CrossServAllStarDataCenter::Constants();
  const bool running = state.crtStatus < CSASS_Championbattle_Over;
  // Without an answer this dot keeps its last value; the other dots here are set on each run.
  if (const auto preliminaries = Preliminaries()) {
    SetDot(EmRedPointType::CrossServAllStar_Prebattle_FightTimes,
           preliminaries->canfightTimes > 0 && state.crtStatus == CSASS_Prebattle);
  }
  DispatchPrebattleChallengeBoxRedPoint();
  SetDot(EmRedPointType::CrossServAllStar_CanBetTimes, HasOpenBets());
  SetDot(EmRedPointType::CrossServAllStar_CanEncourageTimes,
         running && state.crtStatus >= CSASS_Prebattle && state.levelInspireTimes > 0);
  SetDot(EmRedPointType::CrossServAllStar_EncourageReward,
         running && state.canGetInspireReward && rules && state.haveInspireTimes >= rules->inspireNum);
  DispatchFansSomeoneRedPoint();
}

void DispatchPrebattleChallengeBoxRedPoint() {
  const auto fought = Preliminaries();
  const auto rules = CrossServAllStarDataCenter::Constants();
  // A missing answer or missing rules turn the dot off. With a target of 10, the tenth fight
  // lights it, until isReceieve is no longer 0.
  SetDot(EmRedPointType::CrossServAllStar_prebattle_ChallengeBox,
         fought && rules && fought->isReceieve == 0 && fought->fightTimes >= rules->preliminaryTarget);
}

void DispatchFansSomeoneRedPoint() {
  const auto honor = CrossServAllStarDataCenter::State().honorData;
  const bool has_champions = CrossServAllStarDataCenter::GetSessionCount() > 0;
  // Both conditions test has_champions first, so honor is not read at all while the session count
  // is 0.
  SetDot(EmRedPointType::CrossServAllStar_FansSomeone, has_champions && honor->levelWordCount > 0);
  SetDot(EmRedPointType::CrossServAllStar_FinalReward, has_champions && honor->isReceieve < 1);
}

}  // namespace game
