/*
 * Shows a hand over the city, a stage screen or the tower's screen once the player has left the
 * game untouched for a configured time. OpenIdleGuidePanel loads the panel, and from then on
 * OnUpdate drives it: a touch restarts the waiting, a long enough pause lets ChooseTip pick a tip,
 * and ShowMarker places the marker in each following frame. The tip that a touch ended is
 * remembered, so that opening the screen to which it led brings the next tip sooner. Ranges and
 * times come from the table of constants.
 */
#include <algorithm>

#include "data/activities/activity_record.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/open_map.h"
#include "data/campaign/stage_rules.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "enums/game_flow.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/ui_context.h"
#include "panels/CompetitiveEntranceUIpanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/IdleGuidePanel.h"
#include "panels/MainCityPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/rows/base.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"
#include "widgets/screen_points.h"

namespace game::guide {
namespace {

enum class EmIdleTipType { None, ClimbTowerEntrance, ClimbTowerFunction, PveEntrance, PveLevelFunction };

constexpr int32_t kTowerEntranceMountPoint = 16001, kTowerFunctionMountPoint = 17200011,
                  kWayToGateMountPoint = 16002;
constexpr int kDepthAboveScreens = 35;

// "min,max"; a missing number is 0. Asked in every frame of an idle screen.
bool IsInIdleRange(std::string_view range, int32_t value) {
  // Without a comma the position is the text's length, so both substr calls stay in range and the
  // maximum is empty. "3,10" takes 3 to 10 with both ends, while "5" means 5 to 0 and takes
  // nothing.
  const size_t comma = std::min(range.find(','), range.size());
  const std::string_view max = range.substr(std::min(comma + 1, range.size()));
  return IntOrZero(range.substr(0, comma)) <= value && value <= IntOrZero(max);
}

bool IsInPveRange() {
  return IsInIdleRange(StaticDataCenter::GetConstVO()->longTimeNoOperatePve, RoleDataCenter::War().maxWave);
}

bool IsInTowerRange() {
  return IsInIdleRange(StaticDataCenter::GetConstVO()->longTimeNoOperateTower,
                       ClimbTowerDataCenter::State().CurrentTowerLayerID);
}

// Whether the player's level has a stage that is open and has stars left to win.
bool HasStarsToWin() {
  const auto level = BattleFieldDataCenter::FindLevel(LevelOfWave(RoleDataCenter::War().maxWave));
  return level && std::ranges::any_of(ItemsOf(level->WaveInfoList), [](const auto& state) {
           const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(state->waveId, false);
           // Passed over are stages without a row in the table, with all their stars, or with a
           // condition that is not met.
           return wave && state->star < BattleFieldDataCenter::kMaxStars && StageConditions::Of(*wave).Met();
         });
}

bool IsOnTop(std::string_view id) {
  const UIPanelManager& panels = UIPanelManagerLocal::Instance();
  // IsTopPanel is asked first, so GetTopPanel is only dereferenced when there is a panel on top.
  return panels.IsTopPanel(id) && !UIPanelManagerGlobal::Instance().GetTopPanel() &&
         !InnerDialog::IsAnyOpen(panels.GetTopPanel()->node());
}

bool IsCityOnTop() {
  return UIPanelManagerLocal::Instance().CheckIsMainSceneAndOnlyMainCityUI() &&
         !UIPanelManagerGlobal::Instance().GetTopPanel();
}

// Named by the layout of the mark. It does nothing.
class IdleTipCtrl : public Component {};

// Points at something worth doing when the screen has not been touched for a while. It is on no stack of
// panels, since the back key and the screens must not notice it.
class IdleGuidePanel : public PanelOf<panels::IdleGuidePanel> {
 public:
  // Subscribed here and not in OnOpen, which runs again with each ShowAboveScreens.
  void OnWake() override { UiContext::Current().OnOpenPanel.Add(this, &IdleGuidePanel::OnOpenPanel); }

  void OnOpen() override {
    const auto constants = StaticDataCenter::GetConstVO();
    // The table's values are in thousandths of a second and lose their fraction here: 10500
    // becomes 10.
    tip_after_ = constants->longTimeNoOperate / 1000;
    quiet_time_ = constants->longTimeNoOperateCd / 1000;
    last_touch_ = Now();
    quiet_until_ = 0;
    tip_ = last_tip_ = EmIdleTipType::None;
    marker->SetActive(false);
  }

  // The panel is fetched and not opened through a stack, so this calls OnOpen itself. Another call
  // drops a tip that is shown and starts the waiting anew.
  void ShowAboveScreens() {
    node().SetActive(true);
    node().SetUiHidden(false);
    panel()->SetDepth(kDepthAboveScreens);
    OnOpen();
  }

  // The order matters: a touch ends the tip before ShowMarker could place it again, and a chosen
  // tip stays until then, so the waits below count only while there is none.
  void OnUpdate() override {
    const auto touch = Input::Current().Primary();
    if (touch && (touch->began || touch->ended)) return Dismiss();
    if (tip_ != EmIdleTipType::None) return ShowMarker();
    // Both waits must be over. With tip_after_ 10 and a touch at 100 nothing is chosen before 110,
    // and after a dismissed tip not before quiet_until_ either.
    if (Now() < quiet_until_ || Now() - last_touch_ < tip_after_) return;
    // Only the choice is made here; the marker is placed from the next frame on.
    if (BeginnersGuideLogic::IsPlayerFree() && !IsPlaying()) tip_ = ChooseTip();
  }

 private:
  double Now() const { return world().Clock().time; }

