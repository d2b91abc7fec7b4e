/*
 * Lets the player tick one reward of a gift and asks the server to use the gift for it. OnOpen
 * fills the grid, and every tap goes through OnToggleValueChanged to Choose, which keeps chosen_,
 * the ticks, the counter and the button in step. OnClickSureBtn sends the choice, but the panel
 * stays open until OnUseCallBack receives a successful answer.
 */
#include "data/bag/bag_data_center.h"
#include "data/items/item_helpers.h"
#include "data_types/GiftpackageChooseCallBack.h"
#include "engine/scene/palette.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/GiftpackageChoosePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"

namespace game::reward {
namespace {

// One of the rewards, with its tick.
class GiftpackageChooseItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    awardCtrl->SetRewardData(Data<RewardData>(), {.isshowitemname = true});
    // The tick is read from the info and not from the cell, so a cell that is given another reward
    // shows that reward's state.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override {
    selectBox->SetSprite(selected ? "ui/box_on" : "ui/box_off");
  }

 private:
  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<UISprite> selectBox{"selectBox"};
};

// A gift of which the player takes one reward. Opened with [key in the bag, gift id].
class GiftpackageChoosePanel : public PanelOf<panels::GiftpackageChoosePanel> {
 public:
  void OnOpen(int64_t item, int32_t gift) override {
    constexpr size_t kFitWithoutScrolling = 3;
    // An id of 0 or less is not looked up at all. Without a row the panel closes before any of its
    // state changes.
    const auto row = gift > 0 ? giftTemplateVODataCenter::GetTemplateVO(gift, true) : nullptr;
    if (!row) return ClosePanel();
    itemKey_ = item;
    rewards_ = MUtils::MakeGiftTemplateVoToRewardDataList(gift);
    titleLab->SetText(TextOf(row->giftNameID));
    awardGridCtrl->SetInfoList(rewards_, awardTemp, {.bResetPos = true});
    awardGridCtrl->SetItemCallbackAction({this, &GiftpackageChoosePanel::OnToggleValueChanged});
    awardGridCtrl->scrollview()->disableDrag = rewards_->size() <= kFitWithoutScrolling;
    // Drops a choice left from an earlier opening. It comes after SetInfoList, because Choose
    // walks the grid's infos and cells.
    Choose(kNone);
    Listen(EmDataType::GiftpackageChooseCallBack, &GiftpackageChoosePanel::OnUseCallBack);
  }

  void OnClickSureBtn() {
    // This also guards the cast below, where -1 would become a huge index.
    if (chosen_ < 0) return Toast("lampTips76");
    // Without a key from the bag there is nothing to use, as in the sample when the player lacks
    // the item.
    if (itemKey_ <= 0) return;
    const RewardData& chosen = *rewards_->At(static_cast<size_t>(chosen_));
    BagInfoCGMessage::CG_UseItem_GiveItem(itemKey_, chosen.rewardId, chosen.rewardKind);
  }

 private:
  static constexpr int kNone = -1;

  void OnToggleValueChanged(UISuperGridItemCtrl& cell) {
    // A tap on the ticked reward takes the tick away: with 2 chosen, tapping 2 gives kNone and
    // tapping 0 gives 0.
    Choose(cell.nDataIndex == chosen_ ? kNone : cell.nDataIndex);
  }

  void Choose(int index) {
    chosen_ = index;
    // Every info is rewritten, so the old tick goes without being looked up. The cells are then
    // set too, to show the change at once.
    for (UISuperGridItemInfo& item : awardGridCtrl->itemInfoList())
      item.bSelectedState = item.mDataIndex == index;
    for (const auto& cell : awardGridCtrl->itemObjList()) cell->SetSelectedState(cell->nDataIndex == index);
    selectCountLab->SetText(TextOf("GiftpackageChoosePanel_selectLab", index < 0 ? 0 : 1, 1));
    selectCountLab->SetColor(index < 0 ? palette::kQuiet : palette::kGain);
    sure->SetIsEnabled(index >= 0);
  }

  void OnUseCallBack(const Shared<GC_UseItem_GiveItem_Msg>& answer) {
    constexpr int32_t kGiven = 1;
    // A null answer or another code leaves the panel open with the choice intact.
    if (answer && answer->code == kGiven) ClosePanel();
  }

  Field<UILabel> titleLab{"title"};
  Field<UISuperGrid> awardGridCtrl{"awardGridCtrl"};
  Field<GiftpackageChooseItem> awardTemp{"awardTemp"};
  Field<UILabel> selectCountLab{"selectCountLab"};
  Field<UIButton3> sure{"sure"};
  Shared<List<Shared<RewardData>>> rewards_;
  int64_t itemKey_ = 0;
  int chosen_ = kNone;
};

const ComponentClass<GiftpackageChooseItem> kGiftChoiceItem;
const PanelClass<GiftpackageChoosePanel, &GiftpackageChoosePanel::OnClickSureBtn> kGiftChoice(
    panels::GiftpackageChoosePanel);
const PanelSample kGiftChoiceSample(panels::GiftpackageChoosePanel,
                                    {.player = "veteran", .args = [] {
                                       constexpr int32_t kCastingCall = 405;
                                       const auto item = BagDataCenter::GetItemByID(kCastingCall);
                                       return Args{item ? item->Key() : int64_t{0}, kCastingCall};
                                     }});

}  // namespace
}  // namespace game::reward
