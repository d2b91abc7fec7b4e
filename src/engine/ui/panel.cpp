/*
 * Flattens the nodes below a panel into a list, keeps their transforms, alpha and quads current,
 * and packs the quads into draw calls. Follow walks the list parents first and marks what changed;
 * Draw then sorts, batches and writes only what the marks ask for. The flags sort_ and batch_
 * carry the larger changes from one step to the next. As order_ holds indices into entries_, it
 * has to be rebuilt after the tree is collected anew. Touches walk the same order backwards, so
 * the topmost area answers first.
 */
#include "engine/ui/panel.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <tuple>
#include <utility>

#include "engine/draw/screen.h"
#include "engine/draw/spares.h"
#include "engine/draw/texture.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/root.h"
#include "engine/ui/system.h"
#include "engine/ui/widget.h"

namespace game {
namespace {

const ComponentClass<UIPanel> kPanelClass;

constexpr float kInvisible = 0.001f;
constexpr Vec2 kFinger = {64, 56};  // the smallest area that is hit well

// Moves the pose along its own axes, so by is measured in the space below it and is turned and
// scaled with it.
Matrix Shift(Matrix to, Vec2 by) {
  if (by.x == 0 && by.y == 0) return to;
  const Vec3 moved = to.Point(Vec3(by));
  to.m[12] = moved.x;
  to.m[13] = moved.y;
  to.m[14] = moved.z;
  return to;
}

// Keeps the first ones, and the others for whichever panel needs them next.
void Shorten(std::vector<std::unique_ptr<DrawCall>>& calls, size_t count) {
  for (; calls.size() > count; calls.pop_back()) Spares::GiveBack(std::move(calls.back()));
}

}  // namespace

void UIPanel::BringToFront() {
  if (UISystem::Exists()) opened_ = ++UISystem::Current().last_opened_;
}

// Climbs to the outermost panel below the root panel, or follows joined_ where that is set. A
// panel without an outer one is its own screen.
UIPanel& UIPanel::Screen() {
  if (joined_) return joined_->Screen();
  return outer_ && !outer_->is_root_ ? outer_->Screen() : *this;
}

int UIPanel::DepthInScreen() {
  if (joined_) return depth_ - joined_->Screen().depth_;
  // Adds up the depths on the way: inside a screen, a panel of depth 2 within one of depth 3 gets
  // 0 + 3 + 2 = 5. The screen's own depth is left out. If Screen is another panel, outer_ is set,
  // so following it is sound.
  return &Screen() == this ? 0 : outer_->DepthInScreen() + depth_;
}

Rect UIPanel::FinalClipRegion() const {
  const Vec2 size = HasRegion() ? static_cast<const Vec2&>(clipSize) : MainScreen().Size();
  return Rect::Around(clipCenter + clipOffset, size);
}

std::array<Vec3, 4> UIPanel::WorldCorners() const {
  const Rect region = FinalClipRegion();
  const Matrix& to = node().ToWorld();
  return {to.Point({region.x, region.y}), to.Point({region.x, region.Top()}),
          to.Point({region.Right(), region.Top()}), to.Point({region.Right(), region.y})};
}

// Returns the movement that brings the box back, not its new place. In a region from 0 to 100, a
// box of length 40 at -10 gets +10. One of length 150 at 20 may lie between -50 and 0 and gets
// -20.
Vec2 UIPanel::ConstrainOffset(const Rect& box) const {
  const Rect region = FinalClipRegion();
  const Vec2 soft = clipping == Clipping::Soft ? static_cast<const Vec2&>(clipSoftness) : Vec2();
  // Where the lower edge may lie. A box larger than the region is only asked to leave no free end.
  const auto constrain = [](float low, float length, float region_low, float region_length) {
    const float other = region_low + region_length - length;
    // For a box longer than the region the two limits change places, and clamp needs them in
    // order.
    return std::clamp(low, std::min(region_low, other), std::max(region_low, other)) - low;
  };
  return {constrain(box.x, box.width, region.x + soft.x, region.width - 2 * soft.x),
          constrain(box.y, box.height, region.y + soft.y, region.height - 2 * soft.y)};
}

std::vector<UIWidget*> UIPanel::Widgets() {
  Collect();
  if (sort_) Sort();
  std::vector<UIWidget*> widgets;
  for (const uint32_t i : order_) {
    if (entries_[i].widget) widgets.push_back(entries_[i].widget);
  }
  return widgets;
}

void UIPanel::FitRegion() {
  if (!clipFrame) return;
  const Rect box = clipFrame->BoxIn(node());
  // FinalClipRegion adds clipOffset again, so it is taken off here; otherwise a scrolled region
  // would drift away from its frame.
  const Vec2 center = box.Centre() - clipOffset;
  constexpr float kLeast = 0.5f;  // a region without a size would cut nothing off
  const Vec2 size{std::max(box.width, kLeast), std::max(box.height, kLeast)};
  // The way there and back may round.
  if ((center - clipCenter).Length() + (size - clipSize).Length() < 0.01f) return;
  clipCenter = center;
  clipSize = size;
}

void UIPanel::OnEnable() {
  node().TreeChanged();
  FitRegion();
  // OnDisable empties the entries, so the remembered version must not let Collect skip its work.
  tree_version_ = 0;
  if (!UISystem::Exists()) return;
  BringToFront();
  UISystem::Current().panels_.push_back(this);
}

void UIPanel::OnDisable() {
  node().TreeChanged();
  if (UISystem::Exists()) {
    std::erase(UISystem::Current().panels_, this);
    std::erase(UISystem::Current().sorted_, this);
  }
  // Happens after the panel has left the system's lists. The entries and the order go together,
  // since one indexes the other.
  Shorten(draw_calls_, 0);
  entries_.clear();
  inner_.clear();
  order_.clear();
  final_alpha_ = 0;
}

void UIPanel::Collect() {
  if (tree_version_ == node().TreeVersion()) return;
  tree_version_ = node().TreeVersion();
  is_root_ = static_cast<bool>(node().GetComponent<UIRoot>());
  entries_.clear();
  inner_.clear();
  CollectBelow(node(), 0);
  // The indices are new, so the old order and the old places in the draw calls no longer apply.
  sort_ = batch_ = true;
}

// Stores a node before its children, so a subtree is one unbroken stretch: all entries behind
// index i belong to it as long as their above is at least i. Sort and GroupCells rely on this.
// Inactive and dying nodes drop out with everything below them.
void UIPanel::CollectBelow(Node& at, uint32_t above) {
  if (!at.IsActiveInScene() || at.Dying()) return;
  const auto here = static_cast<uint32_t>(entries_.size());
  Entry entry;
  entry.node = &at;
  entry.above = above;
  for (Component* component : at.Components()) {
    if (!component->Running() || component->Dying()) continue;
    if (auto* widget = dynamic_cast<UIWidget*>(component)) {
      entry.widget = widget;
    } else if (auto* collider = dynamic_cast<BoxCollider*>(component)) {
      entry.collider = collider;
    } else if (auto* box = dynamic_cast<UIBox*>(component)) {
      entry.box = box;
    } else if (auto* panel = dynamic_cast<UIPanel*>(component); panel && panel != this) {
      entry.inner = panel;
    }
  }
  if (entry.inner) {  // everything else on the node belongs to that panel
    entry.widget = nullptr;
    entry.collider = nullptr;
    entry.box = nullptr;
    entries_.push_back(entry);
    inner_.push_back(here);
    // Stops here, as the nodes further down belong to the inner panel's own list.
    return;
  }
  if (entry.widget) {
    entry.widget->panel_ = this;
    // Without a frame, Follow goes through UpdateAnchors and not FollowFrame.
    entry.widget->frame_ = nullptr;
  }
  entries_.push_back(entry);
  for (Node* child : at.Children()) CollectBelow(*child, here);
}

// By depth, then by place in the tree. A touch area without a widget lies as low as the lowest widget in it.
void UIPanel::Sort() {
  sort_ = false;
  order_.clear();
  for (uint32_t i = 0; i < entries_.size(); ++i) {
    Entry& entry = entries_[i];
    if (entry.widget) {
      entry.depth = entry.widget->Depth();
    } else if (entry.collider) {
      std::optional<int> lowest;
      // Walks the subtree only. If entry 2 has the children 3 and 4, and 5 hangs on entry 0, the
      // loop ends at 5.
      for (uint32_t k = i + 1; k < entries_.size() && entries_[k].above >= i; ++k) {
        if (const UIWidget* widget = entries_[k].widget)
          lowest = std::min(lowest.value_or(widget->Depth()), widget->Depth());
      }
      entry.depth = lowest.value_or(0);
    } else {
      continue;
    }
    order_.push_back(i);
  }
  // Has to come before the sort, which compares group and run.
  GroupCells();
  const auto place = [this](uint32_t i) {
    // Depth decides first. An ordinary entry is its own group, so tree order follows. The index at
    // the end makes each key unique, so the result doesn't depend on how std::sort treats equals.
    return std::tuple(entries_[i].depth, entries_[i].group, entries_[i].run, i);
  };
  std::sort(order_.begin(), order_.end(), [&](uint32_t a, uint32_t b) { return place(a) < place(b); });
}

// Lets all cells of a list be drawn together, one texture after the other, so that a long list takes no more
// draw calls than a cell. They lie side by side, so only the order within each of them matters.
void UIPanel::GroupCells() {
  uint32_t first = 0;  // cell of the current list
  for (uint32_t i = 0; i < entries_.size();) {
    if (i == 0 || !entries_[i].widget || !entries_[i].widget->list_cell_) {
      entries_[i].group = i;
      entries_[i++].run = 0;
      first = 0;
      continue;
    }
    // Cells with the same parent form one list. Entry 0 is never a cell, so 0 can stand for no
    // list yet.
    if (first == 0 || entries_[first].above != entries_[i].above) first = i;
    const uint32_t cell = i;
    Ref<Texture> texture;
    // Takes in the whole subtree of the cell and moves i past it, which is why the outer loop has
    // no step of its own.
    for (uint32_t run = 0; i < entries_.size() && (i == cell || entries_[i].above >= cell); ++i) {
      const Ref<Texture> own = entries_[i].widget ? entries_[i].widget->PictureTexture() : nullptr;
      // The run rises when the texture changes; entries without one stay in the current run. Take
      // cells at 5 and 7 with texture A, each with a child of texture B. They get runs 1, 2, 1, 2,
      // and at equal depth the order is 5, 7, 6, 8: two changes of texture fewer.
      if (own && std::exchange(texture, own) != own) ++run;
      entries_[i].group = first;
      entries_[i].run = run;
    }
  }
}

void UIPanel::Follow(float outer_alpha, std::vector<Ref<UIWidget>>& resized) {
  final_alpha_ = outer_alpha * alpha_;
  if (final_alpha_ < kInvisible) {
    final_alpha_ = 0;
    if (!draw_calls_.empty()) {
      // The widgets must let go of their calls first, because Shorten passes those on to other
      // panels.
      for (const Entry& entry : entries_) {
        if (entry.widget) entry.widget->draw_call_ = nullptr;
      }
      Shorten(draw_calls_, 0);
    }
    // Makes the panel build its draw calls again once it is visible.
    batch_ = true;
    return;
  }
  FitRegion();
  for (uint32_t i = 0; i < entries_.size(); ++i) {
    Entry& entry = entries_[i];
    const Node& at = *entry.node;
    if (entry.widget && entry.widget->IsAnchored()) {
      entry.widget->frame_ ? entry.widget->FollowFrame() : entry.widget->UpdateAnchors();
    }
    // A size that follows the content moves a box that is anchored by one edge.
    if (entry.box && entry.box->Refresh() && entry.widget) entry.widget->UpdateAnchors();
    float alpha = final_alpha_;
    // Entry 0 is the panel's own node. It starts from final_alpha_, and its pose isn't applied, as
    // all to_panel matrices are relative to it.
    if (i > 0) {
      const Entry& above = entries_[entry.above];
      alpha = at.UiHidden() ? 0 : above.alpha;
      // Compared to the bit, so that slow movement isn't lost.
      const auto same = [](const auto& a, const auto& b) { return std::memcmp(&a, &b, sizeof(a)) == 0; };
      // A move of the parent counts as a move of the child. Parents come first in the list, so
      // their matrix and alpha are already current here.
      entry.moved |= above.moved || !same(entry.position, at.Position()) || !same(entry.scale, at.Scale()) ||
                     !same(entry.rotation, at.Rotation());
      if (entry.moved) {
        entry.position = at.Position();
        entry.scale = at.Scale();
        entry.rotation = at.Rotation();
        const Vec2 sunk = above.widget ? above.widget->sunk_below_ : Vec2();
        entry.to_panel =
            Shift(above.to_panel, sunk) * Matrix::Pose(entry.position, entry.rotation, entry.scale);
      }
    }
    // The entry above already holds its widget's alpha, so fading multiplies down the tree: 0.5
    // within 0.5 gives 0.25.
    if (entry.widget) alpha *= entry.widget->Alpha();
    if (alpha < kInvisible) alpha = 0;
    if (alpha != entry.alpha) {
      // Invisible widgets have no place in a draw call, so only crossing zero needs a new batch.
      // Any other change of alpha just rewrites the vertices.
      batch_ |= (alpha == 0) != (entry.alpha == 0);
      entry.alpha = alpha;
      entry.write = true;
    }
    if (entry.widget) FollowWidget(entry, resized);
  }
  // Cleared after the walk, as children read the flag of their parent.
  for (Entry& entry : entries_) entry.moved = false;
}

void UIPanel::FollowWidget(Entry& entry, std::vector<Ref<UIWidget>>& resized) {
  UIWidget& widget = *entry.widget;
  widget.final_alpha_ = entry.alpha;
  sort_ |= widget.Depth() != entry.depth;
  // Set after this entry's own matrix was handled; it reaches the children, which come later in
  // the walk.
  if (widget.changed_ & UIWidget::kPlace) entry.moved = true;
  widget.changed_ &= ~UIWidget::kPlace;
  entry.stale |= entry.moved;
  // Leaves stale set, so a widget that moved while invisible is placed anew when it shows.
  if (entry.alpha == 0) return;
  bool fill = widget.changed_ || widget.Outdated();
  if (std::exchange(entry.stale, false)) {
    // After a change of the tree most widgets are where they were.
    const Matrix place = Shift(entry.to_panel, widget.sunk_);
    fill |= place != widget.drawn_at_;
    widget.drawn_at_ = place;
  }
  if (!fill) return;
  // Cleared before Fill, so that a change made during the filling counts for the next round.
  widget.changed_ = 0;
  // One list serves all widgets and keeps its memory between calls; quads_ takes a copy. It is
  // never destroyed, so the end of the program can't pull it away.
  static auto& drawn = *new Quads;
  drawn.clear();
  widget.Fill(drawn, widget.drawn_at_);
  Spares::MakeRoom(widget.quads_, drawn.size());
  widget.quads_.assign(drawn.begin(), drawn.end());
  entry.write = true;
  const Vec2 size = widget.Size();
  if (size != widget.told_size_) {
    widget.told_size_ = size;
    // Only collected for the caller. A handler that ran here could change the tree in the middle
    // of the walk.
    if (!widget.onSizeChange.Empty()) resized.push_back(&widget);
  }
  if (batch_) return;
  // What no longer fits into its old place, or looks at another texture, needs a new one.
  if (entry.call == kNoCall) {
    batch_ = !widget.quads_.empty();
  } else {
    const DrawCall& call = *draw_calls_[entry.call];
    // Fewer quads than before still fit, as Write pads the rest.
    batch_ = widget.quads_.size() > entry.room || call.texture != widget.PictureTexture() ||
             call.material != widget.PictureMaterial();
  }
}

void UIPanel::Draw() {
  if (final_alpha_ == 0) return;
  if (sort_) {
    Sort();
    batch_ = true;
  }
  if (batch_) Batch();
  for (Entry& entry : entries_) {
    // Batch sets this flag for each widget it places, so a new batch is written in full and
    // otherwise only changed entries are.
    if (!entry.write) continue;
    entry.write = false;
    if (entry.call != kNoCall) Write(entry);
  }
}

// Gives each widget a place in a draw call. Neighbours of one texture share a call.
void UIPanel::Batch() {
  batch_ = false;
  size_t calls = 0;
  size_t vertices = 0;
  // The size of a call is known only when the next one begins or the walk ends, so its vertices
  // are sized here.
  const auto close = [&] {
    if (calls == 0) return;
    Quads& quads = draw_calls_[calls - 1]->ChangeQuads();
    Spares::MakeRoom(quads, vertices);
    quads.resize(vertices);
  };
  for (const uint32_t i : order_) {
    Entry& entry = entries_[i];
    entry.call = kNoCall;
    if (!entry.widget) continue;
    UIWidget& widget = *entry.widget;
    widget.draw_call_ = nullptr;
    if (entry.alpha == 0 || widget.quads_.empty()) continue;
    const Ref<Texture> texture = widget.PictureTexture();
    const Ref<Material> material = widget.PictureMaterial();
    // Compares with the last call only, which keeps the order: textures A, B, A give three calls.
    if (calls == 0 || draw_calls_[calls - 1]->texture != texture ||
        draw_calls_[calls - 1]->material != material) {
      close();
      if (calls == draw_calls_.size()) draw_calls_.push_back(Spares::TakeCall(node()));
      DrawCall& call = *draw_calls_[calls++];
      call.name = node().Name();
      call.texture = texture;
      call.material = material;
      vertices = 0;
    }
    widget.draw_call_ = draw_calls_[calls - 1].get();
    entry.call = static_cast<uint32_t>(calls - 1);
    entry.first = static_cast<uint32_t>(vertices);
    // Widgets with 8 and 4 vertices get first 0 and 8, room 8 and 4, and the call ends up with 12.
    entry.room = static_cast<uint32_t>(widget.quads_.size());
    entry.write = true;
    vertices += widget.quads_.size();
  }
  close();
  Shorten(draw_calls_, calls);
}

// Needs quads_ to be no longer than room; FollowWidget keeps to that by asking for a batch when it
// grows. The fade goes into the copy only, so quads_ holds the full alpha and a fade needs no new
// Fill.
void UIPanel::Write(Entry& entry) {
  const UIWidget& widget = *entry.widget;
  Vertex* to = draw_calls_[entry.call]->ChangeQuads().data() + entry.first;
  for (const Vertex& vertex : widget.quads_) {
    *to = vertex;
    // The 0.5 rounds to the nearest: 255 at alpha 0.5 becomes 128.
    if (entry.alpha < 1)
      to->color.a = static_cast<uint8_t>(static_cast<float>(vertex.color.a) * entry.alpha + 0.5f);
    ++to;
  }
  // Quads without an area fill the rest of the place.
  std::fill_n(to, entry.room - widget.quads_.size(), Vertex());
}

// Expects the point in the panel's space. With a list it gathers every hit from top to bottom and
// returns null; without one it returns the topmost.
Node* UIPanel::HitAt(Vec3 point, std::vector<Node*>* all) const {
  for (auto i = order_.rbegin(); i != order_.rend(); ++i) {
    const Entry& entry = entries_[*i];
    const BoxCollider* collider = entry.collider;
    if (!collider || !collider->Running() || entry.alpha == 0 || entry.node->Dying()) continue;
    // Such a matrix has no inverse.
    if (entry.to_panel.Vector({1, 1, 0}) == Vec3()) continue;  // shrunk to nothing
    const Vec2 at = entry.to_panel.Inverse().Point(point).Xy();
    Rect area = Rect::Around(collider->center.Xy(), collider->size.Xy());
    // A collider without a size takes the widget's box, or the bounds of the node, and widens it
    // around its centre to the finger size: 40 by 80 becomes 64 by 80.
    if (collider->size.x == 0 && collider->size.y == 0) {
      const Rect box =
          entry.widget ? entry.widget->Box() : BoundsOf(*entry.node, *entry.node).value_or(Rect());
      area = Rect::Around(box.Centre(), {std::max(box.width, kFinger.x), std::max(box.height, kFinger.y)});
    }
    if (!area.Contains(at)) continue;
    if (!all) return entry.node;
    all->push_back(entry.node);
  }
  return nullptr;
}

}  // namespace game
