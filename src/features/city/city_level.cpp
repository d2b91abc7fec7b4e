/*
 * Runs the city's level: touches on buildings, the lookup of what stands in it, and the fit of the
 * camera to the screen. A touch goes from a collider piece to its IrregularObject, which shows a
 * press by its scale and reports to the level manager. InitMark must run before the getters can
 * find anything, as it fills their arrays; it also prepares the drag and then fits the camera.
 */
#include "features/city/city_level.h"

#include <cmath>
#include <numbers>

#include "battle/view/input/background_drag.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "framework/dots/function_switches.h"
#include "shell/game_state.h"
#include "shell/main_root.h"

namespace game::city {
namespace {

constexpr float kPressedGrowth = 0.04f;
constexpr float kArrivalZoom = 0.88f;  // of the view, which then widens
constexpr double kClickDelay = 0.2, kReleaseDelay = 0.1;

// A collider of a building.
class IrregualrObjectPart : public Component {
 public:
  void OnMouseClickEvent() {
    if (const auto building = Building()) building->OnClick();
  }
  void OnPressEvent(bool pressed) {
    Main::SetGameSpeed(1);  // a fight before may have left it faster
    if (const auto building = Building()) building->OnPressEvent(pressed);
  }
  void OnDragStartEvent() {
    if (const auto building = Building()) building->OnDragStartEvent();
  }

