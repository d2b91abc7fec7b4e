/*
 * Drives the sale of soul stones: one panel lists and picks them, and a second asks before the
 * sale. Taps on the filter buttons change filter_, and OnClickSureSelect turns it into the shown
 * list and a fresh selection in YuHunDataCenter, which holds what is picked. OnClickSell hands the
 * keys and their value to the asking panel, which sends the request. The sell panel renews its
 * list when the delete message arrives, not when the player agrees. The attribute frame edits
 * records of its own, and filter_ learns of them only on confirmation.
 */
#include "data/open_panels.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/GC_Show_YuhunDetail_Delete.h"
#include "data_types/GC_Show_YuhunDetail_Lock.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/ui/toggle.h"
#include "features/soul_gear/cells.h"
#include "features/soul_gear/public/set_picker.h"
#include "features/soul_gear/sale_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/YuHunDetailPanel.h"
#include "panels/YuHunSellPanel.h"
#include "panels/YuHunSellTipsPanel.h"
#include "protocol/yuhun.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"

namespace game::soul_gear {
namespace {

int32_t MaxForSale() { return StaticDataCenter::GetConstVO()->secStoneSaleNum; }
std::string AttributeName(int32_t id) { return TextOf(Join("propertyName", id)); }

// An attribute that stones must have, or must not have. A second tap takes the mark back.
struct AttributeChoice : Record {
  // Open means that the attribute is neither asked for nor ruled out.
  enum State { Open, Wanted, Unwanted };
  int32_t id = 0;
  State state = Open;
  // True for assistant attributes. For main ones it stays false, which hides the button for the
  // unwanted mark.
  bool can_be_unwanted = false;
};
// Its line, with a button for each mark.
class YuhunFilterAttrItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto choice = Data<AttributeChoice>();
    textLab->SetText(AttributeName(choice->id));
    needMark->SetActive(choice->state == AttributeChoice::Wanted);
    notNeedMark->SetActive(choice->state == AttributeChoice::Unwanted);
    notNeed->SetActive(choice->can_be_unwanted);
  }
  void OnClickNeed() { Toggle(AttributeChoice::Wanted); }
  void OnClickNotNeed() { Toggle(AttributeChoice::Unwanted); }

 private:
  // Changes the record that the panel also holds in choices_, so OnClickSureAttr finds the marks
  // there. With Wanted set, a tap on the other button goes straight to Unwanted, so one attribute
  // cannot carry both marks.
  void Toggle(AttributeChoice::State state) {
    const auto choice = Data<AttributeChoice>();
    choice->state = choice->state == state ? AttributeChoice::Open : state;
    SetInfo();
  }

  Field<UILabel> textLab{"textLab"};
  Field<Node> needMark{"needMark"};
  Field<Node> notNeed{"notNeed"};
  Field<Node> notNeedMark{"notNeedMark"};
};
const ComponentClass<YuhunFilterAttrItem, &YuhunFilterAttrItem::OnClickNeed,
                     &YuhunFilterAttrItem::OnClickNotNeed>
    kAttributeClass;

// Stones for coins: picked one by one, or all that pass a filter. What is picked is the common selection.
class YuHunSellPanel : public PanelOf<panels::YuHunSellPanel> {
 public:
  void OnOpen() override {
    YuHunDataCenter::ClearSelection();
    yuHunGrid->SetItemCallbackAction({this, &YuHunSellPanel::OnYuhunItemClick});
    sets->onPick = {this, &YuHunSellPanel::OnSelectTypeCallback};
    sets->Close();
    attrSelectFrame->SetActive(false);
    // Set before ResetFilter, which sorts by it.
    descending_ = false;
    orderToggle->SetValue(false, false);
    Listen(EmDataType::GC_Show_YuhunDetail_Delete, &YuHunSellPanel::OnReceiveYuHunDeleteMessage);
    Listen(EmDataType::GC_Show_YuhunDetail_Lock, &YuHunSellPanel::OnReceiveYuHunLockMessage);
    Watch(EmDataType::PLAYERINFO, &YuHunSellPanel::ShowPlaces);
    // Fills shown_ but does not draw the list, so ShowStones has to follow.
    ResetFilter();
    ShowStones({.bResetPos = true});
  }
  // The selection is common to other panels, so it must not outlive this one.
  void OnClose() override {
    YuHunDataCenter::ClearSelection();
    shown_.clear();
  }

