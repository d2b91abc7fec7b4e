/*
 * Runs the scene of the club's grounds and the panel and header that show the club. A tap on a
 * building goes through the current scene to OnBuildingFunctionCall, which checks whether the
 * function is open and then leads to a screen. Buildings, header and notice refresh themselves
 * whenever the club's public data changes, and the header has to cope with that data not being
 * there yet. Closing the main panel goes back through the scene, whose Leave tells the server that
 * the player is gone.
 */
#include "data/club/club_data_center.h"
#include "data/club/club_war_data_center.h"
#include "data/go_to.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/buildings.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/club/notice.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/ClubFbEntrancePanel.h"
#include "panels/ClubLobbyPanel.h"
#include "panels/ClubMainUIPanel.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "widgets/live_values.h"
#include "widgets/scene/visited_scene.h"
#include "widgets/stage/model.h"

namespace game::club {
namespace {

// Where the buildings of the club's grounds lead.
struct BuildingScreen {
  EmBuildingName building;
  std::string_view place;
};
// Holds the buildings that need nothing but a place to go to. The hall and the notice board are
// handled in code before the lookup, and the club war gets its extra checks there and then uses
// its entry here.
constexpr BuildingScreen kScreens[] = {{EmBuildingName::ClubTreasury, "City/CombineShopPanel,2"},
                                       {EmBuildingName::ClubContribution, "Club/Clubcontribution"},
                                       {EmBuildingName::ClubInstance, "Club/ClubWorldBossUIPanel"},
                                       {EmBuildingName::ClubHongBao, "Club/ClubRedPacket"},
                                       {EmBuildingName::ClubShakeDice, "Club/ShakeDicePanel"},
                                       {EmBuildingName::ClubWar, "Club/ClubWarMainPanel"}};

// The club's grounds. Without a club they lead back to the city.
class LevelManagerClub : public VisitedScene {
 public:
  // The main panel opens only in the club state and for a player with a club. In any other state
  // the scene is just shown.
  void StartLevel() override {
    AudioMgr::PlayBackGround(AudioMgr::MUSIC_CITY);
    if (!GameStateManager::Instance().IsIn(GameState::GS_CLUB)) return ShowAtOnce();
    // A clubId below 1 means no club. The scene is still shown before the player is told and sent
    // back.
    if (RoleDataCenter::Info().clubId < 1) {
      ShowAtOnce();
      Toast("club_opens_at_level_1");
      return GoBack();
    }
    OpenPanels({panels::ClubMainUIPanel});
  }

  // The checks run from the broadest to the narrowest. A function switched off altogether ends
  // silently, one that is closed for this club explains itself with the tip from its row, if it
  // has one, and only then does the building decide where to go.
  void OnBuildingFunctionCall(EmBuildingName buildingName, int32_t functionID) override {
    if (FunctionOpenMgr::Current().CheckFunctionOffByGM(functionID)) return;
    if (!ClubDataCenter::IsClubFunctionOpened(functionID)) {
      const auto row = ClubFunctionTemplateVODataCenter::GetTemplateVO(functionID, false);
      if (row) Toast(row->clickTips);
      return;
    }
    if (buildingName == EmBuildingName::ClubHall)
      return game::Open(panels::ClubLobbyPanel, RoleDataCenter::Info().clubId);
    if (buildingName == EmBuildingName::ClubNotice)
      return ScreenSlot<ClubNoticeBoard>::Call(&ClubNoticeBoard::ShowNotice);
    if (buildingName == EmBuildingName::ClubWar) {
      // The war has a function id of its own besides the one the building passes in, so both
      // switches must be on. After that the war itself must be open, and the table below supplies
      // the screen.
      if (FunctionOpenMgr::Current().CheckFunctionOffByGM(static_cast<int32_t>(EmFunctionID::ClubWar)))
        return;
      if (!ClubWarDataCenter::IsOpened()) return Toast("ClubWar_Unopen");
    }
    const auto screen = std::ranges::find(kScreens, buildingName, &BuildingScreen::building);
    // A building that isn't in the table does nothing when tapped.
    if (screen != std::end(kScreens)) GoTo(screen->place);
  }

  // For scripts. True for the first call of a role.
  bool IsFirstTimeEnterClub() {
    // Asking uses up the answer: the first call stores 1, and later calls find it and return
    // false. Don't call this just to look.
    if (PlayerPreferEntries::hasEnteredClub.Get() == 1) return false;
    PlayerPreferEntries::hasEnteredClub.Set(1);
    return true;
  }

 protected:
  void Leave() override {
    const auto& club = ClubDataCenter::State().clubInfo;
    // The id is taken before the base class leaves the scene and sent afterwards. If the club's
    // data hasn't been loaded, the role's clubId stands in, and if that is 0 too, nothing is sent.
    const int64_t id = club ? club->id : RoleDataCenter::Info().clubId;
    VisitedScene::Leave();
    if (id > 0) ClubCGMessage::CG_Out_Club(id, true);
  }
};

// A building of the grounds with its name. It is grey and locked while its function is closed for the club.
class ClubBuilding : public Component {
 public:
  Field<int> buildingName{"buildingName", 0};  // an EmBuildingName
  Field<int> functionID{"functionID", 0};      // an EmClubFunctionID

