/*
 * Turns taps in the city into screens. Two constant tables pair a building or a function id with a
 * Way, and both are searched from the top, so the first match counts. EnterBuilding uses the table
 * of buildings, and the script entry for button clicks uses the table of functions. Both ask
 * RoleDataCenter whether the function is open, which also shows the player a tip, before they let
 * the Way go. The handlers of MainCityEntries use neither table and make no such check themselves.
 */
#include "features/city/entries.h"

#include <algorithm>

#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/resident_activities.h"
#include "data/all_star/all_star_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/dots/dots.h"
#include "data/go_to.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_dots.h"
#include "enums/buildings.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "features/city/button_rules.h"
#include "features/shop/public/shop.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/open.h"
#include "panels/ClubWarMainPanel.h"
#include "panels/NewRecruitRankingPanel.h"
#include "panels/RecruitRankingPanel.h"
#include "panels/UICrossAlliancePointPanel_Tishen.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UIRedPacketOpenPanel_spokesperson.h"
#include "platform/platform_manager.h"
#include "platform/review_util.h"
#include "protocol/chargefee.h"
#include "protocol/role.h"
#include "protocol/tumbling.h"
#include "shell/script_entries.h"
#include "shell/toast.h"

namespace game::city {
namespace {

// Where a building or a button leads, or what it does instead.
struct Way {
  // In the form that GoTo takes: a screen path, in some rows followed by a comma and a number, as
  // in "City/SetUpPanel,1". Rows that set act leave it empty.
  std::string_view place;
  void (*act)() = nullptr;

