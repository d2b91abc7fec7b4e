#pragma once

#include <vector>

#include "battle/view/input/screen_adaption.h"
#include "engine/draw/camera.h"
#include "engine/scene/field.h"
#include "enums/buildings.h"
#include "shell/level_manager.h"

namespace game {
class UIScreenBackgroundDrag;
}  // namespace game

namespace game::city {

// A building that can be tapped. Its collider pieces and its label hand their touches to it.
class IrregularObject : public Component {
 public:
  Field<int> buldingName{"buldingName", 0};  // an EmBuildingName
  Field<int> functionID{"functionID", 0};
  Field<Node> buildingObject{"buildingObject"};

  EmBuildingName Name() const { return EmBuildingName{int{buldingName}}; }
  bool isClubBuilding() const { return Name() >= EmBuildingName::ClubHall; }

  void OnPressEvent(bool pressed);
  void OnDragStartEvent();
  void OnClick();
  void LeanForward(float part);  // from 0 to 1, towards the player
  void Glint() { glint_left_ = kGlintSeconds; }

  void OnUpdate() override;
  void OnDisable() override { StandBack(); }

 private:
  static constexpr float kGlintSeconds = 1.5f;

  void OnFunClick();
  void StandBack() { LeanForward(0); }

  float glint_left_ = 0;
};

// The point of the scene that a label of the overlay follows.
class SceneUIPosMark : public Component {
 public:
  Field<int> id{"id", 0};
};

// The root of the city's level. The level is loaded behind the login already, so its stage is off until the
// overlay shows it.
class CityLevel : public LevelRoot {
 public:
  Field<Node> stage{"stage"};
  Field<Camera> sceneCamera{"sceneCamera"};
  Field<UIScreenBackgroundDrag> drag{"drag"};
  Field<ScreenAdaption> adaption{"adaption"};
  Field<Vec2> backgroundSize{"backgroundSize"};

  static Ref<CityLevel> Current();  // null outside the city

  Ref<IrregularObject> GetBuildingByFunctionID(int32_t functionID) const;
  Ref<IrregularObject> GetBuildingByBuildingName(EmBuildingName name) const;
  Ref<SceneUIPosMark> GetSceneUIPosMark(int32_t markId) const;
  void SetStageShown(bool shown);
  void FitCamera();
  float Reach() const;  // how far the camera gets to either side

  void InitMark() override;

 private:
  std::vector<Ref<IrregularObject>> buildingArray_;
  std::vector<Ref<SceneUIPosMark>> sceneUIPosMarkArray_;
};

}  // namespace game::city
