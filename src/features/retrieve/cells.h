#pragma once

#include "engine/ui/toggle.h"
#include "features/retrieve/modes.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"

namespace game::retrieve {

// A place for a chosen thing. A tap takes it out.
class UIRetrieveItem : public Component {
 public:
  void SetBaseData(const Entry& item);
  void OnDeleteBtnClick() {
    if (item_) removed(item_);
  }
  Callback<const Entry&> removed;

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> add{"add"};
  Field<Node> deleteMark{"delete"};
  Field<UILabel> lv{"lv"};
  Entry item_;
};

// A piece of equipment or an ornament that may be chosen, from a list of ItemInfo.
class UIChooseEquipItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> enhanceLv{"enhanceLv"};
  Field<UILabel> refineLv{"refineLv"};
  Field<Node> equipFlag{"equipFlag"};
  Field<Node> tick{"tick"};
};

}  // namespace game::retrieve
