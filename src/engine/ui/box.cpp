/*
 * Lays out the children of a node as a row, a column or a grid. Stamp collects the items that take
 * room and tells whether anything has changed; then widths are measured, heights are measured from
 * the widths, and Arrange places the items. Each step reads what the one before left in the items,
 * so the order is fixed. The outermost box does this for the boxes nested in its flow, which don't
 * refresh themselves. The tree is walked from parents to children, because anchors and boxes need
 * the size above them first.
 */
#include "engine/ui/box.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/draw/text_direction.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/proportions.h"

namespace game {
namespace {

const ComponentClass<UIBox> kBoxClass;

constexpr float kMinTextWidth = 56;
constexpr float kMinScrollLength = 48;
// Rounding below this doesn't count as a lack of room, and no placed length is smaller.
constexpr float kSameLength = 0.01f;

// Whatever is neither Start nor End counts as the middle, Stretch included: an item that should
// stretch but keeps its own size is centered.
float PartAlong(BoxAlign align) { return align == BoxAlign::End ? 1 : align == BoxAlign::Start ? 0 : 0.5f; }

float Limited(float length, float min, float max) {
  // A `max` of 0 means no upper limit, and `min` wins over `max`: 50 within 80 and 60 becomes 80.
  return std::max(min, max > 0 ? std::min(length, max) : length);
}

// The largest level up to `high` at which the rising function `total` stays within `room`.
template <class F>
float LevelFor(float room, float high, F&& total) {
  // Halving 24 times narrows 8192 down to about 0.0005. The low end is returned because it is the
  // side that fits; if even the smallest level is too much, the result is 0.
  float low = 0;
  for (int step = 0; step < 24; ++step) {
    const float middle = (low + high) / 2;
    (total(middle) <= room ? low : high) = middle;
  }
  return low;
}

// In a row or column, frames and strips keep their proportions, too.
Vec2 PictureSize(const UIWidget& widget) {
  const Vec2 written = widget.WrittenSize(), natural = widget.NaturalSize();
  // The written size stands if it is complete or if there is no natural size to take proportions
  // from.
  const bool is_given = (written.x > 0 && written.y > 0) || natural.x <= 0 || natural.y <= 0;
  return is_given ? written : InProportion(natural, written);
}

void ArrangeNode(Node& node) {
  const auto widget = node.GetComponent<UIWidget>();
  // The box reads its size from the widget, so the anchors come first. A refresh may change that
  // size, so they are updated again. Refresh returns false without a widget, so the pointer needs
  // no second test.
  if (widget) widget->UpdateAnchors();
  if (const auto box = node.GetComponent<UIBox>(); box && box->Refresh()) widget->UpdateAnchors();
  if (const auto panel = node.GetComponent<UIPanel>(); panel && panel->clipFrame) {
    panel->clipFrame->UpdateAnchors();
    panel->FitRegion();
  }
}

}  // namespace

void Stored<Padding>::Set(Padding& member, const Value& value) {
  std::vector<float> sides(1);
  if (value.Is<Shared<List<Value>>>()) {
    Stored<std::vector<float>>::Set(sides, value);
  } else {
    Stored<float>::Set(sides[0], value);
  }
  const size_t count = sides.size();
  if (count != 1 && count != 2 && count != 4) throw GameError("a padding has 1, 2 or 4 numbers");
  // The remainder repeats short lists: 8 and 12 become 8, 12, 8, 12, and a single number fills all
  // four sides. An empty list has been refused above, before it could be a divisor.
  member = {sides[0], sides[1 % count], sides[2 % count], sides[3 % count]};
}

Value Stored<Padding>::Get(const Padding& member) {
  return Stored<std::vector<float>>::Get({member.top, member.right, member.bottom, member.left});
}

void UIBox::Collect() {
  // A child that is added while inactive leaves the tree's version as it is.
  if (tree_version_ == node().TreeVersion() && child_count_ == node().Children().size()) return;
  tree_version_ = node().TreeVersion();
  child_count_ = node().Children().size();
  widget_ = node().GetComponent<UIWidget>();
  // The pointers in shown_ lead into this vector and are stale from here on, until Stamp fills
  // shown_ again.
  items_.clear();
  const auto add = [this](const Node& child) {
    const auto widget = child.GetComponent<UIWidget>();
    if (!widget) return;
    Item& item = items_.emplace_back();
    item.widget = widget;
    item.box = child.GetComponent<UIBox>();
    item.is_text = widget.As<UILabel>() != nullptr;
  };
  items_.reserve(child_count_);
  shown_.reserve(child_count_);
  // A scrolling box has its scrolled content as the only item, whatever other children the node
  // has.
  if (scrolled) return add(scrolled->node());
  for (const Node* child : node().Children()) add(*child);
}

// Finds the items that take room. The result changes with anything that their arrangement depends on.
uint64_t UIBox::Stamp() {
  // Besides returning the stamp this fills shown_ and sets the owner of nested boxes, so it has to
  // run before anything is measured.
  Collect();
  uint64_t stamp = version_;
  constexpr uint64_t kHashPrime = 0x100000001B3;
  const auto mix = [&stamp](uint64_t more) { stamp = (stamp ^ more) * kHashPrime + (stamp >> 29); };
  if (widget_) mix(widget_->LookVersion());
  mix(Turned());
  shown_.clear();
  for (Item& item : items_) {
    if (!item.widget) continue;
    const UIWidget& widget = *item.widget;
    const bool in_flow = !widget.floats && !widget.IsAnchored();
    // A box in the flow is laid out by this one and its own Refresh does nothing. One that floats
    // or is anchored gets no owner and looks after itself. Hidden boxes in the flow keep their
    // owner, too.
    if (item.box) item.box->owner_ = in_flow ? this : nullptr;
    if (!in_flow || !widget.node().IsActive() || widget.node().UiHidden()) continue;
    mix(reinterpret_cast<uintptr_t>(&widget));
    // The nested stamp carries changes at any depth up to the outermost box. It also fills the
    // nested shown_, which the test for emptiness below reads.
    mix(item.box ? item.box->Stamp() : widget.LookVersion());
    const Vec2 natural = item.is_text ? Vec2() : widget.NaturalSize();
    mix(TruncTo<uint64_t>(natural.x * 4096 + natural.y));  // an atlas may arrive later
    const bool empty = item.is_text ? static_cast<const UILabel&>(widget).Text().empty()
                                    : item.box && item.box->shown_.empty() && item.box->wanted_height_ == 0 &&
                                          natural == Vec2();
    // An empty label or box takes no room and no gap either. With a grow factor or a written size
    // it stays, and so can serve as a spacer.
    if (!empty || widget.grow > 0 || widget.WrittenSize() != Vec2()) shown_.push_back(&item);
  }
  // With the order reversed here, ArrangeLine can go from left to right in both reading
  // directions. ArrangeGrid steps leftwards instead.
  if (IsRow() && Turned()) std::reverse(shown_.begin(), shown_.end());
  return stamp;
}

bool UIBox::Refresh() {
  // Stamp stands before the test of widget_ because it is what looks the widget up.
  if (owner_ || Stamp() == stamp_ || !widget_) return false;
  const Vec2 written = widget_->WrittenSize();
  // Needed even with a written width: MeasureHeight shares out the item widths that are measured
  // here.
  const float wanted = MeasureWidth().wanted;
  const float width = written.x > 0 ? written.x : wanted;
  // A written length is left alone by passing 0 for it.
  widget_->SetPlacedSize({written.x > 0 ? 0 : width, written.y > 0 ? 0 : MeasureHeight(width).wanted});
  Arrange();
  // Placing writes to the widgets that the stamp reads. With the stamp from before, the box could
  // take its own work for a change and arrange everything again.
  stamp_ = Stamp();
  return true;
}

float UIBox::HeightFor(float width) {
  // Only measures, for a width that the box may not have. The item sizes left behind do no harm,
  // since Arrange measures again.
  Stamp();
  MeasureWidth();
  return MeasureHeight(width).wanted;
}

BoxAlign UIBox::AlignOf(const Item& item) const {
  if (item.widget->alignSelf != BoxAlign::Automatic) return item.widget->alignSelf;
  if (align != BoxAlign::Automatic) return align;
  return IsRow() ? BoxAlign::Center : BoxAlign::Stretch;
}

// Images and what has a length of its own keep their size.
bool UIBox::Stretches(const Item& item, float written) const {
  return AlignOf(item) == BoxAlign::Stretch && written <= 0 &&
         (item.box || item.is_text || item.widget->NaturalSize() == Vec2());
}

bool UIBox::Turned() const {
  // The content of a scrolling box follows that box, so that both agree on the side where reading
  // begins.
  return owner_ && owner_->scrolled ? owner_->Turned() : ReadsFromRight() && !keepsOrder;
}

// From the left edge on.
float UIBox::SidePart(BoxAlign align) const { return Turned() ? 1 - PartAlong(align) : PartAlong(align); }

// Three items with a gap of 10 give 20. Without items the unsigned size less one would wrap
// around.
float UIBox::Gaps() const { return shown_.empty() ? 0 : gap * static_cast<float>(shown_.size() - 1); }

UIBox::Span UIBox::WidthOf(Item& item) {
  const UIWidget& widget = *item.widget;
  Span span;
  if (item.box) {
    // Runs even if a written width replaces the result below, because it measures the nested
    // items, whose widths MeasureHeight needs later.
    span = item.box->MeasureWidth();
  } else if (item.is_text) {
    span.wanted = static_cast<const UILabel&>(widget).SizeWithin(0).x;
    // A label may be squeezed down to 56, or to its full width if that is less: 200 gives 56, 40
    // stays 40.
    span.min = std::min(span.wanted, kMinTextWidth);
  } else {
    span.wanted = span.min = PictureSize(widget).x;
  }
  if (const float written = widget.WrittenSize().x; written > 0) span = {written, written};
  // Items are measured in their own units and handed to the box in its units, after zoom.
  return {span.wanted * widget.zoom, span.min * widget.zoom};
}

UIBox::Span UIBox::HeightOf(Item& item) {
  const UIWidget& widget = *item.widget;
  // ShareWidth must have set the size by now. It is in the units of this box: 100 at a zoom of 2
  // is 50 for the item itself.
  const float width = item.size.x / widget.zoom;
  Span span;
  if (const float written = widget.WrittenSize().y; written > 0) {
    span = {written, written};
  } else if (item.box) {
    span = item.box->MeasureHeight(width);
  } else if (item.is_text) {
    const auto& label = static_cast<const UILabel&>(widget);
    span = {label.SizeWithin(width).y, label.SizeWithin(0).y};
  } else {
    span.wanted = span.min = PictureSize(widget).y;
  }
  return {span.wanted * widget.zoom, span.min * widget.zoom};
}

UIBox::Span UIBox::MeasureWidth() {
  Span sum = {Gaps(), Gaps()}, widest;
  for (Item* item : shown_) {
    item->width = WidthOf(*item);
    sum = {sum.wanted + item->width.wanted, sum.min + item->width.min};
    widest = {std::max(widest.wanted, item->width.wanted), std::max(widest.min, item->width.min)};
  }
  Span span = IsRow() ? sum : widest;
  if (flow == BoxFlow::Grid && !shown_.empty()) {
    const auto line = static_cast<float>(columns > 0 ? columns : static_cast<int>(shown_.size()));
    // All columns are as wide as the widest item: three of 100 with a gap of 10 make 110 * 3 - 10
    // = 320. Without a fixed number of columns the box wants all items in one line, but gets by
    // with a single column.
    span.wanted = (widest.wanted + gap) * line - gap;
    if (columns > 0) span.min = (widest.min + gap) * line - gap;
  }
  if (scrolled && IsRow()) span.min = std::min(span.min, kMinScrollLength);
  const float sides = padding.left + padding.right;
  // The padding is added before the limits, so minWidth and maxWidth include it.
  return {Limited(span.wanted + sides, minWidth, maxWidth), Limited(span.min + sides, minWidth, maxWidth)};
}

// Lengths along the flow. Growing items share what the others leave; if that is too little, the longest of
// the others are cut down to one level.
void UIBox::Share(float room, Span Item::*span, float Vec2::*length) {
  // Sets all lengths for a trial and returns their sum with the gaps. `level` caps the items that
  // don't grow, `unit` is the length for a grow factor of 1, and neither goes below an item's
  // minimum. A written length turns growing off.
  const auto share = [&](float level, float unit) {
    float total = Gaps();
    for (Item* item : shown_) {
      const auto [wanted, min] = item->*span;
      const float grow = item->widget->WrittenSize().*length > 0 ? 0.0f : item->widget->grow;
      total += item->size.*length = std::max(min, grow > 0 ? unit * grow : std::min(wanted, level));
    }
    return total;
  };
  if (scrolled) {
    // Scrolled content fills the room at least, and is longer if it wants to be.
    for (Item* item : shown_) item->size.*length = std::max(room, (item->*span).wanted);
  } else if (share(INFINITY, 0) > room + kSameLength) {
    // Wanted lengths of 80, 30 and 20 in a room of 100 without gaps or minimums are cut at level
    // 50, to 50, 30 and 20. The outer call is needed because the last trial of the search may have
    // left lengths that don't fit. Where the minimums alone exceed the room, the items stick out.
    share(LevelFor(room, room, [&](float level) { return share(level, 0); }), 0);
  } else {
    constexpr float kMaxUnit = 8192;
    // In a room of 320 with two gaps of 10 and a fixed item of 90, 210 are left; grow factors of 1
    // and 2 then give a unit of 70, hence 70 and 140.
    share(INFINITY, LevelFor(room, kMaxUnit, [&](float unit) { return share(INFINITY, unit); }));
  }
}

int UIBox::ColumnsIn(float room) const {
  if (columns > 0) return columns;
  float widest = 1;
  for (const Item* item : shown_) widest = std::max(widest, item->width.wanted);
  // The last column needs no gap, so the room gets one more: (320 + 10) / (100 + 10) gives 3. The
  // small addition keeps a room that fits exactly from losing a column by rounding. `widest`
  // starts at 1 to keep the divisor above zero.
  return std::max(1, TruncTo<int>((room + gap + kSameLength) / (widest + gap)));
}

void UIBox::ShareWidth(float room) {
  if (IsRow()) return Share(room, &Item::width, &Vec2::x);
  // From here on the room is one column: 330 / 3 - 10 = 100.
  if (flow == BoxFlow::Grid) room = (room + gap) / static_cast<float>(ColumnsIn(room)) - gap;
  for (Item* item : shown_) {
    const bool fills = Stretches(*item, item->widget->WrittenSize().x);
    item->size.x = std::max(item->width.min, fills ? room : std::min(room, item->width.wanted));
    if (item->box && item->box->maxWidth > 0)
      item->size.x = std::min<float>(item->size.x, item->box->maxWidth);
  }
}

// Calls `call(items, height)` for each line of a grid.
template <class F>
void UIBox::ForEachLine(float room, F&& call) {
  // Never less than one, or the loop wouldn't advance. The last line may be shorter than the
  // others.
  const auto count = static_cast<size_t>(ColumnsIn(room));
  for (size_t first = 0; first < shown_.size(); first += count) {
    const auto line = std::span(shown_).subspan(first, std::min(count, shown_.size() - first));
    float height = 0;
    for (const Item* item : line) height = std::max(height, item->height.wanted);
    call(line, height);
  }
}

UIBox::Span UIBox::MeasureHeight(float width) {
  const float room = width - padding.left - padding.right;
  // Text wraps and nested boxes flow by their width, so all widths have to stand before the first
  // HeightOf.
  ShareWidth(room);
  Span sum = {Gaps(), Gaps()}, highest;
  for (Item* item : shown_) {
    item->height = HeightOf(*item);
    sum = {sum.wanted + item->height.wanted, sum.min + item->height.min};
    highest = {std::max(highest.wanted, item->height.wanted), std::max(highest.min, item->height.min)};
  }
  Span span = IsRow() ? highest : sum;
  if (flow == BoxFlow::Grid && !shown_.empty()) {
    // Each line adds a gap, and the start takes the surplus one back: lines of 40 and 60 with a
    // gap of 10 give -10 + 50 + 70 = 110.
    float total = -gap;
    ForEachLine(room, [&](std::span<Item*>, float height) { total += height + gap; });
    span = {total, total};
  }
  if (scrolled && !IsRow()) span.min = std::min(span.min, kMinScrollLength);
  span.wanted = std::max(span.wanted, wanted_height_);
  const float ends = padding.top + padding.bottom;
  return {Limited(span.wanted + ends, minHeight, maxHeight), Limited(span.min + ends, minHeight, maxHeight)};
}

void UIBox::Arrange() {
  const Rect box = widget_->Box();
  // Measures again, since the width that the box has got in the end may differ from the one it was
  // measured with.
  MeasureHeight(box.width);
  // The y axis points up, so the bottom padding shifts the origin. In a turned box the left and
  // right padding change sides.
  const Rect room = {box.x + (Turned() ? padding.right : padding.left), box.y + padding.bottom,
                     box.width - padding.left - padding.right, box.height - padding.top - padding.bottom};
  flow == BoxFlow::Grid ? ArrangeGrid(room) : ArrangeLine(room);
}

void UIBox::ArrangeLine(const Rect& room) {
  // A row has had its widths shared by MeasureHeight. The heights of a column can only be shared
  // now that the height of the box is known.
  if (!IsRow()) Share(room.height, &Item::height, &Vec2::y);
  float spare = (IsRow() ? room.width : room.height) - Gaps();
  for (Item* item : shown_) {
    if (IsRow()) {
      const bool fills = Stretches(*item, item->widget->WrittenSize().y);
      item->size.y =
          std::max(item->height.min, fills ? room.height : std::min(room.height, item->height.wanted));
    }
    spare -= IsRow() ? item->size.x : item->size.y;
  }
  const bool apart = justify == BoxAlign::Stretch && shown_.size() > 1 && spare > 0;
  // Three items of 80 in a room of 300 with a gap of 10 leave 40. Spread apart they get a step of
  // 30 and begin at 0, 110 and 220, so the last one ends at 300.
  const float step = gap + (apart ? spare / static_cast<float>(shown_.size() - 1) : 0);
  // What scrolls may be longer than the room, and begins in sight.
  const BoxAlign from = scrolled ? BoxAlign::Start : BoxAlign(justify);
  // `spare` is negative if the items don't fit; they then stick out at the start, at the end or on
  // both sides, depending on the alignment.
  float along = apart ? 0 : spare * (IsRow() ? SidePart(from) : PartAlong(from));
  for (Item* item : shown_) {
    const BoxAlign side = AlignOf(*item);
    const Vec2 across = (room.Size() - item->size) * (IsRow() ? PartAlong(side) : SidePart(side));
    Place(*item, IsRow() ? Vec2{room.x + along, room.Top() - across.y}
                         : Vec2{room.x + across.x, room.Top() - along});
    along += (IsRow() ? item->size.x : item->size.y) + step;
  }
}

void UIBox::ArrangeGrid(const Rect& room) {
  const float pitch = (room.width + gap) / static_cast<float>(ColumnsIn(room.width));
  float top = room.Top();
  ForEachLine(room.width, [&](std::span<Item*> line, float height) {
    const float length = pitch * static_cast<float>(line.size());
    // A short line moves as a whole. With a pitch of 110 in a room of 320, two centered items
    // begin at 55. Turned and aligned to the start, the first begins at 220 and the second at 110,
    // one pitch to the left.
    float left = room.x + (room.width + gap - length) * SidePart(justify) + (Turned() ? length - pitch : 0);
    for (Item* item : line) {
      item->size.y = Stretches(*item, item->widget->WrittenSize().y) ? height : item->height.wanted;
      const Vec2 spare = Vec2{pitch - gap, height} - item->size;
      // Within its cell an item follows its alignment sideways, but is centered in the height of
      // the line.
      Place(*item, {left + spare.x * SidePart(AlignOf(*item)), top - spare.y / 2});
      left += Turned() ? -pitch : pitch;
    }
    top -= height + gap;
  });
}

void UIBox::Place(Item& item, Vec2 top_left) {
  UIWidget& widget = *item.widget;
  const Vec2 size = item.size / widget.zoom;
  // As 0 stands for a length that isn't placed, an item without any length gets a tiny one.
  widget.SetPlacedSize({std::max(size.x, kSameLength), std::max(size.y, kSameLength)});
  if (item.is_text) {
    const BoxAlign side = IsRow() ? BoxAlign(justify) : AlignOf(item);
    const bool at_end = side == BoxAlign::End;
    // Start and End follow the reading direction: where it runs from the right, Start means right
    // and End means left.
    static_cast<UILabel&>(widget).SetPlacedAlign(side == BoxAlign::Center     ? LabelAlign::Center
                                                 : at_end != ReadsFromRight() ? LabelAlign::Right
                                                                              : LabelAlign::Left);
  }
  const Vec2 pivot = PartOf(widget.GetPivot());
  // Goes from the top left corner to the pivot, with y pointing up: a centered pivot in a size of
  // 100 by 40 lies 50 to the right and 20 down.
  const Vec2 place = top_left + Vec2{pivot.x, pivot.y - 1} * item.size;
  // Only a new place moves the node, so that an animation may have it meanwhile.
  if (widget.placed_at_ != place) {
    widget.placed_at_ = place;
    widget.node().SetPosition(Vec3(place, widget.node().Position().z));
    if (widget.zoom != 1) widget.node().SetScale(widget.zoom);
  }
  // Comes last because the nested box reads the size that its widget was given above.
  if (item.box) item.box->Arrange();
}

void ArrangeDownTo(Node& node) {
  // Goes up to the root first and arranges on the way back, so each node finds its parent settled.
  // Siblings and children are left out.
  if (node.Parent()) ArrangeDownTo(*node.Parent());
  ArrangeNode(node);
}

void ArrangeTree(Node& root) {
  if (!root.IsActive()) return;
  ArrangeNode(root);
  // Nested boxes in a flow were already placed by their owner. The visit still updates their
  // anchors and reaches what floats inside them.
  for (Node* child : root.Children()) ArrangeTree(*child);
}

}  // namespace game
