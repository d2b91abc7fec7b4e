/*
 * Fills small pieces of interface text from what a caller hands in, from a list item's data or
 * from a table row. A missing bonus hides its whole line. The note of an empty list fills itself
 * when it is enabled and finds its row by goToID again on each click, so the ID must be set before
 * the node is enabled.
 */
#include "widgets/texts/small_lines.h"

#include "data/go_to.h"
#include "data/help.h"
#include "data/items/item_info.h"
#include "data/role/role_data_center.h"
#include "data/soul_gear/soul_gear.h"
#include "data/system/system_data_center.h"
#include "engine/text.h"
#include "engine/ui/box.h"
#include "engine/ui/markup.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/city.h"
#include "tables/rows/club.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"

namespace game {

static const ComponentClass<AddAttCtrl> kBonusLineClass;
static const ComponentClass<BettingItemCtrl> kBettingItemClass;
static const ComponentClass<ClubNameCtrl> kClubNameClass;
static const ComponentClass<UIEmptyGoToCtrl, &UIEmptyGoToCtrl::ClickGoToBtn> kEmptyGoToClass;

void AddAttCtrl::SetArrCtrlShow(const Shared<AddAtt>& dataBean) {
  node().SetActive(dataBean != nullptr);
  if (!dataBean) return;
  part::ShowImage(icon, MUtils::GetAttrIconID(EmHeroAttributes{dataBean->attid}));
  part::Write(attributeName, {AddAttHelper::GetAttrName(*dataBean)});
  part::Write(attributeVal, {isShowPlus ? "+ " : "", AddAttHelper::GetAttrVal(*dataBean)});
}

void AddAttCtrl::SetLabelColor(Color color) {
  attributeName->SetColor(color);
  attributeVal->SetColor(color);
}

// The colours come from the two default fields, not from what the labels had before SetLabelColor.
void AddAttCtrl::ResetLabelColor() {
  attributeName->SetColor(defaultNameColor);
  attributeVal->SetColor(defaultValColor);
}

void BettingItemCtrl::SetInfo() {
  const auto bet = Data<Rolemammon>();
  const int64_t minutes =
      SystemDataCenter::ConvertTimeSpanToDateTime(bet->time).time_since_epoch().count() / 60000;
  // Whole days drop out: 1505 minutes are 25 hours and 5 minutes, shown as 01:05.
  labelTime->SetText(Format("{0:D2}:{1:D2}", minutes / 60 % 24, minutes % 60));
  labelReward->SetText(TextOf("Betting_PlayerBettingMsg", EscapeMarkup(bet->name), bet->diamond));
}

void ClubNameCtrl::SetData(std::string_view clubName, int32_t lv, int32_t memberNumber, bool showSelfMark) {
  // The row serves only the member label, so without that label it isn't looked up.
  const auto level = memberNumberLabel ? ClubTemplateVODataCenter::GetTemplateVO(lv, true) : nullptr;
  part::Write(nameLabel, {EscapeMarkup(clubName)});
  part::Write(lvLabel, {TextOf("Level_Short", lv)});
  // With 12 members and a clubNum of 30 this reads 12/30; without a row for the level, just 12.
  part::Write(memberNumberLabel, {memberNumber, level ? Join("/", level->clubNum) : ""});
  part::Show(selftMark, showSelfMark);
}

void UIEmptyGoToCtrl::SetData() {
  const auto row = EmptyGoToTemplateVODataCenter::GetTemplateVO(goToID, false);
  if (!row) return LogError("EmptyGoToTemplateVO is Null!");
  part::Write(emptyTip, {TextOf(row->textContent)});
  if (photoTexture) photoTexture->SetTexture(row->imageID);
}

void UIEmptyGoToCtrl::ClickGoToBtn() {
  const auto row = EmptyGoToTemplateVODataCenter::GetTemplateVO(goToID, false);
  // An argument that is no number is checked as function 0.
  if (row &&
      RoleDataCenter::IsFunctionOpenedAndShowTips(ParseNumber<int32_t>(row->goTo1Argument).value_or(0)))
    GoTo(row->gotoId);
}

}  // namespace game
