#pragma once

#include <string>

#include "engine/pointer.h"
#include "engine/ui/panel.h"

namespace game {

// Components that layouts put on nodes, to follow the shape of the screen or to pass on what a finger does.

// What lies at `cur` on the line through (ratioA, posA) and (ratioB, posB).
float InterPosByRatio(float cur, float ratioA, float ratioB, float posA, float posB);

// Moves or widens a part of a layout made for 960 x 640 by the shape of the screen.
class UIFullScreenAdaption : public Component {
 public:
  enum class EmUIAdaptionType { pos, size, both };
  static constexpr float PERFECT_UI_WIDTH = 960;
  static constexpr float PERFECT_UI_HEIGHT = 640;

  Field<EmUIAdaptionType> adaptionType{"adaptionType", EmUIAdaptionType::pos};
  // Where the node stands, in percent of the width, and how wide it is.
  Field<float> percentPos4_3{"percentPos4_3", 0};
  Field<float> percentPos3_2{"percentPos3_2", 0};
  Field<float> percentPos16_9{"percentPos16_9", 0};
  Field<float> width4_3{"width4_3", 0};
  Field<float> width3_2{"width3_2", 0};
  Field<float> width16_9{"width16_9", 0};

  void DoAdaption();
  void OnWake() override;

 private:
  float adapted_to_ = 1.5f;  // the shape of 960 x 640, which needs no change
};
template <>
struct EnumNames<UIFullScreenAdaption::EmUIAdaptionType> {
  using Type = UIFullScreenAdaption::EmUIAdaptionType;
  static constexpr std::pair<std::string_view, Type> kAll[] = {
      {"pos", Type::pos}, {"size", Type::size}, {"both", Type::both}};
};

enum class EmSlideDirection { left, right, up, down };

// Notifies a node when a finger quickly swept left or right over a region of a panel.
class UISlideMessage : public Component {
 public:
  Field<Vec3> slideRegionPos{"slideRegionPos"};  // from the middle of the screen
  Field<float> slideRegionWidth{"slideRegionWidth", 0};
  Field<float> slideRegionHeight{"slideRegionHeight", 0};
  Field<Node> msgReceiver{"msgReceiver"};
  Field<std::string> msgHandle{"msgHandle"};
  Field<UIPanel> containPanel{"containPanel"};

  void OnWake() override;

 private:
  void OnDragStarted(Node& dragged);
  void OnDragEnded(Node& dragged);
  bool Concerns(const Node& dragged) const;

  Vec2 start_;
  double started_ = 0;
  bool sliding_ = false;
};

}  // namespace game
