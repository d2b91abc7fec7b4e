#pragma once

#include <vector>

#include "engine/base/signal.h"
#include "engine/ui/widget.h"

namespace game {

// Puts its children in order. Switched off, hidden and dying ones are skipped.
class UILayout : public Component {
 public:
  enum class Sorting { None, Alphabetic, Horizontal, Vertical };

  Field<Sorting> sorting{"sorting", Sorting::None};
  Field<bool> hideInactive{"hideInactive", true};  // off: they keep their places
  Signal<> onReposition;

  // Now, or once before the next frame.
  void Reposition();
  void RepositionLater();

  std::vector<Node*> GetChildList() const;
  int GetIndex(const Node& child) const;  // -1 without a place

  void OnEnable() override { RepositionLater(); }

  // For the system that draws.
  static void RunWaiting();
  static bool AnyWaiting();

 protected:
  virtual void Arrange(const std::vector<Node*>& children) = 0;

 private:
  bool waiting_ = false;
};
template <>
struct EnumNames<UILayout::Sorting> {
  static constexpr std::pair<std::string_view, UILayout::Sorting> kAll[] = {
      {"none", UILayout::Sorting::None},
      {"alphabetic", UILayout::Sorting::Alphabetic},
      {"horizontal", UILayout::Sorting::Horizontal},
      {"vertical", UILayout::Sorting::Vertical}};
};

// Cells of one size, from left to right and downwards, or downwards first.
class UIGrid : public UILayout {
 public:
  enum class Arrangement { Horizontal, Vertical };

  Field<Arrangement> arrangement{"arrangement", Arrangement::Horizontal};
  Field<float> cellWidth{"cellWidth", 200};
  Field<float> cellHeight{"cellHeight", 200};
  Field<int> maxPerLine{"maxPerLine", 0};  // 0: one line
  // The point of the whole grid that lies on its node.
  Field<Pivot> pivot{"pivot", Pivot::TopLeft};
  Field<bool> animateSmoothly{"animateSmoothly", false};  // after the first time

 protected:
  void Arrange(const std::vector<Node*>& children) override;

 private:
  bool arranged_ = false;
};
template <>
struct EnumNames<UIGrid::Arrangement> {
  static constexpr std::pair<std::string_view, UIGrid::Arrangement> kAll[] = {
      {"horizontal", UIGrid::Arrangement::Horizontal}, {"vertical", UIGrid::Arrangement::Vertical}};
};

// Rows and columns as large as what stands in them.
class UITable : public UILayout {
 public:
  Field<int> columns{"columns", 0};  // 0: one row
  Field<Vec2> padding{"padding"};    // on every side of every cell
  Field<Pivot> pivot{"pivot", Pivot::TopLeft};
  Field<Pivot> cellAlignment{"cellAlignment", Pivot::TopLeft};

 protected:
  void Arrange(const std::vector<Node*>& children) override;
};

}  // namespace game
