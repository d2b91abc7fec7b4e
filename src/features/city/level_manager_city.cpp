#include "features/city/level_manager_city.h"

#include "battle/view/input/background_drag.h"
#include "core/lifetime.h"
#include "data/activities/pop_ups.h"
#include "data/arena/arena_data_center.h"
#include "data/chat/rtm_tool.h"
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/guide/dialogue_logic.h"
#include "data/pvp/pvp_data_center.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "data/system/server_day.h"
#include "engine/draw/camera.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "enums/modes.h"
#include "features/city/city_level.h"
#include "features/city/entries.h"
#include "features/city/public/level_up.h"
#include "features/global/public/blockers.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/MainCityPanel.h"
#include "panels/SceneUIPanelCity.h"
#include "platform/login/level_manager_login.h"
#include "protocol/climb.h"
#include "protocol/lottery.h"
#include "protocol/mystery_shop.h"
#include "protocol/physical.h"
#include "protocol/recruit.h"
#include "protocol/redpoint.h"
#include "protocol/sign_in.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/rows/constants.h"
#include "tables/static_data_center.h"

namespace game::city {
namespace {

const SceneControllerClass<LevelManagerCity> kCityController(SceneController::City);

PerLogin<std::optional<float>> preMainCityCameraPos;  // the city pans only sideways

// The data from which the dots of these functions are computed.
constexpr std::pair<EmFunctionID, void (*)()> kDotRequests[] = {
    {EmFunctionID::Arena, [] { ArenaDataCenter::RequestArenaList(false); }},
    {EmFunctionID::SignIn, [] { SignInCGMessage::CG_Show_SignIn(false); }},
    {EmFunctionID::GodClub, [] { RecruitCGMessage::CG_Show_Recruit(false); }},
    {EmFunctionID::MysteriousShop, [] { MysteryShopCGMessage::CG_Show_MysteryShop(false); }},
    {EmFunctionID::LookForGod, [] { LotteryCGMessage::CG_Show_Lottery(false); }},
    {EmFunctionID::InfiniteTower, [] { ClimbCGMessage::CG_Get_ClimbInfo(false); }},
    {EmFunctionID::DailyInstance, DailyInstanceDataCenter::RequestTodaysChallengeTimes}};

constexpr double kSecondsBeforeOffer = 0.6;
constexpr PlayerPreferEntries::Int kAccountOffered{"AccountOffered"};  // on which day, since 1970
constexpr PlayerPreferEntries::Int kAccountOffers{"AccountOffers"};    // how many there were

void ArriveFromLogin() {
  if (const auto level = CityLevel::Current()) level->adaption->PlayFocusAnimation();
  // Questions and animations that the player has switched off until the next login.
  PlayerPreferEntries::SetInt("Diamond_Summon_Tentimes", 0);
  PlayerPreferEntries::SetInt("UIStatueFrame_SkipAnimToggleStatusKey", 0);
  RecruitEggDataCenter::SetTrigger(RecruitEggDataCenter::TriggerType::LOGIN);
}

// Whoever has put it off three times is asked once a week.
bool RestsAccountOffer(int32_t today) {
  constexpr int32_t kPatience = 3, kWeek = 7;
  const int32_t since = today - kAccountOffered.Get();
  return since >= 0 && since < (kAccountOffers.Get() < kPatience ? 1 : kWeek);
}

void OfferAccountToGuest() {
  if (!GameStateManager::Instance().IsIn(GameState::GS_CITY)) return;
  // Another offer, a new level and what the player has opened come first, too; this one comes with the next
  // visit.
  if (!MayPopUp() || HadPopUp() || RoleDataCenter::State().isShowLevelUpPanel ||
      !UIPanelManagerLocal::Instance().CheckIsMainSceneAndOnlyMainCityUI()) {
    return;
  }
  const LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  const auto today = static_cast<int32_t>(ServerDay().time_since_epoch().count());
  if (login.isGuest && !login.everOpendBindAccountPanel && !RestsAccountOffer(today) &&
      RoleDataCenter::GetLevel() >= StaticDataCenter::GetConstVO()->bindAccountRoleLev) {
    kAccountOffered.Set(today);
    kAccountOffers.Set(kAccountOffers.Get() + 1);
    NotePopUp();
    Open(panels::GuestBindNoticeInGame);
  }
}

void PutCameraBack() {
  const auto level = CityLevel::Current();
  if (!level || !*preMainCityCameraPos) return;
  const Vec3 at = level->sceneCamera->node().Position();
  level->drag->SetCameraPos(**preMainCityCameraPos, at.y, at.z);
}

}  // namespace

void LevelManagerCity::InitUIPanel() { UIPanelManagerLocal::Release(); }

void LevelManagerCity::StartLevel() {
  const GameStateManager& game = GameStateManager::Instance();
  const bool from_login = game.GetPrevState() == GameState::GS_LOGIN;
  AudioMgr::PlayBackGround(game.IsInPVPCity() ? AudioMgr::MUSIC_PVPCITY : AudioMgr::MUSIC_CITY);
  isStartLevelOver_ = !game.IsIn(GameState::GS_CITY);
  if (game.IsIn(GameState::GS_CITY)) {
    PutCameraBack();
    // Its screens take some frames to open, and nothing else is in sight.
    if (const auto level = CityLevel::Current()) level->SetStageShown(true);
    OpenCityScreens();
    if (from_login) ArriveFromLogin();
  }
  AskForDots();
  // No notice of a new level follows a stage, whose result has told of it, or a fight of the arena, or comes
  // to beginners.
  const bool from_stage = game.GetPrevState() == GameState::GS_BATTLE_PVE;
  const bool from_arena =
      game.GetPrevState() == GameState::GS_BATTLE_PVP && LastFight().pvpType == EmPVPType::Arena;
  if (from_stage || from_arena ||
      RoleDataCenter::War().maxWave < StaticDataCenter::GetConstVO()->lvupbanlevel) {
    RoleDataCenter::LevelUpShown();
    NoteLevel();
  }
  DialogueLogic::PlayWaveOpenDlg();
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::EnterCity);
  if (game.IsIn(GameState::GS_CITY) && RoleDataCenter::IsFunctionOpened(EmFunctionID::ResonanceCrystal)) {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ResonanceCrystalOpen,
                                      static_cast<int32_t>(EmFunctionID::ResonanceCrystal));
  }
  if (RoleDataCenter::IsFunctionOpened(EmFunctionID::Translate)) RtmTool::StartTranslateRtm();
  if (RoleDataCenter::IsFunctionOpened(EmFunctionID::CrossAlliance)) RtmTool::StartChatRtm();
  if (!from_login) RedpointCGMessage::CG_Red_Point();  // the login brings the server's dots by itself
}

