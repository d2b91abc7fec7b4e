/*
 * Shows the stones a hero wears in their slots, the attributes they add up to and the sets they
 * form, and opens a panel of recommended sets. ShowYuHunInfoByHeroKey stores the hero, and
 * LoadCurrentHeroYuHunInfos reads his stones once and passes them to the slots, the sums and the
 * set list. The messages in kGroupData run the same load again, so a change to the stones reaches
 * all three parts together. The buttons act on the stored hero key.
 */
#include "data/help.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/GC_Show_YuhunDetail_AddNew.h"
#include "data_types/GC_Show_YuhunDetail_Lock.h"
#include "data_types/GC_Show_YuhunDetail_PutOn.h"
#include "data_types/GC_Show_YuhunDetail_Strengthen.h"
#include "data_types/GC_Show_YuhunDetail_TakeOff.h"
#include "engine/scene/component_class.h"
#include "engine/text.h"
#include "engine/ui/scroll_view.h"
#include "enums/items.h"
#include "features/soul_gear/cells.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/UIYuHunRecommendPanel.h"
#include "panels/YuHunBagUIPanel.h"
#include "protocol/yuhun.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "widgets/grid/super_grid.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/gain_animation.h"
#include "widgets/texts/small_lines.h"

namespace game::soul_gear {
namespace {

// The group reloads only on these messages, so any further change that should show in it needs its
// type here.
constexpr std::initializer_list<DataType> kGroupData = {
    EmDataType::GC_Show_YuhunDetail_PutOn, EmDataType::GC_Show_YuhunDetail_AddNew,
    EmDataType::GC_Show_YuhunDetail_TakeOff, EmDataType::GC_Show_YuhunDetail_Lock,
    EmDataType::GC_Show_YuhunDetail_Strengthen};

// What a hero's stones add to an attribute. A change while the hero is in sight shows beside it.
class SoulSumLine : public GainAnimation {
 public:
  void Show(const Shared<AddAtt>& sum, int64_t hero) {
    // Ends an animation that is still running before new numbers are written to the same labels.
    Stop();
    node().GetComponent<AddAttCtrl>()->SetArrCtrlShow(sum);
    // Percentages are stored in hundredths: 1250 stands for 12.5.
    const double now = percent ? sum->attvalue / 100.0 : sum->attvalue;
    if (!percent) attributeVal->SetText(Format("{0:N0}", now));
    // Stores the new value and yields the old one. This happens even when nothing is animated, so
    // the next change is measured from what is really on show.
    const double before = std::exchange(shown_, now);
    // The exchange stands first in the condition so that the hero is stored every time; after
    // another test it could be skipped. A rise from 300 to 450 for the same hero plays a gain of
    // 150, but a switch to another hero with 450 just shows the number.
    if (std::exchange(hero_, hero) == hero && before != now && node().IsActiveInScene())
      Play({{gain, attributeVal, before, now - before}});
  }

 private:
  Field<UILabel> gain{"gain"};
  Field<UILabel> attributeVal{"attributeVal"};
  int64_t hero_ = 0;
  double shown_ = 0;
};
const ComponentClass<SoulSumLine> kSumClass;

// The summed attributes of a hero's stones, and the sets that are in effect.
class YuHunGroupCtrl_Attr : public Component {
 public:
  void ShowYuHunAttrs(const WornYuHun& worn, int64_t hero) {
    constexpr int32_t kFlat = 2;                                 // an atttype
    // The order follows the lines in the scene: the third line shows attribute 2 and the fourth
    // attribute 26. Moving a line or an entry changes which number stands at which line.
    constexpr int32_t kShown[] = {1, 25, 2, 26, 3, 27, 24, 28};  // the attribute of each line
    const AddAttSums sums = SumOfWornYuHun(worn);
    size_t i = 0;
    for (SoulSumLine* line : node().GetComponentsInChildren<SoulSumLine>(Inactive::Include)) {
      const auto attribute = MakeShared<AddAtt>();
      // The remainder keeps the index in range if there are more lines than entries; a ninth line
      // would show attribute 1 again.
      std::tie(attribute->attid, attribute->atttype) = std::tuple(kShown[i++ % std::size(kShown)], kFlat);
      const auto sum = sums.find({attribute->attid, kFlat});
      // An attribute that no stone adds to keeps the default value, so its line still shows.
      if (sum != sums.end()) attribute->attvalue = sum->second;
      line->Show(attribute, hero);
    }
    yuHunSuitCtrl->ShowYuHunSuitSkill(worn);
  }

