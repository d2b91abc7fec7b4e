/*
 * Lets the player pick spare parts and break them up for pantheon currency. The choice lives in
 * the shared pantheon state, not in the panel: taps on either grid and the quick fill change it
 * there, and a redraw then rebuilds both grids, the count and the yield from it. The panel itself
 * keeps the full list of units, which the grade toggles filter for the right grid. Breaking up
 * runs as a routine that may ask first, plays an effect and then sends the request; the update
 * that is listened for starts the choice afresh.
 */
#include <algorithm>

#include "data_types/PantheonDecompose.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/pantheon/common.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CombineShopPanel.h"
#include "panels/UIPantheonDecomposePanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"

namespace game::pantheon {
namespace {

using Units = std::vector<PantheonPackPartsData>;

// A reference into the shared state, so it changes with each add, remove or clear. Whoever needs
// the choice as it was at one moment must copy it.
const Units& Chosen() { return PantheonDataCenter::State().SelectPartsData; }

// One unit of a part; without one, an empty place of the block.
class PantheonDecomposeItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto unit = Data<PantheonPackPartsData>();
    iconCtrl->SetShown(bool(unit->partData));
    if (unit->partData) iconCtrl->SetPantheonPartsWithOutName(unit->partData->partCode, 0);
    // Both grids use this class, and the mark needs isCanSelect, which is false unless a
    // template's own field sets it.
    selectSpr->SetActive(isCanSelect && unit->partData && PantheonDataCenter::IsContain(*unit));
  }
  void PlayEffect() {
    if (Data<PantheonPackPartsData>()->partData) decomposeEffect->Play();
  }

 private:
  Field<bool> isCanSelect{"isCanSelect", false};
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> selectSpr{"selectSpr"};
  Field<UIParticleEffect> decomposeEffect{"decomposeEffect"};
};

// Turns spare parts into marble.
class PantheonDecomposePanel : public PanelOf<panels::UIPantheonDecomposePanel> {
 public:
  PantheonDecomposePanel() { isFullscreen = true; }

  void OnOpen() override {
    leftSuperGrid->SetItemCallbackAction({this, &PantheonDecomposePanel::OnLeftItemClick});
    rightSuperGrid->SetItemCallbackAction({this, &PantheonDecomposePanel::OnRightItemClick});
    // All grades must be on before BeginAnew, which reads the toggles through Offered.
    for (UIToggle* grade : Grades()) grade->SetValue(true, false);
    BeginAnew();
    Listen(EmDataType::PantheonDecompose, &PantheonDecomposePanel::BeginAnew);
  }
  void OnClose() override { PantheonDataCenter::ClearPartsPackData(); }

  // Hides qualities; what is chosen stays so.
  void OnFilter() { ShowOffered({.bResetPos = true}); }
  void OnClickQuickPutIn() {
    if (Chosen().size() >= Room()) return Toast("statueTips126");
    // The fill works on the filtered units, so a grade that is switched off is not put in. Its
    // quality limit is the same setting above which Break asks before going on.
    const Units added = QuickFill(Offered(), Chosen(), Settings().statueSacrificeBreakQuality, Room());
    if (added.empty()) Toast("statueTips123");
    for (const auto& unit : added) PantheonDataCenter::AddPartsPackData(unit);
    Redraw();
  }
  void OnClickDecompose() {
    if (Chosen().empty()) return Toast("statueTips124");
    // One run at a time: while the question, the effect or the request of an earlier tap is
    // pending, a further tap starts nothing.
    if (!breaking_ || breaking_->Done()) breaking_ = StartRoutine(Break(ResolveList(Chosen())));
  }
  void OnClickShop() {
    constexpr int32_t kPantheonShop = 18;
    Open(panels::CombineShopPanel, kPantheonShop);
  }

 private:
  // The floor of 0 comes before the cast, since a negative setting would otherwise turn into a
  // huge size and the choice would have no limit.
  static size_t Room() { return static_cast<size_t>(std::max(0, Settings().statueSacrificeBreakNum)); }
  std::vector<UIToggle*> Grades() const {
    return filterPartsGrade->GetComponentsInChildren<UIToggle>(Inactive::Include);
  }

  // Each change of the bag numbers its units anew, so the choice ends with it.
  void BeginAnew() {
    PantheonDataCenter::ClearPartsPackData();
    // Must be fetched before Redraw, which filters this copy and does not go back to the data
    // center.
    all_ = PantheonDataCenter::GetPackPartsDatas();
    Redraw();
  }
  void Redraw() {
    ShowChosen();
    ShowOffered({});
  }

