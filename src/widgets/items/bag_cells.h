#pragma once

#include "data/bag/bag_entries.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/bag_item.h"
#include "widgets/texts/attribute_line.h"

namespace game {

// An item, a piece of equipment or its fragments, with what the whole stack sells for. The piece is
// `BagSellItem`.
class UIBagSellItemDetail : public UISuperGridItemCtrl {
 public:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> level{"level"};
  Field<UILabel> money{"money"};

  void SetInfo() override;
};

// Filters of which none needs to be on. The piece is `BagFilters`.
class UIBagBottomTabCtr : public Component {
 public:
  Field<std::vector<Ref<Node>>> bottomTabs{"bottomTabs"};  // the marks of those that are on
  Field<bool> AllCheckOff{"AllCheckOff", true};            // off: a second tap leaves the filter on
  // A method of a node that is called with the filter's place from 1 on, or 0 for none.
  Field<Node> handleObject{"handleObject"};
  Field<std::string> handleFunction{"handleFunction"};

  void ShowBottom(bool show);  // with no filter on
  void OnCellClicked(int32_t index);
  int32_t currentTab() const { return current_; }

 private:
  void Select(int32_t index);
  int32_t current_ = 0;
};

// A stack of equipment fragments with its first attribute, and a button to compose them. The piece is
// `FragmentDetail`.
class FragmentDetailTab : public Component {
 public:
  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> description{"description"};
  Field<AttributeLine> property{"property"};
  Field<UILabel> synthesisLabel{"synthesisLabel"};
  Field<UIButton3> button{"button"};

  void RefreshDetail(const Shared<FragmentDataInfo>& stack);
  void onSynthesisClick();

 private:
  Shared<FragmentDataInfo> stack_;
};

}  // namespace game
