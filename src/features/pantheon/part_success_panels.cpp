/*
 * Shows what an upgrade has brought: one panel compares a part before and after, another lists ten
 * attempts at a star. Both read the latest answers from PantheonDataCenter::State(), so an answer
 * has to be stored before they open. The list redraws itself when a new answer arrives and can
 * send the next ten attempts. On closing, it opens the comparison for the last star among its
 * attempts, naming the attempt by its index in the answer.
 */
#include <algorithm>

#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/PantheonPartUpstarDataUpdate.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "features/pantheon/common.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIStatuePartsTenUpPopup.h"
#include "panels/UIStatuePartsUpLvSuccessPanel.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"

namespace game::pantheon {
namespace {

// Compares a part before and after its last level or, with true, after the attempt that brought a star.
class UIStatuePartsUpLvSuccessPanel : public PanelOf<panels::UIStatuePartsUpLvSuccessPanel> {
 public:
  void OnOpen(bool ofStar, int32_t attempt) override {
    const auto& state = PantheonDataCenter::State();
    // The two kinds of upgrade have separate answers in the store. If the one asked for is absent,
    // nothing is filled in.
    if (!ofStar && state.partUplvData) ShowLevel(*state.partUplvData);
    if (ofStar && state.partUpstarData) ShowStar(*state.partUpstarData, attempt);
  }

 private:
  void ShowLevel(const GC_Part_Uplv_Info_Msg& growth) {
    ShowHead(growth.partCode, growth.startPower, growth.endPower, "");
    // Switched on explicitly, because ShowStar hides this line in the same panel.
    level->node().SetActive(true);
    level->Show(TextOf("Heroes_Level"), Join(growth.startLv), Join(growth.endLv), AttributeLine::kLevelImage);
    ShowChanges(*changes, PantheonDataCenter::GetPartUplvSuccessAttrData(growth.statueId, growth.partCode,
                                                                         growth.startLv, growth.endLv));
    const auto unlocked =
        PantheonDataCenter::GetPartUplvUnlockAppendAttrs(growth.statueId, growth.partCode, growth.endLv);
    // If the level unlocks several attributes, the first is shown; if it unlocks none, the text is
    // empty.
    part::ShowText(appendAttr,
                   {unlocked.empty() ? "" : TextOf("statueTips118", unlocked[0].ToString("{1} +{2}"))});
  }

  void ShowStar(const GC_Part_Upstar_Info_Msg& answer, int32_t index) {
    // The index counts within the stored answer, as in the list that OnClose of the ten attempts
    // searches.
    const auto attempt = EntryAt(ItemsOf(answer.upStarInfoList), index);
    if (!attempt) return;
    part::ShowText(appendAttr, {});
    level->node().SetActive(false);
    // Name, power and star are filled in before the checks below, so they appear even when the
    // attributes cannot be compared.
    ShowHead(answer.partCode, attempt->startPower, attempt->endPower,
             TextOf("statueTips30", attempt->endStar));
    const auto statue = PantheonDataCenter::GetStatue(answer.statueId);
    const auto part = statue ? statue->GetPart(answer.partCode) : nullptr;
    const auto row = PartStarRow(answer.partCode, attempt->startStar);
    // An attempt that stayed on its star has no change of star to compare.
    if (!part || !row || attempt->startStar == attempt->endStar) return;
    constexpr int32_t kStageBefore = 7;  // the star comes with the eighth
    // Both sides use the part's present level and the row of the star it started from, so the
    // difference comes from the last stage alone.
    ShowChanges(*changes, PantheonDataCenter::GetPartUpstarSuccessAttrData(
                              answer.statueId, answer.partCode, part->partLv, GetProPoint(*row, kStageBefore),
                              GetProPoint(*row, Settings().partsStarStageNum)));
  }

