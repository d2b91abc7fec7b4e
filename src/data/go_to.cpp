/*
 * Leads the player to a place written as "panel,page,extra", of which only the panel is required.
 * GoTo checks the panel's function, the club and then the place's own rule; if all agree, it
 * closes dialogs, works out the arguments and opens the panel. A rule may also take over, by
 * starting a scene or asking the server, and then returns false so that GoTo opens nothing itself.
 * To add a condition for a place, add a row to kRules.
 */
#include "data/go_to.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/numbers.h"
#include "core/split.h"
#include "data/activities/activity_centre.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activitydata_center.h"
#include "data/all_star/all_star_data_center.h"
#include "data/arena/arena_data_center.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/charge/charge_data_center.h"
#include "data/club/club_data_center.h"
#include "data/competition/competition_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/ladder/ladder_data_center.h"
#include "data/open_panels.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "framework/panels/function_gate.h"
#include "framework/panels/open.h"
#include "framework/ui_context.h"
#include "panels/AllStarChampionBattlePanel.h"
#include "panels/ClubLobbyPanel.h"
#include "panels/ClubWarMainPanel.h"
#include "panels/CompetitionPanel.h"
#include "panels/HeroPanel.h"
#include "panels/TASKPANEL.h"
#include "panels/UIFbLevelPanel.h"
#include "protocol/club.h"
#include "shell/game_state.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using Function = EmFunctionID;

// Stands for a place without a page, and is the fallback given to the parser for the page.
constexpr int32_t kNoPage = -1;
constexpr int32_t kSweepableStage = 0;  // in place of a stage of the campaign

// Hands the condition back unchanged, so that a rule can return the result directly.
bool OrToast(bool allowed, std::string_view refusalKey) {
  if (!allowed) Toast(refusalKey);
  return allowed;
}

// The function is a template argument, so each instance is a plain function that fits
// Rule::passes. The default page lets other rules call it without one.
template <Function kFunction>
bool IsOpen(int32_t = kNoPage) {
  return RoleDataCenter::IsFunctionOpenedAndShowTips(kFunction);
}

template <Function kFunction>
bool HasNoDebt(int32_t) {
  return CheckNoDebt(static_cast<int32_t>(kFunction));
}

// An activity that is not listed has no time left, and neither has one that ends at this very
// moment.
bool HasTimeLeft(ActivityType type) {
  const auto activity = ListedActivities::GetActivityByTYpe(type);
  return activity && activity->activityListData->endTime > ServerNow();
}

// False in both cases: the scene takes the place of a panel, so GoTo must not open one as well.
template <Function kFunction, SceneStart kScene>
bool Enter(int32_t) {
  if (IsOpen<kFunction>()) GameStateManager::Instance().Start(kScene);
  return false;
}

// The answer opens the club's lobby, or the list of clubs to join.
void AskForClub() {
  constexpr int32_t kLeadThere = 1;  // 0 would only tell whether the player has a club
  ClubCGMessage::CG_Get_Club_Id(kLeadThere);
}

// True only if the panel can open right here. Members, and anybody already in the club, first need
// the panel's own function. From outside, a member's target is stored and the lobby requested;
// somebody without a club is led to the list of clubs instead.
bool IsClubPlaceOpen(std::string_view panel) {
  const bool is_member = RoleDataCenter::Info().clubId > 0;
  const bool is_there =
      GameStateManager::Instance().IsIn(GameState::GS_CLUB) || IsLocalPanelOpen(panels::ClubLobbyPanel);
  if ((is_member || is_there) && !IsClubPanelFunctionOpen(panel, true)) return false;
  // From here on the player is outside the club, and the way leads through the server's answer.
  if (is_there || (is_member && panel == panels::ClubWarMainPanel)) return true;  // which opens in the city
  if (!IsOpen<Function::Club>()) return false;
  if (is_member && panel != panels::ClubLobbyPanel)
    GameStateManager::Instance().SetChangeScenePanel(panel);  // over the lobby
  AskForClub();
  return false;
}

