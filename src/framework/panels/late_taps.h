#pragma once

#include <map>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

struct PointerTouch;

// While the game waits for an answer or loads a screen, what tells so lies under this node and takes all
// taps. They are made up for soon after, one after the other, if what they meant still lies there. A second
// one on the same button, or soon after on the same spot, is impatience, and must not do the same thing
// twice.
class LateTaps : public Component {
 public:
  // What they are meant for.
  static std::vector<Ref<Node>> Targets();
  // A list shows elsewhere what it had in these cells, and the taps follow; or nowhere, and they are
  // forgotten.
  struct Move {
    Ref<Node> from, to;
  };
  static void Follow(const std::vector<Move>& moves);

  void OnWake() override;
  void OnLateUpdate() override;  // once lists show what the answer has changed

 private:
  struct Tap {
    int32_t finger;
    Vec2 place;
    Ref<Node> meant;
    double at;               // real time
    bool has_moved = false;  // with the cell in which it was
  };
  void Note(const PointerTouch& touch);
  bool Waits(const Ref<Node>& at) const { return at && at->IsUnder(&node()); }  // whoever taps that
  Ref<Node> MeantAt(Vec2 place) const;                                          // beneath it

  std::vector<Tap> taps_;
  std::map<int32_t, Ref<Node>> came_down_on_;  // what each finger has meant
  Ref<Node> last_meant_;                       // by the last tap
  bool makes_up_ = false;                      // the next tap is a late one that comes again
  bool holds_back_ = false;                    // them, while their finger is down once more
  double waited_at_ = 0;                       // real time; when the player last did
};

}  // namespace game