// The load ends even if a screen fails to open.
KXTask<> LevelManagerCity::OpenCityScreens() {
  for (const std::string_view id : {panels::SceneUIPanelCity, panels::MainCityPanel}) {
    const auto opening = UIPanelManagerLocal::Instance().OpenPanelAwait(std::string(id));
    co_await opening;
  }
  isStartLevelOver_ = true;
  offer_popups_.emplace(GameStateManager::Instance().GetPrevState() == GameState::GS_LOGIN);

  // A dialog freezes what lies behind it, so the city must be in sight first, and what still loads.
  do co_await RealSeconds(kSecondsBeforeOffer);
  while (global::IsPanelLoading());
  OfferAccountToGuest();
}

void LevelManagerCity::LeftCity() {
  offer_popups_.reset();
  if (const auto level = CityLevel::Current())
    *preMainCityCameraPos = level->sceneCamera->node().Position().x;
}

void LevelManagerCity::OnBuildingFunctionCall(EmBuildingName buildingName, int32_t functionID) {
  if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) return;  // pressed just before the log-out
  EnterBuilding(buildingName, functionID);
}

void LevelManagerCity::AskForDots() {
  for (const auto& [function, request] : kDotRequests) {
    if (RoleDataCenter::IsFunctionOpened(function)) request();
  }
  constexpr int32_t kFreeMeal = 0;
  PhysicalCGMessage::CG_Get_Count_Down(kFreeMeal);
}

}  // namespace game::city
