#pragma once

#include "battle/view/input/background_drag.h"

namespace game {

class Camera;

template <>
struct EnumNames<EmSceneType> {
  using enum EmSceneType;
  static constexpr std::pair<std::string_view, EmSceneType> kAll[] = {{"MainCity", MainCity},
                                                                      {"PVEBattle", PVEBattle},
                                                                      {"PvpPlayer", PvpPlayer},
                                                                      {"Login", Login},
                                                                      {"UI", UI},
                                                                      {"Club", Club},
                                                                      {"PVPBattle", PVPBattle},
                                                                      {"NoBlack", NoBlack},
                                                                      {"PVEBattleFixed", PVEBattleFixed}};
};

float AspectOf(int width, int height);

// Fits the orthographic camera beside it to the screen, at the start and whenever the screen's size changes.
class CameraAdaption : public Component {
 public:
  Field<EmSceneType> sceneType{"sceneType", EmSceneType::PVEBattle};
  // The camera's first position is that for 4:3, and it moves towards this one as the screen gets wider.
  Field<bool> interCameraPos{"interCameraPos", false};
  Field<Vec3> cameraPos16v9{"cameraPos16v9"};

  bool AdaptToCurrentScreen();  // returns whether the size has changed
  virtual void AdaptToResolution(int screenWidth, int screenHeight) = 0;

 protected:
  Camera& MyCamera();  // prepares it at the first call
  // Sets the half height of the view, whose lower edge then lies on that of the background.
  void SizeFromBottom(float size, float background_height);
  static float CoveringSize(Vec2 background, float aspect);

  Vec3 centre_;

 private:
  Ref<Camera> camera_;
  int last_width_ = 0, last_height_ = 0;
};

// For a scene's camera. The background's size is that of the camera's drag, or else the last scene's.
class ScreenAdaption : public CameraAdaption {
 public:
  static constexpr float MAIN_CITY_CAMERA_HEIGHT = 2500, MAIN_CLUB_CAMERA_WIDTH = 1024,
                         focusAnimaDuration = 1;
  // Outlives the login: the scene's, not the player's.
  static inline float perfectWidth = 2048, perfectHeight = 1536;
  static inline Signal<> onScreenResolutionChanged;

  // Factors on the height of the view.
  Field<float> startCameraFocus{"startCameraFocus", 1};
  Field<float> endCameraFocus{"endCameraFocus", 1};

  void PlayFocusAnimation();  // from the one to the other; the background can't be dragged meanwhile
  void AdaptToResolution(int screenWidth, int screenHeight) override;

  void OnStart() override;
  void OnUpdate() override;

 private:
  void Update_FocusAnima();
  float CityCameraSize() const;

  float focus_time_ = focusAnimaDuration;
  bool is_playing_ = false;
};

}  // namespace game
