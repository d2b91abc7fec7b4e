#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/widget.h"

namespace game {

class UIModel;

// Keeps the figures of a stage between its frame and its drape: one whose base would be cut off stands
// higher, and one that is too tall is smaller, until another takes its place.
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
    Ref<UIModel> model;
    Vec3 place, scale;  // in the layout
    float foot = 0, part = 1;
  };

  std::vector<Figure> figures_;
};

}  // namespace game
