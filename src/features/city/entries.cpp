#include "features/city/entries.h"

#include "data/activities/activitydata_center.h"
#include "data/activities/operation_activity_data_center.h"
#include "data/all_star/all_star_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/ladder/ladder_data_center.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "features/city/public/functions.h"
#include "framework/panels/open_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/ui_context.h"
#include "platform/platform_manager.h"
#include "protocol/charge.h"
#include "protocol/chargefee.h"
#include "protocol/club.h"
#include "protocol/tumbling.h"
#include "shell/game_state.h"
#include "shell/script_entries.h"
#include "shell/server_clock.h"
#include "shell/texts.h"
#include "shell/toast.h"

namespace game::city {
namespace {

// A tap asks `allowed`, which says why if it refuses, and then opens the panel.
struct Way {
  std::string_view panel = {};
  Args (*args)() = nullptr;
  bool (*allowed)() = nullptr;

  void Go() const {
    if ((!allowed || allowed()) && !panel.empty()) OpenScreen(panel, args ? args() : Args());
  }
};

bool OrToast(bool allowed, std::string_view refusalKey) {
  if (!allowed) Toast(refusalKey);
  return allowed;
}

template <int32_t kFunction>
bool NotPunished() {
  return OrToast(!RoleDataCenter::IsInPunished(kFunction), "diamondNegativeNumber1");
}

template <int32_t kFunction>
bool IsOpenOrTip() {
  return RoleDataCenter::IsFunctionOpenedAndShowTips(kFunction);
}

bool HasTimeLeft(int32_t activityType) {
  const auto activity = OperationActivityDataCenter::GetActivityByTYpe(activityType);
  return activity && activity->activityListData->endTime > ServerNow();
}

template <int32_t... kValues>
Args Ints() {
  return {kValues...};
}

Args IdleWave() { return {HangUpDataCenter::getInstance().waveId}; }

// The answer opens the lobby, or the list of clubs to join.
bool AskForClub() {
  if (!OrToast(HasScreen("Club/ClubLobbyPanel"), "City_OpensLater")) return false;
  ClubCGMessage::CG_Get_Club_Id(1);
  return false;
}

// The tower is a scene, which brings its panel.
bool EnterTower() {
  GameStateManager::Instance().StartTowerScene();
  return false;
}

bool IsLadderMatchOpen() {
  return OrToast(LadderDataCenter::IsCheckLadderMatchOpen(), "LadderMatch_DontOpen");
}

struct BuildingWay {
  EmBuildingName building;
  Way way;
};

using enum EmBuildingName;
constexpr BuildingWay kBuildingWays[] = {
    {CityInstanceEntrance, {"City/UIFbLevelPanel"}},
    {CityArena, {"City/UILadderMatchPanel", nullptr, IsLadderMatchOpen}},
    {CityKunLunMirror, {"City/DailyInstancePanel"}},
    {CityLunHuiFurnase, {"City/RetrievePanel"}},
    {CityGrabField, {"City/OrnamentPickPanel"}},
    {CityShop, {"City/OrnamentPickPanel"}},
    {CityMysteriousShop, {"City/CombineShopPanel", Ints<1>}},
    {CityInfiniteTower, {"City/InfiniteTowerPanel", nullptr, EnterTower}},
    {CityMailOffice, {"City/MailPanel"}},
    {CityGuillotineForMonsters, {"City/WorldBossUIPanel"}},
    {CityLookForFairy, {"City/TreasureUIPanel"}},
    {CityClub, {"Club/ClubLobbyPanel", nullptr, AskForClub}},
    {CityHarem, {"Harem/HaremPanel"}},
    {CityBlackMarketTip,
     {"City/CombineShopPanel", Ints<1, 1>, [] { return UiContext::Current().redPoints.isOpenBlackMarket; }}},
    {CityInstance, {"City/UIFbLevelPanel", IdleWave}},
    {CityGodClub, {"City/RecruitUIpanel", nullptr, NotPunished<3>}},
    {CityCreationArray, {"City/HeroCompoundPanel"}},
    {CityTreeOfProphet, {"City/DirectionalRecruitEntranceUIpanel", nullptr, NotPunished<150>}},
    {CitySmithy, {"City/EquipmentBuildPanel"}},
    {CityTavernQuest, {"City/TavernQuestPanel"}},
    {CityPVPEntry, {"City/CompetitiveEntrancePVPUIpanel", Ints<1>}},
    {CityChanglleEntry, {"City/CompetitiveEntranceUIpanel", Ints<1>}},
    {CityEquipGiftsEntrance, {"City/EquipmentTalentInletPanel"}}};

// A handler that only sends a request, or does another thing in place of opening a panel.
template <void (*kAction)()>
constexpr Way kDoes = {{}, nullptr, [] { return kAction(), false; }};

void RequestActivities() {
  if (!OrToast(HasScreen("City/OperationActivity"), "City_OpensLater")) return;
  OperationActivityDataCenter::RequestOperationActivityStaticData(true, false);
  SetDot(EmRedPointType::ACTIVITY_RESET, 0);
}
void OpenAllStar() {
  const int32_t step = AllStarDataCenter::GetAllStarIsOpen();
  if (step == 2 || AllStarDataCenter::IsFirstSession()) return OpenScreen("City/AllStarPreheatingPanel");
  const bool between_editions = step == 1 && AllStarDataCenter::GetAllStarData()->sortId >= 2;
  OpenScreen(between_editions ? "City/AllStarLastRankPanel" : "City/AllStarChampionBattlePanel");
}
void RequestLevelOffer() { RoleCGMessage::CG_Show_Level_Preferential(); }
void RequestThiefHunt() { TumblingCGMessage::CG_Show_Tumbling_Activity_ILR(); }
void OpenCommunity() { PlatformManager::OpenBBS(); }

struct ButtonWay {
  const char* handler;
  Way way;
  EmFunctionID function = EmFunctionID::None;  // where a button without a handler leads here
};

using Function = EmFunctionID;
constexpr ButtonWay kButtonWays[] = {
    {"OnHeroBtnClicked", {"City/HeroPanel"}, Function::Hero},
    {"OnTaskBtnClicked", {"City/UITaskNewPanel", Ints<4>}, Function::Task},
    {"OnDailyTaskClick", {"City/UITaskNewPanel"}, Function::DailyTask},
    {"OnDailyGoalsClick", {"City/DailyTaskPanel"}, Function::DAILY_TASK},
    {"OnMailBtnClick", {"City/MailPanel"}, Function::Email},
    {"OnRankingBtnClicked", {"City/RankingEntrancePanel"}, Function::Ranking},
    {"OnRoleDetailBtnClicked", {"City/SetUpPanel"}},
    {"OnSetUpClicked", {"City/SetUpPanel"}, Function::Settings},
    {"OnMonthCardClick", {"City/RechargeCompilationPanel"}, Function::Privilege},
    {"OnVipBtnClicked",
     {"City/RechargePanel",
      [] {
        return Args{2, RoleDataCenter::Info().vipLv + 1};
      }}},
    {"OnRechargeBtnClicked",
     {"City/RechargePanel", nullptr, [] { return ChargeCGMessage::CG_Open_Charge(), IsOpenOrTip<7>(); }}},
    {"OnMonthCardBtnClicked",
     {"City/RechargeCompilationPanel", nullptr, IsOpenOrTip<8>},
     Function::MonthCard},
    {"OnClickTimeLimitFuncEntry", {"City/WorldBossEntencePanel", nullptr, IsOpenOrTip<215>}},
    {"OnOperationActivityBtnClick", kDoes<RequestActivities>},
    {"OnTimeLimitedActivityBtnClick",
     {"City/UILimitRecruitPanel", nullptr,
      [] {
        return OrToast(OperationActivityDataCenter::IsActivityOpen(ActivityType::LIMIT_RECRUIT),
                       "limit_recruit_close");
      }}},
    {"OnInstanceBtnClicked", {"City/UIFbLevelPanel", IdleWave}},
    {"OnClickBattleBtn", {"City/UIFbLevelPanel"}, Function::BattleFieldPVE},
    {"OnArmyBtnClicked", {{}, nullptr, AskForClub}, Function::Club},
    {"OnClubWarBtnClicked", {{}, nullptr, AskForClub}},
    {"OnClubBtnClicked", {"City/RecruitUIpanel", nullptr, NotPunished<3>}, Function::GodClub},
    {"OnDirectionalRecruitBtnClicked",
     {"City/DirectionalRecruitEntranceUIpanel", nullptr, NotPunished<150>},
     Function::TreeOfProphet},
    {"OnClickClimbTower", {"City/LostBattleHymnEntranceUIpanel", nullptr, NotPunished<201>}},
    {"OnLvRedPacketClicked",
     {"City/UIRedPacketOpenPanel_spokesperson",
      [] {
        return Args{0, OperationActivityDataCenter::State().lvRedPacketMsg};
      },
      [] { return ChargefeeCGMessage::CG_FeeLv_Info(), true; }}},
    {"OnLevelPreferentialBtnClicked", kDoes<RequestLevelOffer>},
    {"OnClickAllStar", kDoes<OpenAllStar>},
    {"OnClickWipeOutThierActivity", kDoes<RequestThiefHunt>},
    {"OnBestSellBtnClicked",
     {"City/PreferentialRewardsPanel", nullptr,
      [] { return OrToast(ChargeDataCenter::GetBestSellRemainTime() >= 1, "BestSell_OutOfDate"); }}},
    {"OnClickAdvertRouletteClicked",
     {"City/AdvertRoulettePanel", nullptr, [] { return OrToast(HasTimeLeft(487), "advertTips15"); }}},
    {"OnClickAnniversary2ndSevenDay",
     {"City/AnniversaryTwoSignPanel", nullptr,
      [] { return OrToast(HasTimeLeft(499), "anniversary2ndTips8"); }}},
    {"OnClickAnniversary2ndEntrance",
     {"City/AnniversaryTwoIntelPanel", nullptr,
      [] { return OrToast(HasTimeLeft(500), "anniversary2ndTips8"); }}},
    {"OnTalkBtnClick", {"City/UITalkPanel"}, Function::Chat},
    {"OnUseCenterBtnClick", kDoes<OpenCommunity>, Function::BBSBtn},
    {"OnOperationLimitActivityBtnClick", {}},
    {"OnNewLimitRecruitBtnClick", {}},
    {"OnFaceBookBtnClicked", {}},
    {"OnServiceBtnClick", {}},
    {"OnBagBtnClicked", {"City/UIBagPanel"}, Function::Bag},
    {"OnEquipmentCompoundBtnClick", {"City/EquipmentBuildPanel"}, Function::Smithy},
    {"OnEquipmentBagBtnClicked", {"City/EquipmentBagPanel"}, Function::EquipmentBag},
    {"OnEquipmentBtnClicked", {"City/EquipListPanel"}},
    {"OnStoreBtnClicked", {"City/TotalShop"}, Function::Store},
    {"OnEnterOrnamentBagClick", {"City/OrnamentBagPanel"}, Function::OrnamentBag},
    {"OnArtifactBtnClick", {"City/ArtifactBagPanel"}, Function::Artifact},
    {"OnFriendBtnClicked", {"City/FriendPanel"}, Function::Friend},
    {"OnGodBeastBtnClicked", {"City/PetPanel"}, Function::Pet},
    {"OnBettingBtnClicked", {"City/BettingPanel"}},
    {"OnGrowthFundBtnClicked", {"City/GrowthFundPanel"}, Function::GrowthFund},
    {"OnFirstRechargeBtnClicked", {"City/FirstChargePanel"}},
    {"OnActivityBtnClicked", {"City/ActivityPanel"}},
    {"OnCompetionBtnClicked", {"Competition/CompetitionPanel"}, Function::LeiTaiSai},
    {"OnFormationBtnClicked", {"City/FormationPanel"}},
    {"OnTreasureBtnClicked", {"City/TreasureUIPanel"}, Function::LookForGod},
    {"OnSignInClicked", {"City/SignInPanel"}},
    {"OnStarPacketClicked", {"City/UIRedPacket_star"}},
    {"OnSendPacketClicked", {"City/UIRedPacket_backmoney"}},
    {"OnRouletteClicked", {"City/RoulettePanel"}},
    {"OnGoldenEggBtnClicked", {"City/OperationCardsPanel"}},
    {"OnLevelRecommendBtnClicked", {"City/OperationLevelRecommendedPanel"}},
    {"OnExchangeBtnClicked",
     {"City/OperationActivityInstanceMaterialExchangePanel", nullptr,
      [] {
        return OrToast(ActivitydataCenter::instanceMaterialExchangeRemianTime() > 0, "Exchange_is_over");
      }}},
    {"OnStageGiftBtnClicked", {"City/OperationSecondsKillPanel"}},
    {"OnLimitTimeOfferClicked", {"City/OperationLimitedTimeOffersPanel"}},
    {"OnHappyGoClicked", {"City/OperationHappyGoPanel"}},
    {"OnNextNewFunctionBtnClicked",
     {"City/NextNewFunctionPanel", nullptr, [] { return GetNextNewFunciton() != nullptr; }}},
    {"OnQQBlueVipGiftBtnClicked", {"City/QQPrivilegePanel"}},
    {"OnClickBlueDiamondGiftbagBtn", {"City/QQPrivilegePanel"}},
    {"OnQQBlueVipRenewBtnClicked", {"City/z_BlueDiamondRenewalPanel"}},
    {"OnQQGameGiftBtnClicked", {"City/z_DavevezHallPanel"}},
    {"OnQQYellowDiamondDailyGiftBtnClicked", {"City/z_YellowDiamondDailyGiftPanel"}},
    {"OnQQYellowDiamondNewPlayerGiftBtnClicked", {"City/z_YellowDiamondNewPlayerGiftPanel"}},
    {"OnQQYellowDiamondLevelUpGiftBtnClicked", {"City/z_YellowDiamondLvUpGiftPanel"}},
    {"OnChaosBelleBtnClicked", {"City/OperationChaosBellePanel"}},
    {"OnGoldListRankingClicked", {"City/GoldListRankingSelectPanel"}},
    {"OnEquipExchangeBtnClick", {"City/EquipExchangePanel"}},
    {"OnHugeAwardArriveBtnClick", {"City/HugeAwardArrivePanel"}},
    {"OnWorldBossBtnClicked", {"City/WorldBossUIPanel"}, Function::WorldBoss},
    {"OnMysteryLandBtnClicked", {"City/MysteryLandMainPanel"}},
    {"OnFeedbackBtnClicked", {"City/OperationGreatFeedbackPanel"}},
    {"OnYearBossBtnClicked", {"City/HitDesignerPanel"}},
    {"OnSurveyBtnClicked", {"City/SurveyPanel"}},
    {"OnClickVip", {"City/RechargeVIPPanel"}},
    {"OnClickAnniversary", {"City/AnniversaryInletlPanel"}},
    {"OnClickVadiPowerActivity", {"City/VadiPowerPanel"}},
    {"OnClickGiftsLimitActivity", {"City/UIGiftsLimitActivityPanel"}},
    {"OnClickUISearchTreasureActivity", {"City/UISearchTreasureActivityPanel"}},
    {"OnClickZiriGiftActivity", {"City/ZiriGiftPanel"}},
    {"OnTestBtnHeroHandleBook", {"City/HeroHandBookPanel"}},
    {"OnTestBtnHeroCompound", {"City/HeroCompoundPanel"}},
    {"OnTestBtnClicked", {"City/EquipmentTalentInletPanel"}},
    {"OnClickFirstRecharge", {"City/FirstChargePanel"}}};

// Carries the handlers that the main screen's buttons name.
class MainCityEntries : public Component {
 public:
  void OnEntry() {}
};

Method EntryMethod(const ButtonWay& entry) {
  Method method(entry.handler, &MainCityEntries::OnEntry);
  method.call = [&entry](Component&, const Args&) { return entry.way.Go(), Value(); };
  return method;
}

const auto kEntriesClass = []<size_t... kIndex>(std::index_sequence<kIndex...>) {
  return ComponentClass<MainCityEntries>("MainCityEntries", {EntryMethod(kButtonWays[kIndex])...});
}
(std::make_index_sequence<std::size(kButtonWays)>());

const ScriptEntry kButtonClickEntry("ILRFunctionBtnCtrl", "OnClick", [](const Args& args) -> Value {
  const int32_t id = args.at(0).As<int32_t>();
  const auto entry = std::ranges::find(kButtonWays, Function{id}, &ButtonWay::function);
  if (id == 0 || entry == std::end(kButtonWays)) {
    LogWarning("function ", id, " has no screen");
  } else if (RoleDataCenter::IsFunctionOpenedAndShowTips(id)) {
    entry->way.Go();
  }
  return {};
});

}  // namespace

bool HasScreen(std::string_view panelId) {
  return PanelClasses::Find(panelId) || PanelClasses::FindScript(panelId);
}

void OpenScreen(std::string_view panelId, Args args) {
  if (OrToast(HasScreen(panelId), "City_OpensLater")) MUtils::OpenPanel(panelId, std::move(args));
}

void EnterBuilding(EmBuildingName building, int32_t functionID) {
  if (Function{functionID} == Function::BlackMarket) return;
  if (FunctionOpenMgr::Current().CheckFunctionOffByGM(functionID)) return;
  const auto entry = std::ranges::find(kBuildingWays, building, &BuildingWay::building);
  if (entry == std::end(kBuildingWays)) return;
  // "Opens at level 14" would promise a screen that this version lacks.
  if (!OrToast(HasScreen(entry->way.panel), "City_OpensLater")) return;
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(functionID)) entry->way.Go();
}

}  // namespace game::city