bool IsShopOpen(int32_t page) {
  using enum Function;
  // The index is the page: 0 is Arena, 1 MysteriousShop, 7 ClubWar and 8 LadderMatch. New pages
  // must keep this order.
  constexpr Function kPages[] = {Arena,    MysteriousShop, Club,    LeiTaiSai,  Club,
                                 Roulette, GrabMineral,    ClubWar, LadderMatch};
  // This also guards the table, which ends at page 8.
  if (page >= std::ssize(kPages)) return true;  // the shop itself knows when these are open
  // Without a page the shop is judged as MysteriousShop.
  const Function function = page >= 0 ? kPages[page] : MysteriousShop;
  if (!RoleDataCenter::IsFunctionOpenedAndShowTips(function)) return false;
  if (function != Club && function != ClubWar) return true;
  // Club pages need membership on top of the function. For page 7 the check is made for
  // "City/CombineShopPanel,7"; a player without a club is sent to look for one.
  if (RoleDataCenter::Info().clubId > 0)
    return IsClubPanelFunctionOpen(Join("City/CombineShopPanel,", page), true);
  AskForClub();
  return false;
}

// Without the list, its answer opens the panel.
bool AskForArena(int32_t) {
  if (ArenaDataCenter::HasArenaInfo()) return true;
  ArenaCGMessage::CG_Show_Arena(true, ArenaDataCenter::State().opening.Begin());
  return false;
}

// Without the main record, its answer opens the panel.
bool AskForCompetition(int32_t) {
  // As with the arena, false here means that the panel comes later, not that it is refused.
  if (CompetitionDataCenter::HasDataInfo()) return true;
  CompetitionDataCenter::RequestPanel();
  return false;
}

bool IsLabyrinthOpen(int32_t) {
  return IsOpen<Function::EliteTranscript>() &&
         OrToast(EliteTranscriptDataCenter::EliteTranscriptIsOpen(), "lab_closed");
}

// The equipment's own bag is open to all; a page of it leads to the artifacts.
bool HasUseForArtifacts(int32_t page) {
  if (page == kNoPage) return true;
  const bool owns_any = !ArtifactDataCenter::GetServerArtifactList(false).empty();
  const int32_t stars_needed = StaticDataCenter::GetConstVO()->artifact_Unlock_Star;
  const bool has_use = owns_any || HeroQueries::HasLegendaryHeroFromStar(stars_needed);
  // The function is asked without tips of its own, so the player sees this one toast whichever
  // condition fails.
  return OrToast(has_use && RoleDataCenter::IsFunctionOpened(Function::Artifact), "clickTipsshenqi");
}

bool IsRecruitOpen(int32_t page) {
  constexpr int32_t kStatueParts = 2;
  // The debt is checked for each page; page 2 needs PantheonLoot besides.
  return HasNoDebt<Function::TreeOfProphet>(page) &&
         (page != kStatueParts || IsOpen<Function::PantheonLoot>());
}

// The championship's screen is another one in each of its steps.
bool IsKnockoutOn(int32_t) {
  const std::string_view screen = AllStarDataCenter::ScreenOfStep();
  if (screen == panels::AllStarChampionBattlePanel) return true;
  // The screen of the current step is opened here and GoTo is stopped, as it would open the battle
  // screen on top.
  ManagerOf(screen).OpenPanel(screen, {});
  return false;
}

bool GoToCity(int32_t) {
  if (GameStateManager::Instance().IsIn(GameState::GS_CITY)) return true;
  // The panel is stored before the scene starts, so that the friends open once the city is there.
  GameStateManager::Instance().SetChangeScenePanel("City/FriendPanel");
  GameStateManager::Instance().Start(SceneStart::City);
  return false;
}