  void ShowHead(int32_t partId, int64_t before, int64_t after, std::string_view step) {
    icon->SetInfo(partId, EItemType::StatuePart);
    partName->SetText(AppearanceOf(EItemType::StatuePart, partId).Name());
    part::ShowText(growth, {step});
    power->Show(TextOf("Pantheon_Power"), Format("{0:N0}", before), Format("{0:N0}", after),
                AttributeLine::kPowerImage);
  }

  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> partName{"partName"};
  Field<UILabel> growth{"growth"};
  Field<AttributeLine> level{"level"};
  Field<AttributeLine> power{"power"};
  Field<Node> changes{"changes"};
  Field<UILabel> appendAttr{"appendAttr"};
};

// One of ten attempts. It flies in after those before it.
class UIStatuePartsTenUpPopupItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto attempt = Data<UpStarInfoNData>();
    constexpr std::string_view kPapers[] = {"ui/well", "ui/plate", "ui/plate_gold"};
    // The state is also the index into kPapers, so it is clamped to keep an unexpected value
    // within the array.
    const auto outcome = std::clamp<int32_t>(attempt->state, kProgress, kStar);
    bg->SetSprite(kPapers[outcome]);
    times->SetText(outcome == kProgress ? TextOf("statueTips112", attempt->num)
                   : outcome == kStage  ? TextOf("statueTips26", attempt->endStep)
                                        : TextOf("statueTips30", attempt->endStar));
    critMark->SetActive(attempt->isCrit);
    result->SetText(TextOf(attempt->isCrit ? "statueTips29" : "statueTips27"));
    constexpr std::string_view kUsual = "[81dd7d]+", kCritical = "[edcc2f]+";
    // The opening colour code and the closing [-] enclose the gain, so they have to be passed
    // together.
    progress->SetText(TextOf("statueTips28", attempt->isCrit ? kCritical : kUsual, attempt->plan, "[-]"));
    // A cell flies in the first time it is filled. When it is filled again, it stays in place and
    // just takes the new data.
    if (!std::exchange(has_come_, true)) StartRoutine(FlyIn());
  }

 private:
  Routine FlyIn() {
    constexpr float kFlight = 0.5f, kEach = 0.7f, kWay = 2000;
    // The row is moved aside before the first wait, so it is not seen at its place too early.
    // ReadingWay() sets the side it comes from.
    content->SetPosition({-kWay * ReadingWay(), 0, 0});
    // Row 3 waits 2.1 seconds and lands at 2.6. As 0.7 is longer than the flight of 0.5, each row
    // lands before the next sets off.
    co_await RealSeconds(kEach * static_cast<float>(info->mDataIndex));
    TweenPosition::Start(*content, kFlight, {0, 0, 0});
    co_await RealSeconds(kFlight);
    Land(*Data<UpStarInfoNData>());
  }
  // The last rows come into sight before they arrive.
  void Land(const UpStarInfoNData& attempt) {
    constexpr int kScrollsOn = 5;
    if (attempt.isCrit) {
      // A critical attempt starts slightly enlarged and shrinks back to its normal size.
      content->SetScale(1.06f);
      TweenScale::Start(*content, 0.2f, {1, 1, 1});
    }
    if (attempt.state == kStage) stageEffect->Play();
    if (attempt.state == kStar) starEffect->Play();
    // Row 5 lands after 4 seconds, and the grid then moves to the last row, index 9 of ten,
    // without selecting it. Other rows do not scroll, so this happens once for a list.
    if (info->mDataIndex == kScrollsOn)
      rootGrid->SelectItem(rootGrid->itemInfoCount() - 1, {.beSelect = false, .inTime = 0.3f});
  }

  Field<Node> content{"content"};
  Field<UISprite> bg{"bg"};
  Field<UILabel> times{"times"};
  Field<Node> critMark{"critMark"};
  Field<UILabel> result{"result"};
  Field<UILabel> progress{"progress"};
  Field<UIParticleEffect> stageEffect{"stageEffect"};
  Field<UIParticleEffect> starEffect{"starEffect"};
  bool has_come_ = false;
};

