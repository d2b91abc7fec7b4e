/*
 * Keeps the labels over the city's buildings in step with a scene that another camera draws. When
 * the drag reports a camera move, the panel projects the mark of each label onto the screen, hides
 * a label that the edge would cut and notes on which side it went out. At each update the lit dots
 * of the hidden labels light a dot at that edge. Touches on a label go through the current level
 * to its building, and drags go to the level's camera. The marks are looked up when the status is
 * refreshed, so a label follows nothing before that.
 */
#include <algorithm>
#include <cmath>

#include "battle/view/input/background_drag.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/competition/competition_data_center.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data_types/Competition_Status.h"
#include "data_types/HangUpRefreshToCity.h"
#include "data_types/HoroscopeOpenState.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/pointer.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"
#include "enums/buildings.h"
#include "enums/functions.h"
#include "features/city/city_level.h"
#include "features/city/public/houses.h"
#include "features/city/public/main_city.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/SceneUIPanelCity.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "tables/static_data_center.h"

namespace game::city {
namespace {

// A label that follows a mark of the scene, and is grey and locked while its function is closed.
class SceneUIConnector : public Component {
 public:
  Field<int> markId{"markId", 0};
  Field<int> functionID{"functionID", 0};
  Field<UISprite> lockSprite{"lockSprite"};
  Field<UISprite> bgSprite{"bgSprite"};
  Field<UILabel> funNameLab{"funNameLab"};

  // Looks the mark up anew at each refresh. Without one the label stays where it is, because
  // FollowBuilding returns early, but its open or closed look is still set.
  void InitStatus(const CityLevel& level) {
    scenePosMark_ = level.GetSceneUIPosMark(markId);
    if (!scenePosMark_) LogInfo("Did not find SceneUIMark id = ", int{markId});
    SetFunctionOpenStatus();
  }

  // Goes from the world of the scene to a point on the screen, from there to the world of the UI
  // camera, and at last to the parent's own space. The depth is dropped, so that the label stays
  // in the plane of the panel.
  void FollowBuilding(const Camera& sceneCamera, const Camera& uiCamera) {
    if (!scenePosMark_) return;
    const Vec3 on_screen = sceneCamera.WorldToScreen(scenePosMark_->node().WorldPosition());
    const Vec3 at = node().Parent()->FromWorld(uiCamera.ScreenToWorld(on_screen));
    node().SetPosition({at.x, at.y, 0});
    // One that the edge of the screen would cut through is not seen.
    const float room = MainScreen().Width() / 2 - std::abs(at.x);
    // Positions count from the middle of the screen. With a width of 1280 and a label 200 wide, x
    // = 500 leaves room for 140 and is seen, while x = 560 leaves 80, less than the needed 100,
    // and is hidden.
    const bool seen = room >= bgSprite->Width() / 2;
    // Hidden by its alpha and not by switching the node off, since HasNewsBeyond asks whether the
    // dots are active in the scene, which they would no longer be.
    bgSprite->SetAlpha(seen ? 1 : 0);
    // 0 stands for a label in sight, which then matches neither side in HasNewsBeyond.
    side_ = seen ? 0 : at.x < 0 ? -1 : 1;
  }

  bool HasNewsBeyond(int side) const {
    return side_ == side && std::ranges::any_of(dots_, [](const Ref<RedPointWidget>& dot) {
             return dot && dot->redPointImage->IsActiveInScene();
           });
  }

  // A function that is switched off by the GM hides the whole label. One that the player has yet
  // to open stays visible, but grey, with its lock and without dots.
  void SetFunctionOpenStatus() {
    SetShown(!FunctionOpenMgr::Current().CheckFunctionOffByGM(functionID));
    const bool open = RoleDataCenter::IsFunctionOpened(functionID);
    if (funNameLab) funNameLab->SetColor(open ? palette::kText : palette::kQuiet);
    if (lockSprite) lockSprite->SetShown(!open);
    // Keeps the alpha that FollowBuilding has set, or a label beyond the edge would reappear with
    // its new colour.
    bgSprite->SetColor((open ? Color() : kLockedTint).WithAlpha(bgSprite->Alpha()));
    // Inactive ones are included, because the dots of a closed function were switched off here and
    // must be found again once it opens.
    const auto dots = node().GetComponentsInChildren<RedPointWidget>(Inactive::Include);
    dots_.assign(dots.begin(), dots.end());
    for (const auto& dot : dots_) dot->node().SetActive(open);
  }