// What a place asks for. It says itself why it refuses, and returns false also where the way is another one.
struct Rule {
  std::string_view place;
  // Gets the page as GoTo read it, kNoPage included. A plain pointer allows only lambdas without
  // captures.
  bool (*passes)(int32_t page);
};
// The names are compared whole and without the page, and the first match decides, so a second row
// for the same place would never be reached. A place without a row has no further condition. Names
// without a slash skip GoTo's function check, which is why their rows may check the function
// themselves.
constexpr Rule kRules[] = {
    {"InfiniteTowerPanel", Enter<Function::InfiniteTower, SceneStart::Tower>},
    {"City/InfiniteTowerPanel", Enter<Function::InfiniteTower, SceneStart::Tower>},
    {"ArenaPanel", Enter<Function::ArenaNew, SceneStart::Arena>},
    {"City/ArenaPanel_new", Enter<Function::ArenaNew, SceneStart::Arena>},
    {"OrnamentPickPanel",
     [](int32_t) {
       GameStateManager::Instance().Start(SceneStart::Ornament);
       return false;
     }},
    {"City/ArenaShop", IsOpen<Function::ArenaNew>},
    {"City/ArenaPanel", AskForArena},
    {"City/UILadderMatchPanel",
     [](int32_t) { return OrToast(LadderDataCenter::IsCheckLadderMatchOpen(), "LadderMatch_DontOpen"); }},
    {"Competition/CompetitionPanel", AskForCompetition},
    {"City/UIEliteTranscriptPanel", IsLabyrinthOpen},
    {"City/AllStarChampionBattlePanel", IsKnockoutOn},
    {"City/CombineShopPanel", IsShopOpen},
    {"City/AirshipMainPanel", [](int32_t) { return PlaneWarDataCenter::CheckActivityOpen(); }},
    {"City/AirshipShopPanel", [](int32_t) { return PlaneWarDataCenter::CheckActivityOpen(); }},
    {"City/CrossArenaPanel",
     [](int32_t) {
       const bool runs = CrossArenaDataCenter::GetActivityStatus() == ActivityStatus::FIGHTING;
       return OrToast(runs, "crossArena2");
     }},
    {"City/FriendPanel", GoToCity},
    {"City/EquipmentBagPanel", HasUseForArtifacts},
    {"City/UIFbLevelPanel",
     [](int32_t wave) {
       // A numbered stage must exist in the table. The two special values pass, since ArgumentsOf
       // turns them into real stages later.
       return wave == kNoPage || wave == kSweepableStage ||
              BattleNormalSetVODataCenter::GetTemplateVO(wave, false) != nullptr;
     }},
    {"City/RecruitUIpanel", HasNoDebt<Function::GodClub>},
    {"City/DirectionalRecruitEntranceUIpanel", IsRecruitOpen},
    {"City/LostBattleHymnEntranceUIpanel", HasNoDebt<Function::LostBattleHymn>},
    {"City/UICrossAllianceInletPanel",
     [](int32_t) { return OrToast(ClubDataCenter::State().isHaveClub, "crossAlliance81"); }},
    {"City/ActivityPanel",
     [](int32_t) {
       return OrToast(ActivityCentre::IsShowActivityBtn(static_cast<int32_t>(Function::Activity)),
                      "desID104");
     }},
    {"City/UILimitRecruitPanel",
     [](int32_t) {
       return IsOpen<Function::LimitRecuritHero>() &&
              OrToast(ListedActivities::IsActivityOpen(ActivityType::LIMIT_RECRUIT), "limit_recruit_close");
     }},
    {"City/OperationCardsPanel",
     [](int32_t) {
       return OrToast(ListedActivities::IsActivityOpen(ActivityType::ACTIVITY_EGG), "desID105");
     }},
    {"City/RoulettePanel",
     [](int32_t) {
       return OrToast(ListedActivities::IsActivityOpen(ActivityType::ROULETTE_ACTIVITY), "desID105");
     }},
    {"City/AdvertRoulettePanel",
     [](int32_t) { return OrToast(HasTimeLeft(ActivityType::AdvertRouletteActivity), "advertTips15"); }},
    {"City/AnniversaryTwoSignPanel",
     [](int32_t) {
       return OrToast(HasTimeLeft(ActivityType::Anniversary2ndSevenDay), "anniversary2ndTips8");
     }},
    {"City/AnniversaryTwoIntelPanel",
     [](int32_t) {
       return OrToast(HasTimeLeft(ActivityType::Anniversary2ndEntrance), "anniversary2ndTips8");
     }},
    {"City/PreferentialRewardsPanel",
     [](int32_t) { return OrToast(!ChargeDataCenter::GetBestSellEnd().Passed(), "BestSell_OutOfDate"); }},
    {"City/OperationActivityInstanceMaterialExchangePanel",
     [](int32_t) { return OrToast(!ActivitydataCenter::State().exchangeEnd.Passed(), "Exchange_is_over"); }}};

