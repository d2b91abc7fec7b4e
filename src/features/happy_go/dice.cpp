/*
 * Switches seven pip nodes to show a number, at once through Show or after the tumble that Roll
 * starts. Tumble throws random faces and angles for 0.8 of kSeconds, then sets the node upright
 * and shows the number asked for.
 */
#include "features/happy_go/public/dice.h"

#include <array>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game::happy_go {
namespace {

const ComponentClass<DiceCtrl> kDice;

constexpr size_t kPips = 7;
constexpr std::array<std::string_view, 7> kFaces = {"0000000", "0001000", "1000001", "1001001",
                                                    "1010101", "1011101", "1110111"};

}  // namespace

void DiceCtrl::Show(int32_t number) {
  // Clamping keeps the index inside kFaces: 9 shows six, while 0 or less shows a face with no
  // pips.
  const std::string_view face = kFaces[static_cast<size_t>(std::clamp(number, 0, 6))];
  for (size_t pip = 0; pip < std::min(pips.size(), kPips); ++pip) pips[pip]->SetActive(face[pip] == '1');
}

void DiceCtrl::Roll(int32_t number) { StartRoutine(Tumble(number)); }

Routine DiceCtrl::Tumble(int32_t number) {
  constexpr int32_t kTurns = 10;
  for (int32_t turn = 0; turn < kTurns; ++turn) {
    Show(world().Chance().Int(1, 7));
    node().SetAngles({0, 0, world().Chance().Float(-40, 40)});
    // Ten turns of 0.096 s take 0.96 s, which leaves the final number at rest for the last 0.24 s
    // of kSeconds.
    co_await Seconds(kSeconds * 0.8 / kTurns);
  }
  node().SetAngles({});
  Show(number);
}

}  // namespace game::happy_go
