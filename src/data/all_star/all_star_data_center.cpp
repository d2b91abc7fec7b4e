/*
 * Keeps what the server tells about the championship of the player's own server and passes it on
 * to the screens. Requests go out through AllstarCGMessage, and their answers come back to the
 * handlers in kAllStarHandlers, which mostly change the one per-login state and then publish the
 * matching data type. The step answer matters most: it fixes the current stage and the two
 * count-downs, which in turn decide the screen to open and when the city button shows. Betting
 * needs an order of calls: RequestGuessInfo stores the match that both bet requests read later.
 */
#include "data/all_star/all_star_data_center.h"

#include <algorithm>
#include <utility>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/all_star/all_star_dots.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/pvp/strongest_hero.h"
#include "data/role/city_buttons.h"
#include "data/role/functions.h"
#include "data_types/ALLSTAR32_SELFWARINFO.h"
#include "data_types/ALLSTAR32_WARINFO.h"
#include "data_types/ALLSTAR_CHAMPION_DETAIL.h"
#include "data_types/ALLSTAR_DETAIL.h"
#include "data_types/ALLSTAR_EIGHTSTRONG.h"
#include "data_types/ALLSTAR_ENTERINFO.h"
#include "data_types/ALLSTAR_GETSTEP.h"
#include "data_types/ALLSTAR_GUESSHISTORY.h"
#include "data_types/ALLSTAR_RANKING.h"
#include "data_types/TimeLimitEntryUpdate.h"
#include "engine/text.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/modes.h"
#include "panels/AllStarChampionBattlePanel.h"
#include "panels/AllStarEnterPanel.h"
#include "panels/AllStarGuessPanel.h"
#include "panels/AllStarLastRankPanel.h"
#include "panels/AllStarPanel.h"
#include "panels/AllStarPreheatingPanel.h"
#include "panels/AllStarRankUpPanel.h"
#include "panels/AllStarViewFightPanel.h"
#include "protocol/allstar.h"
#include "protocol/answers.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr char kButtonTimer[] = "AllStarIsOpen", kEditionTimer[] = "AllStarEdition";

PerLogin<AllStarState> all_star;

// The pointer is tested before the list, so a null match counts as one without players. PlayerOf
// has no check of its own and relies on this test having passed.
bool HasTwoPlayers(const Shared<AllstarBattleInfo>& match) {
  return match && ItemsOf(match->allStarRoleList).size() >= 2;
}

int64_t PlayerOf(const AllstarBattleInfo& match, size_t side) {
  return match.allStarRoleList->at(side)->roleKey;
}

void GC_Update_AllStarLoseCdTime(const Shared<GC_Update_AllStarLoseCdTime_Msg>& msg) {
  AllStarDataCenter::OnAllStarLoseCDTimeUpdated(msg->loseCdTime);
}

void GC_AllStar_Worship(const Shared<GC_AllStar_Worship_Msg>&) { Toast("AllStar32_WorshipSuccess"); }

void GC_AllStar_BetInfo(const Shared<GC_AllStar_BetInfo_Msg>& msg) { Open(panels::AllStarGuessPanel, msg); }

// The accepted bet is not written into the state here. The log is asked for again, and
// OnAllStarBetLogReceived replaces the old one as a whole.
void GC_AllStar_Bet(const Shared<GC_AllStar_Bet_Msg>&) {
  Toast("allstar_bets_success");
  AllstarCGMessage::CG_AllStar_BetLog();  // which marks the match
}

void GC_AllStar_GroupLog(const Shared<GC_AllStar_GroupLog_Msg>& msg) {
  Open(panels::AllStarViewFightPanel, msg);
}

// The matches of an edition say nothing of the next one.
void ForgetKnockout() {
  AllStarState& state = *all_star;
  state.allStarChampionGameData = nullptr;
  state.curGuessBattle = nullptr;
  state.entranceData = nullptr;
  // An empty message takes the place of the old one, not null, because handlers such as
  // OnBattleBought write through this pointer without a check.
  state.allstarData = MakeShared<GC_Show_AllStar_Msg>();
}

const AnswerHandlers kAllStarHandlers{AllStarDataCenter::OnAllStarDataReceived,
                                      AllStarDataCenter::OnBattleBought,
                                      AllStarDataCenter::OnAllStarUpdateDataReceived,
                                      AllStarDataCenter::OnAllStarRankDataReceived,
                                      AllStarDataCenter::OnAllStarBetLogReceived,
                                      AllStarDataCenter::OnAllStarChampionBattleDataReceived,
                                      AllStarDataCenter::OnAllStarEntranceDataReceived,
                                      AllStarDataCenter::OnAllStarTop8DataReceived,
                                      AllStarDataCenter::OnAllStarIsOpenReceived,
                                      GC_Update_AllStarLoseCdTime,
                                      GC_AllStar_Worship,
                                      GC_AllStar_BetInfo,
                                      GC_AllStar_Bet,
                                      GC_AllStar_GroupLog};

