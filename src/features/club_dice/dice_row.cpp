/*
 * Lays out a throw and plays the flight of the dice between cup and table. ShowShakeAwardResult
 * and ChangeAwardResult set a direction and how many dice have to start; OnUpdate then sends them
 * off one by one, counting left_ down to zero. Kept sixes lie at the end of the row and do not
 * fly.
 */
#include "features/club_dice/dice_row.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"

namespace game::club_dice {
namespace {

const ComponentClass<UIClubShakeCubeCollection> kRowClass;

constexpr float kStep = 0.1f;        // of the time scale, which is added once a frame
constexpr float kFlightTime = 0.3f;  // seconds

}  // namespace

std::vector<int32_t> ThrownFaces(size_t thrown, size_t sixes, Random& chance) {
  std::vector<int32_t> faces(thrown);
  for (size_t i = 0; i < thrown; ++i) faces[i] = thrown - i <= sixes ? kSix : chance.Int(1, kSix);
  return faces;
}

void UIClubShakeCubeCollection::ShowShakeAwardResult(int32_t sixes, Random chance) {
  const size_t count = dice.size(), kept = std::min(kept_, count);
  const size_t shown = std::clamp<size_t>(static_cast<size_t>(std::max(sixes, 0)), 0, count);
  // With 6 dice, 2 kept and 3 sixes now, 4 dice are thrown and the last of those becomes the new
  // six.
  left_ = count - kept;
  kept_ = shown;
  const auto faces = ThrownFaces(left_, shown > kept ? shown - kept : 0, chance);
  for (size_t i = 0; i < count; ++i) {
    const bool stays = i >= left_;
    dice[i]->Show(stays ? kSix : faces[i]);
    dice[i]->node().SetActive(stays);
    if (!stays) continue;
    dice[i]->node().SetPosition({});
    dice[i]->node().SetScale(1);
  }
  flight_ = Flight::Out;
}

void UIClubShakeCubeCollection::ChangeAwardResult() {
  left_ = dice.size() - std::min(kept_, dice.size());
  flight_ = Flight::Back;
}

void UIClubShakeCubeCollection::Clear() {
  flight_ = Flight::None;
  for (const auto& die : dice) die->node().SetActive(false);
}

void UIClubShakeCubeCollection::OnUpdate() {
  if (flight_ == Flight::None) return;
  // At a scale of 1 a single frame already passes kStep; at 0 no die starts.
  timer_ += world().Clock().scale;
  if (timer_ < kStep) return;
  timer_ = 0;
  if (left_ == 0) {
    flight_ = Flight::None;
    return;
  }
  Fly(dice[--left_]->node(), flight_ == Flight::Out);
}

void UIClubShakeCubeCollection::Fly(Node& die, bool out) {
  constexpr float kInCup = 0.3f;
  // The cup is measured from the row's middle but the die moves within its parent: with the parent
  // at x 100, a cup at (0, 150, 0) becomes (-100, 150, 0).
  const Vec3 way_in = Vec3(cup) - die.Parent()->Position();
  if (out) {
    die.SetPosition(way_in);
    die.SetScale(kInCup);
  }
  die.SetActive(true);
  TweenPosition::Start(die, kFlightTime, out ? Vec3() : way_in);
  TweenScale::Start(die, kFlightTime, out ? Vec3{1, 1, 1} : Vec3{kInCup, kInCup, 1});
}

}  // namespace game::club_dice