 private:
  Field<YuHunSuitSkillCtrl> yuHunSuitCtrl{"yuHunSuitCtrl"};
};
const ComponentClass<YuHunGroupCtrl_Attr> kAttributesClass;

// How many stones of a set the hero wears.
struct WornSet {
  int32_t type, pieces;
};

// One stone of a set alone lights neither bonus.
class ActivateSuitCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto worn = Data<WornSet>();
    const auto set = SecStoneTypeTemplateVODataCenter::GetTemplateVO(worn->type, true);
    if (!set) return;
    iconImageCtrl->SetImage(set->icon);
    yuHunTypeNameLab->SetText(Join(TextOf(set->typeName), " ×", worn->pieces));
    const auto show = [&](UILabel& bonus, int32_t needed, std::string_view text) {
      const std::string line = TextOf("Text_Named", TextOf(Join("YuhunX", needed)), TextOf(text));
      // Both bonuses are written in any case and only the colour differs. With three pieces the
      // first is coloured and the second plain.
      bonus.SetText(worn->pieces >= needed ? MUtils::Colored(palette::kGain, line) : line);
    };
    show(*suit2Btn, 2, set->twoDescribeType);
    show(*suit4Btn, 4, set->fourDescribeType);
  }

 private:
  Field<UIImageCtrl> iconImageCtrl{"iconImageCtrl"};
  Field<UILabel> yuHunTypeNameLab{"yuHunTypeNameLab"};
  Field<UILabel> suit2Btn{"suit2Btn"};
  Field<UILabel> suit4Btn{"suit4Btn"};
};
const ComponentClass<ActivateSuitCtrl> kWornSetClass;

// The sets that a hero wears, those in effect first.
class YuHunGroupCtrl_ActivateSuit : public Component {
 public:
  void ShowYuHunSuits(const WornYuHun& worn) {
    std::vector<WornSet> sets;
    for (const auto& [type, pieces] : PiecesOfSets(worn)) sets.push_back({type, pieces});
    // Stable, so sets keep their order within each half: piece counts of 1, 4, 1, 2 become 4, 2,
    // 1, 1.
    std::ranges::stable_partition(sets, [](const WornSet& set) { return set.pieces >= 2; });
    suitsTable->SetInfoList(sets, suitItem, {.bResetPos = true});
  }

 private:
  Field<UISuperGrid> suitsTable{"suitsTable"};
  Field<ActivateSuitCtrl> suitItem{"suitItem"};
};
const ComponentClass<YuHunGroupCtrl_ActivateSuit> kWornSetsClass;

const ComponentClass<YuHunGroupCtrl, &YuHunGroupCtrl::OnClickLastBtn, &YuHunGroupCtrl::OnClickNextBtn,
                     &YuHunGroupCtrl::OnClickRecommendBtn, &YuHunGroupCtrl::OnClickOnKeyTakeOff,
                     &YuHunGroupCtrl::OnClickChangeBtn, &YuHunGroupCtrl::OnObtain,
                     &YuHunGroupCtrl::OnClickHelpBtn>
    kGroupClass;

// A set that suits a hero, with what to look for at three positions.
class UIYuHunRecommendItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto advice = Data<YuHunRecommendData>();
    const auto& set = advice->tempData;
    if (!set) return;
    yuhunName->SetText(TextOf(set->typeName));
    yuhunIcon->SetImage(set->icon);
    yuhunEffect->SetText(BonusesOf(*set));
    size_t i = 0;
    for (const AddAttCtrl* place : node().GetComponentsInChildren<AddAttCtrl>(Inactive::Include)) {
      // Positions and descriptions are read in pairs, so the shorter list sets the limit. With
      // three positions and two descriptions, two places show and the rest are hidden.
      const bool known = i < std::min(advice->recommendPos.size(), advice->posDesc.size());
      place->node().SetActive(known);
      if (!known) continue;
      // Positions arrive as text, and one that is not a number counts as 0.
      const int32_t position = ParseNumber<int32_t>(advice->recommendPos[i]).value_or(0);
      place->attributeName->SetText(MUtils::GetSecStonePostion(position));
      // The index moves on only here, after both lists were read at the same place.
      place->attributeVal->SetText(TextOf(advice->posDesc[i++]));
    }
  }

 private:
  Field<UILabel> yuhunName{"yuhunName"};
  Field<UILabel> yuhunEffect{"yuhunEffect"};
  Field<UIImageCtrl> yuhunIcon{"yuhunIcon"};
};
const ComponentClass<UIYuHunRecommendItem> kAdviceClass;

// The sets that suit a hero. Opened with his base id, which he keeps as he grows.
class UIYuHunRecommendPanel : public PanelOf<panels::UIYuHunRecommendPanel> {
 public:
  void OnOpen(int32_t hero) override {
    // Without a valid id the panel keeps the hero it showed last.
    if (hero > 0) heroId_ = hero;
    StandHero(*guest, heroId_);
    grid->SetInfoList(GetYuHunRecommendData(heroId_), item, {.bResetPos = true});
  }

 private:
  Field<UIModel> guest{"guest"};
  Field<UISuperGrid> grid{"grid"};
  Field<UIYuHunRecommendItem> item{"item"};
  int32_t heroId_ = 0;
};
const PanelClass<UIYuHunRecommendPanel> kAdvicePanel(panels::UIYuHunRecommendPanel);
const PanelSample kAdviceSample(panels::UIYuHunRecommendPanel, {.args = [] { return Args{10015}; }});

}  // namespace

