/*
 * Lets the player pick spare equipment, see what it will give, and break it down. The choice isn't
 * held by the panels but by TalentData, so the page, its preview and the cells' marks read one
 * shared list; whoever changes it must redraw both grids. A press on the button runs one routine:
 * question, effect, request. The outer panel owns the two tabs, starts a page when its tab is
 * chosen, passes data notices on to the pages as a "Refresh" message, and empties the choice on
 * closing. The last panel shows gains handed to it.
 */
#include <algorithm>
#include <set>

#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/EquipGiftsCompound.h"
#include "data_types/EquipGiftsDecompose.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/talents/common.h"
#include "features/talents/rules.h"
#include "features/talents/workshop_page.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipmentDecomposPanel.h"
#include "panels/EquipmentDecomposPreviewPanel.h"
#include "panels/EquipmentDecomposRewardPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::talents {
namespace {

using Piece = EquipGiftsPackEquipData;

const Pieces& Chosen() { return TalentData::State().SelectDataList; }
// Needs a piece with equipData, so empty places must be sorted out before the call.
const EquipTemplateVO& RowOf(const Piece& piece) { return *piece.equipData->equipTemplateVO; }

struct Limits {
  int32_t pieces = 0;   // how many may go at once
  int32_t quality = 0;  // up to which a quick choice takes them, and from which the player is asked
};
Limits DecomposeLimits() {
  const auto row = talentConsTemplateVODataCenter::GetTemplateVO(1, true);
  // Without the row both limits are 0: no piece can be chosen, as 0 chosen is already the limit.
  // With a quality of 3, the quick choice takes grades up to 3 and the question comes from grade 3
  // on, so grade 3 falls under both.
  return row ? Limits{row->singleBreakNum, row->singleBreakQuality} : Limits();
}

// One piece of equipment, or an empty place.
class UIEquipGiftsDecomposeItem : public UISuperGridItemCtrl {
 public:
  // Serves both grids; the mark shows just where isCanSelect is set. Icon and mark are switched
  // before the early return, so that a cell which turns empty loses them.
  void SetInfo() override {
    const auto piece = Data<Piece>();
    const bool filled = piece && piece->equipData;
    iconCtrl->node().SetActive(filled);
    selectSpr->SetActive(filled && isCanSelect && TalentData::IsContain(*piece));
    if (!filled) return;
    const EquipTemplateVO& row = RowOf(*piece);
    iconCtrl->SetInfo(row.equipID, EItemType::EquipmentAndDebris);
  }
  void PlayEffect() {
    if (iconCtrl->node().IsActive()) decomposeEffect->Play();
  }

 private:
  Field<bool> isCanSelect{"isCanSelect", false};
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> selectSpr{"selectSpr"};
  Field<UIParticleEffect> decomposeEffect{"decomposeEffect"};
};
const ComponentClass<UIEquipGiftsDecomposeItem, &UIEquipGiftsDecomposeItem::OnClick> kPieceCell;

// Breaks spare equipment down to materials.
class UIEquipGiftsDecomposePanel : public WorkshopPage {
 public:
  void Begin() override {
    leftSuperGrid->SetItemCallbackAction({this, &UIEquipGiftsDecomposePanel::OnPieceClick});
    rightSuperGrid->SetItemCallbackAction({this, &UIEquipGiftsDecomposePanel::OnPieceClick});
    // Values follow the order of the check marks, as ShowChecks counts them from 1.
    types_ = {1, 2, 3, 4};  // all that there are
    grades_ = {1, 2, 3, 4, 5, 6};
    filterGo->SetActive(false);
    Refresh();
  }
  // Empties the choice first, because the pack may no longer hold those pieces and the cells
  // filled by Filter draw their marks from it.
  void Refresh() {
    TalentData::ClearEquipPackData();
    all_ = TalentData::GetPackEquipDatas();
    Filter();
    ShowChosen({.bResetPos = true});
  }

  void OnClickFilter() { filterGo->SetActive(!filterGo->IsActive()); }
  void OnClickFilterType(int32_t type) { Toggle(types_, type); }
  void OnClickFilterGrade(int32_t grade) { Toggle(grades_, grade); }

  void OnClickQuickPutIn() {
    const Limits limits = DecomposeLimits();
    const size_t before = Chosen().size();
    if (std::ssize(Chosen()) >= limits.pieces) return Toast("talentTips69");
    // Goes through the filtered list alone, in its order, until the limit is reached: with 8
    // chosen of 10, it stops once two more are in.
    for (const Piece& piece : listed_) {
      if (std::ssize(Chosen()) >= limits.pieces) break;
      if (RowOf(piece).grade <= limits.quality) TalentData::AddEquipPackData(piece);
    }
    if (Chosen().size() == before) Toast("talentTips70");
    ShowChosen({.bResetPos = true});
    ShowMarks();
  }
  void OnClickPreview() {
    if (Chosen().empty()) return Toast("talentTips71");
    Open(panels::EquipmentDecomposPreviewPanel);
  }
  void OnClickDecompose() {
    if (Chosen().empty()) return Toast("talentTips71");
    StartRoutine(Decompose());
  }

