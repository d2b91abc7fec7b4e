/*
 * Feeds one stone with others and then shows what it gained. Taps and OneKeyLaunch fill the common
 * selection in YuHunDataCenter, and the preview of the stone is worked out from the experience in
 * that selection. OnStrength checks the price, may ask the player, and lets Feed send the stones
 * in batches. The panel redraws through two published events: AttrUpdate renews the preview, and
 * ListUpdate renews the preview and the list of materials. When the level has risen, the second
 * panel opens with the stone as it was and as it is.
 */
#include "data/items/cost.h"
#include "data/items/quality.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/GC_Show_YuhunDetail_Lock.h"
#include "data_types/YuHunLockEvent.h"
#include "data_types/YuhunStrengthen_AttrUpdate.h"
#include "data_types/YuhunStrengthen_ListUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/ui/progress_bar.h"
#include "enums/items.h"
#include "features/soul_gear/cells.h"
#include "features/soul_gear/strengthen_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/YuHunDetailPanel.h"
#include "panels/YuHunStrengtheningPanel.h"
#include "panels/YuHunStrengtheningSuccessPanel.h"
#include "protocol/send.h"
#include "protocol/yuhun.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/item_marks.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/attribute_line.h"
#include "widgets/texts/small_lines.h"

namespace game::soul_gear {
namespace {

const constantTemplateVO& Constants() { return *StaticDataCenter::GetConstVO(); }

// Feeds a stone with others, which are the common selection.
class YuHunStrengtheningPanel : public PanelOf<panels::YuHunStrengtheningPanel> {
 public:
  void OnOpen(int64_t gear) override {
    // Only the key is kept and the stone is looked up each time, because an update can put another
    // object in its place.
    key_ = gear;
    if (!Gear()) return ClosePanel();
    YuHunDataCenter::ClearSelection();
    feeding_ = false;
    filterAndSortPanel->SetActive(false);
    from_top_ = true;
    position_ = 0;
    sort_ = YuhunSortType::YuhunSortType_StarUp;
    YuHunGrid->SetItemCallbackAction({this, &YuHunStrengtheningPanel::OnYuhunItemClick});
    Watch(EmDataType::YuhunStrengthen_AttrUpdate, &YuHunStrengtheningPanel::ShowStone);
    Watch(EmDataType::YuhunStrengthen_ListUpdate, &YuHunStrengtheningPanel::ShowStone);
    Watch(EmDataType::YuhunStrengthen_ListUpdate, &YuHunStrengtheningPanel::UpdateList);
    Listen(EmDataType::YuHunLockEvent, &YuHunStrengtheningPanel::CloseDetail);
    YuHunDataCenter::WarnOfFullStones();
  }
  void OnClose() override {
    // The sale uses the same selection, so no pick should stay behind.
    YuHunDataCenter::ClearSelection();
    CloseDetail();
  }

  void OnFilterAndSortBtn() { filterAndSortPanel->SetActive(!filterAndSortPanel->IsActive()); }
  // Sorting and choosing a position exclude each other: a sort lists all positions, and a position
  // goes without a sort.
  void OnSortChoose(int32_t sort) { ListBy(0, YuhunSortType{sort}); }
  // The index counts from 0 and positions from 1, since position 0 stands for all.
  void OnPosChoose(int32_t index) { ListBy(index + 1, YuhunSortType::None); }

  // Each time one level above what the selection reaches. The finest stones are only chosen by hand.
  void OneKeyLaunch() {
    // Passing this means that the level reached is below the limit, so the target can be the limit
    // at most.
    if (!CanAddYuHunItem()) return;
    const auto gear = Gear();
    int64_t gained = YuHunDataCenter::GetSelectionExp();
    // A stone at level 3 whose selection already reaches level 5 gets 6 as its target. Materials
    // are added until that level is reached or they run out.
    const int32_t target = GrowthOf(*gear, gained).level + 1;
    bool added = false;
    // Uses Materials without position_, so stones outside the listed position are taken too.
    for (const auto& material : InFeedingOrder(YuHunDataCenter::GetAllYuHunByFilterConditions(Materials()))) {
      // Only star counts above yuhunMaxStar are passed over. A stone with exactly that many can be
      // added here, and then makes OnStrength ask first. A stone that AddSelection refuses adds no
      // experience.
      if (material->templateData->starLv > Constants().yuhunMaxStar ||
          !YuHunDataCenter::AddSelection(material->Key()))
        continue;
      added = true;
      gained += ExperienceFrom(*material);
      if (GrowthOf(*gear, gained).level >= target) break;
    }
    if (!added) Toast("secStoneInterface60");
    // Brings the preview and the price in line through ShowStone, while ShowSelection renews the
    // marks in the list.
    Publish(EmDataType::YuhunStrengthen_AttrUpdate);
    ShowSelection();
  }

