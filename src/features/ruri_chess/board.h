#pragma once

#include "data/ruri_chess/ruri_chess_data_center.h"
#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/sprite.h"
#include "widgets/live_values.h"

// Ruri chess is played on a round board of rings. The player explores it point by point, from the middle to
// one of its corners.
namespace game::ruri_chess {

constexpr int32_t kCorner = 3;                    // a point's type: a goal, which is seen from the beginning
enum RunState : int32_t { kRuns, kWon, kTaken };  // of the whole board

constexpr float kBoardSize = 580;  // across
// Where a point lies, from the board's middle.
Vec2 PlaceOf(int32_t point);

// A point of the board, with the lines to the next one of its ring and to the ring within.
class RuriChessMainPointCtrl : public Component, public PointerTarget {
 public:
  Callback<int32_t> onTap;
  Callback<float> onTurn;  // degrees
  Callback<> onLetGo;

  void Begin(int32_t point);
  void Show();
  void StayUpright(float turned) { face->SetAngles({0, 0, -turned}); }

  void OnClick() override { onTap(point_); }
  void OnDrag(Vec2 delta) override;
  void OnDragEnd() override { onLetGo(); }

 private:
  static void Stretch(UISprite& line, Vec2 way);

  Field<Node> face{"face"};
  Field<UISprite> disc{"disc"}, mark{"mark"};
  Field<UISprite> rightLines{"rightLine"}, insideLines{"insideLine"};
  int32_t point_ = 0;
};

// A ring of points. A finger may turn it, and it swings back.
class RuriChessMainRingCtrl : public Component {
 public:
  void Begin(const Callback<int32_t>& onPoint);
  void Show();
  void OnUpdate() override;

 private:
  void Turn(float degrees);
  void LetGo() { is_held_ = false; }

  Field<int> ringIndex{"ringIndex", 0};  // 0: the centre
  Field<RuriChessMainPointCtrl> sample{"point"};
  Copies<RuriChessMainPointCtrl> points_;
  float turned_ = 0;
  bool is_held_ = false;
};

}  // namespace game::ruri_chess
