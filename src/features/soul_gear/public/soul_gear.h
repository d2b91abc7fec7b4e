#pragma once

#include "data/soul_gear/soul_gear.h"
#include "engine/scene/component.h"
#include "framework/panels/screen_part.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"

// Soul gear: stones, which names call yuhun. A hero wears one at each of six positions, and two or four of
// the same set grant a bonus. The pages `SoulGearPage` and `ExperienceStonePage` need no code: any screen can
// give them a tab.
namespace game::soul_gear {

// A soul stone in a list, or in a hero's slot. The piece is `SoulStone`.
class YuHunSlotCtrl : public UISuperGridItemCtrl {
 public:
  Field<int> fixationPos{"fixationPos", -1};  // the only position that a hero's slot takes

  Field<bool> showsDetailOnHold{"showsDetailOnHold", false};

  void SetInfo() override;
  void SetSelectedState(bool selected) override { SetClickSelectEnable(selected); }
  void SetYuHunData(const Shared<YuHunData>& gear);  // null: empty
  const Shared<YuHunData>& GetClickYuHunData() const { return yuhunInfo_; }
  void SetClickSelectEnable(bool isShow) { yuHunClickSelectObj->SetActive(isShow); }
  void OnLongPress() override;
  void ResetYuHunSelect();  // marked while it is selected for sale or as a material

 private:
  UIIconCtrl& Icon() const { return *node().GetComponent<UIIconCtrl>(); }

  Field<UILabel> yuHunLvLab{"lblNumber"};
  Field<Node> lockSprite{"lockSprite"};
  Field<Node> yuHunSelectObj{"yuHunSelectObj"};
  Field<Node> yuHunClickSelectObj{"yuHunClickSelectObj"};
  Shared<YuHunData> yuhunInfo_;
};

// What a hero wears, and what it amounts to. The piece is `SoulGearGroup`.
class YuHunGroupCtrl : public ScreenPart {
 public:
  Callback<YuHunSlotCtrl&> onClickSlot;

  void ShowYuHunInfoByHeroKey(int64_t heroKey);
  void SetSlotSelect(int32_t position);  // 0: none

  void OnClickLastBtn() { ShowBottomContent(shown_summary_ + orderShowList.size() - 1); }
  void OnClickNextBtn() { ShowBottomContent(shown_summary_ + 1); }
  void OnClickRecommendBtn();
  void OnClickOnKeyTakeOff() { StartRoutine(TakeOffAll()); }
  void OnClickChangeBtn();
  void OnObtain();
  void OnClickHelpBtn();
  void OnEnable() override;

 private:
  Routine TakeOffAll();
  std::vector<YuHunSlotCtrl*> Slots() const;
  void LoadCurrentHeroYuHunInfos();
  void ShowBottomContent(size_t index);

  Field<std::vector<Ref<Node>>> orderShowList{"orderShowList"};
  int64_t hero_key_ = 0;
  int32_t selected_position_ = 0;
  size_t shown_summary_ = 0;
};

// A stone's card, with what the player can do with it for that hero. 0 is no hero; one that only informs
// can still be locked.
void ShowDetail(const Shared<YuHunData>& gear, int64_t heroKey, const Ref<Node>& at, bool informs = false);

}  // namespace game::soul_gear
