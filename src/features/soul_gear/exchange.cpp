/*
 * Trades a material for a soul stone of a chosen set and position, and shows stones that were
 * gained or shared. The script entry opens the set panel, where a pick stores the set in the
 * ExchangeChoice on the same node and opens the position panel. That panel sends the position back
 * to the node by method name, and ExchangeChoice checks it, asks the player and sends the request.
 * The set panel stays open until YuHunShowPanel closes it.
 */
#include "data/items/cost.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/GC_Show_YuhunDetail_Lock.h"
#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "features/soul_gear/cells.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/YuHunExchangePosPanel.h"
#include "panels/YuHunExchangeTypePanel.h"
#include "panels/YuHunShareShowPanel.h"
#include "protocol/yuhun.h"
#include "shell/ask.h"
#include "shell/notices.h"
#include "shell/script_entries.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"

// A stone of a chosen set and position for some of one material: first the set, then the position.
namespace game::soul_gear {
namespace {

// Built anew from the constants at each call, so the checks and the displayed price use the same
// material and quantity.
Cost ExchangeCost() {
  const auto constants = StaticDataCenter::GetConstVO();
  return {EItemType::NormalItem, constants->secStoneAdvancedMaterialID,
          constants->secStoneAdvancedMaterialQuantity};
}
std::string PlaceName(const SecStoneTypeTemplateVO& set, int32_t position) {
  // Position 3 takes its name from the text YuHunPosDesc_3, placed straight after the set's name.
  return Join(TextOf(set.typeName), TextOf(Join("YuHunPosDesc_", position)));
}

const ScriptEntry kOpenExchange("ILRFunctionHelper", "OpenYuhunExchangePanel", [](const Args&) -> Value {
  // Checked before anything opens, so a player without enough material gets only the toast.
  if (ExchangeCost().Enough()) {
    Open(panels::YuHunExchangeTypePanel);
  } else {
    Toast("YuhunShopHighlyNotEnough");
  }
  return {};
});

// A set that can be chosen.
class YuHunSelectTypePanelTempsCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto set = Data<SecStoneTypeTemplateVO>();
    yuhunIcon->SetImage(set->icon);
    yuhunName->SetText(TextOf(set->typeName));
    yuhunEffect->SetText(TextOf(set->twoDescribe));
  }

 private:
  Field<UIImageCtrl> yuhunIcon{"yuhunIcon"};
  Field<UILabel> yuhunName{"yuhunName"};
  Field<UILabel> yuhunEffect{"yuhunEffect"};
};
const ComponentClass<YuHunSelectTypePanelTempsCtrl> kSetTileClass;

// Gets the position from the panel in which it is chosen.
class ExchangeChoice : public Component {
 public:
  // Called by name through Send, so the name in OnItemClick and the registration below must change
  // along with it. It runs as a routine because the question has to wait for an answer.
  void OnPosSelected(int32_t position) { StartRoutine(Exchange(position)); }

  // Written by the set panel before the position panel opens.
  int32_t type = 0;

 private:
  Routine Exchange(int32_t position) {
    // Copied before the wait: another pick could change the member while the question is open, and
    // the request must match the set that was asked about.
    const int32_t set_id = type;
    const auto set = SecStoneTypeTemplateVODataCenter::GetTemplateVO(set_id, true);
    // The position panel sends -1 while nothing is chosen, and this is where the player is told to
    // choose.
    if (position < 1) co_return Toast("YuhunShopNeedSelectPos");
    if (!set) co_return;
    // Checked again because the material may have been spent since the panels opened.
    if (!ExchangeCost().Enough()) co_return Toast("YuhunShopHighlyNotEnough");
    const auto asking = Ask(TextOf("YuhunShopHighly", PlaceName(*set, position)));
    const bool agreed = co_await asking;
    // A refusal leaves the position panel open for another choice.
    if (!agreed) co_return;
    YuhunCGMessage::CG_Draw_Yuhun(set_id, position, true);
    CloseLocalPanel(panels::YuHunExchangePosPanel);
  }
};
const ComponentClass<ExchangeChoice, &ExchangeChoice::OnPosSelected> kChoiceClass;

