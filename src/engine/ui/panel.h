#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/draw_call.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/widget.h"

namespace game {

class BoxCollider;
class UIBox;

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
// something changed. A screen is a panel; so is every part of it that clips, scrolls or has a place of its
// own in the order.
//
// Screens lie on each other by depth; equal depths are normal, then the one that opened last is on top. The
// depth of a panel inside a screen counts from what is around it: 0 is just above, -1 behind.
class UIPanel : public Component {
 public:
  int Depth() const { return depth_; }
  void SetDepth(int depth) { depth_ = depth; }
  // On top of all screens of equal depth, as if it had just opened.
  void BringToFront();
  // Takes a place among the panels of another screen, wherever that one is: a backdrop whose depth is one
  // less lies directly beneath it. Null: a screen by itself again.
  void JoinScreen(Ref<UIPanel> screen) { joined_ = screen; }
  // Of a screen. Compared before all depths, also with effects and other things that the same camera sees.
  int SortingOrder() const { return sorting_order_; }
  void SetSortingOrder(int order) { sorting_order_ = order; }

  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }
  // Together with everything above it. Hidden is 0.
  float FinalAlpha() const { return final_alpha_; }
  // Off: touches go to what lies below, also those of the panels inside it.
  Field<bool> takesTouches{"takesTouches", true};

  // The region in the space of the node. Without a size there is none. The offset is what scrolling moves.
  Field<Clipping> clipping{"clipping", Clipping::Soft};
  Field<Vec2> clipCenter{"clipCenter"};
  Field<Vec2> clipSize{"clipSize"};
  Field<Vec2> clipSoftness{"clipSoftness"};
  Field<Vec2> clipOffset{"clipOffset"};
  // Its box is the region, whatever the screen makes of it.
  Field<UIWidget> clipFrame{"clipFrame"};
  void FitRegion();  // now, not with the next frame
  bool HasRegion() const { return clipping != Clipping::None && clipSize.x > 0 && clipSize.y > 0; }
  bool Clips() const { return clipping == Clipping::Soft && HasRegion(); }
  // With the offset; as large as the screen if there is no region.
  Rect FinalClipRegion() const;
  // Of the region: lower left, upper left, upper right, lower right.
  std::array<Vec3, 4> WorldCorners() const;
  // The shortest way that brings a box of the panel's space into the region.
  Vec2 ConstrainOffset(const Rect& box) const;

  // In drawing order; empty while the panel is hidden.
  std::span<const std::unique_ptr<DrawCall>> DrawCalls() const { return draw_calls_; }
  // Lowest first.
  std::vector<UIWidget*> Widgets();
  // The panel around this one, and the outermost one, which is the screen.
  Ref<UIPanel> Outer() const { return outer_; }
  UIPanel& Screen();

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class UISystem;

  // A node below the panel, in the order of the tree: parents stand before their children.
  struct Entry {
    Node* node = nullptr;
    uint32_t above = 0;
    UIWidget* widget = nullptr;
    BoxCollider* collider = nullptr;
    UIBox* box = nullptr;
    UIPanel* inner = nullptr;  // draws what is below this node
    int depth = 0;
    uint32_t group = 0;  // itself, or the first cell of the list that it is in
    uint32_t run = 0;    // how often the texture has changed in its cell
    Vec3 position, scale;
    Quat rotation;
    Matrix to_panel;
    float alpha = 0;
    bool moved = true;
    bool stale = false;       // moved since its widget was drawn
    bool write = true;        // its quads in the draw call are out of date
    uint32_t call = kNoCall;  // where its quads stand
    uint32_t first = 0;
    uint32_t room = 0;
  };
  static constexpr uint32_t kNoCall = ~0u;

  int DepthInScreen();
  void Collect();
  void CollectBelow(Node& node, uint32_t above);
  void Sort();
  void GroupCells();
  // Brings places, looks and alphas up to date. Widgets whose size changed are noted.
  void Follow(float outer_alpha, std::vector<Ref<UIWidget>>& resized);
  void FollowWidget(Entry& entry, std::vector<Ref<UIWidget>>& resized);
  void Draw();
  void Batch();
  void Write(Entry& entry);
  // Adds the nodes that take touches at a point of the panel's space, topmost first; or stops at the first.
  Node* HitAt(Vec3 point, std::vector<Node*>* all) const;

  Field<int> depth_{"depth", 0};
  Field<int> sorting_order_{"sortingOrder", 0};
  Field<float> alpha_{"alpha", 1};

  std::vector<Entry> entries_;
  std::vector<uint32_t> inner_;  // entries with an inner panel
  std::vector<uint32_t> order_;  // entries with a widget or a collider, lowest first
  std::vector<std::unique_ptr<DrawCall>> draw_calls_;
  Ref<UIPanel> outer_;
  Ref<UIPanel> joined_;
  uint64_t opened_ = 0;
  uint32_t place_ = 0;  // in the order of the tree, among all panels
  uint32_t tree_version_ = 0;
  float final_alpha_ = 0;
  bool is_root_ = false;
  bool sort_ = true;
  bool batch_ = true;
};

}  // namespace game
