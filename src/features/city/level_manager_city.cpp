#include "features/city/level_manager_city.h"

#include <utility>

#include "battle/view/input/background_drag.h"
#include "core/lifetime.h"
#include "data/chat/rtm_tool.h"
#include "data/guide/dialogue_logic.h"
#include "data/pvp/pvp_data_center.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "engine/draw/camera.h"
#include "engine/draw/streamed_texture.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "enums/modes.h"
#include "features/city/city_level.h"
#include "features/city/entries.h"
#include "features/city/public/level_up.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "net/unasked_requests.h"
#include "panels/MainCityPanel.h"
#include "panels/SceneUIPanelCity.h"
#include "protocol/physical.h"
#include "protocol/redpoint.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game::city {
namespace {

const SceneControllerClass<LevelManagerCity> kCityController(SceneController::City);

PerLogin<std::optional<float>> preMainCityCameraPos;  // the city pans only sideways
PerLogin<bool> has_title_left;                        // the graphics card

void ArriveFromLogin() {
  if (const auto level = CityLevel::Current()) level->adaption->PlayFocusAnimation();
  // Questions and animations that the player has switched off until the next login.
  PlayerPreferEntries::SetInt("Diamond_Summon_Tentimes", 0);
  PlayerPreferEntries::SetInt("UIStatueFrame_SkipAnimToggleStatusKey", 0);
  RecruitEggDataCenter::SetTrigger(RecruitEggDataCenter::TriggerType::LOGIN);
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
  for (const int32_t id : {AudioMgr::AUDIOID_BUTTON, AudioMgr::AUDIOID_TAB}) AudioMgr::LoadSound(id);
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
  // Packages that stay in use would keep the title's figures, whom few screens show. A newcomer comes here
  // from his first fight.
  if (!std::exchange(*has_title_left, true)) StreamedTexture::LeaveAll();
}

void LevelManagerCity::LeftCity() {
  if (const auto level = CityLevel::Current())
    *preMainCityCameraPos = level->sceneCamera->node().Position().x;
}

void LevelManagerCity::OnBuildingFunctionCall(EmBuildingName buildingName, int32_t functionID) {
  if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) return;  // pressed just before the log-out
  EnterBuilding(buildingName, functionID);
}

void LevelManagerCity::AskForDots() {
  constexpr int32_t kFreeMeal = 0;
  PhysicalCGMessage::CG_Get_Count_Down(kFreeMeal);
  const UnaskedRequests unasked;
  for (const TopicFunction& function : Registered<TopicFunction>::All()) {
    if (function.has_city_dot && RoleDataCenter::IsFunctionOpened(function.id)) function.opened();
  }
}

}  // namespace game::city
