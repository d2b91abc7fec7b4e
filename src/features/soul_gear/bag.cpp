/*
 * Draws the pages that list a player's soul stones, and the panel that sets one of them beside the
 * stones a hero wears. Both pages build on StonePage, which watches the messages about stones and
 * answers them by calling the page's Fill, telling it whether the grid should go back to the top.
 * YuHunBagPage holds its filter in a position, a set and a sort order; a choice changes these and
 * marks a redraw. The hero's panel steers that page through Show and hears of the chosen position
 * through onPosition, which must be set first.
 */
#include "data/heroes/hero_queries.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/GC_Show_YuhunDetail_AddNew.h"
#include "data_types/GC_Show_YuhunDetail_Delete.h"
#include "data_types/GC_Show_YuhunDetail_Lock.h"
#include "data_types/GC_Show_YuhunDetail_PutOn.h"
#include "data_types/GC_Show_YuhunDetail_Strengthen.h"
#include "data_types/GC_Show_YuhunDetail_TakeOff.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "features/bag/public/bag_page.h"
#include "features/guide/public/guide_engine.h"
#include "features/guide/public/mount_point.h"
#include "features/soul_gear/cells.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/YuHunBagUIPanel.h"
#include "shell/script_entries.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/stage/stand_figure.h"

namespace game::soul_gear {
namespace {

// Tabs 0 to 5 stand for positions 1 to 6, and the index after them, 6, means by set.
constexpr int32_t kPositions = 6;

// A set, and how many stones of it lie in the bag.
class YuHunShowTypesItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto set = Data<SecStoneTypeTemplateVO>();
    iconImageCtrl->SetImage(set->icon);
    yuHunName->SetText(TextOf(set->typeName));
    des1->SetText(TextOf("Text_Named", TextOf("YuhunX2"), TextOf(set->twoDescribeType)));
    des2->SetText(TextOf("Text_Named", TextOf("YuhunX4"), TextOf(set->fourDescribeType)));
    // Worn stones are left out here just as in the list that a tap on the set opens, so that
    // number and list go by the same rule.
    haveNum->SetText(Join(
        YuHunDataCenter::GetAllYuHunByFilterConditions({.typeID = set->ID, .ignoreOnHeros = true}).size()));
  }

 private:
  Field<UIImageCtrl> iconImageCtrl{"iconImageCtrl"};
  Field<UILabel> yuHunName{"yuHunName"};
  Field<UILabel> des1{"des1"};
  Field<UILabel> des2{"des2"};
  Field<UILabel> haveNum{"haveNum"};
};
const ComponentClass<YuHunShowTypesItemCtrl> kSetItemClass;

// What the pages with stones share: they follow the stones while they are in sight. Those of the bag keep
// their place meanwhile, and warn once for each opening when there is little room left.
class StonePage : public bag::BagPage {
 public:
  void OnEnable() override {
    from_top_ = true;
    Watch(EmDataType::PLAYERINFO, &StonePage::Redraw);  // a VIP level brings room
    for (const DataType type :
         {EmDataType::GC_Show_YuhunDetail_PutOn, EmDataType::GC_Show_YuhunDetail_AddNew,
          EmDataType::GC_Show_YuhunDetail_TakeOff, EmDataType::GC_Show_YuhunDetail_Lock,
          EmDataType::GC_Show_YuhunDetail_Strengthen, EmDataType::GC_Show_YuhunDetail_Delete}) {
      Watch(type, &StonePage::Redraw);
      // Outside the bag a change to the stones sends the grid back to the top, except a lock,
      // after which the player stays in place. GoToTop only sets the flag for a later Redraw.
      if (!inBag && type != EmDataType::GC_Show_YuhunDetail_Lock) Listen(type, &StonePage::GoToTop);
    }
  }

 protected:
  virtual void Fill(GridUpdate how) = 0;
  // Marks the redraw instead of drawing, so callers can invoke it as soon as their filter fields
  // are set.
  void RedrawFromTop() {
    GoToTop();
    Redraws::Current().Mark({this, &StonePage::Redraw});
  }
  void ShowCount(int32_t count, int32_t room, int32_t warn_at, std::string_view warning) {
    part::ShowCount(yuHunCountLab, count, room);
    const auto panel = node().GetComponentInParent<UIPanelCtrlBase>();
    const uint64_t opening = panel ? panel->OpenOrder() : 0;
    // The exchange notes the opening at its first count, even if there is room enough, so only
    // that count can warn. With room for 200, 185 stones and warn_at 20, the 15 places left bring
    // the toast. Without a panel above, opening is 0, the same as the initial warned_in_, and
    // nothing is said. Pages outside the bag stop at inBag and never note an opening.
    if (inBag && std::exchange(warned_in_, opening) != opening && warn_at >= room - count) Toast(warning);
  }

  void ShowCard(const Shared<YuHunData>& gear, int64_t heroKey) {
    ShowDetail(gear, heroKey, detailPlace ? detailPlace : Ref(&node()));
  }

  Field<bool> inBag{"inBag", true};
  Field<Node> detailPlace{"detailPlace"};  // of a tapped stone's card; null: the middle of the page
  Field<UILabel> yuHunCountLab{"yuHunCountLab"};

