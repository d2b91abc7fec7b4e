#pragma once

#include "engine/ui/label.h"
#include "framework/panels/screen_part.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

enum class EItemType : int32_t;

// How much the player has of one currency or item. The piece is `MoneyTag`; it stays hidden until it has a
// kind, from its layout ("moneyType") or from InitMoney().
class UIMoneyCtrl : public ScreenPart {
 public:
  Field<EItemType> moneyType{"moneyType", EItemType{}};
  Field<int> itemID{"itemID", 0};
  Field<Node> moneyBg{"moneyBg"};  // null: its own node
  Field<UIImageCtrl> moneyIcon{"moneyIcon"};
  Field<UILabel> moneyNum{"moneyNum"};
  Field<Node> moneyAddButton{"moneyAddButton"};
  Field<Node> punishSign{"punishSign"};

  void InitMoney(EItemType type, int32_t itemId = 0);
  void Reset();
  int64_t GetMoneyNum(EItemType itemType) const;
  void ShowMoney();

  void OnAddBtnClicked();
  void OnShowMoneyTips();
  void OnShowPunishReason();

  void OnEnable() override { Follow(); }

 private:
  void Follow();
};

}  // namespace game
