/*
 * Fits an orthographic camera's half height and position to the screen's pixel size.
 * AdaptToCurrentScreen compares the size with the last one it handled, places the node and hands
 * over to the subclass's AdaptToResolution; ScreenAdaption runs it from OnUpdate and announces a
 * change by its signal. In the main city the size is then set again from the focus time, so the
 * focus animation has the last word. The background's size is static and carries over to a camera
 * without a drag.
 */
#include "battle/view/input/screen_adaption.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "enums/game_flow.h"
#include "shell/game_state.h"

namespace game {
namespace {

const ComponentClass<ScreenAdaption> kScreenAdaptionClass;

}  // namespace

float AspectOf(int width, int height) { return static_cast<float>(width) / static_cast<float>(height); }

// centre_ is taken here, so this has to run before the node is moved; AdaptToCurrentScreen calls
// it ahead of SetPosition for that.
Camera& CameraAdaption::MyCamera() {
  if (camera_) return *camera_;
  camera_ = node().GetComponent<Camera>();
  camera_->farPlane = 5000;
  if (std::vector<std::string> layers = camera_->layers; !layers.empty()) {  // without any it sees all
    layers.emplace_back("FadeGUI");
    camera_->layers = layers;
  }
  centre_ = node().Position();
  return *camera_;
}

bool CameraAdaption::AdaptToCurrentScreen() {
  constexpr float kNarrow = 4.0f / 3, kWide = 16.0f / 9;
  const int width = MainScreen().pixel_width, height = MainScreen().pixel_height;
  // A size of zero is ignored without being remembered, which also keeps AspectOf from dividing by
  // a zero height.
  if ((width == last_width_ && height == last_height_) || width <= 0 || height <= 0) return false;
  MyCamera();
  if (interCameraPos) {
    // 1024x768 gives 0 and thus centre_, 1920x1080 gives 1 and cameraPos16v9; 3:2 lies (1.5 -
    // 1.333) / 0.444 = 0.375 of the way.
    node().SetPosition(Lerp(centre_, cameraPos16v9, (AspectOf(width, height) - kNarrow) / (kWide - kNarrow)));
  } else if (sceneType != EmSceneType::PvpPlayer && sceneType != EmSceneType::MainCity) {
    node().SetPosition(centre_);  // the city stays where the player has dragged it
  }
  AdaptToResolution(width, height);
  last_width_ = width;
  last_height_ = height;
  return true;
}

// With a background 1536 high around centre_.y and a size of 600, the camera drops by 768 - 600 =
// 168; its lower edge, 600 further down, is then at centre_.y - 768.
void CameraAdaption::SizeFromBottom(float size, float background_height) {
  MyCamera().size = size;
  const Vec3 at = node().Position();
  node().SetPosition({at.x, centre_.y - (background_height / 2 - size), at.z});
}

// The smaller half keeps the view inside the background both ways: 2048x1536 at 16:9 gives
// min(1536, 1152) / 2 = 576, and at 4:3 it gives 768.
float CameraAdaption::CoveringSize(Vec2 background, float aspect) {
  return std::min(background.y, background.x / aspect) / 2;
}

void ScreenAdaption::OnStart() {
  if (!is_playing_ && GameStateManager::Instance().GetCurState() <= GameState::GS_LOGIN) focus_time_ = 0;
}

void ScreenAdaption::PlayFocusAnimation() {
  is_playing_ = true;
  focus_time_ = 0;
}

void ScreenAdaption::OnUpdate() {
  if (AdaptToCurrentScreen()) onScreenResolutionChanged();
  if (is_playing_) Update_FocusAnima();
  if (sceneType == EmSceneType::MainCity) MyCamera().size = CityCameraSize();
}

void ScreenAdaption::Update_FocusAnima() {
  constexpr float kMaxStep = 0.04f;  // the first frames of a scene are long
  // A frame of 0.5 s counts as 0.04, so the one second takes about 25 updates or more.
  focus_time_ += std::min(world().Clock().delta, kMaxStep);
  is_playing_ = focus_time_ < focusAnimaDuration;
  MyCamera().size = CityCameraSize();
  if (const auto drag = node().GetComponent<UIScreenBackgroundDrag>()) {
    drag->isPlayFocusAnima = is_playing_;
    drag->moved({});  // for the labels over the scene
  }
}

float ScreenAdaption::CityCameraSize() const {
  return Lerp(startCameraFocus, endCameraFocus, focus_time_ / focusAnimaDuration) * MAIN_CITY_CAMERA_HEIGHT /
         2;
}

void ScreenAdaption::AdaptToResolution(int screenWidth, int screenHeight) {
  if (const auto drag = node().GetComponent<UIScreenBackgroundDrag>(); drag && drag->background.width > 1) {
    perfectWidth = drag->background.width;
    perfectHeight = drag->background.height;
  }
  const float aspect = AspectOf(screenWidth, screenHeight);
  Camera& camera = MyCamera();
  using enum EmSceneType;
  switch (sceneType) {
    case MainCity: return SizeFromBottom(endCameraFocus * MAIN_CITY_CAMERA_HEIGHT / 2, perfectHeight);
    case Login: return SizeFromBottom(perfectWidth / aspect / 2, perfectHeight);
    case NoBlack: return SizeFromBottom(CoveringSize({perfectWidth, perfectHeight}, aspect), perfectHeight);
    case Club: camera.size = MAIN_CLUB_CAMERA_WIDTH / aspect / 2; return;
    case PVPBattle: camera.size = perfectWidth / aspect / 2; return;
    case PVEBattle:
    case PVEBattleFixed:
      camera.size = startCameraFocus * perfectHeight / 2;
      centre_.z = 0;
      return;
    default: return;
  }
}

}  // namespace game