 private:
  // Reading the flag also clears it, so one request for the top serves a single redraw and the
  // following ones keep the place.
  void Redraw() { Fill({.bResetPos = std::exchange(from_top_, false)}); }
  void GoToTop() { from_top_ = true; }

  bool from_top_ = true;
  uint64_t warned_in_ = 0;
};

// The stones that nobody wears, by position or by set.
class YuHunBagPage : public StonePage {
 public:
  Callback<int32_t> onPosition;  // 0: by set

  bool IsEmpty() const override { return YuHunDataCenter::GetYuHunCount() == 0; }
  void OnEnable() override {
    tabs->OnTabSelected = {this, &YuHunBagPage::OnTabSelected};
    yuHunGrid->SetItemCallbackAction({this, &YuHunBagPage::OnClickYuHunSlot});
    typesShowGrid->SetItemCallbackAction({this, &YuHunBagPage::OnShowTypeSelectType});
    sortingPanel->SetActive(false);
    StonePage::OnEnable();
    // Comes last because the choice of a tab reaches the page through OnTabSelected, which is
    // connected above.
    tabs->SelectTab(0);
  }
  // The key is kept for the cards opened by later taps. The index counts tabs from 0, so position
  // 4 is index 3.
  void Show(int64_t heroKey, int32_t index) {
    hero_key_ = heroKey;
    tabs->SelectTab(index);
  }

  // Acts like a tab past the last one: position and set both become 0, which makes Fill offer the
  // sets.
  void OnClickSelectType() { OnTabSelected(kPositions); }
  void OnClickSortBtn() { sortingPanel->SetActive(!sortingPanel->IsActive()); }
  void OnClickPosSortType(int32_t index) {
    // The buttons count on from the level order, index 0 being that order itself, so the enum's
    // values must follow one another as the buttons do.
    sort_ = YuhunSortType{static_cast<int32_t>(YuhunSortType::YuhunSortType_Level) + index};
    sortingPanel->SetActive(false);
    RedrawFromTop();
  }
  void OnClickExchangeBtn() { ILRContext::CallStaticFunc("ILRFunctionHelper", "OpenYuhunExchangePanel"); }

 private:
  void OnTabSelected(int tab) {
    position_ = tab < kPositions ? tab + 1 : 0;
    // A set chosen earlier must not narrow the stones of the new tab, and clearing it also leads
    // from a set's stones back to the choice of sets.
    set_ = 0;
    onPosition(position_);
    RedrawFromTop();
  }
  void OnShowTypeSelectType(UISuperGridItemCtrl& cell) {
    // position_ is 0 while the sets are on show, so a set other than 0 is enough to make Fill
    // switch to the stones.
    set_ = cell.Data<SecStoneTypeTemplateVO>()->ID;
    RedrawFromTop();
  }
  void OnClickYuHunSlot(UISuperGridItemCtrl& cell) {
    yuHunGrid->NotifySelect(cell.info->mDataIndex);
    ShowCard(cell.Data<YuHunData>(), hero_key_);
  }

  void Fill(GridUpdate how) override {
    // Position 0 alone does not decide the view: with a set chosen as well, the stones of that set
    // are listed across all positions.
    const bool chooses_set = position_ == 0 && set_ == 0;
    typesShow->SetActive(chooses_set);
    yuHunList->SetActive(!chooses_set);
    sortType_btnObj->SetActive(!chooses_set);
    sortType_btnText->SetText(GetSortTypeTitle(/*position=*/0, sort_));
    const auto set = SecStoneTypeTemplateVODataCenter::GetTemplateVO(set_, false);
    selectType_selectTypeObj->SetActive(bool(set));
    if (set) {
      selectType_selectTypeIcon->SetImage(set->icon);
      selectType_selectTypeName->SetText(TextOf(set->typeName));
    }
    const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
    // Stands before the early return, so the count is brought up to date in both views.
    ShowCount(YuHunDataCenter::GetYuHunCount(), YuHunDataCenter::GetYuHunBagSize(), constants.triggerTipsNum,
              "yuhunTips01");
    if (chooses_set) return typesShowGrid->SetInfoList(SetsOfStones(), typesShowTemp, how);
    const YuHunList stones =
        YuHunDataCenter::FilterAndSort({.position = position_, .typeID = set_, .ignoreOnHeros = true}, sort_);
    yuHunGrid->SetInfoList(stones, yuHunGridTemp, how);
    // An empty list offers no stone to tap, so a lesson on stones is ended here rather than left
    // waiting.
    if (stones.empty() && IsLessonOnStones()) guide::FinishCurrentGuideGroup();
    constexpr int32_t kFirstStone[] = {2020003};
    guide::BindUIObject(*yuHunGrid, kFirstStone);
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<Node> typesShow{"typesShow"};
  Field<UISuperGrid> typesShowGrid{"typesShowGrid"};
  Field<YuHunShowTypesItemCtrl> typesShowTemp{"typesShowTemp"};
  Field<Node> yuHunList{"yuHunList"};
  Field<UISuperGrid> yuHunGrid{"yuHunGrid"};
  Field<YuHunSlotCtrl> yuHunGridTemp{"yuHunGridTemp"};
  Field<Node> selectType_selectTypeObj{"selectType_selectTypeObj"};
  Field<UIImageCtrl> selectType_selectTypeIcon{"selectType_selectTypeIcon"};
  Field<UILabel> selectType_selectTypeName{"selectType_selectTypeName"};
  Field<Node> sortType_btnObj{"sortType_btnObj"};
  Field<UILabel> sortType_btnText{"sortType_btnText"};
  Field<Node> sortingPanel{"sortingPanel"};
  int64_t hero_key_ = 0;
  int32_t position_ = 1, set_ = 0;
  YuhunSortType sort_ = YuhunSortType::YuhunSortType_Level;
};
const ComponentClass<YuHunBagPage, &YuHunBagPage::OnClickSelectType, &YuHunBagPage::OnClickSortBtn,
                     &YuHunBagPage::OnClickPosSortType, &YuHunBagPage::OnClickExchangeBtn>
    kBagPageClass;

// The stones that only serve to strengthen others.
class YuHunExpPage : public StonePage {
 public:
  bool IsEmpty() const override { return YuHunDataCenter::GetExpYuHunCount() == 0; }
  void OnEnable() override {
    bagYuhunExpGrid->SetItemCallbackAction({this, &YuHunExpPage::OnBagYuhunClick});
    StonePage::OnEnable();
  }

