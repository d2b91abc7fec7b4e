/*
 * Shows how far a part has come towards its next star, sends attempts and plays back their
 * outcome. A click sends a request; the answer arrives through OnPolished, and Present counts
 * through its attempts and opens a dialog if a stage or a star was reached. Closing that dialog
 * starts CelebrateStar when a star was earned. Meanwhile counts_up_ and reached_ keep Show from
 * drawing the final values too early.
 */
#include "features/pantheon/part_star_page.h"

#include <algorithm>

#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/PantheonPartUpstarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "shell/toast.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"

// The page on which a statue's part earns its stars.
namespace game::pantheon {
namespace {

const ComponentClass<UIStatuePartsUpstarPanel, &UIStatuePartsUpstarPanel::OnClickUpstarBtn,
                     &UIStatuePartsUpstarPanel::OnClickUpstarResultTipsClose>
    kStarPageClass;

}  // namespace

void UIStatuePartsUpstarPanel::OnEnable() {
  partUpstarTip->node().SetActive(false);
  subscriptions_.Listen(EmDataType::PantheonPartUpstarDataUpdate, this,
                        &UIStatuePartsUpstarPanel::OnPolished);
}

void UIStatuePartsUpstarPanel::OnDisable() {
  subscriptions_.End();
  // Both marks that hold Show back are cleared, or the page could refuse to draw the same part
  // when it is enabled again.
  reached_ = nullptr;
  counts_up_ = false;
}

void UIStatuePartsUpstarPanel::Show(int32_t statueId, const PartInfoNData& part) {
  // The surrounding panel calls this on its redraws, when the store may already hold the result
  // that Present is still counting up to. The same part is therefore skipped until the count has
  // ended and a star earned has been passed to CelebrateStar. Another part is drawn at once.
  if ((counts_up_ || reached_) && statue_id_ == statueId && part_id_ == part.partCode) return;
  statue_id_ = statueId;
  part_id_ = part.partCode;
  part::ShowStars(*starLvs, part.partStar);
  ShowProgress(part.partCode, part.partStar, part.starPlan, part.partPower);
}

void UIStatuePartsUpstarPanel::ShowProgress(int32_t partId, int32_t star, int32_t progress, int64_t power) {
  const auto part = statuePartsTemplateVODataCenter::GetTemplateVO(partId, false);
  const bool at_top = part && star >= part->starLimit;
  belowMaximum->SetActive(!at_top);
  disableUpstar->SetActive(at_top);
  partPower->SetText(Format("{0:N0}", power));
  // At the limit there is no next star to work for, so the row of the last one earned is read at
  // its full number of stages: with a limit of 5, star 5 uses row 4.
  const auto row = PartStarRow(partId, at_top ? star - 1 : star);
  if (!row) return;
  if (at_top) {
    upStarSlider->SetValue(1);
    progressText->SetText("");
    return curAttr->SetText(Join("+", Percentage(GetProPoint(*row, Settings().partsStarStageNum))));
  }
  const PartStarAttrs attrs = GetPartCurAttrs(*row, progress);
  // A progress of 30 out of 120 fills a quarter. The lower bound of 1 prevents a division by zero.
  upStarSlider->SetValue(static_cast<float>(progress) / static_cast<float>(std::max(1, row->progress)));
  part::ShowCount(progressText, progress, row->progress);
  curAttr->SetText(Join("+", Percentage(attrs.bonus)));
  nextAddAttr->SetText(Join("+", Percentage(attrs.growth)));
  critText->SetText(Percentage(attrs.crit));
  upStarOne->Show(AttemptCost(*row, 1));
  upStarTen->Show(AttemptCost(*row, kTenAttempts));
}

void UIStatuePartsUpstarPanel::OnClickUpstarBtn(int32_t times) {
  const auto statue = PantheonDataCenter::GetStatue(statue_id_);
  const auto part = statue ? statue->GetPart(part_id_) : nullptr;
  // Price and row follow the star in the store, which can be ahead of the one on the page.
  const auto row = part ? PartStarRow(part_id_, part->partStar) : nullptr;
  if (row && AttemptCost(*row, times).Check())
    PantheonCGMessage::CG_Part_Upstar_Info(statue_id_, part->partSite, part_id_, times, true);
}

void UIStatuePartsUpstarPanel::OnPolished(const Value& told) {
  const auto& answer = PantheonDataCenter::State().partUpstarData;
  // The value told just signals news; the attempts come from the store. Present reads the first
  // attempt without a check, so an empty list has to stop here.
  if (!told.IsNone() && answer && !ItemsOf(answer->upStarInfoList).empty()) StartRoutine(Present(answer));
}

// Several attempts are shown one after the other; what they have led to comes last.
Routine UIStatuePartsUpstarPanel::Present(Shared<GC_Part_Upstar_Info_Msg> answer) {
  // The routine owns a share of the answer, so this reference outlasts the waits below even if the
  // store receives a newer one.
  const auto& attempts = *answer->upStarInfoList;
  of_several_ = answer->num > 1;
  counts_up_ = true;
  part::ShowStars(*starLvs, attempts.front()->startStar);
  {
    // Touches stay blocked until this scope ends, and a single attempt blocks none. Ten attempts
    // at half a second each take five seconds.
    const BlockToken block = of_several_ ? BlockTouches() : nullptr;
    for (const auto& attempt : attempts) {
      ShowProgress(answer->partCode, attempt->endStar, attempt->curPlan, attempt->endPower);
      effect->Play();
      if (attempt->state == kProgress) {
        Toast(attempt->isCrit ? "statueTips56" : "statueTips55", attempt->plan);
      } else if (attempt->state == kStage && of_several_) {
        // A single attempt needs no toast for its stage, because the dialog opened below tells of
        // it.
        Toast("statueTips171");
      }
      if (of_several_) co_await RealSeconds(0.5);
    }
  }
  for (const auto& attempt : attempts) {
    // Each stage or star overwrites the dialog of the one before: after stages 3 and 4 it shows 4.
    if (attempt->state != kProgress) ShowStage(*attempt, answer->partCode);
    if (attempt->state == kStar) reached_ = attempt;
  }
  counts_up_ = false;
}

void UIStatuePartsUpstarPanel::ShowStage(const UpStarInfoNData& attempt, int32_t partId) {
  const auto row = PartStarRow(partId, attempt.startStar);
  if (!row) return;
  // Earning a star completes the last stage of startStar, so the full number of stages is taken
  // instead of endStep.
  const int32_t stage = attempt.state == kStar ? Settings().partsStarStageNum : attempt.endStep;
  stageTitle->SetText(TextOf("statueTips26", stage));
  startValue->SetText(Join("+", Percentage(GetProPoint(*row, attempt.startStep))));
  curValue->SetText(Join("+", Percentage(GetProPoint(*row, stage))));
  partUpstarTip->Show(true);
}

void UIStatuePartsUpstarPanel::OnClickUpstarResultTipsClose() {
  partUpstarTip->Show(false);
  // Emptying reached_ at once means that a second close starts nothing and that Show may draw
  // again.
  if (reached_) StartRoutine(CelebrateStar(std::exchange(reached_, nullptr), of_several_));
}

Routine UIStatuePartsUpstarPanel::CelebrateStar(Shared<UpStarInfoNData> attempt, bool of_several) {
  Routine success = PlayUndisturbed(upstarSuccEffect, 1.8f);
  co_await std::move(success);
  const int32_t last = static_cast<int32_t>(starLvs->Children().size()) - 1;
  // Star 3 is child 2. The clamp keeps the index within the children for a star of 0 or one past
  // the last.
  const Node& star = *starLvs->Children()[static_cast<size_t>(std::clamp(attempt->endStar - 1, 0, last))];
  starChangeEffect->node().SetWorldPosition(star.WorldPosition());
  Routine change = PlayUndisturbed(starChangeEffect, 0.7f);
  co_await std::move(change);
  part::ShowStars(*starLvs, attempt->endStar);
  // A star at attempt 6 of ten names that attempt; one earned at the tenth or by a single attempt
  // gets the plain text.
  const bool early = of_several && attempt->num < kTenAttempts;
  UIPopTipsManager::PopText(early ? TextOf("statueTips154", attempt->num) : TextOf("statueTips153"));
}

}  // namespace game::pantheon