  void OnClickSelectPos(int32_t position) { Flip(filter_.positions, position); }
  void OnClickSelectStar(int32_t star) { Flip(filter_.stars, star); }
  void OnClickAsstantAttrCountItem(int32_t count) { Flip(filter_.assistant_counts, count); }
  void OnClickSelectTypeButton() { sets->Toggle(); }
  // The main attributes on offer depend on the position, so one has to be chosen first.
  void OnClickOpenMainAttrSelectFrame() {
    if (filter_.positions.empty()) return Toast("secStoneInterface108");
    OpenAttributes(PossibleMainAttributes(), true);
  }
  void OnClickOpenAsstantAttrSelectFrame() { OpenAttributes(FilterAssistantAttrIds(), false); }
  // Only the lists that the frame was opened for are replaced: confirming main attributes leaves
  // the wanted and unwanted ones as they were, and the other way round.
  void OnClickSureAttr() {
    const auto chosen = [this](AttributeChoice::State state) {
      std::vector<int32_t> ids;
      for (const auto& choice : choices_) {
        if (choice->state == state) ids.push_back(choice->id);
      }
      return ids;
    };
    if (choosing_main_) {
      filter_.main = chosen(AttributeChoice::Wanted);
    } else {
      filter_.wanted = chosen(AttributeChoice::Wanted);
      filter_.unwanted = chosen(AttributeChoice::Unwanted);
    }
    attrSelectFrame->SetActive(false);
    OnClickSureSelect();
  }
  // Drops the marks made since opening, as filter_ was not touched and OpenAttributes builds the
  // choices anew.
  void OnClickCloseAttrSelectFrame() { attrSelectFrame->SetActive(false); }

  // All that were never strengthened, as many as may be sold at once.
  void OnToggleValueChange(bool all) {
    // ResetFilter comes before the loop because shown_ must hold the whole list again, not what a
    // filter left of it. It also unticks allToggle, which is why the toggle is set once more
    // below.
    YuHunDataCenter::ClearSelection();
    ResetFilter();
    for (const auto& gear : shown_) {
      if (!all || gear->serverData->yuhunLv != 0) continue;
      // With a limit of 3 and five stones at level 0, the first three in the shown order are
      // picked, and the fourth brings the message. The list itself is not cut.
      if (IsFull()) {
        Toast("secStoneInterface94");
        break;
      }
      YuHunDataCenter::AddSelection(gear->Key());
    }
    allToggle->SetValue(all, false);
    ShowList({.bResetPos = true});
  }
  // An active filter keeps its list and the picks, and only the order changes. Without one, the
  // whole list is loaded anew, and the picks and a chosen set are dropped.
  void OnSortButtonToggle(bool descending) {
    descending_ = descending;
    if (filter_.IsActive()) {
      shown_ = InOrder(std::move(shown_));
    } else {
      YuHunDataCenter::ClearSelection();
      ResetFilter();
    }
    ShowList({.bResetPos = true});
  }
  void OnClickReset() {
    // Read before the reset wipes it. The set is tested separately, as IsActive ignores it.
    const bool had = filter_.IsActive() || filter_.set != kEverySet;
    YuHunDataCenter::ClearSelection();
    ResetFilter();
    ShowList({.bResetPos = true});
    Toast(had ? "secStoneInterface84" : "secStoneInterface85");
  }
  void OnClickSell() {
    const std::vector<int64_t>& chosen = YuHunDataCenter::GetSelection();
    if (chosen.empty()) return Toast("secStoneInterface89");
    // The keys are copied, so later changes to the selection do not reach the list that the player
    // is asked about.
    Open(panels::YuHunSellTipsPanel, MakeShared<List<int64_t>>(chosen.begin(), chosen.end()),
         ValueOfSelection());
  }

