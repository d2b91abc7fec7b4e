#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/widget.h"

namespace game {

// Shows a picture in the room that a list leaves below its lines, while there is enough of it. Its figures
// grow with the room, as far as they all stay in the frame, and trees and houses stand below its drape. A
// UISuperGrid beside it gives its cells what is too little for the picture.
class SpareRoom : public Component {
 public:
  void OnWake() override;
  void OnUpdate() override { Fit(); }

  static SpareRoom* Beside(const Node& list);
  float Height() const;
  bool IsEnough() const { return Height() >= least; }
  float TooLittle() const;  // the height, unless that is enough

  Field<Node> shown{"shown"};
  Field<Node> figures{"figures"};
  Field<Node> drape{"drape"};
  Field<float> least{"least", 170};

 private:
  struct Piece {
    Ref<UIWidget> picture;
    float scale = 1;  // in the layout
  };

  void Fit();
  float Zoom(Vec2 room) const;

  std::vector<Piece> scenery_;
  float drape_scale_ = 1;
};

}  // namespace game
