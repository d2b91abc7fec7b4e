/*
 * Places the points of the round board, colours them and lets a finger turn their rings. A point's
 * number is its ring times ringRate plus its place on that ring. A ring's Begin sets up and wires
 * its points before Show draws them from the data center. Drags go from a point through its
 * callbacks to its ring, where Turn, LetGo and OnUpdate share turned_ and is_held_.
 */
#include "features/ruri_chess/board.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "data/lists.h"
#include "data/mirror.h"
#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"

// The round board that the player explores point by point.
namespace game::ruri_chess {
namespace {

using Chess = RuriChessDataCenter;

// By ring, from the middle outwards. PlaceOf clamps to maxRing, so there has to be a radius for
// each ring up to that one.
constexpr float kRadii[] = {0, 76, 138, 200, 258};
constexpr int32_t kPoints = Chess::ringMaxPoint + 1;
constexpr float kTurnOfDrag = -0.3f;  // degrees for each point of the screen
constexpr float kSwing = 6;           // how fast a ring swings back

// What an open point shows, by its type.
constexpr std::string_view kMarks[] = {"marks/glyph_check", "marks/gift", "items/teapot", "items/chest_gold",
                                       "menu/shop"};

const ComponentClass<RuriChessMainPointCtrl> kPointClass;
const ComponentClass<RuriChessMainRingCtrl> kRingClass;

}  // namespace

// Place 0 lies on the positive y axis, and the next places go towards positive x. The first place
// of ring 2, number 2 * ringRate, gives {0, 138}.
Vec2 PlaceOf(int32_t point) {
  const int32_t ring = point / Chess::ringRate, place = point % Chess::ringRate;
  const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(place) / kPoints;
  const float radius = kRadii[std::clamp(ring, 0, Chess::maxRing)];
  return {radius * std::sin(angle), radius * std::cos(angle)};
}

void RuriChessMainPointCtrl::Begin(int32_t point) {
  point_ = point;
  const Vec2 place = PlaceOf(point);
  node().SetPosition(Vec3(place));
  const auto draw = [&](UISprite& line, const Chess::Points& ends) {
    line.node().SetActive(!ends.empty());
    if (!ends.empty()) Stretch(line, PlaceOf(ends.front()) - place);
  };
  draw(*rightLines, Chess::GetPointRightIndex(point));
  draw(*insideLines, Chess::GetPointInsideRingIndex(point));
}

// The line is centred halfway, so its ends meet both points: a way of {30, 40} gives width 50,
// position {15, 20} and an angle of about 53 degrees.
void RuriChessMainPointCtrl::Stretch(UISprite& line, Vec2 way) {
  line.SetWidth(std::hypot(way.x, way.y));
  line.node().SetPosition({way.x / 2, way.y / 2, 0});
  line.node().SetAngles({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
}

void RuriChessMainPointCtrl::Show() {
  const auto run = Chess::ElitenewData();
  const auto info = run ? FirstWhere(ItemsOf(run->elitenewInfoBean),
                                     [this](const auto& each) { return each->posId == point_; })
                        : nullptr;
  const bool open = Chess::IsPointOpen(point_);
  const auto near = Chess::GetCanMoveIndexs(point_);
  const bool in_reach = !open && std::ranges::any_of(near, Chess::IsPointOpen);
  const auto type = static_cast<size_t>(std::clamp(info ? info->type : 0, 0, 4));
  disc->SetSprite(open ? "ui/round_paper" : in_reach ? "ui/round_gold" : "ui/round_teal");
  disc->SetAlpha(open || in_reach ? 1 : 0.55f);
  const bool is_corner = info && info->type == kCorner;
  // is_corner implies that there is a run, so its state can be read here. A corner shows its chest
  // even while closed; other closed points show a question mark.
  mark->SetSprite(is_corner && run->state == kTaken ? "items/chest_open"
                  : open || is_corner               ? kMarks[type]
                                                    : "marks/glyph_question");
  const Color lit = palette::kGold, dark = palette::kQuietOnDark.WithAlpha(0.22f);
  rightLines->SetColor(Chess::CanMoveToRight(point_) ? lit : dark);
  insideLines->SetColor(Chess::CanMoveToInside(point_) ? lit : dark);
}

void RuriChessMainPointCtrl::OnDrag(Vec2 delta) {
  onTurn((delta.x > delta.y ? delta.x : -delta.y) * kTurnOfDrag);
}

void RuriChessMainRingCtrl::Begin(const Callback<int32_t>& onPoint) {
  const int32_t count = ringIndex == 0 ? 1 : kPoints;
  for (int32_t place = 0; place < count; ++place) {
    const int32_t id = ringIndex * Chess::ringRate + place;
    RuriChessMainPointCtrl& point = points_.At(static_cast<size_t>(place), sample);
    point.node().SetName(Join("point ", id));
    point.node().SetActive(std::ranges::count(Chess::shieldPoint, id) == 0);
    point.onTap = onPoint;
    // The outermost ring gets no turn callbacks and therefore stays at angle 0.
    if (ringIndex < Chess::maxRing) {
      point.onTurn = {this, &RuriChessMainRingCtrl::Turn};
      point.onLetGo = {this, &RuriChessMainRingCtrl::LetGo};
    }
    point.Begin(id);
  }
  turned_ = 0;
  Turn(0);
  // Turn marks the ring as held, so this has to come after it.
  is_held_ = false;
}

void RuriChessMainRingCtrl::Show() {
  for (const auto& point : points_) point->Show();
}

void RuriChessMainRingCtrl::Turn(float degrees) {
  is_held_ = true;
  turned_ += degrees;
  node().SetAngles({0, 0, turned_});
  for (const auto& point : points_) point->StayUpright(turned_);
}

void RuriChessMainRingCtrl::OnUpdate() {
  if (is_held_ || turned_ == 0) return;
  // The rest shrinks by time, not by frame: 30 degrees become about 16.5 after 0.1 seconds. Below
  // 0.2 it snaps to 0, which ends the swing through the check above.
  const float left = turned_ * std::exp(-kSwing * static_cast<float>(world().Clock().delta));
  Turn((std::abs(left) < 0.2f ? 0 : left) - turned_);
  // Without this the Turn above would count as a finger, and the swing would stop after one step.
  is_held_ = false;
}

}  // namespace game::ruri_chess