// The last ten attempts at a star, one by one.
class UIStatuePartsTenUpPopup : public PanelOf<panels::UIStatuePartsTenUpPopup> {
 public:
  void OnOpen() override {
    Redraw();
    Listen(EmDataType::PantheonPartUpstarDataUpdate, &UIStatuePartsTenUpPopup::Redraw);
  }
  // The star that one of them has earned is shown afterwards.
  void OnClose() override {
    const auto attempts = Attempts();
    grid->ClearObjList();
    // Searched from the end, so that the latest star is shown if there are several. Without a star
    // no further panel opens.
    for (int32_t i = static_cast<int32_t>(attempts.size()) - 1; i >= 0; --i) {
      if (attempts[static_cast<size_t>(i)]->state == kStar)
        return Open(panels::UIStatuePartsUpLvSuccessPanel, true, i);
    }
  }

  void OnClickUpstarTenBtn() {
    const auto row = NextStar();
    if (!row) return;
    // NextStar() finds a row only if there are attempts, so the answer is certain to exist here.
    const auto& last = *PantheonDataCenter::State().partUpstarData;
    // Statue, site and part are taken from the last answer, so the next ten attempts go to the
    // same part.
    if (AttemptCost(*row, kTenAttempts).Check())
      PantheonCGMessage::CG_Part_Upstar_Info(last.statueId, last.partSite, last.partCode, kTenAttempts, true);
  }

 private:
  static std::vector<Shared<UpStarInfoNData>> Attempts() {
    const auto& answer = PantheonDataCenter::State().partUpstarData;
    // An answer to any other number of attempts counts as none here, which leaves the list empty.
    if (!answer || answer->num != kTenAttempts) return {};
    return ItemsOf(answer->upStarInfoList);
  }
  static Ptr<const statuePartsStarTemplateVO> NextStar() {
    const auto attempts = Attempts();
    if (attempts.empty()) return nullptr;
    // The next attempt starts from the star where the last one ended: if the ten led from star 2
    // to 3, the price comes from row 3.
    return PartStarRow(PantheonDataCenter::State().partUpstarData->partCode, attempts.back()->endStar);
  }
  void Redraw() {
    const auto attempts = Attempts();
    // The old cells are dropped first; one that was kept would have has_come_ set and would not
    // fly in again.
    grid->ClearObjList();
    grid->SetInfoList(attempts, item, {.varyH = true, .bResetPos = true});  // each row flies in by itself
    const auto& last = PantheonDataCenter::State().partUpstarData;
    // Without attempts there may be no answer either, so it is not read; the missing statue then
    // disables the button below.
    const auto statue = attempts.empty() ? nullptr : PantheonDataCenter::GetStatue(last->statueId);
    upStar->SetIsEnabled(statue && statue->CanStarUp(last->partCode, kTenAttempts) == GrowthCheck::Yes);
    const auto next = NextStar();
    // Without a row for a next star there is no price to show, so its node is hidden.
    price->node().SetActive(!!next);
    if (next) price->Show(AttemptCost(*next, kTenAttempts));
  }

  Field<UISuperGrid> grid{"grid"};
  Field<UIStatuePartsTenUpPopupItem> item{"item"};
  Field<PriceCtrl> price{"price"};
  Field<UIButton3> upStar{"upStar"};
};

const ComponentClass<UIStatuePartsTenUpPopupItem> kAttemptClass;
const PanelClass<UIStatuePartsUpLvSuccessPanel> kSuccessPanel(panels::UIStatuePartsUpLvSuccessPanel);
const PanelClass<UIStatuePartsTenUpPopup, &UIStatuePartsTenUpPopup::OnClickUpstarTenBtn> kTenPanel(
    panels::UIStatuePartsTenUpPopup);
// The panel reads a stored answer, so a level is raised first; the 0 chooses the comparison of
// levels.
const PanelSample kSuccessSample(panels::UIStatuePartsUpLvSuccessPanel,
                                 {.player = "veteran",
                                  .before = [] { PantheonCGMessage::CG_Part_Uplv_Info(1, 1, 101, true); },
                                  .args = [] { return Args{0}; }});
// Ten attempts are sent beforehand, since the list stays empty for an answer to any other number.
const PanelSample kTenSample(panels::UIStatuePartsTenUpPopup,
                             {.player = "veteran",
                              .before = [] { PantheonCGMessage::CG_Part_Upstar_Info(1, 1, 101, 10, true); }});

}  // namespace
}  // namespace game::pantheon
