/*
 * Works out how large a widget is, where its box lies in other spaces, and how its edges follow a
 * frame. UpdateAnchors looks for the frame, which is a widget, a panel with a region or a root,
 * and keeps it; FollowFrame then brings the frame's box into the space of the widget's parent and
 * derives size and position from it. Boxes go from space to space through WayTo and Around, which
 * BoundsOf also uses to enclose a whole subtree.
 */
#include "engine/ui/widget.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/text_direction.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/panel.h"
#include "engine/ui/root.h"

namespace game {
namespace {

const ComponentClass<UIWidget> kWidgetClass;

// The box of what edges can follow, in the space of its node.
Rect BoxOf(const Component& frame) {
  if (const auto* widget = dynamic_cast<const UIWidget*>(&frame)) return widget->Box();
  if (const auto* panel = dynamic_cast<const UIPanel*>(&frame)) return panel->FinalClipRegion();
  // The cast to a reference throws for any other kind, so a new kind of frame in FrameAt needs its
  // case here, too.
  return Rect::Around({}, dynamic_cast<const UIRoot&>(frame).Size());
}

// The order matters where a node has several of these: its widget comes first, and a panel without
// a region gives way to the root. Null if there is none.
Component* FrameAt(const Node& node) {
  if (const auto widget = node.GetComponent<UIWidget>()) return widget.Get();
  if (const auto panel = node.GetComponent<UIPanel>(); panel && panel->HasRegion()) return panel.Get();
  return node.GetComponent<UIRoot>().Get();
}

// Whether the row in which a thing stands begins at the right.
bool StandsInTurnedRow(const Node& node) {
  if (!ReadsFromRight()) return false;
  const auto row = node.Parent() ? node.Parent()->GetComponentInParent<UIBox>() : Ref<UIBox>();
  return row && row->Turned();
}

// Measures from the opposite side: a part of 0.25 with an offset of 10 becomes 0.75 with -10. The
// caller must also swap left and right.
Edge Mirrored(const Edge& edge) { return {1 - edge.part, -edge.offset, edge.used}; }

Matrix PoseOf(const Node& node) { return Matrix::Pose(node.Position(), node.Rotation(), node.Scale()); }

// The way from one node's space to another's. It leads over the nearest node above both and not over the
// world, which would round, and would lose itself while a panel around them is folded to nothing.
Matrix WayTo(const Node& space, const Node& from) {
  // Leads from the starting node up to the space of `at`, and grows by one pose with each step.
  Matrix up;
  for (const Node* at = &from; at; at = at->Parent()) {
    if (at == &space) return up;
    if (space.IsUnder(at)) {
      Matrix other;
      // Leads from the target up to the shared node, so its inverse comes down again. If the two
      // nodes are siblings at x = 30 and x = 10, the origin of the first lands at 20 in the
      // second.
      for (const Node* node = &space; node != at; node = node->Parent()) other = PoseOf(*node) * other;
      return other.Inverse() * up;
    }
    up = PoseOf(*at) * up;
  }
  // Reached only if the two have no node in common above them.
  return space.ToWorld().Inverse() * from.ToWorld();
}

// The upright box around a box that is brought into another space.
Rect Around(const Matrix& way, const Rect& box) {
  // Needs all four corners, because a turn can make any of them the lowest. A box of 2 by 1 at the
  // origin, turned left by 90 degrees, gives one of 1 by 2 that starts at (-1, 0).
  const Vec3 corners[] = {way.Point({box.x, box.y}), way.Point({box.Right(), box.y}),
                          way.Point({box.x, box.Top()}), way.Point({box.Right(), box.Top()})};
  Vec2 low = corners[0].Xy(), high = low;
  for (const Vec3& corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void AddBounds(const Node& node, const Matrix& way, Inactive inactive, std::optional<Rect>& bounds) {
  // Leaves out everything below the node as well, since the children are visited only further
  // down.
  if (inactive == Inactive::Skip && (!node.IsActive() || node.UiHidden() || node.Dying())) return;
  if (const auto widget = node.GetComponent<UIWidget>(); widget && widget->Enabled()) {
    if (!widget->Measured()) return;
    const Rect box = Around(way, widget->Box());
    bounds = bounds ? bounds->Including(box) : box;
  }
  for (const Node* child : node.Children()) {
    AddBounds(*child, way * PoseOf(*child), inactive, bounds);
  }
}

}  // namespace

void Stored<Edge>::Set(Edge& member, const Value& value) {
  // An empty value only switches the edge off and leaves its part and offset as they were. A list
  // sets both, and a plain number just the offset.
  member.used = !value.IsNone();
  if (value.Is<Shared<List<Value>>>()) {
    Vec2 both;
    Stored<Vec2>::Set(both, value);
    member.part = both.x;
    member.offset = both.y;
  } else if (member.used) {
    Stored<float>::Set(member.offset, value);
  }
}

Value Stored<Edge>::Get(const Edge& member) {
  return member.used ? Value(Vec2{member.part, member.offset}) : Value();
}

Vec2 UIWidget::Size() const {
  const Vec2 given = GivenSize();
  // Each axis is decided alone: 100 by 0 given and 80 by 20 natural make 100 by 20.
  if (given.x > 0 && given.y > 0) return given;
  const Vec2 natural = NaturalSize();
  return {given.x > 0 ? given.x : natural.x, given.y > 0 ? given.y : natural.y};
}

void UIWidget::SetSize(Vec2 size) {
  Change(width_, size.x, kLook);
  Change(height_, size.y, kLook);
}

Rect UIWidget::Box() const {
  const Vec2 size = Size();
  // Puts the pivot at the origin of the node: 100 by 40 with parts of 0.5 begins at (-50, -20).
  const Vec2 corner = -(PartOf(pivot_) * size);
  return {corner.x, corner.y, size.x, size.y};
}

Rect UIWidget::BoxIn(const Node& space) const { return Around(WayTo(space, node()), Box()); }

std::array<Vec3, 4> UIWidget::WorldCorners() const {
  const Rect box = Box();
  const Matrix& to = node().ToWorld();
  // Runs from the bottom left over the top left and top right to the bottom right.
  return {to.Point({box.x, box.y}), to.Point({box.x, box.Top()}), to.Point({box.Right(), box.Top()}),
          to.Point({box.Right(), box.y})};
}

bool UIWidget::IsVisible() const {
  if (!panel_ || final_alpha_ <= 0) return false;
  // Compares in the space of the panel, where its region is given. As the box is upright there, a
  // turned widget can count as visible when only an empty corner of its box overlaps.
  return !panel_->Clips() || BoxIn(panel_->node()).Overlaps(panel_->FinalClipRegion());
}

void UIWidget::SetSunk(Vec2 own, Vec2 below) {
  if (own == sunk_ && below == sunk_below_) return;
  sunk_ = own;
  sunk_below_ = below;
  Touch(kPlace);
}

void UIWidget::OnEnable() {
  node().TreeChanged();
  UpdateAnchors();
}

void UIWidget::OnDisable() {
  node().TreeChanged();
  // Without a panel and with no alpha, IsVisible answers no from here on.
  panel_ = nullptr;
  draw_call_ = nullptr;
  final_alpha_ = 0;
}

Ref<Component> UIWidget::FindFrame() const {
  // A chosen anchor is final: if its node has no frame, nothing above is tried instead.
  if (anchor) return FrameAt(*anchor);
  for (const Node* above = node().Parent(); above; above = above->Parent()) {
    if (Component* frame = FrameAt(*above)) return frame;
  }
  return {};
}

void UIWidget::UpdateAnchors() {
  if (!IsAnchored()) return;
  frame_ = FindFrame();
  FollowFrame();
}

void UIWidget::FollowFrame() {
  const Node* parent = node().Parent();
  if (!frame_ || !parent) return;
  const Rect own_box = BoxOf(*frame_);
  // The position that is set below counts in the parent's space, so the box must be there as well.
  // A frame on the parent itself already is.
  const Rect box = &frame_->node() == parent ? own_box : Around(WayTo(*parent, frame_->node()), own_box);
  const Vec2 scale = {std::abs(node().Scale().x),
                      std::abs(node().Scale().y)};  // a mirrored one fills as much
  const Vec3 place = node().Position();
  const Vec2 pivot = PartOf(pivot_);

  // One axis: the new length, or the old one, and the place of the node.
  const auto follow = [](const Edge& low, const Edge& high, float start, float length, float own, float part,
                         float& place) {
    // Take a frame from -50 with a length of 100. Edges at part 0 plus 10 and part 1 minus 10 lie
    // at -40 and 40, so the length is 80 and a pivot of 0.5 stands at 0. With the upper edge
    // alone, a length of 20 is kept and the pivot stands at 30.
    const float from = start + low.part * length + low.offset;
    const float to = start + high.part * length + high.offset;
    // Edges that have crossed give a length of zero, not a negative one.
    if (low.used && high.used) own = std::max(to - from, 0.0f);
    if (low.used) {
      place = from + own * part;
    } else if (high.used) {
      place = to - own * (1 - part);
    }
    return own;
  };
  const Vec2 old = Size();
  Vec3 moved = place;
  // What hangs from one side of another thing, such as a menu from its button, turns with that thing's row.
  const bool turned = anchor && left.used != right.used && StandsInTurnedRow(*anchor);
  // A left edge at part 1 plus 5, just right of the anchor, becomes a right edge at part 0 minus
  // 5, just left of it.
  const Edge from_left = turned ? Mirrored(right) : left, to_right = turned ? Mirrored(left) : right;
  const float width = follow(from_left, to_right, box.x, box.width, old.x * scale.x, pivot.x, moved.x);
  const float height = follow(bottom, top, box.y, box.height, old.y * scale.y, pivot.y, moved.y);
  // The lengths above are in the parent's units, so the scale is taken out again. Only two used
  // edges set a size; one alone just moves the node.
  if (left.used && right.used && scale.x != 0) Change(width_, width / scale.x, kLook);
  if (bottom.used && top.used && scale.y != 0) Change(height_, height / scale.y, kLook);
  // Shifts of up to 0.001 are left alone, so that rounding doesn't move the node again and again.
  if ((moved - place).SquaredLength() > 1e-6f) node().SetPosition(moved);
}

void MakeTouchable(Node& node) {
  // A collider that is already there stays as it is, so calling this repeatedly adds nothing.
  if (!node.GetComponent<BoxCollider>()) node.AddComponent<BoxCollider>();
}

std::optional<Rect> BoundsOf(const Node& content, const Node& space, Inactive inactive) {
  std::optional<Rect> bounds;
  // The way is worked out once for the top node, and each child adds its own pose to it. The
  // result stays empty if no widget counts.
  AddBounds(content, WayTo(space, content), inactive, bounds);
  return bounds;
}

}  // namespace game
