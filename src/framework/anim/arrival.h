#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/tween.h"

namespace game {

// Plays the tweens beside it that run once, each time that its node is switched on, and plays them backwards
// before it goes. Where the player has switched animations off, it is there and gone at once.
//
//   Field<UIArrival> letter{"letter"};
//   letter->Show(is_unread);
//
// What may leave is shown by this class alone: switching on a node that is still leaving would not keep it.
class UIArrival : public Component {
 public:
  // What is switched off with it, if that is more than its own node: a dialog whose sheet it shrinks.
  Field<Node> hides{"hides"};
  // For the rows of a list, which are there at once, also for whoever comes after somebody that has left.
  Field<bool> onlyLeaves{"onlyLeaves", false};

  void Show(bool shown) { shown ? Come() : Leave(); }
  void Come();
  // From now on it takes no touches, and the back key passes it by. `then` follows once it is gone, and never
  // if it comes back before.
  void Leave(Callback<> then = {});
  bool IsLeaving() const { return leaving_; }
  bool IsShown() const { return Whole().IsActive() && !leaving_; }  // and stays

  void OnEnable() override;
  void OnDisable() override;

 private:
  Node& Whole() const { return hides ? *hides : node(); }
  float Apply() const;  // the length of all
  void Move();
  void TakeTouches(bool takes);
  void Go();

  std::vector<Ref<Component>> deaf_;
  Callback<> then_;
  float seconds_ = 0;
  bool leaving_ = false;
};

}  // namespace game