// The furthest stage of the story that `fits`. Without one, more fights can be had at the last that was won.
template <class Test>
int32_t FurthestStage(Test fits) {
  const RoleWarBean& war = RoleDataCenter::War();
  int32_t stage = 0;
  for (const BattleNormalSetVO& row : BattleNormalSetVODataCenter::All()) {
    // Stages beyond maxWave and those that are not normal fights are passed over before the
    // costlier test is asked.
    if (row.waveID <= war.maxWave && EnumCollection::IsNormalFight(&row) && fits(row))
      stage = std::max(stage, row.waveID);
  }
  // If nothing fits, a player whose last won stage is 114 gets 114, and one who has won none gets
  // kFirstWave.
  return stage > 0 ? stage : std::max(war.maxTongguanWave, BattleFieldDataCenter::kFirstWave);
}

// Both must hold: a stage whose conditions are met is still skipped once its fights are used up.
bool CanFight(const BattleNormalSetVO& stage) {
  return StageConditions::Of(stage).Met() && FightsLeft(stage) > 0;
}
bool CanSweep(const BattleNormalSetVO& stage) { return ObstacleToSweep(stage) == SweepObstacle::None; }

// Turns the page into what the panel expects. For most places page 4 simply becomes {4}, and no
// page becomes an empty list.
Args ArgumentsOf(std::string_view panel, int32_t page) {
  // The page is ignored here; the panel gets 1 or 0 for whether it opens on the player's own
  // matches.
  if (panel == panels::CompetitionPanel)
    return {static_cast<int32_t>(CompetitionDataCenter::OpensOnOwnMatches())};
  if (panel == panels::UIFbLevelPanel) {
    // Without a stage of the story, the map opens wherever the player was, be it among the trials.
    if (page == kNoPage) page = FurthestStage(CanFight);
    // A place ending in ",0" asks for the furthest stage that can be swept, in contrast to the
    // furthest that can be fought.
    if (page == kSweepableStage) page = FurthestStage(CanSweep);
    return {page, page};  // the map and its arrow
  }
  // HeroPanel gets no page even if the place names one.
  if (page == kNoPage || panel == panels::HeroPanel) return {};
  return {page};
}

}  // namespace

// True means that the panel was opened here. False covers a refusal as well as a way that goes on
// elsewhere, so a caller cannot take it for a failure.
bool GoTo(std::string_view place) {
  const auto parts = Split(place, ',', EmptyPieces::Kept);
  const std::string_view panel = parts[0];
  const int32_t page = parts.size() < 2 ? kNoPage : MUtils::PraseInt(parts[1], kNoPage);
  if (panel.empty()) return false;
  // An old name for a page of another panel. The second call gets a different name, so it goes no
  // deeper.
  if (panel == panels::TASKPANEL) return GoTo("City/UITaskNewPanel,4");

  // The general checks come before the place's rule, so a rule with side effects, such as starting
  // a scene, does not run for a closed function.
  if (panel.find('/') != panel.npos && !CheckPanelFunction(panel)) return false;
  if (panel.starts_with("Club/") && !IsClubPlaceOpen(panel)) return false;
  const auto rule = std::ranges::find(kRules, panel, &Rule::place);
  if (rule != std::end(kRules) && !rule->passes(page)) return false;

  // The way may stand in one of the dialogs that close.
  const std::string id(panel);
  ManagerOf(id).CloseDialogsOn(id);
  Args arguments = ArgumentsOf(id, page);
  // The third part follows whatever ArgumentsOf gave: "City/RecruitUIpanel,4,7" opens with {4, 7}.
  if (parts.size() > 2) arguments.emplace_back(MUtils::PraseInt(parts[2]));
  ManagerOf(id).OpenPanel(id, std::move(arguments));
  return true;
}

}  // namespace game