  // The toggles stand for grades by their order, starting at 2. A unit of grade 4 has place 2 and
  // so depends on the third toggle; a grade below 2 or beyond the last toggle is not offered at
  // all. The filter works on a copy, so all_ stays whole and a toggle switched on again brings its
  // units back.
  Units Offered() const {
    constexpr int32_t kFirstGrade = 2;
    const auto grades = Grades();
    Units offered = all_;
    std::erase_if(offered, [&](const PantheonPackPartsData& unit) {
      const int32_t place = unit.GetPartsGrade() - kFirstGrade;
      return place < 0 || place >= std::ssize(grades) || !grades[static_cast<size_t>(place)]->Value();
    });
    return offered;
  }
  void ShowOffered(GridUpdate how) { rightSuperGrid->SetInfoList(Offered(), rightGridTemplate, how); }
  void ShowChosen() {
    Units places = Chosen();
    // Fills up with units that have no part, which the cells draw as empty places: with room for
    // 10 and 3 chosen, 7 are added. Taking the larger number keeps a choice that exceeds the room
    // from being cut.
    places.resize(std::max(places.size(), Room()));
    leftSuperGrid->SetInfoList(places, leftGridTemplate);
    tipLabel->SetText(TextOf("statueTips49", Chosen().size(), Room()));
    yield->ShowGain({EItemType::PantheonCurrency, 0, YieldOf(Chosen())});
  }

  void OnRightItemClick(UISuperGridItemCtrl& cell) {
    const PantheonPackPartsData unit = *cell.Data<PantheonPackPartsData>();
    // A tap on the right grid toggles: a chosen unit goes back even when the block is full, and
    // the room counts only for a new one.
    if (PantheonDataCenter::IsContain(unit)) {
      PantheonDataCenter::RemovePartsPackData(unit);
    } else if (Chosen().size() < Room()) {
      PantheonDataCenter::AddPartsPackData(unit);
    } else {
      return Toast("statueTips126");
    }
    Redraw();
  }
  void OnLeftItemClick(UISuperGridItemCtrl& cell) {
    const PantheonPackPartsData unit = *cell.Data<PantheonPackPartsData>();
    // The empty places added by ShowChosen can be tapped too, and have nothing to remove.
    if (!unit.partData) return;
    PantheonDataCenter::RemovePartsPackData(unit);
    Redraw();
  }

  // What was chosen at the tap is broken up, whatever comes while the effect plays.
  Routine Break(Shared<List<Shared<PartResolveNData>>> parts) {
    // One chosen part above the limit is enough to ask. With a limit of 3, a part of grade 4
    // brings the question and one of grade 3 does not.
    const bool precious = std::ranges::any_of(Chosen(), [](const PantheonPackPartsData& unit) {
      return unit.GetPartsGrade() > Settings().statueSacrificeBreakQuality;
    });
    if (precious) {
      const auto asking = Ask(TextOf("statueTips127"));
      const bool agreed = co_await asking;
      // A refusal sends nothing and leaves the choice as it stands.
      if (!agreed) co_return;
    }
    // Lives as long as the routine, so it covers both the second of the effect and the wait for
    // the answer.
    const BlockToken block = BlockTouches();
    // The cast rests on the left grid being filled from leftGridTemplate, whose type is
    // PantheonDecomposeItem; a template of another class would need a change here.
    for (const auto& cell : leftSuperGrid->itemObjList())
      static_cast<PantheonDecomposeItem&>(*cell).PlayEffect();
    co_await RealSeconds(1);
    // The outcome is not looked at here. The choice is cleared by BeginAnew when the
    // PantheonDecompose update arrives.
    const auto breaking = Send(PantheonCGMessage::CG_Part_Resolve, *parts);
    co_await breaking;
  }

  Field<UILabel> tipLabel{"tipLabel"};
  Field<PriceCtrl> yield{"yield"};
  Field<Node> filterPartsGrade{"filterPartsGrade"};
  Field<UISuperGrid> leftSuperGrid{"leftSuperGrid"};
  Field<PantheonDecomposeItem> leftGridTemplate{"leftGridTemplate"};
  Field<UISuperGrid> rightSuperGrid{"rightSuperGrid"};
  Field<PantheonDecomposeItem> rightGridTemplate{"rightGridTemplate"};
  // All units as of the last BeginAnew, before the grades are filtered.
  Units all_;
  Shared<RoutineRun> breaking_;
};

const ComponentClass<PantheonDecomposeItem> kUnitClass;
const PanelClass<PantheonDecomposePanel, &PantheonDecomposePanel::OnFilter,
                 &PantheonDecomposePanel::OnClickQuickPutIn, &PantheonDecomposePanel::OnClickDecompose,
                 &PantheonDecomposePanel::OnClickShop>
    kBreakPanel(panels::UIPantheonDecomposePanel);
const PanelSample kBreakSample(panels::UIPantheonDecomposePanel, {.player = "veteran"});

}  // namespace
}  // namespace game::pantheon
