/*
 * Fills the dialogs over the tower's panel from the shared climb state and the template tables,
 * and passes the player's choices on as requests. Filling and opening are mostly separate steps:
 * SetData writes the widgets and the caller opens the page, while the tip page does both in Show.
 * A page that hides itself after a choice does not call `closed`; that callback belongs to Close
 * and lets the owner go on to whatever comes next.
 */
#include "features/infinite_tower/pages.h"

#include "data/heroes/hero_texts.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/pvp/pvp_data_center.h"
#include "enums/items.h"
#include "features/infinite_tower/tower_rules.h"
#include "framework/panels/open.h"
#include "panels/ArenaLineUpPanel.h"
#include "shell/ask.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/items/item_marks.h"

namespace game::infinite_tower {
namespace {

using Tower = InfiniteTowerDataCenter;

const ComponentClass<TowerPage, &TowerPage::Close> kPageClass;
const ComponentClass<ChooseAttributeItemCtrl> kChoiceClass;
const ComponentClass<InfiniteTowerPanelChooseAttributePage,
                     &InfiniteTowerPanelChooseAttributePage::OnAttributeClicked>
    kChoicePage;
const ComponentClass<InfiniteTowerPanelAdditionalAttributesPage> kAttributesPage;
const ComponentClass<InfiniteTowerPanelExtraRewardAttributeTipPage> kTipPage;
const ComponentClass<InfiniteTowerPanelMysteriousFloorPage,
                     &InfiniteTowerPanelMysteriousFloorPage::OnChallengeBtnClicked,
                     &InfiniteTowerPanelMysteriousFloorPage::OnEmbattleBtnClicked>
    kMysteryPage;
const ComponentClass<InfiniteTowerPanelInfiniteTreasurePage,
                     &InfiniteTowerPanelInfiniteTreasurePage::OnBuyBtnClicked>
    kTreasurePage;
const ComponentClass<TowerSweepRow> kSweepRowClass;
const ComponentClass<InfiniteTowerPanelSweepResultPage> kSweepPage;

constexpr int32_t kTreasureBought = 2;
constexpr size_t kShownMysteryRewards = 3;

}  // namespace

// Hides before it calls back, because the listener may ask IsOpen. After a sweep the panel redraws
// itself from `closed`, and that redraw returns at once while the result page still counts as
// open.
void TowerPage::Close() {
  Hide();
  closed();
}

void ChooseAttributeItemCtrl::SetData(const AddAtt& bonus, bool isFree) {
  const EmHeroAttributes attribute = AttributeOf(bonus.atttype);
  const auto row = AttributeBonusTemplateVODataCenter::GetTemplateVO(bonus.attid, true);
  const int32_t price = row ? row->useStar : std::numeric_limits<int32_t>::max();  // unknown: never to be had
  // Kept for the page's check on a click. A free bonus passes with no stars at all, since 0 < 0 is
  // false.
  needStars = isFree ? 0 : price;
  attributeIcon->SetImage(MUtils::GetAttrIconID(attribute));
  labelAttributeName->SetText(MUtils::GetHeroAttibuteName(attribute, false));
  labelAttributeValue->SetText(Join("+", PercentText(bonus.attvalue)));
  labelCost->SetText(isFree ? TextOf("Tower_Free") : Join(row ? row->useStar : 0));
}

// Without any stars one bonus is free.
void InfiniteTowerPanelChooseAttributePage::SetData() {
  // The climb must have been received before this is called, as it is read without a check.
  const auto& climb = *Tower::State().climbInfo;
  const auto& offers = ItemsOf(climb.selectAttList);
  availableStars->SetText(climb.currentstar > 0 ? TextOf("Tower_StarsToSpend", climb.currentstar)
                                                : TextOf("Tower_FreeChoice"));
  // The widgets are a fixed set: with two offers the first two are filled and the rest are hidden.
  for (size_t i = 0; i < itemCtrlArray.size(); ++i) {
    itemCtrlArray[i]->node().SetActive(i < offers.size());
    if (i < offers.size()) itemCtrlArray[i]->SetData(*offers[i], climb.currentstar == 0);
  }
}

void InfiniteTowerPanelChooseAttributePage::OnAttributeClicked(int index) {
  const auto& climb = *Tower::State().climbInfo;
  const auto& offers = ItemsOf(climb.selectAttList);
  // A negative index becomes a huge unsigned number, so the comparison with the sizes below
  // rejects it as well.
  const auto at = static_cast<size_t>(index);
  if (at >= offers.size() || at >= itemCtrlArray.size()) return LogError("no attribute data");
  if (climb.currentstar < itemCtrlArray[at]->needStars) return Toast("Id_General_InsufficientItem");
  // The bonus is named by its id and not by its place in the list. The page then hides without
  // waiting for an answer.
  ClimbCGMessage::CG_Select_Att(offers[at]->attid, true);
  Hide();
}

void InfiniteTowerPanelAdditionalAttributesPage::SetData() {
  // Types count from 1, so there is one slot more than lines and slot 0 stays unused: with four
  // lines, types 1 to 4 fit. An attribute without a bonus keeps 0 and is shown with it; if a type
  // comes twice, the later value wins.
  std::vector<int32_t> values(lines.size() + 1);
  for (const auto& bonus : ItemsOf(Tower::State().climbInfo->addAttList)) {
    if (bonus->atttype > 0 && bonus->atttype < std::ssize(values))
      values[static_cast<size_t>(bonus->atttype)] = bonus->attvalue;
  }
  for (size_t type = 1; type < values.size(); ++type) {
    const EmHeroAttributes attribute = AttributeOf(static_cast<int32_t>(type));
    lines[type - 1]->Show(MUtils::GetHeroAttibuteName(attribute, false), PercentOf(values[type]), "",
                          MUtils::GetAttrIconID(attribute));
  }
}

// Only before the first fight of a run.
void InfiniteTowerPanelExtraRewardAttributeTipPage::Show() {
  const auto& gained = ItemsOf(Tower::State().climbInfo->addAttList);
  // IsNewClimb alone is not enough: a new run may have no bonus yet, and gained[0] below needs
  // one.
  if (!IsNewClimb() || gained.empty()) return;
  extraAttribute->SetText(TextOfBonus(*gained[0]));
  Open();
}

void InfiniteTowerPanelMysteriousFloorPage::SetData() {
  const auto row = MysticalTemplateVODataCenter::GetTemplateVO(Tower::State().expandInfo->hiddenpass, true);
  // Without a row the page keeps whatever it showed before.
  if (!row) return;
  const auto boss = StaticDataCenter::GetHeroTemplate(row->heroID);
  bossName->SetText(boss ? TextOf(boss->nameType) : "");
  if (boss) guest->Load(ModelAssetOf(boss->model, /*niceModel=*/true));
  recommendPower->SetText(Format("{0:N0}", row->fightingForce));
  Rewards rewards(row->rewards());
  // The minimum makes this a cut and not a growth: five rewards become three, while two stay two
  // and gain no blank entries.
  rewards.resize(std::min(rewards.size(), kShownMysteryRewards));
  awards->ShowAwards(rewards.ToRewardData());
}

void InfiniteTowerPanelMysteriousFloorPage::OnChallengeBtnClicked() {
  Tower::ChallengeMysteriousFloor();
  if (PvpDataCenter::State().pvpSkipPlay) Hide();
}
void InfiniteTowerPanelMysteriousFloorPage::OnEmbattleBtnClicked() { ChangeLineUp(); }

void InfiniteTowerPanelInfiniteTreasurePage::SetData() {
  const auto row = TreasureTemplateVODataCenter::GetTemplateVO(Tower::State().expandInfo->precious, true);
  if (row) {
    itemCtrl->SetInfo(row->itmeID, row->itmeType, row->itmeNum);
    orgPrice->SetText(TextOf("Tower_FullPrice", row->price));
    // A price of 200 lowered to 150 gives 100 - 150 * 100 / 200 = 25. The division drops the
    // fraction, so 3 lowered to 2 gives 100 - 66 = 34. The lower bound of 1 keeps a price of 0
    // from dividing by zero.
    discount->SetText(TextOf("Tower_Discount", 100 - row->agioPrice * 100 / std::max(row->price, 1)));
    buyBtn->Show({EItemType::Diamond, 0, row->agioPrice});
  }
  // Runs without a row too, since that is the case in which the buy button has to disappear.
  SetBuyStatus();
}

// Apart from SetData so that the panel can refresh an open page when new expand info arrives, for
// instance with a changed status, without filling in the item and its prices again.
void InfiniteTowerPanelInfiniteTreasurePage::SetBuyStatus() {
  const auto& extras = *Tower::State().expandInfo;
  const bool exists = TreasureTemplateVODataCenter::GetTemplateVO(extras.precious, false) != nullptr;
  buyBtn->node().SetActive(exists && Tower::IsTreasureOffered());
  purchasedBtn->SetActive(extras.preciousstatus == kTreasureBought);
}

Routine InfiniteTowerPanelInfiniteTreasurePage::Buy() {
  const auto row = TreasureTemplateVODataCenter::GetTemplateVO(Tower::State().expandInfo->precious, true);
  // The cost is taken from the button, so the player is asked for the price that was on show. If
  // it cannot be paid, Check ends the routine before any question.
  const Cost price = buyBtn->cost();
  if (!row || !price.Check()) co_return;
  const auto asking = AskForGems(BuyQuestion({row->itmeType, row->itmeID, row->itmeNum}), price);
  const bool agreed = co_await asking;
  // The offer can change while the question is open. The row asked about is compared with the
  // present offer, so a yes to an old one buys nothing.
  if (agreed && Tower::State().expandInfo->precious == row->ID) ClimbCGMessage::CG_Buy_Precious(true);
}

void TowerSweepRow::SetData(int32_t floor, int32_t guard) {
  // A sweep is reckoned at the hardest difficulty, so both gains come from that row. A guard
  // without one has his line hidden.
  const auto row = StageOf(floor, guard, kHardest);
  node().SetActive(row != nullptr);
  if (!row) return;
  title->SetText(TextOf("Id_InfiniteTower_LevelX", TextOf(Join("Id_General_", guard))));
  gold->ShowGain({row->rewardType1, row->rewardID1, row->rewardNum1});
  honour->ShowGain({row->rewardType2, row->rewardID2, row->rewardNum2});
}

// Has to run before the sweep is requested. SetData later needs the guard and the stars from which
// the sweep set out, and by then the climb may have moved on.
void InfiniteTowerPanelSweepResultPage::Record() {
  curLevel_ = Tower::State().climbInfo->pass;
  curStars_ = SumOf(Tower::State().climbInfo->passStarList);
}

void InfiniteTowerPanelSweepResultPage::SetData(int32_t floor) {
  for (size_t i = 0; i < awardCtrlArray.size(); ++i) {
    // The list begins with the guard who was next before the sweep: from curLevel_ 2 the first
    // line is guard 2 and the second guard 3. Lines past kGuards are hidden.
    const int32_t guard = curLevel_ + static_cast<int32_t>(i);
    awardCtrlArray[i]->node().SetActive(guard <= kGuards);
    if (guard <= kGuards) awardCtrlArray[i]->SetData(floor, guard);
  }
  const SweptTiers swept = TiersOfSweep(floor, curLevel_, curStars_);
  Rewards rewards{swept.first, swept.second};
  // Both amounts are put in whether or not the sweep earned them, so those with a count of 0 are
  // dropped before the grid sees them.
  std::erase_if(rewards, [](const Amount& reward) { return reward.count == 0; });
  awardGrid->ShowAwards(rewards.ToRewardData());
}

// The tower is climbed with the line-up that meets others.
void ChangeLineUp() { Open(panels::ArenaLineUpPanel); }

}  // namespace game::infinite_tower