 private:
  static bool IsFull() { return std::ssize(YuHunDataCenter::GetSelection()) >= MaxForSale(); }
  // Keys whose stone is not found add nothing.
  static int64_t ValueOfSelection() {
    int64_t value = 0;
    for (const int64_t key : YuHunDataCenter::GetSelection()) {
      if (const auto gear = YuHunDataCenter::GetYuHunByKey(key)) value += SaleValue(*gear);
    }
    return value;
  }
  YuHunList InOrder(YuHunList list) const {
    return descending_ ? DescendingOrder(std::move(list)) : AscendingOrder(std::move(list));
  }
  // Follows the chosen set and positions, so it has to be asked for again after either changes.
  std::vector<int32_t> PossibleMainAttributes() const {
    return FilterMainAttrIds(filter_.set, std::vector(filter_.positions.begin(), filter_.positions.end()));
  }

  // erase returns 0 when the value was not chosen, and only then is it added.
  void Flip(std::set<int32_t>& chosen, int32_t value) {
    if (chosen.erase(value) == 0) chosen.insert(value);
    OnClickSureSelect();
  }
  // Goes back to all sets and no conditions, and reloads shown_ in the current order. The
  // selection is left alone and the grid is not redrawn, so callers see to both.
  void ResetFilter() {
    filter_ = {};
    allToggle->SetValue(false, false);
    shown_ = InOrder(YuHunDataCenter::GetAllCanSellYuHunList());
    ShowFilter();
  }
  // Lists what the filter takes, and picks of that what was never strengthened.
  void OnClickSureSelect() {
    // Picks made by hand are lost too, since each run builds the selection from nothing.
    YuHunDataCenter::ClearSelection();
    allToggle->SetValue(false, false);
    // A main attribute may no longer be possible once a position or the set has changed. It is
    // dropped before the stones are tested, because a leftover one would go on ruling out stones.
    const std::vector<int32_t> possible = PossibleMainAttributes();
    std::erase_if(filter_.main, [&](int32_t id) { return std::ranges::count(possible, id) == 0; });
    ShowFilter();
    // Starts from the full list again, so that loosening the filter brings stones back.
    shown_ = InOrder(YuHunDataCenter::GetAllCanSellYuHunList());
    if (filter_.IsActive()) {
      YuHunList taken;
      bool cut_off = false;
      for (const auto& gear : shown_) {
        if (!filter_.Takes(*gear)) continue;
        // Only stones at level 0 fill the selection, but any match ends the run once it is full.
        // With a limit of 2 and matches at levels 0, 5, 0 and 0, the first three are listed, two
        // of them are picked, and the fourth sets cut_off.
        if ((cut_off = IsFull())) break;
        if (gear->serverData->yuhunLv == 0) YuHunDataCenter::AddSelection(gear->Key());
        taken.push_back(gear);
      }
      shown_ = std::move(taken);
      Toast(cut_off ? "secStoneInterface94" : shown_.empty() ? "secStoneInterface93" : "secStoneInterface86");
    }
    ShowList({.bResetPos = true});
  }
  void OnSelectTypeCallback(int32_t set) {
    filter_.set = set;
    OnClickSureSelect();
  }
  // Marks are restored from filter_, so reopening the frame shows what is in force.
  void OpenAttributes(const std::vector<int32_t>& ids, bool main) {
    choosing_main_ = main;
    choices_.clear();
    for (const int32_t id : ids) {
      const auto& choice = choices_.emplace_back(MakeShared<AttributeChoice>());
      choice->id = id;
      choice->can_be_unwanted = !main;
      if (std::ranges::count(main ? filter_.main : filter_.wanted, id))
        choice->state = AttributeChoice::Wanted;
      if (!main && std::ranges::count(filter_.unwanted, id)) choice->state = AttributeChoice::Unwanted;
    }
    attrSelectFrame->SetActive(true);
    attrFrameTitle->SetText(TextOf(main ? "SoulGear_MainAttribute" : "SoulGear_OtherAttributes"));
    attrGrid->SetInfoList(choices_, attrItem, {.bResetPos = true});
  }