  // A function takes precedence over the place, so a row with both would never reach GoTo.
  void Go() const {
    if (act) return act();
    GoTo(place);
  }
};

// Picks the wave to show. A waveId of 0 means that no wave is set, and the highest wave reached
// stands in for it. With waveId 12 and maxWave 30 the panel opens at 12 and the toast is
// City_MillEarns; with waveId 0 it opens at 30 and the toast asks the player to choose.
void OpenIdleWave() {
  const int32_t wave = HangUpDataCenter::State().waveId;
  Open(panels::UIFbLevelPanel, wave != 0 ? wave : RoleDataCenter::War().maxWave);
  Toast(wave != 0 ? "City_MillEarns" : "Campaign_ChooseCamp");
}

// Where the player has left it.
void OpenCampaign() { Open(panels::UIFbLevelPanel); }

// While the market is out of town a tap does nothing, without any message. The tab number counts
// within the Mystery tab, not among the shop's main tabs.
void OpenBlackMarket() {
  constexpr int32_t kBlackMarketTab = 1;  // within the mystery shop
  if (IsBlackMarketInTown()) shop::Open(shop::Tab::Mystery, kBlackMarketTab);
}

// One edition shows less while a store reviews it.
void OpenChallenges() {
  if (ReviewUtil::IsReviewed(ReviewUtil::kSecondPackage)) {
    Open(panels::UICrossAlliancePointPanel_Tishen);
  } else {
    GoTo("City/CompetitiveEntranceUIpanel,1");
  }
}

// The screen that a building leads to.
struct BuildingWay {
  EmBuildingName building;
  Way way;
};

using enum EmBuildingName;
// EnterBuilding ignores a building that has no row here, so a new building needs one before a tap
// on it leads anywhere. A row gives either a place or, after an empty place, a function. Two
// buildings may share a screen, but a second row for the same building would never be found.
constexpr BuildingWay kBuildingWays[] = {{CityInstanceEntrance, {{}, OpenCampaign}},
                                         {CityArena, {"City/UILadderMatchPanel"}},
                                         {CityKunLunMirror, {"City/DailyInstancePanel"}},
                                         {CityLunHuiFurnase, {"City/RetrievePanel"}},
                                         {CityGrabField, {"City/OrnamentPickPanel"}},
                                         {CityShop, {"City/OrnamentPickPanel"}},
                                         {CityMysteriousShop, {"City/CombineShopPanel,1"}},
                                         {CityInfiniteTower, {"City/InfiniteTowerPanel"}},
                                         {CityMailOffice, {"City/MailPanel"}},
                                         {CityGuillotineForMonsters, {"City/WorldBossUIPanel"}},
                                         {CityLookForFairy, {"City/TreasureUIPanel"}},
                                         {CityClub, {"Club/ClubLobbyPanel"}},
                                         {CityHarem, {"Harem/HaremPanel"}},
                                         {CityBlackMarketTip, {{}, OpenBlackMarket}},
                                         {CityInstance, {{}, OpenIdleWave}},
                                         {CityGodClub, {"City/RecruitUIpanel"}},
                                         {CityCreationArray, {"City/HeroCompoundPanel"}},
                                         {CityTreeOfProphet, {"City/DirectionalRecruitEntranceUIpanel"}},
                                         {CitySmithy, {"City/EquipmentBuildPanel"}},
                                         {CityTavernQuest, {"City/TavernQuestPanel"}},
                                         {CityPVPEntry, {"City/CompetitiveEntrancePVPUIpanel,1"}},
                                         {CityChanglleEntry, {{}, OpenChallenges}},
                                         {CityEquipGiftsEntrance, {"City/EquipmentTalentInletPanel"}}};

// The buttons whose way scripts may change. All others say in the layout what they open.
using Function = EmFunctionID;
// Works like the table of buildings, but is keyed by function id. Several functions may lead to
// one panel: Privilege and MonthCard open RechargeCompilationPanel plainly, while GrowthFund adds
// ",25" to the same path. The functions here must be plain pointers, so a lambda in a row cannot
// capture anything.
constexpr std::pair<Function, Way> kFunctionWays[] = {
    {Function::Hero, {"City/HeroPanel"}},
    {Function::Task, {"City/UITaskNewPanel"}},
    {Function::DailyTask, {"City/UITaskNewPanel"}},
    {Function::DAILY_TASK, {"City/DailyTaskPanel"}},
    {Function::Email, {"City/MailPanel"}},
    {Function::Ranking, {"City/RankingEntrancePanel"}},
    {Function::Settings, {"City/SetUpPanel,1"}},
    {Function::Privilege, {"City/RechargeCompilationPanel"}},
    {Function::MonthCard, {"City/RechargeCompilationPanel"}},
    {Function::BattleFieldPVE, {{}, OpenCampaign}},
    {Function::Club, {"Club/ClubLobbyPanel"}},
    {Function::GodClub, {"City/RecruitUIpanel"}},
    {Function::TreeOfProphet, {"City/DirectionalRecruitEntranceUIpanel"}},
    {Function::Chat, {"City/UITalkPanel"}},
    {Function::BBSBtn, {{}, [] { PlatformManager::OpenBBS(); }}},
    {Function::Bag, {"City/UIBagPanel"}},
    {Function::Smithy, {"City/EquipmentBuildPanel"}},
    {Function::EquipmentBag, {"City/EquipmentBagPanel"}},
    {Function::Store, {"City/TotalShop"}},
    {Function::OrnamentBag, {"City/OrnamentBagPanel"}},
    {Function::Artifact, {"City/ArtifactBagPanel"}},
    {Function::Friend, {"City/FriendPanel"}},
    {Function::Pet, {"City/PetPanel"}},
    {Function::GrowthFund, {"City/RechargeCompilationPanel,25"}},
    {Function::LeiTaiSai, {"Competition/CompetitionPanel"}},
    {Function::LookForGod, {"City/TreasureUIPanel"}},
    {Function::WorldBoss, {"City/WorldBossUIPanel"}}};

// Answers the call that FunctionBtnCtrl::OnClick makes for a button with neither opens nor
// clickHandle. That button has not checked whether its function is open, so the check has to
// happen here. The first argument is the function id, and the result is empty in every case.
const ScriptEntry kButtonClickEntry("ILRFunctionBtnCtrl", "OnClick", [](const Args& args) -> Value {
  const int32_t id = args.at(0).As<int32_t>();
  // These two ids are settled before the table is searched, so the check for an opened function
  // further down does not apply to them.
  if (id == kRecruitRace || id == kNewRecruitRace) {
    id == kRecruitRace ? Open(panels::RecruitRankingPanel) : Open(panels::NewRecruitRankingPanel);
    return {};
  }
  const auto entry = std::ranges::find(kFunctionWays, Function{id}, &std::pair<Function, Way>::first);
  // The search comes before the check, so an id without a screen leaves a warning in the log and
  // the player sees no tip about opening it.
  if (entry == std::end(kFunctionWays)) {
    LogWarning("function ", id, " has no screen");
  } else if (RoleDataCenter::IsFunctionOpenedAndShowTips(id)) {
    entry->second.Go();
  }
  return {};
});

// The main screen's buttons that ask the server or the calendar where they lead.
class MainCityEntries : public Component {
 public:
  void OnCampaignBtnClicked() { OpenCampaign(); }
  // Setting the dot's value to 0 after opening the panel clears the reminder, whatever the player
  // then does in the panel.
  void OnOperationActivityBtnClick() {
    ResidentActivities::OpenActivityPanel();
    SetDot(EmRedPointType::ACTIVITY_RESET, 0);
  }
  void OnClickAllStar() { GoTo(AllStarDataCenter::ScreenOfStep()); }
  void OnClubWarBtnClicked() { Open(panels::ClubWarMainPanel); }
  // The request goes out first, but the panel does not wait for an answer: it gets the message
  // that ActivityStore holds at this moment.
  void OnLvRedPacketClicked() {
    ChargefeeCGMessage::CG_FeeLv_Info();
    Open(panels::UIRedPacketOpenPanel_spokesperson, 0, ActivityStore::State().lvRedPacketMsg);
  }
  // Opens no panel itself; it only makes the protocol call. The same holds for
  // OnClickWipeOutThierActivity.
  void OnLevelPreferentialBtnClicked() { RoleCGMessage::CG_Show_Level_Preferential(); }
  void OnClickWipeOutThierActivity() { TumblingCGMessage::CG_Show_Tumbling_Activity_ILR(); }
};

const ComponentClass<MainCityEntries, &MainCityEntries::OnCampaignBtnClicked,
                     &MainCityEntries::OnOperationActivityBtnClick, &MainCityEntries::OnClickAllStar,
                     &MainCityEntries::OnClubWarBtnClicked, &MainCityEntries::OnLvRedPacketClicked,
                     &MainCityEntries::OnLevelPreferentialBtnClicked,
                     &MainCityEntries::OnClickWipeOutThierActivity>
    kEntriesClass;

}  // namespace

// The building decides where the tap leads, and functionID decides whether it may. The first three
// checks end the tap silently; only the last one can show a tip, and it runs only for a building
// that has a way. So the player is not told how to open something that leads nowhere.
void EnterBuilding(EmBuildingName building, int32_t functionID) {
  // The black market's building is scenery: its sign, CityBlackMarketTip, opens it.
  if (Function{functionID} == Function::BlackMarket) return;
  // Comes before the check with tips, so a function that is switched off gives no hint that it
  // could be unlocked.
  if (FunctionOpenMgr::Current().CheckFunctionOffByGM(functionID)) return;
  const auto entry = std::ranges::find(kBuildingWays, building, &BuildingWay::building);
  if (entry == std::end(kBuildingWays)) return;
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(functionID)) entry->way.Go();
}

}  // namespace game::city