 private:
  static constexpr Color kLockedTint = {0.86f, 0.84f, 0.84f, 1};
  Ref<SceneUIPosMark> scenePosMark_;
  std::vector<Ref<RedPointWidget>> dots_;
  int side_ = 0;  // beyond which edge of the screen it lies: -1 the left one, 1 the right one
};

// Hands the touches of a label to its building, and its drags to the camera.
class SceneUIMsgToSceneBuilding : public Component, public PointerTarget {
 public:
  Field<int> buildingName{"buildingName", 0};

  void OnWake() override { MakeTouchable(node()); }
  void OnPress(bool isPress) override {
    if (const auto target = building()) target->OnPressEvent(isPress);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    if (const auto target = building()) target->OnClick();
  }
  void OnDragStart() override {
    if (const auto target = building()) target->OnDragStartEvent();
  }
  void OnDrag(Vec2 delta) override {
    if (const auto level = CityLevel::Current()) level->drag->OnDragEvent(delta);
  }

 private:
  // Asks for the current level at each touch, so no reference to a building outlives its city.
  // Without a level the result is null too, and callers drop the touch.
  Ref<IrregularObject> building() const {
    const auto level = CityLevel::Current();
    const auto found = level ? level->GetBuildingByBuildingName(EmBuildingName{int{buildingName}}) : nullptr;
    if (!found) LogError("building = ", NameOf(EmBuildingName{int{buildingName}}), " is not found");
    return found;
  }
};

// The names, dots and bubbles over the buildings. The scene is drawn only while this panel is in sight.
class SceneUIPanel : public PanelOf<panels::SceneUIPanelCity>, public CityLabels, public CitySceneScreen {
 public:
  SceneUIPanel() { nLayer = 0; }

  void OnOpen() override {
    Keep(ScreenSlot<CityLabels>::Fill(*this));
    Keep(ScreenSlot<CitySceneScreen>::Fill(*this));
    const auto labels = node().GetComponentsInChildren<SceneUIConnector>(Inactive::Include);
    // Hidden labels are collected as well, since SetFunctionOpenStatus may show them later.
    connectorList_.assign(labels.begin(), labels.end());
    level_ = CityLevel::Current();
    // Nothing below is subscribed without a level, which is why RefreshStatus and
    // OnScreenResolutionChanged can use level_ unchecked.
    if (!level_) return LogWarning("sceneCamera is null");
    level_->drag->moved.AddOnce(this, &SceneUIPanel::OnCameraMoved);
    UISystem::Current().screenResized.AddOnce(this, &SceneUIPanel::OnScreenResolutionChanged);
    Watch(EmDataType::NEW_FUNCTION_OPEN, &SceneUIPanel::RefreshStatus, WhileCovered::Rests);
    Watch(EmDataType::HoroscopeOpenState, &SceneUIPanel::RefreshHoroscopeOpenState);
    Watch(EmDataType::Competition_Status, &SceneUIPanel::CheckCompetitionTop1);
    Listen(EmDataType::HangUpRefreshToCity, &SceneUIPanel::RefreshHangUpReward);
  }

  // Draws everything anew, since the watch on newly opened functions rests while the panel is
  // covered.
  void OnResume() override {
    if (!level_) return;
    level_->SetStageShown(true);
    RefreshStatus();
    CheckCompetitionTop1();
    RefreshHoroscopeOpenState();
    RefreshHangUpReward(HangUpDataCenter::State().IsFull());
  }

  void OnPause() override {
    if (level_) level_->SetStageShown(false);
  }

  void OnUpdate() override {
    leftDot->SetActive(HasNewsBeyond(-1));
    rightDot->SetActive(HasNewsBeyond(1));
  }

  void OnClose() override {
    // These two subscriptions are made outside Watch and Listen, so they are taken back by hand.
    UISystem::Current().screenResized.Remove(this, &SceneUIPanel::OnScreenResolutionChanged);
    if (!level_) return;
    level_->drag->moved.Remove(this, &SceneUIPanel::OnCameraMoved);
    level_->SetStageShown(false);
  }

  void OnGetHangAward() { HangUpDataCenter::State().Collect(); }

  // To the buildings beyond the edge of the screen.
  void OnMoreClick(int32_t side) {
    // On a screen 1280 wide, side 1 pans by 640 and side -1 by -640.
    if (level_) level_->drag->Pan(static_cast<float>(side) * MainScreen().Size().x / 2);
  }