// The first step: which set.
class YuHunSelectTypePanel : public PanelOf<panels::YuHunExchangeTypePanel> {
 public:
  void OnOpen() override {
    grid->SetItemCallbackAction({this, &YuHunSelectTypePanel::OnItemClick});
    grid->SetInfoList(SetsOfStones(), item, {.bResetPos = true});
  }

 private:
  void OnItemClick(UISuperGridItemCtrl& cell) {
    const int32_t type = cell.Data<SecStoneTypeTemplateVO>()->ID;
    // The set must be stored before the position panel can answer, because the answer carries only
    // the position. The ExchangeChoice has to sit on this panel's node.
    node().GetComponent<ExchangeChoice>()->type = type;
    // The set is passed as well, but there it only decides what is displayed.
    Open(panels::YuHunExchangePosPanel, &node(), "OnPosSelected", type);
  }

  Field<UISuperGrid> grid{"grid"};
  Field<YuHunSelectTypePanelTempsCtrl> item{"item"};
};
const PanelClass<YuHunSelectTypePanel> kTypePanel(panels::YuHunExchangeTypePanel);
const PanelSample kTypeSample(panels::YuHunExchangeTypePanel, {.player = "veteran"});

// A position of a set. One that the set lacks is empty.
class YuHunPosCtrl : public Component, public PointerTarget {
 public:
  Callback<int32_t> onPick;
  Field<int> slot{"slot", 0};

  void SetInfo(int32_t type) {
    // All rows of the set at the star level from the constants. The first one with this slot's
    // position lends its icon.
    const auto rows =
        GetSecStoneConfigTmpl(type, StaticDataCenter::GetConstVO()->gemstoneShopInitialSelectStarLevel);
    const auto row = std::ranges::find(rows, int{slot}, [](const auto* one) { return one->position; });
    const auto icon = node().GetComponent<UIIconCtrl>();
    // Cleared first, so a position that the set lacks does not keep the icon of an earlier set.
    icon->SetNone();
    if (row != rows.end()) icon->SetInfo((*row)->id, EItemType::Yuhun);
    icon->SetStarSpriteWithJudge(0, 0);  // the stars are drawn by lot
    icon->SetQualityBG(0, false);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    // Leads to the panel's OnItemClick, which updates the mark on every position, this one
    // included.
    onPick(slot);
  }
  void SetSelect(int32_t selectedPos) { selectFlag->SetActive(selectedPos == slot); }

 private:
  Field<Node> selectFlag{"selectFlag"};
};
const ComponentClass<YuHunPosCtrl> kPositionClass;

// The second step: which position. The method of the receiver gets it, -1 for none.
class YuHunSelectPosPanel : public PanelOf<panels::YuHunExchangePosPanel> {
 public:
  void OnOpen(Ref<Node> receiver, std::string method, int32_t set) override {
    // Forgets the choice of an earlier opening, so each one starts with nothing chosen.
    selectedPos_ = -1;
    receiver_ = receiver;
    callback_ = method;
    selectedType_ = set;
    price->Show(ExchangeCost());
    for (YuHunPosCtrl* position : Positions()) {
      position->SetInfo(selectedType_);
      position->onPick = {this, &YuHunSelectPosPanel::OnItemClick};
    }
    UpdateData();
  }
  void OnBtnClick() {
    // Sends the position even when it is -1 and leaves the checking to the receiver. Without a
    // receiver, as in the sample, the button does nothing.
    if (receiver_) receiver_->Send(callback_, {selectedPos_});
  }

 private:
  std::vector<YuHunPosCtrl*> Positions() const {
    return node().GetComponentsInChildren<YuHunPosCtrl>(Inactive::Include);
  }
  void OnItemClick(int32_t position) {
    selectedPos_ = position;
    UpdateData();
  }
  // Runs on opening and after each pick. Before a pick no slot is marked, the name says that none
  // is chosen and desc1 is empty, while the set's bonuses already show since they don't depend on
  // the position.
  void UpdateData() {
    const bool chosen = selectedPos_ > 0;
    for (YuHunPosCtrl* position : Positions()) position->SetSelect(selectedPos_);
    if (const auto set = SecStoneTypeTemplateVODataCenter::GetTemplateVO(selectedType_, true)) {
      name->SetText(chosen ? PlaceName(*set, selectedPos_) : TextOf("YuHunPos_None"));
      desc2->SetText(BonusesOf(*set));
    }
    // For position 2 this is the text YuHunPos_2.
    part::ShowText(desc1, {chosen ? TextOf(Join("YuHunPos_", selectedPos_)) : ""});
  }