// The step asked for here comes back to OnAllStarIsOpenReceived. Until then CurrentStep is 0 and
// no count-down has been set.
const Registered<TopicFunction> kAllStarFunction{{.id = EmFunctionID::AllStar,
                                                  .opened = [] { AllstarCGMessage::CG_AllStar_GetStep(); },
                                                  .has_data = AllStarDataCenter::IsAllStarButtonOpen}};

}  // namespace

AllStarState& AllStarDataCenter::State() { return *all_star; }

void AllStarDataCenter::RemoveAllData() {
  all_star.Reset();
  StopLoginTimer(kButtonTimer);
  using namespace EmDataType;
  Unpublish({ALLSTAR_DETAIL, ALLSTAR_RANKING, ALLSTAR_CHAMPION_DETAIL, ALLSTAR_GUESSHISTORY,
             ALLSTAR_ENTERINFO, ALLSTAR32_WARINFO, ALLSTAR32_SELFWARINFO});
}

void AllStarDataCenter::Challenge(const ArenaInfo& rival) {
  // The callback takes back what the lines after the request set: it ends the wait, drops the
  // challenged flag and publishes, so that the ladder is drawn without them.
  AllstarCGMessage::CG_Challenge_AllStar(rival.rank, true,
                                         BeginFight({.pvpType = EmPVPType::Arena,
                                                     .back = {panels::AllStarPanel},
                                                     .opponent = {rival.fightPower, rival.rank, rival.image}},
                                                    [] {
                                                      State().fightCdTime = {};
                                                      State().challenged = false;
                                                      Publish(EmDataType::ALLSTAR_DETAIL);
                                                    }));
  // The table value is multiplied by 1000 in 64 bits, so that a large one cannot overflow: 30
  // becomes 30000. Without a row there is no wait at all.
  const auto rules = StaticDataCenter::GetAllStarVO();
  State().fightCdTime = Deadline::In(rules ? rules->arenaFightingCD * int64_t{1000} : 0);
  // The next ladder answer uses this flag up, which ties a better rank to the challenge that
  // earned it.
  State().challenged = true;
}

void AllStarDataCenter::RefreshRivals() {
  AllstarCGMessage::CG_Update_AllStarList(true);
  State().refreshCdTime = Deadline::In(RefreshCDTime);
}

void AllStarDataCenter::OnAllStarDataReceived(const Shared<GC_Show_AllStar_Msg>& msg) {
  // The flag is cleared whether or not the rank has improved. Otherwise a plain refresh later on
  // could open the rank-up panel for an old challenge.
  const bool challenged = std::exchange(State().challenged, false);
  // A smaller number is a better rank: going from 120 to 95 gives a rankUp of 25. A rank of 0 or
  // less in the answer never counts as a rise, and neither does any rank after an old one of 0, as
  // nothing lies between 0 and 0.
  if (const int32_t before = State().allstarData->rank; challenged && 0 < msg->rank && msg->rank < before) {
    State().rankUp = before - msg->rank;
    OnPlayerRankUp();
  }
  // Only now may the old answer go, since the comparison above needed its rank.
  State().allstarData = msg;
  Publish(EmDataType::ALLSTAR_DETAIL);
}

// Patches two fields of the kept ladder answer, so the rivals and the rank in it stay as they
// were. The two handlers below work in the same way.
void AllStarDataCenter::OnBattleBought(const Shared<GC_AllStar_BuyBattle_Msg>& msg) {
  State().allstarData->leftBattleNum = msg->leftBattleNum;
  State().allstarData->buyNum = msg->buyNum;
  Publish(EmDataType::ALLSTAR_DETAIL);
}

void AllStarDataCenter::OnAllStarLoseCDTimeUpdated(int64_t loseCdTime) {
  State().allstarData->loseCdTime = loseCdTime;
  Publish(EmDataType::ALLSTAR_DETAIL);
}

void AllStarDataCenter::OnAllStarUpdateDataReceived(const Shared<GC_Update_AllStarList_Msg>& msg) {
  State().allstarData->arenaInfoList = msg->arenaInfoList;
  Publish(EmDataType::ALLSTAR_DETAIL);
}

