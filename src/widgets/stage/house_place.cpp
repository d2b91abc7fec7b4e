#include <algorithm>
#include <optional>

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/widget.h"

namespace game {
namespace {

// Keeps the house behind a dialog's upper edge beside the ribbon, whose length follows the title: farther to
// the right or smaller, and not at all where too little of it would be left.
class HousePlace : public Component {
 public:
  void OnWake() override {
    house_ = node().GetComponent<UIWidget>();
    for (Node* above = node().Parent(); above && !ribbon_; above = above->Parent()) {
      const Ref<Node> ribbon = above->Find("titleRibbon");
      if (!ribbon) continue;
      card_ = above->GetComponent<UIWidget>();
      ribbon_ = ribbon->GetComponent<UIWidget>();
      closer_ = above->Find("closeButton");
    }
  }

  void OnLateUpdate() override {
    if (!ribbon_ || !card_ || (card_->Width() == card_width_ && ribbon_->Width() == ribbon_width_)) return;
    card_width_ = card_->Width();
    ribbon_width_ = ribbon_->Width();
    if (!first_) first_ = {house_->right, house_->Height()};
    Place(first_->right, first_->height);
    const Node& card = card_->node();
    const bool closes = closer_ && closer_->IsActive();
    const float from = ribbon_->BoxIn(card).Right() - kRim;
    const float to = closes ? closer_->GetComponent<UIWidget>()->BoxIn(card).x + kRim : card_->Box().Right();
    const Rect box = house_->BoxIn(card);
    const bool covered = box.x < from;
    const float scale = covered ? std::clamp((to - from) / box.width, 0.0f, 1.0f) : 1;
    Edge right = first_->right;
    if (covered) right.offset += from + box.width * scale - box.Right();
    Place(right, first_->height * scale);
    house_->SetAlpha(scale < kLeast ? 0 : 1);
  }

 private:
  static constexpr float kRim = 8;  // beside the house, within its picture
  static constexpr float kLeast = 0.7f;
  struct Placed {
    Edge right;
    float height = 0;
  };

  void Place(Edge right, float height) {
    house_->right = right;
    house_->SetHeight(height);
    house_->UpdateAnchors();
  }

  Ref<UIWidget> house_, card_, ribbon_;
  Ref<Node> closer_;
  std::optional<Placed> first_;  // in the layout
  float card_width_ = 0, ribbon_width_ = 0;
};
const ComponentClass<HousePlace> kHousePlaceClass;

}  // namespace
}  // namespace game