 private:
  // A piece with no building above it gets null here, and its events then reach no building.
  Ref<IrregularObject> Building() const { return node().GetComponentInParent<IrregularObject>(); }
};

// A sheet of the background that follows the camera by a part of its way, and so seems far off.
class SceneLayer : public Component {
 public:
  Field<float> moveFactor{"moveFactor", 0};
};

const ComponentClass<IrregularObject> kBuildingClass;
const ComponentClass<IrregualrObjectPart, &IrregualrObjectPart::OnMouseClickEvent,
                     &IrregualrObjectPart::OnPressEvent, &IrregualrObjectPart::OnDragStartEvent>
    kBuildingPartClass;
const ComponentClass<SceneUIPosMark> kPosMarkClass;
const ComponentClass<SceneLayer> kSceneLayerClass;
const ComponentClass<CityLevel> kCityLevelClass;

template <class T, class Matches>
Ref<T> FirstOfLevel(const std::vector<Ref<T>>& list, Matches matches) {
  // An empty Ref is skipped before matches can look into it.
  const auto found = std::ranges::find_if(list, [&](const Ref<T>& item) { return item && matches(*item); });
  return found == list.end() ? Ref<T>() : *found;
}

}  // namespace

void IrregularObject::OnPressEvent(bool pressed) {
  if (const auto scene = GameStateManager::Instance().GetLevelManager()) {
    scene->OnBuildingPress(Name(), functionID, pressed);
  }
  // Club buildings have reported the press above, but do not lean.
  if (isClubBuilding()) return;
  // A StandBack still waiting from the last release would otherwise cut a quick second press
  // short.
  CancelCall(&IrregularObject::StandBack);
  pressed ? LeanForward(1) : CallLater(&IrregularObject::StandBack, kReleaseDelay);
}

void IrregularObject::OnDragStartEvent() {
  StandBack();
  if (const auto scene = GameStateManager::Instance().GetLevelManager()) scene->OnBuildingDrag();
}

void IrregularObject::OnClick() {
  if (FunctionOpenMgr::Current().CheckFunctionOffByGM(functionID)) return;
  // The delay is 0.2 against 0.1 for StandBack, so after a release at the same moment the building
  // stands back before the scene hears of the click.
  CallLater(&IrregularObject::OnFunClick, kClickDelay);
}

void IrregularObject::OnFunClick() {
  if (const auto scene = GameStateManager::Instance().GetLevelManager()) scene->OnBuildingClick();
}

void IrregularObject::OnUpdate() {
  constexpr float kPulses = 3;
  if (glint_left_ <= 0) return;
  glint_left_ = std::max(0.0f, glint_left_ - world().Clock().delta);
  // The phase runs from 3 pi down to 0 in 1.5 seconds, and abs makes three swells of it, half a
  // second each. With 0.25 left it is pi / 2, the full scale of 1.04. At 0 the sine is 0, so the
  // building ends at its normal size.
  LeanForward(std::abs(std::sin(glint_left_ / kGlintSeconds * kPulses * std::numbers::pi_v<float>)));
}

void IrregularObject::LeanForward(float part) {
  if (buildingObject) buildingObject->SetScale(1 + kPressedGrowth * part);
}

Ref<CityLevel> CityLevel::Current() {
  const Ref<LevelRoot> level = LevelManagerBase::levelInfo();
  return level ? level->node().GetComponent<CityLevel>() : Ref<CityLevel>();
}

void CityLevel::InitMark() {
  // Inactive nodes are included because the stage may still be off at this point.
  const auto buildings = node().GetComponentsInChildren<IrregularObject>(Inactive::Include);
  buildingArray_.assign(buildings.begin(), buildings.end());
  const auto marks = node().GetComponentsInChildren<SceneUIPosMark>(Inactive::Include);
  sceneUIPosMarkArray_.assign(marks.begin(), marks.end());

  node().SetLayerOfTree(world().LayerByName("City"));
  drag->sceneType = EmSceneType::MainCity;
  drag->background = Rect::Around({}, backgroundSize);
  // Emptied first, so that a second call does not list the sheets twice.
  drag->sceneLayerList.clear();
  for (SceneLayer* sheet : node().GetComponentsInChildren<SceneLayer>(Inactive::Include)) {
    drag->sceneLayerList.push_back({&sheet->node(), sheet->moveFactor, sheet->node().WorldPosition()});
  }
  // Comes last, since it moves the camera through the drag that was set up above.
  FitCamera();
}

// The city stands on the lower edge of the screen; a taller screen shows more sky.
void CityLevel::FitCamera() {
  const Vec2 screen = MainScreen().Size();
  // On a screen as high as MAIN_CITY_CAMERA_HEIGHT the final focus is 1 and the one on arrival
  // 0.88. Both are set before AdaptToResolution is called.
  adaption->endCameraFocus = screen.y / ScreenAdaption::MAIN_CITY_CAMERA_HEIGHT;
  adaption->startCameraFocus = adaption->endCameraFocus * kArrivalZoom;
  adaption->AdaptToResolution(MainScreen().pixel_width, MainScreen().pixel_height);
  const Vec3 at = sceneCamera->node().Position();
  // A wider screen shortens the reach, so the camera's present place may have to be brought back
  // inside it.
  drag->SetCameraPos(std::clamp(at.x, -Reach(), Reach()), at.y, at.z);
}

// A background 2000 wide on a screen 1200 wide gives 400 to either side. On a screen wider than
// the background the 0 keeps the limits for clamp in order, as a negative reach would swap them.
float CityLevel::Reach() const { return std::max(0.0f, (backgroundSize.x - MainScreen().Size().x) / 2); }

void CityLevel::SetStageShown(bool shown) { stage->SetActive(shown); }
void ShowStage(bool shown) {
  if (const auto level = CityLevel::Current()) level->SetStageShown(shown);
}

Ref<IrregularObject> CityLevel::GetBuildingByFunctionID(int32_t functionID) const {
  return FirstOfLevel(buildingArray_,
                      [=](const IrregularObject& one) { return one.functionID == functionID; });
}

Ref<IrregularObject> CityLevel::GetBuildingByBuildingName(EmBuildingName name) const {
  return FirstOfLevel(buildingArray_, [=](const IrregularObject& one) { return one.Name() == name; });
}

Ref<SceneUIPosMark> CityLevel::GetSceneUIPosMark(int32_t markId) const {
  return FirstOfLevel(sceneUIPosMarkArray_, [=](const SceneUIPosMark& mark) { return mark.id == markId; });
}

}  // namespace game::city
