#include <algorithm>
#include <vector>

#include "engine/scene/component_class.h"
#include "widgets/stage/model.h"

namespace game {
namespace {

// Keeps what stands on a stage between its frame and its drape: a figure whose base would be cut off stands
// higher, one whose weapon would be moves aside, and whoever or whatever is too large is smaller, until
// another takes its place.
class Headroom : public Component {
 public:
  void OnWake() override;
  void OnLateUpdate() override;

  Field<Node> figures{"figures"};
  Field<Node> drape{"drape"};
  Field<UIWidget> frame{"frame"};

 private:
  struct Figure {
    Ref<Node> node;
    Ref<UIModel> model;  // null for a house or a tree
    Ref<UIWidget> picture;
    Vec3 place, scale;  // in the layout
    Vec2 foot;
    float part = 1;
  };

  std::vector<Figure> figures_;
};

const ComponentClass<Headroom> kHeadroomClass;

// How far a figure reaches up from the foot of what it stands on.
float TopIn(const Node& stand, const UIModel& model) {
  float top = model.TopOverFoot();
  for (const Node* at = &model.node(); at != &stand; at = at->Parent()) {
    top = at->Position().y + at->Scale().y * top;
  }
  return top;
}

// How far it reaches to both sides of that.
struct Reach {
  float left, right;
};
Reach ReachIn(const Node& stand, const UIModel& model) {
  Reach reach = {model.LeftOfFoot(), model.RightOfFoot()};
  for (const Node* at = &model.node(); at != &stand; at = at->Parent()) {
    const float scale = std::abs(at->Scale().x);
    if (at->Scale().x < 0) std::swap(reach.left, reach.right);
    reach = {reach.left * scale - at->Position().x, reach.right * scale + at->Position().x};
  }
  return reach;
}

}  // namespace

void Headroom::OnWake() {
  for (Node* child : figures->Children()) {
    const auto model = child->GetComponentInChildren<UIModel>(Inactive::Include);
    const auto own = child->GetComponent<UIWidget>();
    if (!model && own && own->GetPivot() == Pivot::Bottom) {
      const Vec3 place = child->Position();
      figures_.push_back({child, nullptr, own, place, child->Scale(), place.Xy()});
      continue;
    }
    if (!model || (own && &model->node() != child)) continue;  // a ModelStage has room of its own
    const Vec3 place = child->Position();
    figures_.push_back({child, model, nullptr, place, child->Scale(), place.Xy()});
  }
}

void Headroom::OnLateUpdate() {
  constexpr float kDrape = 76;  // at its full size
  constexpr float kBase = 42;   // below the foot, with a strip of ground
  constexpr float kSmallest = 0.4f;
  if (figures_.empty()) return;
  const Rect room = frame->BoxIn(*figures);
  const float hangs = drape->IsActive() ? kDrape * drape->Scale().y / figures->Scale().y : 0;
  for (Figure& figure : figures_) {
    if (!figure.node || (figure.model ? !figure.model->IsLoaded() : !figure.picture)) continue;
    Vec2 foot = figure.place.Xy();
    if (figure.model) foot.y = std::max(foot.y, room.y + kBase * figure.scale.y);
    const float top = figure.model ? TopIn(*figure.node, *figure.model) : figure.picture->Height();
    const float height = top * figure.scale.y;
    float part = std::clamp((room.Top() - hangs - foot.y) / std::max(1.0f, height), kSmallest, 1.0f);
    if (figure.model && room.Contains(figure.place.Xy())) {
      Reach reach = ReachIn(*figure.node, *figure.model);
      if (figure.scale.x < 0) std::swap(reach.left, reach.right);
      const float scale = std::abs(figure.scale.x);
      part = std::clamp(room.width / ((reach.left + reach.right) * scale), kSmallest, part);
      foot.x = std::min(foot.x, room.Right() - reach.right * scale * part);
      foot.x = std::max(foot.x, room.x + reach.left * scale * part);
    }
    if (foot == figure.foot && part == figure.part) continue;
    figure.foot = foot;
    figure.part = part;
    figure.node->SetPosition({foot.x, foot.y, figure.place.z});
    figure.node->SetScale(figure.scale * part);
  }
}

}  // namespace game
