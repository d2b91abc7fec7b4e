#pragma once

#include "engine/scene/component.h"

namespace game {

// Shows a picture in the room that a list leaves below its lines, while there is enough of it. Its figures
// grow with the room. A UISuperGrid beside it gives its cells what is too little for the picture.
class SpareRoom : public Component {
 public:
  void OnWake() override { Fit(); }
  void OnUpdate() override { Fit(); }

  static SpareRoom* Beside(const Node& list);
  float Height() const;
  float TooLittle() const;  // the height, unless that is enough

  Field<Node> shown{"shown"};
  Field<Node> figures{"figures"};
  Field<float> least{"least", 170};
  float measured = 0;  // the height when the list was last laid out

 private:
  void Fit();
};

}  // namespace game