 private:
  void OnBagYuhunClick(UISuperGridItemCtrl& cell) {
    bagYuhunExpGrid->NotifySelect(cell.info->mDataIndex);
    // No hero is involved on this page, so the key is 0, as it is in YuHunBagPage before Show is
    // called.
    ShowCard(cell.Data<YuHunData>(), 0);
  }
  void Fill(GridUpdate how) override {
    const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
    // The room here is a fixed number from the constants table, while YuHunBagPage asks the data
    // center for the size of its bag.
    ShowCount(YuHunDataCenter::GetExpYuHunCount(), constants.expBagMaximumNum, constants.triggerExpTipsNum,
              "secStoneInterface97");
    YuHunList stones = YuHunDataCenter::GetAllExpYuhun();
    // The highest star level comes first; stones of equal level keep the order in which the data
    // center gave them.
    std::ranges::stable_sort(stones, std::greater(),
                             [](const auto& stone) { return stone->templateData->starLv; });
    bagYuhunExpGrid->SetInfoList(stones, expGridTemp, how);
  }

  Field<UISuperGrid> bagYuhunExpGrid{"bagYuhunExpGrid"};
  Field<YuHunSlotCtrl> expGridTemp{"expGridTemp"};
};
const ComponentClass<YuHunExpPage> kExpPageClass;

// A hero's stones beside those of the bag. Opened with the hero, and the index of the position to fill.
class YuHunBagPanel : public PanelOf<panels::YuHunBagUIPanel> {
 public:
  void OnOpen(int64_t hero, Value place) override {
    hero_ = hero;
    const auto owner = HeroQueries::GetHeroDataByHeroKey(hero_);
    wearer->SetText(owner ? TextOf(owner->heroTmpl->nameType) : "");
    if (owner) StandHero(*figure, owner->heroTmpl->heroID);
    // If no place is passed, the index of the opening before is used again, or 0 the first time.
    selectIndex_ = place.Or(selectIndex_);
    yuHunGroupCtrl->onClickSlot = {this, &YuHunBagPanel::OnClickYuHunGroupSlot};
    yuHunGroupCtrl->ShowYuHunInfoByHeroKey(hero_);
    // Has to be connected before Show, whose choice of a tab reports the position that the slots
    // then mark.
    bagPage->onPosition = [this](int32_t position) { yuHunGroupCtrl->SetSlotSelect(position); };
    bagPage->Show(hero_, selectIndex_);
  }

 private:
  // An empty slot brings up no card, but still turns the page to the stones that fit it: the slot
  // with fixationPos 3 selects tab 2.
  void OnClickYuHunGroupSlot(YuHunSlotCtrl& slot) {
    if (slot.GetClickYuHunData()) ShowDetail(slot.GetClickYuHunData(), hero_, &bagPage->node());
    bagPage->Show(hero_, slot.fixationPos - 1);
  }

  Field<UILabel> wearer{"wearer"};
  Field<UIModel> figure{"owner"};
  Field<YuHunGroupCtrl> yuHunGroupCtrl{"yuHunGroupCtrl"};
  Field<YuHunBagPage> bagPage{"bagPage"};
  int64_t hero_ = 0;
  int32_t selectIndex_ = 0;
};
const PanelClass<YuHunBagPanel> kBagPanel(panels::YuHunBagUIPanel);
const PanelSample kBagSample(panels::YuHunBagUIPanel, {.player = "veteran", .args = [] {
                                                         // The second argument is the tab index, so the
                                                         // sample opens at the first position.
                                                         return Args{SampleWearer(), 0};
                                                       }});

}  // namespace
}  // namespace game::soul_gear
