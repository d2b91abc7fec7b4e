#include "engine/scene/component_class.h"
#include "engine/scene/template.h"

namespace game {
namespace {

// Hills by day, unless the topic of the layout has a landscape of its own, which takes their place.
class Landscape : public Component {
 public:
  void OnWake() override;

  Field<Template> scenery{"scenery"};

 private:
  Field<Node> far_{"far"}, near_{"near"};
};

const ComponentClass<Landscape> kLandscapeClass;

}  // namespace

void Landscape::OnWake() {
  if (!scenery) return;
  scenery->Instantiate(&node()).SetSiblingIndex(far_->SiblingIndex());
  far_->SetActive(false);
  near_->SetActive(false);
}

}  // namespace game
