/*
 * Shows one talent with what its next level needs, gives and costs, and starts, queues or cancels
 * its study. The detail panel keeps the talent's type, not the talent, and looks the talent up
 * anew for a redraw or a request, so it moves on to the next level by itself. Presses send
 * requests; the picture changes when new data leads to Redraw. When another player's talents are
 * shown, the own counts and study buttons are left out. A tap on a material cost leads to a tip,
 * and from there to compounding or to the item's sources.
 */
#include "data/bag/bag_data_center.h"
#include "data/items/cost.h"
#include "data/items/item_tips.h"
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "data_types/EquipGiftsUpdate.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/talents/common.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipmentTalentBuildPopupPanel.h"
#include "panels/EquipmentTalentItemTipPanel.h"
#include "panels/EquipmentTalentPanel.h"
#include "panels/EquipmentTalentQuickenStudyPanel.h"
#include "panels/EquipmentTalentStudyPopupPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/attribute_line.h"

namespace game::talents {
namespace {

// A condition of the next level, with how far the player is.
class EquipGiftsUnlockItemUI : public Component {
 public:
  void SetData(const EquipGiftsUnlockData& condition) {
    iconImageCtrl->SetImage(condition.icon);
    descLabel->SetText(condition.description);
    progress->SetShown(!ShowsOthers());
    // Three forms: a counted condition reads like "3 / 5"; an uncounted one with progress goes
    // through Talent_LastWon; without progress it stays blank.
    const std::string& now = condition.currentProgress;
    progress->SetText(condition.counts ? Join(now, " / ", condition.targetProgress)
                      : now.empty()    ? ""
                                       : TextOf("Talent_LastWon", now));
    progress->SetColor(condition.met ? palette::kGain : palette::kLack);
  }

 private:
  Field<UIImageCtrl> iconImageCtrl{"iconImageCtrl"};
  Field<UILabel> descLabel{"descLabel"};
  Field<UILabel> progress{"progress"};
};
const ComponentClass<EquipGiftsUnlockItemUI> kCondition;

// What the talent adds to an attribute now, and at the next level.
class EquipGiftsAttributeItemUI : public Component {
 public:
  void SetData(const EquipGiftsAttributeData& bonus) {
    // A nextLevel of 0 means that nothing follows, so the next value is left blank.
    const bool grows = bonus.nextLevel != 0;
    const std::string now = BonusText(bonus.displayKind, bonus.value);
    const int32_t icon = MUtils::GetAttrIconID(EmHeroAttributes{bonus.attribute});
    // A fullLevelAttr bonus puts its name into a text, talentTips92 if it grows and talentTips74
    // if not, and leaves the next value blank.
    if (bonus.fullLevelAttr)
      return line->Show(TextOf(grows ? "talentTips92" : "talentTips74", bonus.name), now, "", icon);
    line->Show(bonus.name, now, grows ? BonusText(bonus.displayKind, bonus.nextValue) : "", icon);
  }

 private:
  Field<AttributeLine> line{"line"};
};
const ComponentClass<EquipGiftsAttributeItemUI> kBonus;

// A thing that a level costs. A tap on a material that can be compounded offers to do so.
class EquipGiftsSpeedItemUI : public Component {
 public:
  void SetData(const Amount& cost) {
    cost_ = cost;
    awardCtrl->SetOnClickFunc({this, &EquipGiftsSpeedItemUI::OnClickTip});
    awardCtrl->SetRewardData(MakeRewardData({cost.kind, cost.id, 0}));  // its count stands below
    // For another player the need itself stands in as the owned count, so a cost of 10 reads as 10
    // of 10; OwnedCount isn't asked.
    const int64_t owned = ShowsOthers() ? cost.count : OwnedCount(cost.kind, cost.id);
    part::ShowOwned(currentNumLabel, owned, cost.count);
  }