  void OnYuhunItemClick(UISuperGridItemCtrl& cell) {
    const auto gear = cell.Data<YuHunData>();
    // Taking a pick back comes first, so it still works when the selection is full.
    if (!YuHunDataCenter::RemoveSelection(gear->Key())) {
      if (IsFull()) return Toast("secStoneInterface95");
      YuHunDataCenter::AddSelection(gear->Key());
    }
    cell.node().GetComponent<YuHunSlotCtrl>()->ResetYuHunSelect();
    ShowSelection();
  }
  // Stones that are gone may be among the picks and in the list, so both are built anew, and the
  // filter goes with them.
  void OnReceiveYuHunDeleteMessage() {
    YuHunDataCenter::ClearSelection();
    ResetFilter();
    ShowStones({.bResetPos = true});
    Toast("secStoneInterface88");
  }
  void OnReceiveYuHunLockMessage(const Shared<GC_Show_YuhunDetail_Msg>& msg) {
    const auto& records = msg->yuhunInfoBean;
    if (!records || records->empty()) return;
    // Only the first record of the message is looked at.
    const int64_t key = records->front()->yuhunKey;
    YuHunDataCenter::RemoveSelection(key);
    // With a filter on, just this stone is taken out, as loading the list anew would bring back
    // what the filter had left out.
    if (filter_.IsActive()) {
      std::erase_if(shown_, [key](const auto& gear) { return gear->Key() == key; });
    } else {
      shown_ = InOrder(YuHunDataCenter::GetAllCanSellYuHunList());
    }
    ShowStones({});
    CloseLocalPanel(panels::YuHunDetailPanel);
  }

  void ShowStones(GridUpdate how) {
    ShowPlaces();
    ShowList(how);
  }
  void ShowPlaces() {
    part::ShowCount(yuHunCountLab, YuHunDataCenter::GetYuHunCount(), YuHunDataCenter::GetYuHunBagSize());
  }
  void ShowList(GridUpdate how) {
    yuHunGrid->SetInfoList(shown_, yuHunGridTemp, how);
    ShowSelection();
  }
  // Both figures are worked out from the selection itself, so this has to run after a change to
  // it.
  void ShowSelection() {
    totalSelectCountLabel->SetText(TextOf("secStoneInterface76", YuHunDataCenter::GetSelection().size()));
    totalCoinCountLabel->SetText(Format("{0:N0}", ValueOfSelection()));
  }
  void ShowFilter() {
    const auto mark = [](const std::vector<Ref<Node>>& marks, const std::set<int32_t>& chosen) {
      // The marks stand for values from 1 up: the first one lights up for position, star or count
      // 1.
      for (size_t i = 0; i < marks.size(); ++i)
        marks[i]->SetActive(chosen.contains(static_cast<int32_t>(i) + 1));
    };
    mark(selectPosGoList, filter_.positions);
    mark(selectStarGoList, filter_.stars);
    mark(selectFlags, filter_.assistant_counts);
    itemNameLabel->SetText(NameOfSet(filter_.set));

    std::vector<SummaryPart> main, others;
    for (const int32_t id : filter_.main) main.push_back({AttributeName(id)});
    // Keyed by id, so wanted and unwanted attributes appear mixed, in the order of their ids, and
    // differ by colour.
    std::map<int32_t, Color> colors;
    for (const int32_t id : filter_.wanted) colors[id] = palette::kGain;
    for (const int32_t id : filter_.unwanted) colors[id] = palette::kLack;
    for (const auto& [id, color] : colors) others.push_back({AttributeName(id), color});
    // There are three cases: no main attribute is possible yet, some are possible but none is
    // chosen, or the chosen ones are listed.
    showMainAttrText->SetText(PossibleMainAttributes().empty() ? TextOf("secStoneInterface108")
                              : main.empty()                   ? TextOf("secStoneInterface109")
                                                               : SummaryOf(main));
    showAssistantAttrText->SetText(others.empty() ? TextOf("secStoneInterface110") : SummaryOf(others));
  }

