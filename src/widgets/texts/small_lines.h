#pragma once

#include "engine/ui/event_list.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game {

struct AddAtt;
struct CommonItemInfoBundle;

// A bonus of soul gear. The piece is `BonusLine`.
class AddAttCtrl : public Component {
 public:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> attributeName{"attributeName"};
  Field<UILabel> attributeVal{"attributeVal"};
  Field<Color> defaultNameColor{"defaultNameColor"};
  Field<Color> defaultValColor{"defaultValColor"};
  Field<bool> isShowPlus{"isShowPlus", false};

  void SetArrCtrlShow(const Shared<AddAtt>& dataBean);  // null hides the line
  void SetLabelColor(Color color);
  void ResetLabelColor();
};

// What somebody has won at betting, from a list of Rolemammon. The piece is `BettingItem`.
class BettingItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<UILabel> labelTime{"labelTime"};
  Field<UILabel> labelReward{"labelReward"};

  void SetInfo() override;
};

// The piece is `ClubName`.
class ClubNameCtrl : public Component {
 public:
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> lvLabel{"lvLabel"};
  Field<UILabel> memberNumberLabel{"memberNumberLabel"};
  Field<Node> selftMark{"selftMark"};

  void SetData(std::string_view clubName, int32_t lv, int32_t memberNumber, bool showSelfMark);
};

// The note of an empty list, with the way to what it lacks. The piece is `EmptyGoTo`.
class UIEmptyGoToCtrl : public Component {
 public:
  Field<int> goToID{"goToID", 0};  // a row of EmptyGoToTemplateVO
  Field<UILabel> emptyTip{"emptyTip"};
  Field<UITextureCtrl> photoTexture{"photoTexture"};

  void SetData();
  void ClickGoToBtn();
  void OnEnable() override { SetData(); }
};

}  // namespace game
