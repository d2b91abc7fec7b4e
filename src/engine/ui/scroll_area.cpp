#include "engine/scene/box_collider.h"
#include "engine/scene/node.h"
#include "engine/ui/scroll_view.h"

namespace game {
namespace {

// Beside the scroll view of a box: fingers scroll it from its buttons, too, and content that has become
// shorter comes back into sight.
class UIScrollArea : public Component {
 public:
  void OnLateUpdate() override {
    if (!view_ || !content_ || !view_->Running()) return;
    if (std::exchange(tree_version_, node().TreeVersion()) != tree_version_) ForwardDrags();
    const Vec2 hidden = content_->Size() - view_->Panel().clipSize;
    if (hidden == hidden_ || view_->IsMoving()) return;
    hidden_ = hidden;
    if (view_->node().Position() != Vec3()) view_->RestrictWithinBounds(true);
  }

 private:
  void ForwardDrags() {
    for (BoxCollider* collider : node().GetComponentsInChildren<BoxCollider>()) {
      Node& touched = collider->node();
      if (!touched.GetComponent<UIDragScrollView>() && !touched.GetComponent<UISlider>()) {
        touched.AddComponent<UIDragScrollView>();
      }
    }
  }

  Field<UIScrollView> view_{"view"};
  Field<UIWidget> content_{"content"};
  Vec2 hidden_;
  uint32_t tree_version_ = 0;
};

// On what only scrolls: a tap between its buttons is one on what it lies on, such as a row to choose.
class UITapThrough : public Component, public PointerTarget {
 public:
  void OnClick() override {
    const auto beneath = node().Parent()->GetComponentInParent<BoxCollider>();
    if (beneath) PointerEvents::Notify(Ref<Node>(&beneath->node()), &PointerTarget::OnClick);
  }
};

const ComponentClass<UIScrollArea> kScrollAreaClass;
const ComponentClass<UITapThrough> kTapThroughClass;

}  // namespace
}  // namespace game