std::vector<YuHunSlotCtrl*> YuHunGroupCtrl::Slots() const {
  // Hidden slots are included, so they are already filled when they come into sight.
  return node().GetComponentsInChildren<YuHunSlotCtrl>(Inactive::Include);
}

void YuHunGroupCtrl::OnEnable() { Watch(kGroupData, &YuHunGroupCtrl::LoadCurrentHeroYuHunInfos); }

void YuHunGroupCtrl::ShowYuHunInfoByHeroKey(int64_t heroKey) {
  // Another hero starts at the first summary page, while the same hero keeps the page the player
  // had turned to. The selected slot is cleared in both cases.
  if (std::exchange(hero_key_, heroKey) != heroKey) ShowBottomContent(0);
  selected_position_ = 0;
  LoadCurrentHeroYuHunInfos();
}

void YuHunGroupCtrl::SetSlotSelect(int32_t position) {
  // Remembered because each load wipes the marks and has to set them again. Position 0 marks no
  // slot, as positions count from 1.
  selected_position_ = position;
  for (YuHunSlotCtrl* slot : Slots()) slot->SetClickSelectEnable(slot->fixationPos == position);
}

void YuHunGroupCtrl::LoadCurrentHeroYuHunInfos() {
  // The group can be enabled before it has been given a hero, and then there is nothing to load.
  if (hero_key_ < 1) return;
  const WornYuHun worn = YuHunDataCenter::GetHeroYuHunDic(hero_key_);
  for (YuHunSlotCtrl* slot : Slots()) {
    const auto gear = worn.find(slot->fixationPos);
    slot->SetCallbackAction(
        [this](UISuperGridItemCtrl& cell) { onClickSlot(static_cast<YuHunSlotCtrl&>(cell)); });
    slot->SetYuHunData(gear == worn.end() ? nullptr : gear->second);
  }
  // Must follow the loop, since SetYuHunData switches the click selection off on each slot.
  SetSlotSelect(selected_position_);
  node().GetComponentInChildren<YuHunGroupCtrl_Attr>(Inactive::Include)->ShowYuHunAttrs(worn, hero_key_);
  node().GetComponentInChildren<YuHunGroupCtrl_ActivateSuit>(Inactive::Include)->ShowYuHunSuits(worn);
}

void YuHunGroupCtrl::ShowBottomContent(size_t index) {
  // Wraps around, so with two pages index 2 shows the first again. The list must have at least one
  // page, because it is the divisor.
  shown_summary_ = index % orderShowList.size();
  for (size_t i = 0; i < orderShowList.size(); ++i) orderShowList[i]->SetActive(i == shown_summary_);
}

void YuHunGroupCtrl::OnClickRecommendBtn() {
  // The advice goes by base id, while the group holds the key of one particular hero, so his data
  // is needed to get from one to the other.
  if (const auto hero = HeroQueries::GetHeroDataByHeroKey(hero_key_))
    Open(panels::UIYuHunRecommendPanel, hero->heroTmpl->baseheroID);
}

// What the player was asked about comes off, whatever the hero wears by then.
Routine YuHunGroupCtrl::TakeOffAll() {
  // Copied because the group may show another hero by the time the question is answered.
  const int64_t hero = hero_key_;
  std::vector<int64_t> keys;
  for (const auto& [position, gear] : YuHunDataCenter::GetHeroYuHunDic(hero)) keys.push_back(gear->Key());
  // With nothing to take off, the player gets a toast and no question.
  if (keys.empty()) {
    Toast("secStoneInterface58");
    co_return;
  }
  const auto asking = Ask(TextOf("secStoneInterface57"));
  const bool agreed = co_await asking;
  // All stones go in a single request.
  if (agreed) YuhunCGMessage::CG_Unsnatch_Yuhun(hero, keys, true);
}

void YuHunGroupCtrl::OnClickChangeBtn() {
  // The bag opens at the place of the first slot: position 1 gives place 0. A slot that takes any
  // position has a negative number, which is raised to 0.
  const auto slots = Slots();
  // Positions count from 1, the panel's places from 0.
  const int32_t first = slots.empty() ? 0 : std::max(0, slots.front()->fixationPos - 1);
  Open(panels::YuHunBagUIPanel, hero_key_, first);
}

void YuHunGroupCtrl::OnObtain() {
  constexpr int32_t kSoulStones = 39999, kNoGrade = 0;
  constexpr bool kShowsCount = false;
  Open(panels::MaterialOriginPanel, kSoulStones, EItemType::NormalItem, kShowsCount, kNoGrade, "WhereToGet");
}

void YuHunGroupCtrl::OnClickHelpBtn() { ShowHelp("yuhunMainProTips_2"); }

}  // namespace game::soul_gear
