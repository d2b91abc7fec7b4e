#pragma once

#include <array>
#include <optional>

#include "engine/base/signal.h"
#include "engine/draw/draw_call.h"
#include "engine/draw/vertex.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

class UIPanel;

// The point of a widget that lies on its node.
enum class Pivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
template <>
struct EnumNames<Pivot> {
  static constexpr std::pair<std::string_view, Pivot> kAll[] = {
      {"topLeft", Pivot::TopLeft},        {"top", Pivot::Top},
      {"topRight", Pivot::TopRight},      {"left", Pivot::Left},
      {"center", Pivot::Center},          {"right", Pivot::Right},
      {"bottomLeft", Pivot::BottomLeft},  {"bottom", Pivot::Bottom},
      {"bottomRight", Pivot::BottomRight}};
};
// As parts of the width and the height, from the lower left corner.
constexpr Vec2 PartOf(Pivot pivot) {
  return {static_cast<float>(static_cast<int>(pivot) % 3) / 2,
          1 - static_cast<float>(static_cast<int>(pivot) / 3) / 2};
}

// An edge of a widget that keeps its distance to a place of another box. `part` is 0 at the left or lower end
// of that box and 1 at the other. Templates write the distance alone, "left": 16, which means the same edge
// of the other box, or both, "left": [0.5, 16].
struct Edge {
  float part = 0;
  float offset = 0;
  bool used = false;
  bool operator==(const Edge&) const = default;
};
template <>
inline constexpr bool kHeldByValue<Edge> = true;
template <>
struct Stored<Edge> {
  static void Set(Edge& member, const Value& value);
  static Value Get(const Edge& member);
  static void Copy(Edge& to, const Edge& from) { to = from; }
};

// Where a UIBox puts a child.
enum class BoxAlign { Automatic, Start, Center, End, Stretch };
template <>
struct EnumNames<BoxAlign> {
  static constexpr std::pair<std::string_view, BoxAlign> kAll[] = {{"automatic", BoxAlign::Automatic},
                                                                   {"start", BoxAlign::Start},
                                                                   {"center", BoxAlign::Center},
                                                                   {"end", BoxAlign::End},
                                                                   {"stretch", BoxAlign::Stretch}};
};

// A box of the interface: what everything visible is, and by itself an invisible one that groups, fades and
// places others. The nearest UIPanel above draws it. Later siblings and children lie on top unless `depth`
// says otherwise.
class UIWidget : public Component {
 public:
  int Depth() const { return depth_; }
  void SetDepth(int depth) { depth_ = depth; }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { Change(color_, color, kLook); }
  // Fades the widget and everything below it.
  float Alpha() const { return color_.a; }
  void SetAlpha(float alpha) { SetColor(color_.WithAlpha(alpha)); }
  // Together with everything above it, as it was last drawn. Hidden is 0.
  float FinalAlpha() const { return final_alpha_; }