  void OnStart() override {
    subscriptions_.Watch(EmDataType::CLUB_PUBLIC_INFO, {this, &ClubBuilding::ShowState});
  }
  // Goes through the scene and not straight to a screen, so that the checks there apply to each
  // tap. Without a level manager the tap is ignored.
  void OnTap() {
    if (const auto scene = GameStateManager::Instance().GetLevelManager())
      scene->OnBuildingFunctionCall(EmBuildingName{int{buildingName}}, functionID);
  }

 private:
  // The two conditions look different on purpose. A function that is switched off hides the
  // building, while one closed for the club only turns it grey and locks it, so it can still be
  // tapped for the tip on how to open it.
  void ShowState() {
    const bool open = ClubDataCenter::IsClubFunctionOpened(functionID);
    node().SetActive(!FunctionOpenMgr::Current().CheckFunctionOffByGM(functionID));
    figure_->SetGray(!open);
    lock_->SetActive(!open);
  }

  Field<UIModel> figure_{"figure"};
  Field<Node> lock_{"lock"};
  Subscriptions subscriptions_;
};

// Somebody who stands on the grounds.
class ClubNpc : public Component {
 public:
  // The node must carry a UIModel itself, as the component is used without a check.
  void OnStart() override { node().GetComponent<UIModel>()->Play("ZhanDouDaiJi01", true); }
};

// The club's name, level and experience, in any screen. The piece is `ClubHeader`.
class ClubInfoCtrl : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubInfoCtrl::Show); }

 private:
  // The name and level are shown even when the level has no row. Only the experience depends on
  // the row.
  void Show() {
    const auto& club = ClubDataCenter::State().clubInfo;
    if (!club) return;
    name_->SetText(club->clubName);
    level_->SetText(TextOf("Level_Short", club->lv));
    const auto row = ClubTemplateVODataCenter::GetTemplateVO(club->lv, false);
    if (!row) return;
    // Full means either that the experience equals what the level needs or that there is no next
    // level. With 500 of 1000 the bar is half full, at 1000 it reads MAX, and at the highest level
    // it reads MAX whatever the experience.
    const bool is_full = club->clubExp == row->clubExp || !ClubTemplateVODataCenter::CheckHasID(club->lv + 1);
    exp_->SetText(is_full ? "MAX" : Format("{0:N0}/{1:N0}", club->clubExp, row->clubExp));
    bar_->SetValue(is_full ? 1 : Ratio(club->clubExp, row->clubExp));
  }

  Field<UILabel> name_{"clubName"};
  Field<UILabel> level_{"clubLevel"};
  Field<UILabel> exp_{"clubExpLabel"};
  Field<UIProgressBar> bar_{"clubExp"};
};

// The ways from the grounds, and the club's notice, which shows itself once for each new one.
class ClubMainUIPanel : public PanelOf<panels::ClubMainUIPanel> {
 public:
  void OnOpen() override {
    // Hidden before the watch begins, so that a notice which the watch brings up isn't hidden
    // again.
    notice_->SetActive(false);
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubMainUIPanel::ShowNewNotice);
  }

  // The scene's stage is visible only while this panel is in front: pausing switches it off and
  // resuming switches it back on.
  void OnResume() override { ShowStage(true); }
  void OnPause() override { ShowStage(false); }

  // In a visited scene, closing means leaving the scene. Elsewhere only the panel closes.
  void CloseClick() override {
    const auto scene = GameStateManager::Instance().GetLevelManager().As<VisitedScene>();
    scene ? scene->GoBack() : UIPanelCtrlBase::CloseClick();
  }

  void OnNoticeGroupClicked() {
    notice_->SetActive(false);
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank, 0);
  }

  void EnterClubBattle() { Open(panels::ClubFbEntrancePanel); }

 private:
  static void ShowStage(bool shown) {
    if (const auto level = SceneStage::Current()) level->stage->SetActive(shown);
  }
  // TakeAnnouncement has to come first, since it decides whether there is anything new to show.
  // The leader's name is then read straight from clubInfo, which must be loaded whenever it
  // returns true.
  void ShowNewNotice() {
    if (!ClubDataCenter::TakeAnnouncement()) return;
    text_->SetText(NoticeText());
    author_->SetText(TextOf("Club_LedBy", ClubDataCenter::State().clubInfo->leadName));
    notice_->SetActive(true);
  }

  Field<Node> notice_{"noticeGroup"};
  Field<UILabel> text_{"noticeText"};
  Field<UILabel> author_{"noticeAuthor"};
};

// IsFirstTimeEnterClub is listed so that scripts can reach it, as no code here calls it.
const ComponentClass<LevelManagerClub, &LevelManagerClub::IsFirstTimeEnterClub> kGroundsClass;
const SceneControllerClass<LevelManagerClub> kGroundsController(SceneController::Club);
const ComponentClass<ClubBuilding, &ClubBuilding::OnTap> kBuildingClass;
const ComponentClass<ClubNpc> kNpcClass;
const ComponentClass<ClubInfoCtrl> kInfoClass;
const PanelClass<ClubMainUIPanel, &ClubMainUIPanel::OnNoticeGroupClicked, &ClubMainUIPanel::EnterClubBattle>
    kMainPanel(panels::ClubMainUIPanel);
// The club scene is started before the panel opens, so that there is a stage and a level manager
// for it to work with.
const PanelSample kMainSample(panels::ClubMainUIPanel,
                              {.player = "member",
                               .before = [] { GameStateManager::Instance().Start(SceneStart::Club); }});

}  // namespace
}  // namespace game::club