 private:
  void Toggle(std::set<int32_t>& wanted, int32_t value) {
    // erase returns 0 when the value wasn't there, and then it is put in: from {1, 2, 3, 4} a tap
    // on 3 leaves {1, 2, 4}, and a second one brings it back.
    if (!wanted.erase(value)) wanted.insert(value);
    Filter();
  }
  // Changes what is listed, not what is chosen: a piece that is filtered out stays in the choice.
  void Filter() {
    ShowChecks(filterEquipType, types_);
    ShowChecks(filterEquipGrade, grades_);
    listed_ = Where(all_, [&](const Piece& piece) {
      return types_.contains(RowOf(piece).equipType) && grades_.contains(RowOf(piece).grade);
    });
    rightSuperGrid->SetInfoList(listed_, rightGridTemplate, {.bResetPos = true});
  }
  static void ShowChecks(const std::vector<Ref<Node>>& checks, const std::set<int32_t>& wanted) {
    // The first check stands for value 1, the second for 2 and so on.
    for (int32_t value = 1; const Ref<Node>& check : checks) check->SetActive(wanted.contains(value++));
  }
  void ShowChosen(GridUpdate how) {
    const int32_t most = DecomposeLimits().pieces;
    tipLabel->SetText(TextOf("talentTips75", Chosen().size(), most));
    decompose->SetState(!Chosen().empty());
    // A copy, since sorting and padding must not reach the shared choice.
    Pieces places = Chosen();
    // Highest grade first, then the lowest equipID: the grade is negated so that 5 comes before 3.
    std::ranges::stable_sort(
        places, {}, [](const Piece& piece) { return std::pair(-RowOf(piece).grade, RowOf(piece).equipID); });
    // Fills up with empty places, so 3 chosen of 10 show 7 of them. This just grows the list; a
    // choice above the limit isn't cut.
    if (std::ssize(places) < most) places.resize(static_cast<size_t>(most));
    leftSuperGrid->SetInfoList(places, leftGridTemplate, how);
  }
  void ShowMarks() {
    for (const auto& cell : rightSuperGrid->itemObjList()) cell->SetInfo();
  }

  // Puts a piece in, or takes it out again.
  void OnPieceClick(UISuperGridItemCtrl& cell) {
    // Both grids call this, so a piece can be taken out from either side. The limit is looked at
    // just when adding, so a full choice can still be reduced.
    const auto found = cell.Data<Piece>();
    if (!found || !found->equipData) return;
    const Piece piece = *found;
    if (TalentData::IsContain(piece)) {
      TalentData::RemoveEquipPackData(piece);
    } else if (std::ssize(Chosen()) >= DecomposeLimits().pieces) {
      return Toast("talentTips69");
    } else {
      TalentData::AddEquipPackData(piece);
    }
    ShowChosen({});
    ShowMarks();
  }