  Field<UILabel> yuHunCountLab{"yuHunCountLab"};
  Field<UISuperGrid> yuHunGrid{"yuHunGrid"};
  Field<YuHunSlotCtrl> yuHunGridTemp{"yuHunGridTemp"};
  Field<UILabel> totalCoinCountLabel{"totalCoinCountLabel"};
  Field<UILabel> totalSelectCountLabel{"totalSelectCountLabel"};
  Field<UILabel> itemNameLabel{"itemNameLabel"};
  Field<SoulSetPicker> sets{"selectTypeTip"};
  Field<std::vector<Ref<Node>>> selectPosGoList{"selectPosGoList"};
  Field<std::vector<Ref<Node>>> selectStarGoList{"selectStarGoList"};
  Field<std::vector<Ref<Node>>> selectFlags{"selectFlags"};
  Field<UIToggle> allToggle{"allToggle"};
  Field<UIToggle> orderToggle{"orderToggle"};
  Field<UILabel> showMainAttrText{"showMainAttrText"};
  Field<UILabel> showAssistantAttrText{"showAssistantAttrText"};
  Field<Node> attrSelectFrame{"attrSelectFrame"};
  Field<UILabel> attrFrameTitle{"attrFrameTitle"};
  Field<UISuperGrid> attrGrid{"attrGrid"};
  Field<YuhunFilterAttrItem> attrItem{"attrItem"};
  SaleFilter filter_;
  // What the grid lists, in the current order. It is loaded whole and narrowed only while a filter
  // is active.
  YuHunList shown_;
  bool descending_ = false;
  // Which kind the attribute frame was opened for, and so which lists OnClickSureAttr writes.
  bool choosing_main_ = false;
  // Shared with the cells of the attribute grid, which change the state in place.
  std::vector<Shared<AttributeChoice>> choices_;
};
using SellPanel = YuHunSellPanel;
const PanelClass<SellPanel, &SellPanel::OnClickSelectPos, &SellPanel::OnClickSelectStar,
                 &SellPanel::OnClickAsstantAttrCountItem, &SellPanel::OnClickSelectTypeButton,
                 &SellPanel::OnClickOpenMainAttrSelectFrame, &SellPanel::OnClickOpenAsstantAttrSelectFrame,
                 &SellPanel::OnClickSureAttr, &SellPanel::OnClickCloseAttrSelectFrame,
                 &SellPanel::OnToggleValueChange, &SellPanel::OnSortButtonToggle, &SellPanel::OnClickReset,
                 &SellPanel::OnClickSell>
    kSellPanel(panels::YuHunSellPanel);
const PanelSample kSellSample(panels::YuHunSellPanel, {.player = "veteran"});

// Asks before the stones are sold. Opened with their keys and their value.
class YuHunSellTipsPanel : public PanelOf<panels::YuHunSellTipsPanel> {
 public:
  // Counts the stones by stars, with labels that stand for 1 star upwards. Stones with 1, 1 and 3
  // stars give 2, 0 and 1, because the map creates a missing count as 0.
  void OnOpen(Shared<List<int64_t>> gear, int64_t value) override {
    keys_ = gear;
    if (!keys_) return;
    std::map<int32_t, int32_t> counts;
    for (const int64_t key : *keys_) {
      if (const auto gear = YuHunDataCenter::GetYuHunByKey(key)) ++counts[gear->templateData->starLv];
    }
    int32_t star = 0;
    for (const Ref<UILabel>& label : stoneNum) label->SetText(Join(counts[++star]));
    coinCountLabel->SetText(Format("{0:N0}", value));
  }
  // Closes without waiting for an answer; YuHunSellPanel renews itself when the delete message
  // comes.
  void OnClickSureButton() {
    YuhunCGMessage::CG_Sell_Yuhun(*keys_, true);
    ClosePanel();
  }
  void OnClickCancelButton() { ClosePanel(); }

 private:
  Field<std::vector<Ref<UILabel>>> stoneNum{"stoneNum"};
  Field<UILabel> coinCountLabel{"coinCountLabel"};
  // Kept from opening until the player agrees, so the keys that are sent are those that were
  // counted here.
  Shared<List<int64_t>> keys_;
};
// Takes the whole list of stones that can be sold, without the limit that applies to picking.
Args SampleSale() {
  const auto keys = MakeShared<List<int64_t>>();
  int64_t value = 0;
  for (const auto& gear : YuHunDataCenter::GetAllCanSellYuHunList()) {
    keys->push_back(gear->Key());
    value += SaleValue(*gear);
  }
  return {keys, value};
}
const PanelClass<YuHunSellTipsPanel, &YuHunSellTipsPanel::OnClickSureButton,
                 &YuHunSellTipsPanel::OnClickCancelButton>
    kSellTips(panels::YuHunSellTipsPanel);
const PanelSample kSellTipsSample(panels::YuHunSellTipsPanel, {.player = "veteran", .args = SampleSale});

}  // namespace
}  // namespace game::soul_gear