  KXTask<> OnStrength() {
    // A copy, because Feed takes each finished batch out of the selection while it still works
    // through these keys.
    const std::vector<int64_t> chosen = YuHunDataCenter::GetSelection();
    if (chosen.empty()) co_return Toast("secStoneInterface61");
    if (!Cost(EItemType::Silver, 0, YuHunDataCenter::GetSelectionNeedGold()).Check()) co_return;
    const bool precious = std::ranges::any_of(chosen, [](int64_t key) {
      const auto gear = YuHunDataCenter::GetYuHunByKey(key);
      return gear &&
             (gear->templateData->starLv >= Constants().yuhunMaxStar || gear->serverData->yuhunLv > 0);
    });
    if (precious) {
      const auto asking = Ask({.text = TextOf("secStoneInterface43"),
                               .okText = TextOf("secStoneInterface44"),
                               .cancelText = TextOf("secStoneInterface45")});
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    const KXTask<> feeding = Feed(chosen);
    co_await feeding;
  }

 private:
  Shared<YuHunData> Gear() const { return YuHunDataCenter::GetYuHunByKey(key_); }
  // Leaves out the fed stone itself along with worn and locked ones, but lets experience stones
  // in.
  YuHunFilter Materials() const {
    return {.ignoreOnHeros = true, .ignoreYuhunKey = key_, .ignoreLocked = true, .ignoreExpStone = false};
  }

  // In batches, each after the answer to the one before. A batch that fails ends the run.
  KXTask<> Feed(std::vector<int64_t> chosen) {
    CloseDetail();
    // Held until this routine ends, whichever way it leaves.
    const BlockToken block = BlockTouches();
    // From here on ShowStone returns before it draws, so answers to single batches do not disturb
    // the preview. It still closes the panel if the stone is gone.
    feeding_ = true;
    const Shared<YuHunData> before = Gear();
    const KXTask<> effect = PlayEffect();
    // At least 1, since a step of 0 would never end the loop. With 3 at once, seven stones go as
    // 3, 3 and 1.
    const size_t batch_size = std::max(1, Constants().yuHunStrengthOnceUseMax);
    for (size_t fed = 0; fed < chosen.size(); fed += batch_size) {
      const List<int64_t> batch(chosen.begin() + fed,
                                chosen.begin() + std::min(fed + batch_size, chosen.size()));
      const auto sending = Send(YuhunCGMessage::CG_Strengthen_Yuhun, key_, batch);
      const auto sent = co_await sending;
      // Batches that went through are already out of the selection, while the failed one and those
      // after it stay selected.
      if (!sent) break;
      YuHunDataCenter::ClearSelection(batch);
    }
    const Shared<YuHunData> after = Gear();
    // Compares the objects and not their contents: the same one as before means that nothing new
    // has come for this stone, so the effect is cut short.
    if (after == before) {
      strengthEffect->Stop();
    } else {
      co_await effect;
    }
    // Cleared before the event goes out, or ShowStone would still return early and leave the old
    // preview.
    feeding_ = false;
    from_top_ = true;
    Publish(EmDataType::YuhunStrengthen_ListUpdate);
    // A stone that is gone also differs from the one before, so null is tested before the records
    // are read.
    if (!after || after == before) co_return;
    if (after->serverData->yuhunLv > before->serverData->yuhunLv) {
      Open(panels::YuHunStrengtheningSuccessPanel, before, after);
    } else {
      Toast("secStoneInterface41");
    }
  }
  // Feed waits for this when the stone has changed, so the outcome appears only after the effect.
  KXTask<> PlayEffect() {
    strengthEffect->Play();
    co_await Seconds(1.8);
    strengthEffect->Stop();
  }

  void ShowStone() {
    const auto gear = Gear();
    if (!gear) return ClosePanel();
    if (feeding_) return;
    const YuhunInfoBean& record = *gear->serverData;
    const int64_t gained = YuHunDataCenter::GetSelectionExp();
    const Growth growth = GrowthOf(*gear, gained);
    const bool grows = growth.level > record.yuhunLv;
    headIcon->SetYuHunData(gear);
    stoneName->SetText(TextOf(SetOf(*gear)->typeName));
    strengthLv->SetText(Join("+", record.yuhunLv));
    nextLevel->SetActive(grows);
    strengthNextLv->SetText(Join("+", growth.level));
    strengthNewAttr->SetActive(BringsAttribute(record.yuhunLv, growth.level));
    ShowAttributes(*gear, growth.level);
    ShowProgress(*gear, gained, growth);
    // The price is hidden while the selection brings no experience.
    costItem->node().SetActive(gained > 0);
    costItem->Show({EItemType::Silver, 0, YuHunDataCenter::GetSelectionNeedGold()});
  }
  void ShowAttributes(const YuHunData& gear, int32_t level) {
    const auto& main = ItemsOf(gear.serverData->mainAddAtt);
    mainAttrItemCtrl->node().SetActive(!main.empty());
    if (!main.empty()) {
      // The value to come is worked out only when the level would rise; otherwise its place stays
      // empty.
      const std::vector<AddAtt> next =
          level > gear.serverData->yuhunLv ? MainAttrsAtLevel(gear, level) : std::vector<AddAtt>();
      mainAttrItemCtrl->Show(AddAttHelper::GetAttrName(*main.front()),
                             AddAttHelper::GetAttrVal(*main.front()),
                             next.empty() ? "" : AddAttHelper::GetAttrVal(next.front()),
                             MUtils::GetAttrIconID(EmHeroAttributes{main.front()->attid}));
    }
    const auto& others = ItemsOf(gear.serverData->assistantAddAtt);
    size_t i = 0;
    // Inactive lines are fetched too, so one that is hidden can be used again. Lines beyond the
    // stone's attributes get null.
    for (AddAttCtrl* line : subAttrItemCtrl->GetComponentsInChildren<AddAttCtrl>(Inactive::Include)) {
      line->SetArrCtrlShow(i < others.size() ? others[i] : nullptr);
      ++i;
    }
  }
  void ShowProgress(const YuHunData& gear, int64_t gained, const Growth& growth) {
    const int32_t level = gear.serverData->yuhunLv;
    const bool at_limit = level >= Constants().yuhunLevelLimit;
    // With a limit of 15, a stone at level 15 uses the row of level 14 and shows it as full.
    const auto row = LevelRowOf(gear, at_limit ? level - 1 : level);  // the last step stays in sight
    if (!row) return;
    // If level 3 needs 200 and the stone has 50, materials worth 100 give 150 of 200. Materials
    // worth 300 give 350 of 200, and the bar is simply full because the level rises.
    const int64_t needed = row->currentLvlUpExp, has = at_limit ? needed : gear.serverData->yuhunExp + gained;
    part::ShowCount(strengthProgressLbl, has, needed);
    // The test for 0 comes before the division, which would otherwise have no valid divisor.
    strengthProgress->SetValue(at_limit || growth.level > level || needed == 0
                                   ? 1
                                   : static_cast<float>(growth.experience) / static_cast<float>(needed));
  }

  void ListBy(int32_t position, YuhunSortType sort) {
    position_ = position;
    sort_ = sort;
    from_top_ = true;
    filterAndSortPanel->SetActive(false);
    UpdateList();
  }
  void UpdateList() {
    YuHunFilter filter = Materials();
    filter.position = position_;
    YuHunList materials = YuHunDataCenter::FilterAndSort(filter, sort_);
    // Experience stones move to the front, and the order from FilterAndSort holds within both
    // groups.
    std::ranges::stable_partition(materials, [](const auto& gear) { return gear->IsExpStone(); });
    // Asks for the top only once after from_top_ was set, so later updates leave the player's
    // place in the list.
    YuHunGrid->SetInfoList(materials, YuHunItem, {.bResetPos = std::exchange(from_top_, false)});
    filterTypeLab->SetText(GetSortTypeTitle(position_, sort_));
  }
  // Renews the marks on the cells without loading the list anew.
  void ShowSelection() {
    for (const auto& cell : YuHunGrid->itemObjList())
      cell->node().GetComponent<YuHunSlotCtrl>()->ResetYuHunSelect();
  }

  // Tells the player if the stone needs no more.
  bool CanAddYuHunItem() {
    // There are two cases with messages of their own: the stone is at the limit already, or the
    // selection would take it there. With a limit of 15, a stone at level 12 whose picks reach 15
    // takes no more.
    const auto gear = Gear();
    const int32_t limit = Constants().yuhunLevelLimit;
    if (gear->serverData->yuhunLv >= limit) {
      Toast("full_scale_can_not_lv");
      return false;
    }
    const bool enough = GrowthOf(*gear, YuHunDataCenter::GetSelectionExp()).level >= limit;
    if (enough) Toast("secStoneInterface63");
    return !enough;
  }
  void OnYuhunItemClick(UISuperGridItemCtrl& cell) {
    const auto gear = cell.Data<YuHunData>();
    // Taking a pick back needs no test, so it also works once the limit is reached.
    if (YuHunDataCenter::RemoveSelection(gear->Key())) {
      CloseDetail();
    } else {
      if (!CanAddYuHunItem()) return;
      YuHunDataCenter::AddSelection(gear->Key());
      ShowDetail(gear, 0, detailPlace, true);
    }
    ShowSelection();
    Publish(EmDataType::YuhunStrengthen_AttrUpdate);
  }
  void CloseDetail() { CloseLocalPanel(panels::YuHunDetailPanel); }

  Field<YuHunSlotCtrl> headIcon{"headIcon"};
  Field<UILabel> stoneName{"stoneName"};
  Field<UILabel> strengthLv{"strengthLv"};
  Field<Node> nextLevel{"nextLevel"};
  Field<UILabel> strengthNextLv{"strengthNextLv"};
  Field<Node> strengthNewAttr{"strengthNewAttr"};
  Field<UIProgressBar> strengthProgress{"strengthProgress"};
  Field<UILabel> strengthProgressLbl{"strengthProgressLbl"};
  Field<AttributeLine> mainAttrItemCtrl{"mainAttrItemCtrl"};
  Field<Node> subAttrItemCtrl{"subAttrItemCtrl"};
  Field<PriceCtrl> costItem{"costItem"};
  Field<UILabel> filterTypeLab{"filterTypeLab"};
  Field<Node> filterAndSortPanel{"filterAndSortPanel"};
  Field<UISuperGrid> YuHunGrid{"YuHunGrid"};
  Field<YuHunSlotCtrl> YuHunItem{"YuHunItem"};
  Field<UIParticleEffect> strengthEffect{"strengthEffect"};
  Field<Node> detailPlace{"detailPlace"};
  int64_t key_ = 0;
  int32_t position_ = 0;  // of the stones that are listed; 0: all
  YuhunSortType sort_ = YuhunSortType::YuhunSortType_StarUp;
  // Set when the next UpdateList should start at the top, and cleared by it.
  bool from_top_ = true;
  bool feeding_ = false;  // the stone shows what it will become until the effect has ended
};
using StrengthPanel = YuHunStrengtheningPanel;
const PanelClass<StrengthPanel, &StrengthPanel::OnFilterAndSortBtn, &StrengthPanel::OnSortChoose,
                 &StrengthPanel::OnPosChoose, &StrengthPanel::OneKeyLaunch, &StrengthPanel::OnStrength>
    kStrengthPanel(panels::YuHunStrengtheningPanel);
const PanelSample kStrengthSample(panels::YuHunStrengtheningPanel,
                                  {.player = "veteran", .args = [] { return Args{SampleStone()->Key()}; }});

// Tells what a stone has gained. Opened with the stone as it was, and as it is.
class YuHunStrengtheningSuccessPanel : public PanelOf<panels::YuHunStrengtheningSuccessPanel> {
 public:
  void OnOpen(Shared<YuHunData> before, Shared<YuHunData> after) override {
    after_ = after;
    titleEffect->Play();
    newYuHunLv->SetText(Join("+", after_->serverData->yuhunLv));
    oldYuHunLv->SetText(Join("+", before->serverData->yuhunLv));
    const std::vector<AttributeChange> changes = ChangesOf(*before, *after_);
    size_t i = 0;
    for (AttributeLine* line : attrsGrid->GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
      // Lines left over are hidden, and changes beyond the last line are not shown.
      line->node().SetActive(i < changes.size());
      if (i >= changes.size()) continue;
      const AttributeChange& change = changes[i++];
      const std::string mark =
          change.is_new ? " " + MUtils::Colored(palette::kGold, TextOf("SoulGear_New")) : "";
      // A risen value is shown as before and after. Without a rise, the current value stands alone
      // in the first place.
      line->Show(AddAttHelper::GetAttrName(*change.attribute) + mark,
                 change.has_risen ? change.before : change.after, change.has_risen ? change.after : "",
                 MUtils::GetAttrIconID(EmHeroAttributes{change.attribute->attid}));
    }
    Watch(EmDataType::GC_Show_YuhunDetail_Lock, &YuHunStrengtheningSuccessPanel::ShowLock);
  }
  // Only sends the request; the marks change in ShowLock when the lock message arrives.
  void OnClickLockBtns() { YuHunDataCenter::SendMsgChangeCG_Lock_Yuhun(*after_); }