  Routine Decompose() {
    constexpr double kShow = 0.8;  // seconds
    // Built before the first wait, so the request holds what was chosen at the press.
    const auto order = DecomposeOrder(Chosen());
    const int32_t precious = DecomposeLimits().quality;
    if (std::ranges::any_of(Chosen(), [=](const Piece& piece) { return RowOf(piece).grade >= precious; })) {
      const auto asking = Ask(TextOf("talentTips72"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // Blocks touches after the question, which needs them to be answered.
    const auto block = BlockTouches();
    for (const auto& cell : leftSuperGrid->itemObjList())
      dynamic_cast<UIEquipGiftsDecomposeItem&>(*cell).PlayEffect();
    co_await RealSeconds(kShow);
    const auto asking = Send<GC_Equip_Resolve_Msg>(EquiptalentCGMessage::CG_Equip_Resolve, *order);
    co_await asking;
  }

  Field<UISuperGrid> leftSuperGrid{"leftSuperGrid"};
  Field<UIEquipGiftsDecomposeItem> leftGridTemplate{"leftGridTemplate"};
  Field<UISuperGrid> rightSuperGrid{"rightSuperGrid"};
  Field<UIEquipGiftsDecomposeItem> rightGridTemplate{"rightGridTemplate"};
  Field<Node> filterGo{"filterGo"};
  Field<std::vector<Ref<Node>>> filterEquipType{"filterEquipType"};
  Field<std::vector<Ref<Node>>> filterEquipGrade{"filterEquipGrade"};
  Field<UILabel> tipLabel{"tipLabel"};
  Field<UIButton3> decompose{"decompose"};
  Pieces all_, listed_;
  std::set<int32_t> types_, grades_;
};
const ComponentClass<
    UIEquipGiftsDecomposePanel, &UIEquipGiftsDecomposePanel::Refresh,
    &UIEquipGiftsDecomposePanel::OnClickFilter, &UIEquipGiftsDecomposePanel::OnClickFilterType,
    &UIEquipGiftsDecomposePanel::OnClickFilterGrade, &UIEquipGiftsDecomposePanel::OnClickQuickPutIn,
    &UIEquipGiftsDecomposePanel::OnClickPreview, &UIEquipGiftsDecomposePanel::OnClickDecompose>
    kDecomposePage;

// The workshop: equipment becomes materials on its first tab, and materials become better ones on its second.
class UIEquipGiftsDecomposeCompoundPanel : public PanelOf<panels::EquipmentDecomposPanel> {
 public:
  void OnOpen(int32_t tab) override {
    tabCtrl->OnTabSelected = {this, &UIEquipGiftsDecomposeCompoundPanel::OnTabSelected};
    // Reset before SelectTab: otherwise opening on the tab shown last would look like no change,
    // and its page wouldn't begin.
    curTabIndex_ = -1;
    tabCtrl->SelectTab(tab);
    Listen(EmDataType::EquipGiftsDecompose, &UIEquipGiftsDecomposeCompoundPanel::OnDecomposed);
    Listen(EmDataType::EquipGiftsCompound, &UIEquipGiftsDecomposeCompoundPanel::OnCompounded);
  }
  // The choice lives in TalentData and would outlast the panel.
  void OnClose() override { TalentData::ClearEquipPackData(); }

 private:
  void OnTabSelected(int index) {
    // Stores the new tab and compares the old one in a single step, so a second tap on the open
    // tab doesn't restart its page and lose the choice.
    if (std::exchange(curTabIndex_, index) == index) return;
    title->SetText(TextOf(index == 0 ? "talentTips41" : "talentTips54"));
    (index == 0 ? *decomposePanel : *compoundPanel).Begin();
  }
  // The field's type is WorkshopPage, so Refresh is reached by name through the node.
  void OnDecomposed() { decomposePanel->node().Send("Refresh", {}); }
  void OnCompounded() { compoundPanel->node().Send("Refresh", {}); }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UILabel> title{"title"};
  Field<WorkshopPage> decomposePanel{"decomposePanel"};
  Field<WorkshopPage> compoundPanel{"compoundPanel"};
  int curTabIndex_ = -1;
};
const PanelClass<UIEquipGiftsDecomposeCompoundPanel> kWorkshop(panels::EquipmentDecomposPanel);
const PanelSample kWorkshopSample(panels::EquipmentDecomposPanel, {.player = "veteran"});

// What the chosen pieces will give for certain.
class UIEquipGiftsDecomposePreviewPanel : public PanelOf<panels::EquipmentDecomposPreviewPanel> {
 public:
  void OnOpen() override { awards->ShowAwards(CertainReturns(Chosen()).ToRewardData()); }

 private:
  Field<AwardGridCtrl> awards{"awards"};
};
const PanelClass<UIEquipGiftsDecomposePreviewPanel> kPreview(panels::EquipmentDecomposPreviewPanel);
const PanelSample kPreviewSample(panels::EquipmentDecomposPreviewPanel,
                                 {.player = "veteran", .args = [] {
                                    // The preview takes no arguments and reads the shared choice,
                                    // so the sample fills that.
                                    for (const Piece& piece : TalentData::GetPackEquipDatas())
                                      TalentData::AddEquipPackData(piece);
                                    return Args();
                                  }});

// What was gained for certain, and by luck.
class UIEquipGiftsDecomposeAwardPanel : public PanelOf<panels::EquipmentDecomposRewardPanel> {
 public:
  void OnOpen(AwardList certain, AwardList by_luck) override {
    titleEffect->Play();
    fixedAwardCtrl->ShowAwards(certain);
    randomAwardCtrl->ShowAwards(by_luck);
    lucky->SetActive(!ItemsOf(by_luck).empty());
  }

 private:
  Field<UIParticleEffect> titleEffect{"titleEffect"};
  Field<AwardGridCtrl> fixedAwardCtrl{"fixedAwardCtrl"};
  Field<AwardGridCtrl> randomAwardCtrl{"randomAwardCtrl"};
  Field<Node> lucky{"lucky"};
};
const PanelClass<UIEquipGiftsDecomposeAwardPanel> kGains(panels::EquipmentDecomposRewardPanel);
const PanelSample kGainsSample(panels::EquipmentDecomposRewardPanel,
                               {.player = "veteran", .args = [] {
                                  return Args{Rewards{{EItemType::NormalItem, 104, 24}}.ToRewardData(),
                                              Rewards{{EItemType::NormalItem, 413, 2}}.ToRewardData()};
                                }});

}  // namespace
}  // namespace game::talents
