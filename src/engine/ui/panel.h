#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/draw_call.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

class BoxCollider;
class UIWidget;

enum class Clipping {
  None,
  Soft,  // nothing is drawn or touched outside of the region
  Keep,  // the region only keeps scrolled content in place
};
template <>
struct EnumNames<Clipping> {
  static constexpr std::pair<std::string_view, Clipping> kAll[] = {
      {"none", Clipping::None}, {"soft", Clipping::Soft}, {"keep", Clipping::Keep}};
};

// Draws the widgets below it, down to the next panels, in few draw calls that are made anew only where
// something changed. Screens are panels; so is every part that clips, scrolls or has a place of its own in
// the order.
//
// Panels lie on each other by depth; equal depths are normal, then the one that opened last is on top. A
// panel inside a screen has its place among the panels of that screen only.
class UIPanel : public Component {
 public:
  int Depth() const { return depth_; }
  void SetDepth(int depth) { depth_ = depth; }
  // Opens it anew: on top of all panels of equal depth.
  void BringToFront();
  // Takes the place of a panel inside the other's screen: a backdrop of depth - 1 lies directly beneath it,
  // wherever that screen is. None: by itself again.
  void JoinScreenOf(Ref<UIPanel> other) { joined_ = other; }
  // Compared before everything else, also with effects and scene objects that the same camera sees.
  int SortingOrder() const { return sorting_order_; }
  void SetSortingOrder(int order) { sorting_order_ = order; }

  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }
  float FinalAlpha() const { return final_alpha_; }
  // Off: touches go to what lies below, also those of the panels inside it.
  Field<bool> takesTouches{"takesTouches", true};

  // The region in the space of the node. Without a size nothing is clipped. The offset is what scrolling
  // moves.
  Field<Clipping> clipping{"clipping", Clipping::Soft};
  Field<Vec2> clipCenter{"clipCenter"};
  Field<Vec2> clipSize{"clipSize"};
  Field<Vec2> clipSoftness{"clipSoftness"};
  Field<Vec2> clipOffset{"clipOffset"};
  bool HasRegion() const { return clipping != Clipping::None && clipSize.x > 0 && clipSize.y > 0; }
  bool Clips() const { return clipping == Clipping::Soft && HasRegion(); }
  // With the offset; the whole screen if the panel has none.
  Rect FinalClipRegion() const;
  // Of the region: lower left, upper left, upper right, lower right.
  std::array<Vec3, 4> WorldCorners() const;
  // The shortest way that brings `box` into the region.
  Vec2 ConstrainOffset(const Rect& box) const;
  bool IsVisible(Vec3 world_point) const;

  // In drawing order.
  std::span<const std::unique_ptr<DrawCall>> DrawCalls() const { return draw_calls_; }
  std::vector<UIWidget*> Widgets();
  Ref<UIPanel> Outer() const { return outer_; }

  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  friend class UISystem;

  // A node below the panel, in the order of the tree: parents stand before their children.
  struct Entry {
    Node* node;
    uint32_t above;
    UIWidget* widget;
    BoxCollider* collider;
    UIPanel* inner;  // a panel that starts here and draws what is below it
    int depth;
    Vec3 position, scale;
    Quat rotation;
    Matrix to_panel;
    float alpha;
    bool moved;
  };

  void Collect();
  void Follow();
  void Sort();
  void Batch();
  void Write(const Entry& entry, Vertex* to) const;
  Ref<Node> HitAt(Vec3 point, std::vector<Node*>* all) const;

  Field<int> depth_{"depth", 0};
  Field<int> sorting_order_{"sortingOrder", 0};
  Field<float> alpha_{"alpha", 1};

  std::vector<Entry> entries_;
  std::vector<uint32_t> order_;  // entries with a widget or a collider, lowest first
  std::vector<std::unique_ptr<DrawCall>> draw_calls_;
  Ref<UIPanel> outer_;
  Ref<UIPanel> joined_;
  uint64_t opened_ = 0;
  uint32_t tree_version_ = 0;
  float outer_alpha_ = 1;
  float final_alpha_ = 0;
  bool sort_ = true;
  bool batch_ = true;
};

}  // namespace game