  Field<UILabel> name{"name"};
  Field<UILabel> desc1{"desc1"};
  Field<UILabel> desc2{"desc2"};
  Field<PriceCtrl> price{"price"};
  Ref<Node> receiver_;
  std::string callback_;
  int32_t selectedType_ = 0, selectedPos_ = -1;
};
const PanelClass<YuHunSelectPosPanel, &YuHunSelectPosPanel::OnBtnClick> kPositionPanel(
    panels::YuHunExchangePosPanel);
const PanelSample kPositionSample(panels::YuHunExchangePosPanel, {.player = "veteran", .args = [] {
                                                                    return Args{nullptr, "", 4};
                                                                  }});

// A stone that was just gained or that somebody has shared, under the heading that it is opened with.
class YuHunShowPanel : public PanelOf<panels::YuHunShareShowPanel> {
 public:
  void OnOpen(Shared<YuHunData> gear, std::string heading, bool isShared) override {
    // Happens even when there is no stone to show, since the check comes after it.
    CloseLocalPanel(panels::YuHunExchangeTypePanel);
    yuhunData_ = gear;
    if (!yuhunData_) return ClosePanel();
    title->SetText(heading);
    // Set before the watch begins, as ShowLock reads it.
    isShare_ = isShared;
    const auto* set = SetOf(*yuhunData_);
    yuhunName->SetText(set ? PlaceName(*set, yuhunData_->templateData->position) : "");
    desc->SetText(set ? BonusesOf(*set) : "");
    ShowAttributeLines(*attrs, *yuhunData_);
    Watch(EmDataType::GC_Show_YuhunDetail_Lock, &YuHunShowPanel::ShowLock);
  }
  // Only sends the request. The icon and the buttons change in ShowLock once the lock message
  // arrives.
  void OnLock() { YuHunDataCenter::SendMsgChangeCG_Lock_Yuhun(*yuhunData_); }

 private:
  void ShowLock() {
    // Takes the stored object, which carries the new lock state. A shared stone may not be among
    // the player's own, and then the one passed in stays.
    if (const auto stored = YuHunDataCenter::GetYuHunByKey(yuhunData_->Key())) yuhunData_ = stored;
    yuhunIcon->SetYuHunData(yuhunData_);
    // Of the two nodes exactly one shows for an own stone, and neither for a shared one.
    lockObj->SetActive(!isShare_ && yuhunData_->IsLocked());
    unLockObj->SetActive(!isShare_ && !yuhunData_->IsLocked());
  }

  Field<UILabel> title{"title"};
  Field<UILabel> desc{"desc"};
  Field<UILabel> yuhunName{"yuhunName"};
  Field<YuHunSlotCtrl> yuhunIcon{"yuhunIcon"};
  Field<Node> attrs{"attrs"};
  Field<Node> lockObj{"lockObj"};
  Field<Node> unLockObj{"unLockObj"};
  Shared<YuHunData> yuhunData_;
  bool isShare_ = false;
};
const PanelClass<YuHunShowPanel, &YuHunShowPanel::OnLock> kShowPanel(panels::YuHunShareShowPanel);
const PanelSample kShowSample(panels::YuHunShareShowPanel,
                              {.player = "veteran", .args = [] {
                                 // A stone that was just gained has no levels yet, so the sample
                                 // takes the first one of level 0.
                                 const auto fresh =
                                     Where(YuHunDataCenter::GetNormalYuhunDatas(),
                                           [](const auto& gear) { return gear->serverData->yuhunLv == 0; });
                                 return Args{FirstOf(fresh), TextOf("YuhunGainTitle")};
                               }});

}  // namespace
}  // namespace game::soul_gear