 private:
  void ShowLock() {
    // Takes the stored stone, since the new lock state may have come with another object. If none
    // is found, the one from before is kept.
    if (const auto stored = YuHunDataCenter::GetYuHunByKey(after_->Key())) after_ = stored;
    yuHunSlotCtrl->SetYuHunData(after_);
    lockObj->SetActive(after_->IsLocked());
    unLockObj->SetActive(!after_->IsLocked());
  }

  Field<Node> attrsGrid{"attrsGrid"};
  Field<YuHunSlotCtrl> yuHunSlotCtrl{"yuHunSlotCtrl"};
  Field<UILabel> oldYuHunLv{"oldYuHunLv"};
  Field<UILabel> newYuHunLv{"newYuHunLv"};
  Field<Node> lockObj{"lockObj"};
  Field<Node> unLockObj{"unLockObj"};
  Field<UIParticleEffect> titleEffect{"titleEffect"};
  Shared<YuHunData> after_;
};

// The sample stone, as if it had just gained three levels.
Args SampleSuccess() {
  const auto after = SampleStone();
  // Copied, because the changes below must not reach the player's own stone. The copy still points
  // to the same attribute lists, so these are replaced and not edited.
  const auto record = MakeShared<YuhunInfoBean>(*after->serverData);
  record->yuhunLv -= 3;
  // Needs at least one main attribute. A value of 100 becomes 50, so the panel has a rise from 50
  // to 100 to show.
  const auto main = MakeShared<AddAtt>(*ItemsOf(record->mainAddAtt).at(0));
  main->attvalue /= 2;
  record->mainAddAtt = MakeShared<List<Shared<AddAtt>>>(1, main);
  const auto& others = ItemsOf(record->assistantAddAtt);
  // Leaves out the last attribute, so that the panel has a new one to show. The stone must have at
  // least one, as the range ends one before end().
  record->assistantAddAtt = MakeShared<List<Shared<AddAtt>>>(others.begin(), others.end() - 1);
  return {MakeYuHunData(record), after};
}
const PanelClass<YuHunStrengtheningSuccessPanel, &YuHunStrengtheningSuccessPanel::OnClickLockBtns>
    kSuccessPanel(panels::YuHunStrengtheningSuccessPanel);
const PanelSample kSuccessSample(panels::YuHunStrengtheningSuccessPanel,
                                 {.player = "veteran", .args = SampleSuccess});

}  // namespace
}  // namespace game::soul_gear