void AllStarDataCenter::OnAllStarRankDataReceived(const Shared<GC_AllStar_Rank_List_Msg>& msg) {
  using std::ranges::stable_sort;
  // Sorting happens inside the message before it is stored, so readers can rely on the order:
  // editions by falling sortId (1, 3, 2 becomes 3, 2, 1), then levels by rankType and players by
  // rank, both rising. Equal keys keep the order in which the server sent them.
  stable_sort(*msg->allStarList, std::ranges::greater(), [](const auto& edition) { return edition->sortId; });
  for (const auto& edition : *msg->allStarList) {
    stable_sort(*edition->allStarLevelList, {}, [](const auto& level) { return level->rankType; });
    for (const auto& level : *edition->allStarLevelList)
      stable_sort(*level->rankList, {}, [](const auto& player) { return player->rank; });
  }
  State().allStarRankData = msg;
  Publish(EmDataType::ALLSTAR_RANKING);
}

void AllStarDataCenter::OnAllStarBetLogReceived(const Shared<GC_AllStar_BetLog_Msg>& msg) {
  State().allStarBetLogData = msg;
  Publish(EmDataType::ALLSTAR_GUESSHISTORY);
}

void AllStarDataCenter::OnAllStarChampionBattleDataReceived(const Shared<GC_AllStar_ChampionGame_Msg>& msg) {
  std::ranges::stable_sort(*msg->championGameList, {}, [](const auto& match) { return match->group; });
  // This changes the message in place and must run just once for each answer, as a second run
  // would put the players back where they were.
  SwapRole(*msg->championGameList);
  State().allStarChampionGameData = msg;
  Publish(EmDataType::ALLSTAR_CHAMPION_DETAIL);
}

void AllStarDataCenter::OnAllStarEntranceDataReceived(const Shared<GC_AllStar_Entrance_Msg>& msg) {
  State().entranceData = msg;
  Publish(EmDataType::ALLSTAR_ENTERINFO);
}

// The list is not kept in the state; it travels with the notice. An empty one publishes nothing
// and leads to the warm-up screen instead.
void AllStarDataCenter::OnAllStarTop8DataReceived(const Shared<GC_AllStar_EightStrong_Msg>& msg) {
  if (ItemsOf(msg->rankList).empty()) return Open(panels::AllStarPreheatingPanel);
  Publish(EmDataType::ALLSTAR_EIGHTSTRONG, {msg});
}

void AllStarDataCenter::OnAllStarIsOpenReceived(const Shared<GC_AllStar_GetStep_Msg>& msg) {
  // The comparison needs the previous answer and so has to come before the new one is stored.
  // Moving from sortId 4 to 5 clears the knockout data, while the first answer after login has
  // nothing to compare with and clears nothing.
  if (GetAllStarData() && GetAllStarData()->sortId != msg->sortId) ForgetKnockout();
  State().allStarIsOpen = msg;
  // Each answer starts the button's wait afresh; the timer at the end of this method sets the flag
  // again.
  State().IsOpenAllStar = false;
  // Both deadlines have to be set before the notices and timers below, because GetAllStarCountdown
  // and TimeUntilButtonShows read them.
  State().nextStep = msg->countDown;
  State().editionEnd = msg->endCountDown;
  Publish(EmDataType::ALLSTAR_GETSTEP, {msg});
  Publish(EmDataType::TimeLimitEntryUpdate);
  ResetCityButtons();
  DispatchAllStarRedPoint();
  // An edition begins and ends while the player is elsewhere, too.
  AskAtEnd(kEditionTimer, Deadline::In(GetAllStarCountdown()),
           [] { AllstarCGMessage::CG_AllStar_GetStep(); });

  // A timer from an earlier answer would follow an outdated count-down, so it is stopped even if
  // no new one is needed. With a wait of 0, IsAllStarButtonOpen is already true without the flag.
  StopLoginTimer(kButtonTimer);
  if (const int64_t wait = TimeUntilButtonShows(); wait > 0) {
    StartLoginTimer(kButtonTimer, Deadline::In(wait), [] {
      State().IsOpenAllStar = true;
      ResetCityButtons();
    });
  }
}

void AllStarDataCenter::OnPlayerRankUp() { Open(panels::AllStarRankUpPanel, State().rankUp); }

