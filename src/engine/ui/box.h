#pragma once

#include <utility>
#include <vector>

#include "engine/ui/widget.h"

namespace game {

// Layouts write one number for all sides, [vertical, horizontal], or [top, right, bottom, left].
struct Padding {
  float top = 0, right = 0, bottom = 0, left = 0;
};
template <>
inline constexpr bool kHeldByValue<Padding> = true;
template <>
struct Stored<Padding> {
  static void Set(Padding& member, const Value& value);
  static Value Get(const Padding& member);
  static void Copy(Padding& to, const Padding& from) { to = from; }
};

enum class BoxFlow { Row, Column, Grid };
template <>
struct EnumNames<BoxFlow> {
  static constexpr std::pair<std::string_view, BoxFlow> kAll[] = {
      {"row", BoxFlow::Row}, {"column", BoxFlow::Column}, {"grid", BoxFlow::Grid}};
};

// Arranges the widgets of its children within the widget beside it, and again whenever one of them changes,
// appears or hides. A length that the widget was not given follows the content. Where room is short, the
// longest labels give way first: they wrap, or shrink if they have one line.
//
// Where one reads from the right, rows begin there, and so do texts.
//
// Children that float or have an anchored edge are left alone. Empty labels and empty boxes take no room.
class UIBox : public Component {
 public:
  Field<BoxFlow> flow{"flow", BoxFlow::Column};
  Field<float> gap{"gap", 12};
  Field<Padding> padding{"padding"};
  Field<BoxAlign> align{"align", BoxAlign::Automatic};  // across; automatic: rows centre, the others stretch
  Field<BoxAlign> justify{"justify", BoxAlign::Start};  // along; stretch spreads the children apart
  Field<int> columns{"columns", 0};                     // of a grid; 0: as many as fit
  // From left to right in every language, as along a bar. What scrolls follows the box around it.
  Field<bool> keepsOrder{"keepsOrder", false};
  Field<float> minWidth{"minWidth", 0};
  Field<float> minHeight{"minHeight", 0};
  Field<float> maxWidth{"maxWidth", 0};  // 0: no limit
  Field<float> maxHeight{"maxHeight", 0};
  // Stands for all children. It lies in a scroll view, so it may be longer than the box.
  Field<UIWidget> scrolled{"scrolled"};

  bool Turned() const;  // rows begin at the right, and so does what scrolls sideways in the box
  // The height that the content needs at this width, whatever the widget was given.
  float HeightFor(float width);
  // Arranges now if anything changed; every frame does so. Returns whether it did.
  bool Refresh();
  // The height of what scrolls within a column. It is wanted, but the column works with less.
  void WantHeight(float height) {
    if (std::exchange(wanted_height_, height) != height) Invalidate();
  }
  // For code that has changed a field of the box, or `grow`, `zoom` or `alignSelf` of a child.
  void Invalidate() { ++version_; }

  void OnFieldSet() override { Invalidate(); }

 private:
  struct Span {
    float wanted = 0;
    float min = 0;
  };
  struct Item {
    Ref<UIWidget> widget;
    Ref<UIBox> box;
    bool is_text = false;
    Span width, height;
    Vec2 size;
  };

  void Collect();
  uint64_t Stamp();
  bool IsRow() const { return flow == BoxFlow::Row; }
  BoxAlign AlignOf(const Item& item) const;
  bool Stretches(const Item& item, float written) const;

  Span MeasureWidth();
  Span MeasureHeight(float width);
  Span WidthOf(Item& item);
  Span HeightOf(Item& item);
  void ShareWidth(float room);
  void Share(float room, Span Item::*span, float Vec2::*length);
  int ColumnsIn(float room) const;
  float SidePart(BoxAlign align) const;
  float Gaps() const;
  template <class F>
  void ForEachLine(float room, F&& call);

  void Arrange();
  void ArrangeLine(const Rect& room);
  void ArrangeGrid(const Rect& room);
  void Place(Item& item, Vec2 top_left);

  Ref<UIWidget> widget_;
  Ref<UIBox> owner_;  // the box that arranges this one
  std::vector<Item> items_;
  std::vector<Item*> shown_;  // those that take room
  float wanted_height_ = 0;
  uint64_t stamp_ = 0;
  uint32_t version_ = 1;
  uint32_t tree_version_ = 0;
  size_t child_count_ = 0;
};

// For code that needs sizes before the next frame: follows anchors and arranges boxes from the root down to a
// node, or in all of a subtree.
void ArrangeDownTo(Node& node);
void ArrangeTree(Node& root);

}  // namespace game