  // Goes on after a match, as several labels may carry the same function.
  void UnlockBuilding(int32_t functionID) override {
    for (const auto& label : connectorList_) {
      if (label->functionID == functionID) label->SetFunctionOpenStatus();
    }
  }

  bool IsOrnamentDotShown() override {
    const auto dots = node().GetComponentsInChildren<RedPointWidget>(Inactive::Include);
    const auto dot = std::ranges::find(
        dots, "OrnementCanComposite", [](const RedPointWidget* each) { return std::string(each->eventkey); });
    return dot != dots.end() && (*dot)->redPointImage && (*dot)->redPointImage->IsActiveInScene();
  }

  // A function inside a house is first turned into that of the house, which the labels carry. The
  // result is the node of the label, not the building in the scene, and is empty when no label
  // fits.
  Ref<Node> GetBuilding(int32_t functionID) override {
    const int32_t house = HouseOf(functionID).function;
    for (const auto& label : connectorList_) {
      if (label->functionID == house) return &label->node();
    }
    return {};
  }

  bool PlayGlint(int32_t functionID) override {
    const auto building = level_ ? level_->GetBuildingByFunctionID(HouseOf(functionID).function) : nullptr;
    if (building) building->Glint();
    return bool(building);
  }

  void SynchronizePos() override {
    const Ref<Camera> uiCamera = uimgr().GetUICamera();
    if (!level_ || !uiCamera) return;
    for (const auto& label : connectorList_) label->FollowBuilding(*level_->sceneCamera, *uiCamera);
    // With a reach of 500 the right arrow goes once the camera passes 460, and the left one once
    // it is below -460. With a reach of 30 and the camera at 0, neither shows.
    const float at = level_->sceneCamera->node().Position().x, reach = level_->Reach();
    moreLeft->SetActive(at > -reach + kNearEdge);
    moreRight->SetActive(at < reach - kNearEdge);
  }

 private:
  // The marks come before FitCamera, so that any move it causes already finds them.
  void RefreshStatus() {
    for (const auto& label : connectorList_) label->InitStatus(*level_);
    level_->FitCamera();
  }
  bool HasNewsBeyond(int side) const {
    return std::ranges::any_of(connectorList_,
                               [side](const auto& label) { return label->HasNewsBeyond(side); });
  }
  void CheckCompetitionTop1() {
    const auto champion = CompetitionDataCenter::State().topOneMsg;
    competition_top1_title->SetActive(champion != nullptr);
    if (champion) competition_top1_name->SetText(champion->topOne);
  }
  // New until the player has seen where it is.
  void RefreshHoroscopeOpenState() {
    horoscopeNewGo->SetActive(HoroscopeDataCenter::State().HoroscopeOpenState == 1 &&
                              PlayerPreferEntries::HoroscopeOpen.Get() == 0);
  }
  // The distance moved is not needed, as the positions are worked out from the camera itself.
  void OnCameraMoved(Vec2) { SynchronizePos(); }
  void OnScreenResolutionChanged() { level_->FitCamera(); }
  void RefreshHangUpReward(bool isFull) { hangUpBubble->SetActive(isFull); }

  static constexpr float kNearEdge = 40;

  Field<Node> moreLeft{"moreLeft"};
  Field<Node> moreRight{"moreRight"};
  Field<Node> leftDot{"leftDot"};  // for the dots beyond that edge
  Field<Node> rightDot{"rightDot"};
  Field<Node> hangUpBubble{"hangUpBubble"};
  Field<Node> horoscopeNewGo{"horoscopeNewGo"};
  Field<Node> competition_top1_title{"competition_top1_title"};  // holds the name
  Field<UILabel> competition_top1_name{"competition_top1_name"};
  std::vector<Ref<SceneUIConnector>> connectorList_;
  Ref<CityLevel> level_;
};

const ComponentClass<SceneUIConnector> kConnectorClass;
const ComponentClass<SceneUIMsgToSceneBuilding> kLabelTouchClass;
const PanelClass<SceneUIPanel, &SceneUIPanel::OnGetHangAward, &SceneUIPanel::OnMoreClick> kOverlayPanel(
    panels::SceneUIPanelCity);
// OnOpen needs a current city level, so the sample starts the city first.
const PanelSample kOverlaySample(panels::SceneUIPanelCity,
                                 {.before = [] { GameStateManager::Instance().Start(SceneStart::City); }});

}  // namespace
}  // namespace game::city
