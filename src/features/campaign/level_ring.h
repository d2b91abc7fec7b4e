#pragma once

#include <vector>

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game::campaign {

// Where an item of a ring stands. Angles are degrees from the front.
struct RingPlace {
  static RingPlace At(float angle);
  float side = 0, back = 0;  // -1 to 1; 0 in front to 1 behind
  float scale = 1;
};

// Items on a ring that is seen from the front. A drag turns it, and it comes to rest on the nearest item.
class UI3DGrid : public Component, public PointerTarget {
 public:
  Field<float> radius{"_radius", 300};
  Field<float> rotSpeed{"_rotSpeed", 0.2f};  // degrees for each unit of a drag

  // That many items, copies of the sample as far as they are new.
  const std::vector<Ref<Node>>& SetInfo(size_t count);
  void SelectItem(int index, bool anim);
  bool IsSelected(int index) const { return index == selected_; }
  void Scroll(float increase);
  void FitClosest();

  void OnDrag(Vec2 delta) override { Scroll(delta.x); }
  void OnDragEnd() override { FitClosest(); }

 private:
  float EachAngle() const { return items_.empty() ? 0 : 360.f / static_cast<float>(items_.size()); }
  void RepositionCircle(float startAngle);
  Routine TurnTo(float angle);

  Field<Node> sample{"sample"};
  std::vector<Ref<Node>> items_;
  float angle_ = 0;
  int selected_ = 0;
};

// A globe with a dot for each chapter, which turns to bring one of them to the front.
class UI3DBall : public Component {
 public:
  Field<float> radius{"radius", 40};
  void Focus(int32_t chapterID);

 private:
  struct Dot {
    Ref<Node> node;
    Vec2 place;  // longitude and latitude, 0 to 1
  };
  void InitDot();
  void Face(Vec2 place);

  Field<Node> dot{"dot"};  // the sample
  std::vector<Dot> dots_;
  Vec2 front_;
};

}  // namespace game::campaign