  // Runs for the press and again for the release. The release finds no tip any more and returns
  // early, so last_tip_ and the quiet time set by the press stay as they are.
  void Dismiss() {
    last_touch_ = Now();
    marker->SetActive(false);
    if (tip_ == EmIdleTipType::None) return;
    quiet_until_ = Now() + quiet_time_;
    last_tip_ = std::exchange(tip_, EmIdleTipType::None);
  }

  // The tip inside the screen to which the last one led follows a second later, unless he went elsewhere
  // first.
  void OnOpenPanel(const std::string& panelName) {
    const bool followed =
        (last_tip_ == EmIdleTipType::ClimbTowerEntrance && panelName == panels::CompetitiveEntranceUIpanel) ||
        (last_tip_ == EmIdleTipType::PveEntrance && panelName == panels::FbWaveDetailPanel);
    // Any other panel makes it forget the last tip, also the one that was followed, so a tip is
    // followed up once at most.
    if (panelName != panels::UIFbLevelPanel) last_tip_ = EmIdleTipType::None;  // the map below the stages
    if (!followed) return;
    quiet_until_ = 0;
    // With tip_after_ 10 the last touch is dated 9 seconds back, which leaves 1 second of waiting
    // in OnUpdate. A further touch brings back the full wait.
    last_touch_ = Now() - (tip_after_ - 1);
  }

  static EmIdleTipType CityTip() {
    // The stages go before the tower: when both are possible, the tower is not mentioned.
    if (IsInPveRange() && HasStarsToWin()) return EmIdleTipType::PveEntrance;
    return IsInTowerRange() ? EmIdleTipType::ClimbTowerEntrance : EmIdleTipType::None;
  }
  static EmIdleTipType ChooseTip() {
    using enum EmIdleTipType;
    if (IsCityOnTop()) return CityTip();
    // A place of zero counts as no stage to point at, and then there is no tip on this screen.
    if (IsOnTop(panels::FbWaveDetailPanel) && IsInPveRange() &&
        ScreenSlot<OpenMap>::Call(&OpenMap::PlaceOfStageToWin) != Vec3())
      return PveLevelFunction;
    return IsOnTop(panels::CompetitiveEntranceUIpanel) && IsInTowerRange() ? ClimbTowerFunction : None;
  }

  static std::optional<Rect> BoxOf(int32_t mount_point) {
    const auto point = GetMountPoint(mount_point);
    return point ? point->ScreenBox() : std::nullopt;
  }

  void ShowMarker() {
    using enum EmIdleTipType;
    // Only the marker is hidden. tip_ is kept, so the marker returns as soon as ChooseTip gives
    // the same answer again.
    if (ChooseTip() != tip_) return marker->SetActive(false);  // something has opened over its screen
    if (tip_ == PveLevelFunction) {
      marker->SetActive(true);
      // This place is in the world and not on the screen, so it does not go through PointAt and
      // its limits.
      return marker->SetWorldPosition(ScreenSlot<OpenMap>::Call(&OpenMap::PlaceOfStageToWin));
    }
    int32_t target = kTowerFunctionMountPoint;
    if (tip_ == PveEntrance) target = StaticDataCenter::GetConstVO()->operateBuildingId;
    if (tip_ == ClimbTowerEntrance) target = kTowerEntranceMountPoint;
    auto box = BoxOf(target);
    // An entrance whose centre lies beyond the left edge is replaced by the other mount point. If
    // that one is not registered, the box is empty and the marker is hidden.
    if (target == kTowerEntranceMountPoint && box && box->Centre().x < 0) box = BoxOf(kWayToGateMountPoint);
    marker->SetActive(box.has_value());
    if (box) PointAt(box->Centre());
  }
  // All of the hand is in sight, also beside the screen's edge.
  void PointAt(Vec2 point) {
    constexpr float kHalfHand = 50;
    // The factor turns units of the layout into points of the screen. A screen of 2160 and a
    // widget of 1080 give 2, so the centre stays between 100 and 2060.
    const float width = MainScreen().Size().x, unit = width / node().GetComponent<UIWidget>()->Width();
    point.x = std::clamp(point.x, kHalfHand * unit, width - kHalfHand * unit);
    MoveToScreen(*marker, point);
  }

  Field<Node> marker{"instanceEntranceTipObj"};
  EmIdleTipType tip_ = EmIdleTipType::None, last_tip_ = EmIdleTipType::None;
  double last_touch_ = 0, quiet_until_ = 0;  // game time
  int32_t tip_after_ = 10, quiet_time_ = 0;  // whole seconds
};

const ComponentClass<IdleTipCtrl> kIdleTipClass;
const PanelClass<IdleGuidePanel> kIdleGuidePanel(panels::IdleGuidePanel);

KXTask<> LoadIdleGuide() {
  const auto loading = UIPanelManagerGlobal::Instance().GetPanel(std::string(panels::IdleGuidePanel), false);
  const Ref<UIPanelCtrlBase> panel = co_await loading;
  if (const auto idle = panel.As<IdleGuidePanel>()) idle->ShowAboveScreens();
}

}  // namespace

// Entering the game releases the global panels, so it waits for the city.
void OpenIdleGuidePanel() {
  // In any other state the call is dropped, and nothing here tries again later.
  const GameStateManager& game = GameStateManager::Instance();
  if (BeginnersGuideLogic::IsPlayerFree() &&
      (game.IsIn(GameState::GS_CITY) || game.IsIn(GameState::GS_LEVELMAP)))
    LoadIdleGuide();
}

}  // namespace game::guide
