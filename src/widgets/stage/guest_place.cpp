#include <algorithm>
#include <optional>

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "widgets/stage/model.h"

namespace game {
namespace {

// Where a dialog's guest stands, beside its card: as far away as what he holds needs.
class GuestPlace : public Component {
 public:
  void OnLateUpdate() override {
    if (!guest_ || !guest_->IsLoaded() || guest_->AssetName() == shown_) return;
    shown_ = guest_->AssetName();
    const auto place = node().GetComponent<UIWidget>();
    const Edge& edge = place->left;
    if (!first_) first_ = edge.offset;
    constexpr float kGap = 6;
    const float needed = guest_->RightOfFoot() * guest_->node().Scale().x + kGap;
    Move(*place, std::min(*first_, -needed));
  }

 private:
  static void Move(UIWidget& place, float left) {
    Edge from = place.left, to = place.right;
    to.offset += left - from.offset;
    from.offset = left;
    place.left = from;
    place.right = to;
    place.UpdateAnchors();
  }

  Field<UIModel> guest_{"guest"};
  std::optional<float> first_;  // in the layout
  std::string shown_;
};
const ComponentClass<GuestPlace> kGuestPlaceClass;

}  // namespace
}  // namespace game
