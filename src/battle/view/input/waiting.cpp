/*
 * Sizes a camera against a background whose dimensions are set on the component itself, and shifts
 * a building of the city so that it follows the edge of the view. The first part relies on
 * CameraAdaption to notice a new screen size. The second recomputes its offset at each update
 * while calculateOffset is set and there is a game state, from the city's drag and its
 * ScreenAdaption.
 */
#include "battle/view/input/screen_adaption.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "enums/game_flow.h"
#include "shell/game_state.h"

// They wait for scenes whose layouts name them.
namespace game {
namespace {

// For a camera with a background of its own.
class ScreenAdaptionOnly : public CameraAdaption {
 public:
  Field<float> perfectWidth{"perfectWidth", 960};
  Field<float> perfectHeight{"perfectHeight", 640};

  void AdaptToResolution(int screenWidth, int screenHeight) override;
  void OnUpdate() override { AdaptToCurrentScreen(); }
};

// On a child of one of the city's layers: keeps a building at the left or right edge of the view.
class SceneLayerDepthOfField : public Component {
 public:
  Field<bool> calculateOffset{"calculateOffset", false};
  Field<Node> building{"building"};
  Field<bool> isAlignToSceneRight{"isAlignToSceneRight", false};

  void CalculateOffset();
  void OnUpdate() override;
};
const ComponentClass<ScreenAdaptionOnly> kScreenAdaptionOnlyClass;
const ComponentClass<SceneLayerDepthOfField> kDepthOfFieldClass;

}  // namespace

void ScreenAdaptionOnly::AdaptToResolution(int screenWidth, int screenHeight) {
  const float aspect = AspectOf(screenWidth, screenHeight);
  Camera& camera = MyCamera();
  using enum EmSceneType;
  switch (sceneType) {
    case MainCity: camera.size = perfectHeight / 2; return;
    case Login: return SizeFromBottom(perfectWidth / aspect / 2, perfectHeight);
    case UI: return SizeFromBottom(CoveringSize({perfectWidth, perfectHeight}, aspect), perfectHeight);
    case PVEBattle:
    case PVEBattleFixed:
      camera.size = perfectWidth / aspect / 2;
      // The base class placed the node before this ran, so the changed centre_ has to be applied
      // again.
      centre_.z = 0;
      node().SetPosition(centre_);
      return node().SetAngles({90, 0, 0});
    default: return;
  }
}

void SceneLayerDepthOfField::OnUpdate() {
  if (calculateOffset && GameStateManager::Instance().GetCurState() != GameState::GS_NONE) CalculateOffset();
}

void SceneLayerDepthOfField::CalculateOffset() {
  if (!building) return LogError("no building");
  const auto drag = world().FindComponent<UIScreenBackgroundDrag>();
  if (!drag) return;
  const auto adaption = drag->node().GetComponent<ScreenAdaption>();
  const float height = ScreenAdaption::MAIN_CITY_CAMERA_HEIGHT * (adaption ? adaption->endCameraFocus : 1.0f);
  // The width of background that doesn't fit in the view: at 16:9 and a focus of 1 the view is
  // 2500 * 16 / 9 = 4444 wide, so a background of 5000 hides 556.
  const float hidden =
      drag->background.width - height * AspectOf(MainScreen().pixel_width, MainScreen().pixel_height);
  for (const SceneLayerData& data : drag->sceneLayerList) {
    // With a moveFactor of 0.5 those 556 become -139 for the right edge and 139 for the left. If
    // the parent isn't in the list, the building stays where it is.
    if (data.layer && data.layer == node().Parent())
      return building->SetPosition({data.moveFactor * hidden * (isAlignToSceneRight ? -0.5f : 0.5f), 0, 0});
  }
}

}  // namespace game
