#pragma once

#include <vector>

#include "engine/base/random.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "features/happy_go/public/dice.h"

namespace game::club_dice {

constexpr int32_t kSix = 6;

// What so many thrown dice show. The sixes lie at the end, beside those that were kept.
std::vector<int32_t> ThrownFaces(size_t thrown, size_t sixes, Random& chance);

// The dice on the table. They fly out of the cup one after the other, and all but the sixes fly back into it
// before they are thrown again.
class UIClubShakeCubeCollection : public Component {
 public:
  Field<std::vector<Ref<happy_go::DiceCtrl>>> dice{"dice"};
  Field<Vec3> cup{"cup", Vec3{0, 150, 0}};  // from the middle of the row

  // Throws the dice, of which so many show a six afterwards. The same chance shows the same on the others.
  void ShowShakeAwardResult(int32_t sixes, Random chance);
  void ChangeAwardResult();         // takes all but the sixes back into the cup
  void Clear();                     // takes them off the table
  void ForgetKept() { kept_ = 0; }  // the next throw is with all dice

  void OnUpdate() override;

 private:
  enum class Flight { None, Out, Back };
  void Fly(Node& die, bool out);

  Flight flight_ = Flight::None;
  size_t left_ = 0;  // dice that still have to start, the last of them first
  size_t kept_ = 0;  // sixes from earlier throws
  float timer_ = 0;  // since a die has started
};

}  // namespace game::club_dice