  // Of the box. Never written or set to 0, a length follows the content.
  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, height_}); }
  void SetHeight(float height) { SetSize({width_, height}); }
  // As it was set: 0 where a length follows the content.
  Vec2 WrittenSize() const { return {width_, height_}; }
  // The same, unless a UIBox has decided.
  Vec2 GivenSize() const { return {placed_.x > 0 ? placed_.x : width_, placed_.y > 0 ? placed_.y : height_}; }
  // As large as its image or text.
  void MakePixelPerfect() { SetSize({0, 0}); }
  virtual Vec2 NaturalSize() const { return {}; }
  Signal<> onSizeChange;  // notified before the next frame

  Pivot GetPivot() const { return pivot_; }
  // Keeps the place of the node, so the box moves.
  void SetPivot(Pivot pivot) { Change(pivot_, pivot, kLook); }

  // In the space of its own node, and the upright box around it in that of another.
  Rect Box() const;
  Rect BoxIn(const Node& space) const;
  // Lower left, upper left, upper right, lower right.
  std::array<Vec3, 4> WorldCorners() const;

  // Edges that follow the box of `anchor`: without one, the nearest widget, clipped panel or root above. Two
  // opposite edges also set the size. Code that changes them calls UpdateAnchors(), or waits for the next
  // frame.
  Field<Node> anchor{"anchor"};
  Field<Edge> left{"left", {0}};
  Field<Edge> right{"right", {1}};
  Field<Edge> bottom{"bottom", {0}};
  Field<Edge> top{"top", {1}};
  void UpdateAnchors();

  // As the child of a UIBox.
  Field<float> grow{"grow", 0};  // its share of what the others leave, unless it has a length
  Field<float> zoom{"zoom", 1};  // a scale that the box makes room for
  Field<BoxAlign> alignSelf{"alignSelf", BoxAlign::Automatic};
  Field<bool> floats{"floats", false};  // keeps its own position; a layout's "pos" sets it

  // Like parts of sibling cells are drawn together, so that a list needs few draw calls.
  void SetListCell(bool cell) { list_cell_ = cell; }

  // Off: lists and layouts leave it out, with all below it, when they measure what they hold.
  void SetMeasured(bool measured) { measured_ = measured; }
  bool Measured() const { return measured_; }

  // Null before it was first drawn. Effects take their place in the drawing order from it.
  Ref<DrawCall> GetDrawCall() const { return draw_call_; }
  Ref<UIPanel> Panel() const { return panel_; }
  // In a panel that is drawn, inside its clip region and not transparent.
  bool IsVisible() const;

  // Moves the image alone, and those of the widgets below: a pressed button sinks. Touches, positions and
  // layouts don't notice.
  void SetSunk(Vec2 own, Vec2 below);

  // What the image consists of, without the widget's alpha. `to` leads from the node to the panel.
  virtual void Fill(Quads& /*quads*/, const Matrix& /*to*/) const {}
  virtual Ref<Texture> PictureTexture() const { return {}; }
  virtual Ref<Material> PictureMaterial() const { return {}; }

  void OnEnable() override;
  void OnDisable() override;
  void OnFieldSet() override { Touch(kLook); }

 protected:
  enum Changed { kLook = 1, kPlace = 2 };
  void Touch(int changed) {
    changed_ |= changed;
    ++look_version_;
  }
  // Grows with every change, so that what was worked out for a look is known to be old.
  uint32_t LookVersion() const { return look_version_; }
  template <class Member, class T>
  void Change(Member& field, const T& value, int changed) {
    if (field == value) return;
    field = value;
    Touch(changed);
  }

  // Whether the quads are out of date though nobody changed the widget.
  virtual bool Outdated() const { return false; }

 private:
  friend class UIBox;
  friend class UIPanel;

  void SetPlacedSize(Vec2 size) { Change(placed_, size, kLook); }
  bool IsAnchored() const { return left.used || right.used || bottom.used || top.used; }
  Ref<Component> FindFrame() const;
  void FollowFrame();

  Field<int> depth_{"depth", 0};
  Field<Color> color_{"color"};
  Field<float> width_{"width", 0};
  Field<float> height_{"height", 0};
  Field<Pivot> pivot_{"pivot", Pivot::Center};

  Ref<UIPanel> panel_;
  Ref<DrawCall> draw_call_;
  Ref<Component> frame_;  // what the edges keep their distance to
  Quads quads_;
  Matrix drawn_at_;
  Vec2 sunk_;
  Vec2 sunk_below_;
  Vec2 told_size_;
  Vec2 placed_;
  std::optional<Vec2> placed_at_;
  float final_alpha_ = 0;
  int changed_ = kLook | kPlace;
  uint32_t look_version_ = 1;
  bool measured_ = true;
  bool list_cell_ = false;
};

// Gives a node a touch area, if it has none: the box of its widget.
void MakeTouchable(Node& node);

// The box around all widgets at and below `content`, in the space of `space`. Null without any.
std::optional<Rect> BoundsOf(const Node& content, const Node& space, Inactive inactive = Inactive::Skip);

}  // namespace game