 private:
  // Carries the full count, unlike the reward drawn in SetData, because the compound popup that
  // may follow compares it with what is owned.
  Shared<RewardData> Reward() const { return MakeRewardData(cost_); }
  void OnClickTip() {
    if (!TalentData::JudgeIsTalentPieces(cost_.id)) return MUtils::ShowItemPoptips(Reward(), &node());
    Open(panels::EquipmentTalentItemTipPanel, Reward(), &node());
  }

  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<UILabel> currentNumLabel{"currentNumLabel"};
  Amount cost_;
};
const ComponentClass<EquipGiftsSpeedItemUI> kCost;

// One talent: what it needs, gives and costs. Opened with [the talent], which it then follows by its type.
class UIEquipGiftsNodeDetailPanel : public PanelOf<panels::EquipmentTalentStudyPopupPanel> {
 public:
  void OnOpen(Talent talent) override {
    if (!talent) return ClosePanel();
    // Kept in place of the talent, so that Shown finds the current one after a level is gained.
    type_ = talent->serverData->talentType;
    // Forgets the state of an earlier opening; a leftover Learning could set off the finishing
    // effect in the first Redraw.
    state_ = EquipGiftsLearnState::NoStudy;
    Watch({EmDataType::EquipGiftsUpdate, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &UIEquipGiftsNodeDetailPanel::Redraw);
    if (!ShowsOthers()) TalentData::AskForState(*talent);
  }

  // Checks conditions, then costs, and then, if a study is running already, whether the queue has
  // room. With no study running this one starts at once; behind another one the player is asked
  // first.
  void OnClickLearn() {
    const Talent talent = Shown();
    if (!talent->JudgeConditionEnough()) return Toast("talentTips98");
    const Rewards costs = talent->upgradeItemList();
    if (!CheckCosts({costs.begin(), costs.end()})) return;
    if (!TalentData::ShownStudy()) {
      StartRoutine(Study());
      return;
    }
    // With a queue of 2 allowed, 2 waiting already refuse the third.
    if (std::ssize(TalentData::ShownQueue()) >= TalentData::GetQueueUpNum()) return Toast("talentTips58");
    StartRoutine(AskToQueue());
  }
  // Both cancel buttons send the same CancelLearn request; they differ in their texts alone.
  void OnClickCancelLearn() { StartRoutine(AskToCancel("talentTips64", "talentTips65")); }
  void OnClickCancelQueueUp() { StartRoutine(AskToCancel("talentTips62", "talentTips63")); }
  void OnClickSpeed() { Open(panels::EquipmentTalentQuickenStudyPanel, Shown()); }

 private:
  Talent Shown() const { return TalentData::ShownTalent(type_); }

  Routine AskToQueue() {
    const auto asking = Ask(TextOf("talentTips61"));
    const bool agreed = co_await asking;
    if (agreed) StartRoutine(Study());
  }
  // The other study may have ended by then.
  Routine Study() {
    const auto asking = Request(EquipGiftsMessageType::LearnGifts);
    const auto answer = co_await asking;
    // LearnGifts is sent for starting and queueing alike, so the state after the answer decides
    // which toast fits.
    if (answer) Toast(IsStudied(Shown()) ? "talentTips60" : "talentTips59");
  }
  // What the question was about may be over by the answer.
  Routine AskToCancel(std::string_view question, std::string_view done) {
    // Remembers the state that the question is about. If the study has finished or moved up from
    // the queue meanwhile, the yes no longer fits and nothing is sent. Both texts are views held
    // across the waits, so callers must pass strings that outlive the routine, as the literals
    // here do.
    const auto state = Shown()->GetLearnState();
    const auto agreeing = Ask(TextOf(question));
    const bool agreed = co_await agreeing;
    if (!agreed || Shown()->GetLearnState() != state) co_return;
    const auto asking = Request(EquipGiftsMessageType::CancelLearn);
    const auto answer = co_await asking;
    if (answer) Toast(done);
  }
  KXTask<Outcome<GC_Update_Talent_Info_Msg>> Request(EquipGiftsMessageType type) const {
    return Send<GC_Update_Talent_Info_Msg>(EquiptalentCGMessage::CG_Study_Talent,
                                           Shown()->serverData->talentId, static_cast<int32_t>(type));
  }

  void Redraw() {
    const Talent talent = Shown();
    if (!talent) return;
    using enum EquipGiftsLearnState;
    const bool own = !ShowsOthers(), full = talent->IsFullLevel();
    // Another player's talent counts as NoStudy, which keeps the state text and the queue, speed
    // and cancel buttons off.
    const auto state = own ? talent->GetLearnState() : NoStudy;
    // Runs before state_ and level_ are overwritten, as it compares them with the new data. From
    // Learning at level 4 to level 5 the effect plays; a cancelled study keeps its level and plays
    // nothing.
    if (state_ == Learning && talent->GetCurrentLevel() > level_) learnOverEffect->Play();
    state_ = state;
    level_ = talent->GetCurrentLevel();
    icon->SetImage(talent->GetIconID());
    title->SetText(talent->GetName());
    levelLabel->SetText(full ? TextOf("Talent_FullLevel")
                             : TextOf("Talent_Level", talent->GetCurrentLevel(), talent->GetFullLevel()));
    part::ShowText(vipSpeedLabel, {own && !full ? EquipGiftsNodeData::GetVipDesc() : std::string()});
    FillCells<EquipGiftsUnlockItemUI>(*conditions, talent->unlockDataList());
    FillCells<EquipGiftsAttributeItemUI>(*bonuses, talent->attributeDataList());
    const Rewards costs = talent->upgradeItemList();
    FillCells<EquipGiftsSpeedItemUI>(*upgrades, costs);
    upgrades->SetActive(!costs.empty());

    learnStateLabel->SetText(state == QueueUp    ? TextOf("talentTips25")
                             : state == Learning ? TextOf("talentTips26")
                                                 : "");
    // Another player's talent takes the time from its table row, and falls back to
    // GetLearnTotalTime if it has none.
    const int64_t time =
        own || !talent->talentTemplate ? talent->GetLearnTotalTime() : talent->talentTemplate->time;
    totalTime->SetActive(state != Learning && !full);
    learnToatlTimeLabel->SetText(TimeLeftText(time));
    clock->Show(talent);
    part::Show(learnButton, own && state == NoStudy);
    // A full level disables the button rather than hiding it.
    learnButton->SetIsEnabled(!full);
    cancelqueueUpButton->SetActive(state == QueueUp);
    speedButton->SetActive(state == Learning);
    cancelLearnButton->SetActive(state == Learning);
  }

  Field<UILabel> title{"title"};
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> levelLabel{"levelLabel"};
  Field<UILabel> vipSpeedLabel{"vipSpeedLabel"};
  Field<UILabel> learnStateLabel{"learnStateLabel"};
  Field<Node> conditions{"conditions"};
  Field<Node> bonuses{"bonuses"};
  Field<Node> upgrades{"upgrades"};
  Field<Node> totalTime{"totalTime"};
  Field<UILabel> learnToatlTimeLabel{"learnToatlTimeLabel"};
  Field<StudyClock> clock{"clock"};
  Field<UIParticleEffect> learnOverEffect{"learnedEffect"};
  Field<UIButton3> learnButton{"learnButton"};
  Field<Node> cancelqueueUpButton{"cancelqueueUpButton"};
  Field<Node> speedButton{"speedButton"};
  Field<Node> cancelLearnButton{"cancelLearnButton"};
  int32_t type_ = 0, level_ = 0;
  // Together with level_, what the last Redraw saw, kept to notice the end of a study.
  EquipGiftsLearnState state_ = EquipGiftsLearnState::NoStudy;
};
const PanelClass<UIEquipGiftsNodeDetailPanel, &UIEquipGiftsNodeDetailPanel::OnClickLearn,
                 &UIEquipGiftsNodeDetailPanel::OnClickCancelLearn,
                 &UIEquipGiftsNodeDetailPanel::OnClickCancelQueueUp,
                 &UIEquipGiftsNodeDetailPanel::OnClickSpeed>
    kDetail(panels::EquipmentTalentStudyPopupPanel);
const PanelSample kDetailSample(panels::EquipmentTalentStudyPopupPanel,
                                {.player = "veteran",
                                 .before = [] { EquiptalentCGMessage::CG_Show_Equip_Talent(); },
                                 .args = [] { return Args{TalentData::ShownTalent(11)}; }});

// A talent's material and the two ways to more of it. Opened with [the cost, the tapped cell].
class UIEquipGiftsItemTipPanel : public PanelOf<panels::EquipmentTalentItemTipPanel, tips::TipPanel> {
 public:
  // The tip is placed by the tapped cell, given as at. cost_ keeps the needed count too, which the
  // compound popup shows when it is opened from here.
  void OnOpen(Shared<RewardData> material, Ref<Node> at) override {
    cost_ = material;
    if (!cost_) return ClosePanel();
    const CommonItemInfoBundle item = GetCommonItemInfo(cost_->rewardKind, cost_->rewardId);
    nameLable->SetText(item.ColoredName());
    textLable->SetText(item.desc);
    numLabel->SetText(TextOf("BackpackHoldingQuantity", OwnedCount(cost_->rewardKind, cost_->rewardId)));
    // The popup behind this button closes at once if the material has no recipe, so the button is
    // offered on JudgeCanCompound's word alone.
    compoundButton->SetActive(TalentData::JudgeCanCompound(cost_->rewardId));
    MofifyPosition(at);
  }
  void OnClickCompound() {
    ClosePanel();
    Open(panels::EquipmentTalentBuildPopupPanel, cost_);
  }
  void OnClickGet() {
    ClosePanel();
    MUtils::ShowItemSources(EItemType{cost_->rewardKind}, cost_->rewardId);
  }

 private:
  Field<UILabel> nameLable{"nameLable"};
  Field<UILabel> textLable{"textLable"};
  Field<UILabel> numLabel{"numLabel"};
  Field<Node> compoundButton{"compoundButton"};
  Shared<RewardData> cost_;
};
const PanelClass<UIEquipGiftsItemTipPanel, &UIEquipGiftsItemTipPanel::OnClickCompound,
                 &UIEquipGiftsItemTipPanel::OnClickGet>
    kMaterialTip(panels::EquipmentTalentItemTipPanel);
const PanelSample kMaterialTipSample(panels::EquipmentTalentItemTipPanel,
                                     {.player = "veteran",
                                      .before = [] { Open(panels::EquipmentTalentPanel); },
                                      .args =
                                          [] {
                                            return Args{MakeRewardData({EItemType::NormalItem, 411, 10})};
                                          }});

}  // namespace
}  // namespace game::talents