// With a locationSwitching of "2,5" the matches of groups 2 and 5 change sides and the others
// stay. A group named twice would be swapped back. Without the row, or without matches, nothing
// moves.
void AllStarDataCenter::SwapRole(const std::vector<Shared<AllstarBattleInfo>>& knockoutResoult) {
  const auto rules = knockoutResoult.empty() ? nullptr : StaticDataCenter::GetAllStarVO();
  if (!rules) return;
  for (const std::string_view part : Split(rules->locationSwitching, ',', EmptyPieces::Dropped)) {
    const auto group = ParseNumber<int32_t>(part);
    for (const auto& match : knockoutResoult) {
      if (match->group == group && HasTwoPlayers(match))
        std::swap(match->allStarRoleList->at(0), match->allStarRoleList->at(1));
    }
  }
}

void AllStarDataCenter::RequestGuessInfo(const Shared<AllstarBattleInfo>& battleinfo, int32_t battletype) {
  if (!HasTwoPlayers(battleinfo)) return;
  // Kept before the request goes out, since the bet screen's later calls name no match and take
  // this one.
  State().curGuessBattle = battleinfo;
  AllstarCGMessage::CG_AllStar_BetInfo(battletype, battleinfo->group, battleinfo->round,
                                       PlayerOf(*battleinfo, 0), PlayerOf(*battleinfo, 1), true);
}

// The server reads the chosen player from the home field, whichever side that player is on.
void AllStarDataCenter::GuessToServer(int32_t battletype, int32_t betType, int64_t betPlayer, int32_t Score) {
  // With players 11 and 22 and a bet on 22, the request carries 22 both as home and as guest; with
  // a bet on 11 it carries 11 and 22.
  const auto match = State().curGuessBattle;
  if (!HasTwoPlayers(match)) return;
  AllstarCGMessage::CG_AllStar_Bet(battletype, match->group, match->round, betPlayer, PlayerOf(*match, 1),
                                   betType, /*betResult=*/0, Score, true);
}

void AllStarDataCenter::Stake(int32_t on, int32_t result, int32_t count, RequestEnded ended) {
  const auto match = State().curGuessBattle;
  if (!HasTwoPlayers(match)) return;
  constexpr int32_t kBetOnMatch = 1;
  // Here, unlike in GuessToServer, both players go out in their real places, and the choice is
  // told by `on` and `result` alone.
  AllstarCGMessage::CG_AllStar_Bet(kBetOnMatch, match->group, match->round, PlayerOf(*match, 0),
                                   PlayerOf(*match, 1), on, result, count, true, std::move(ended));
}

bool AllStarDataCenter::IsFirstSession() {
  const auto step = GetAllStarData();
  return step && step->sortId == 1 && step->stage == kWaitingStep;
}

std::string_view AllStarDataCenter::ScreenOfStep() {
  // Without an answer the step is 0, which matches neither special case and leads to the battle
  // screen. A step equal to kWaitingStep proves that there is an answer, so sortId can be read
  // below without another check.
  const int32_t step = CurrentStep();
  if (step == kWarmUpStep || IsFirstSession()) return panels::AllStarPreheatingPanel;
  const bool between_editions = step == kWaitingStep && GetAllStarData()->sortId > 1;
  if (between_editions) return panels::AllStarLastRankPanel;
  return panels::AllStarChampionBattlePanel;
}

int64_t AllStarDataCenter::TimeUntilButtonShows() {
  const auto rules = IsFirstSession() ? StaticDataCenter::GetAllStarVO() : nullptr;
  // If entryDisplay is 600 and 900 are left, the button waits 300; with 400 left the difference is
  // negative and becomes 0. Outside the first session, or without rules, the result is 0 too,
  // which IsAllStarButtonOpen takes as open.
  return rules ? std::max<int64_t>(State().nextStep.Left() - rules->entryDisplay, 0) : 0;
}

// The text key is the fixed prefix with the number added: stage 3 reads "allstarstage3".
std::string AllStarDataCenter::GetCurFightstateDes(int32_t stage) {
  return TextOf("allstarstage" + std::to_string(stage));
}

Shared<ArenaHeroInfo> AllStarDataCenter::GetAllStarEightStrongArenaHeroInfo(
    const AllStarEightStrongBean& info) {
  return StrongestHeroOf(ItemsOf(info.heroInfoList));
}

void AllStarDataCenter::StartCityAllStarEnterScene() {
  GameStateManager& game = GameStateManager::Instance();
  if (game.GetCurState() != GameState::GS_ALLSTAR) return;
  // The panel is named before Start sets off the change to the city. In any state other than
  // GS_ALLSTAR neither call is made.
  game.SetChangeScenePanel(panels::AllStarEnterPanel);
  game.Start(SceneStart::City);
}

}  // namespace game
