#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::bag {

// What an entry of the bag is, with the buttons that act on it. The piece is `BagItemDetail`.
class ItemDetailTab : public Component {
 public:
  void RefreshDetail(const Shared<Record>& entry);  // hides itself for what the bag does not know
  const Shared<Record>& Entry() const { return entry_; }

  void OnUseClick();
  void OnUseRefused();
  void OnSellClick();
  void OnSellRefused();
  void OnSkinTips();
  void OnHeroClick();
  void OnBlankScrapsClick();
  void OnSourcesClick();

 private:
  void ShowTimeLeft();
  void TimeOver();
  void UseItem(const Shared<ItemDataInfo>& item);

  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> nameLable{"nameLable"};
  Field<UILabel> description{"description"};
  Field<UICountDownTimer> timeRemainTimer{"timeRemain"};
  Field<UIButton3> useButton{"useButton"};
  Field<UILabel> useCaption{"useCaption"};
  Field<UIButton3> sellButton{"sellButton"};
  Field<Node> skinTipButton{"skinTipButton"};
  Field<Node> heroButton{"heroButton"};
  Field<Node> blankScrapsButton{"blankScrapsButton"};
  Field<Node> sourcesButton{"sourcesButton"};
  Shared<Record> entry_;
};

}  // namespace game::bag
