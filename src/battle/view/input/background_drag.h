#pragma once

#include <vector>

#include "engine/pointer.h"

namespace game {

// The kinds of scenes. Each fits its camera to the screen, and lets it be dragged, in its own way.
enum class EmSceneType : int32_t {
  MainCity,
  PVEBattle,
  PvpPlayer,
  Login,
  UI,
  Club,
  PVPBattle,
  NoBlack,  // whose background covers the screen, whatever its shape
  PVEBattleFixed
};

// A layer of the background that shifts by `moveFactor` of the camera's way.
struct SceneLayerData {
  Ref<Node> layer;
  float moveFactor = 0;
  Vec3 initialLayerPos;
};

// On an orthographic scene camera: the player pans it by dragging the background, and the guide moves it. The
// city and the club pan sideways only.
class UIScreenBackgroundDrag : public Component {
 public:
  static constexpr float DRAG_INERTIA_TIME = 0.5f, AUTO_MOVE_TIME = 1;

  EmSceneType sceneType = EmSceneType::UI;  // which is never dragged
  Rect background;                          // the camera's view stays inside
  std::vector<SceneLayerData> sceneLayerList;
  bool isPlayFocusAnima = false;
  Signal<Vec2> moved;  // by how much the scene has shifted on the screen

  void Enable(bool enabled);
  // Input is blocked during the move.
  void AutoMove(float dx, float dy);
  void MoveTo(float x, float y);
  // For the player, who can go on meanwhile: a second one adds to the first, and a drag ends it.
  void Pan(float dx);
  void SetCameraPos(float x, float y, float z);
  // How far the camera must move sideways to show the rectangle; 0 if it does, or can't.
  float WayIntoView(const Rect& rect) const;

  void OnDragEvent(Vec2 delta);

  void OnStart() override { Enable(enabled_); }
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  bool IsAutoMoving() const { return auto_time_ < AUTO_MOVE_TIME; }
  Vec2 ViewSize() const;
  bool DragBg(Vec2 delta);  // returns whether the camera moved freely along some axis
  void Glide(float seconds);
  void EndAutoMove();

  Shared<PointerTouch> finger_;  // of several the one that dragged first
  double dragged_at_ = 0;
  Vec2 drag_step_, auto_way_, way_left_;
  float glide_time_ = 0, auto_time_ = AUTO_MOVE_TIME;
  bool enabled_ = true, blocks_input_ = false;
};

}  // namespace game
