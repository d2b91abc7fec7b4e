/*
 * Shows the talent under study and the queue behind it, and shortens that study with owned items.
 * The queue panel opens the quicken panel with the talent; a row there uses one item at once or
 * opens the panel for several with its row id. Both ways end in UseToSpeedUp, which only sends a
 * request. The panels learn of changes through EquipGiftsUpdate and then redraw or close. The two
 * quicken panels keep the talent's type, not the talent, and look it up anew with each update, so
 * the type must be set before they listen.
 */
#include <algorithm>

#include "core/every.h"
#include "data/bag/bag_data_center.h"
#include "data/items/item_info.h"
#include "data/items/rewards.h"
#include "data_types/EquipGiftsUpdate.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "engine/ui/label.h"
#include "features/talents/common.h"
#include "features/talents/rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipmentTalentQuickenStudyPanel.h"
#include "panels/EquipmentTalentStudyListPanel.h"
#include "panels/EquipmentTalentStudyPopupPanel.h"
#include "panels/EquipmentTalentUseSpeedItemPanel.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"

namespace game::talents {
namespace {

// Level 3 gives the text with 3 and 4. The full level is not looked at, so this is for talents
// that still have a next one.
std::string NextLevelText(const EquipGiftsNodeData& talent) {
  return TextOf("Talent_NextLevel", talent.GetCurrentLevel(), talent.GetCurrentLevel() + 1);
}

// The talent that is being studied. The piece is `StudiedTalent`.
class StudiedTalent : public Component {
 public:
  void Show(const Talent& talent) {
    studied->SetActive(!!talent);
    // The clock is told of a missing talent too, so this stands before the early return. After it,
    // the clock would be left with the previous talent.
    clock->Show(talent);
    if (!talent) return;
    icon->SetImage(talent->GetIconID());
    currentLearnName->SetText(talent->GetName());
    levels->SetText(NextLevelText(*talent));
  }
  void PlaySpeedEffect() { clock->PlayEnd(); }

 private:
  Field<Node> studied{"studied"};
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> currentLearnName{"currentLearnName"};
  Field<UILabel> levels{"levels"};
  Field<StudyClock> clock{"clock"};
};
const ComponentClass<StudiedTalent> kStudied;

// A talent that waits for its study.
class UIEquipGiftsQueueUpItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const Talent talent = Data<EquipGiftsNodeData>();
    icon->SetImage(talent->GetIconID());
    nameLabel->SetText(talent->GetName());
    levels->SetText(NextLevelText(*talent));
    time->SetText(TimeLeftText(talent->GetLearnTotalTime()));
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> levels{"levels"};
  Field<UILabel> time{"time"};
};
const ComponentClass<UIEquipGiftsQueueUpItem> kQueued;

// What is being studied, and what waits for it.
class UIEquipGiftsQueueUpPanel : public PanelOf<panels::EquipmentTalentStudyListPanel> {
 public:
  void OnOpen() override {
    superGrid->SetItemCallbackAction({this, &UIEquipGiftsQueueUpPanel::OnItemClick});
    superGrid->ResetPosition();
    Watch(EmDataType::EquipGiftsUpdate, &UIEquipGiftsQueueUpPanel::RefreshPanel);
  }
  // Without a study this does nothing, because ShowDetail ignores null.
  void OnClickLearningIcon() { ShowDetail(TalentData::ShownStudy()); }
  void OnClickSpeed() {
    // The study is looked up at the click and not remembered from the last redraw, as it may have
    // ended since.
    if (const Talent talent = TalentData::ShownStudy())
      Open(panels::EquipmentTalentQuickenStudyPanel, talent);
  }

 private:
  // Reads the study and the queue afresh each time. Without a study the tip takes the place of the
  // icon, the details and the speed button; the queue and the count of its places are drawn in
  // both cases.
  void RefreshPanel() {
    const Talent talent = TalentData::ShownStudy();
    const auto queue = TalentData::ShownQueue();
    learning->node().SetActive(!!talent);
    learning->Show(talent);
    details->SetActive(!!talent);
    speedBtn->SetActive(!!talent);
    tipLabel->SetActive(!talent);
    places->SetText(TextOf("Talent_QueuePlaces", queue.size(), TalentData::GetQueueUpNum()));
    superGrid->SetInfoList(queue, gridTemplate);
  }
  void OnItemClick(UISuperGridItemCtrl& cell) { ShowDetail(cell.Data<EquipGiftsNodeData>()); }
  static void ShowDetail(const Talent& talent) {
    if (talent) Open(panels::EquipmentTalentStudyPopupPanel, talent);
  }

  Field<StudiedTalent> learning{"learning"};
  Field<Node> tipLabel{"tipLabel"};
  Field<Node> details{"details"};
  Field<Node> speedBtn{"speedBtn"};
  Field<UILabel> places{"places"};
  Field<UISuperGrid> superGrid{"superGrid"};
  Field<UIEquipGiftsQueueUpItem> gridTemplate{"gridTemplate"};
};
const PanelClass<UIEquipGiftsQueueUpPanel, &UIEquipGiftsQueueUpPanel::OnClickLearningIcon,
                 &UIEquipGiftsQueueUpPanel::OnClickSpeed>
    kQueue(panels::EquipmentTalentStudyListPanel);

int64_t OwnedOf(const talentSpeedTemplateVO& row) { return BagDataCenter::GetItemNumLongByID(row.itemId); }

Shared<RewardData> CellOf(const talentSpeedTemplateVO& row) {
  // The amount stays 0 here, since both users of this cell show the number owned in a label of
  // their own.
  return MakeRewardData({row.type, row.itemId, 0});
}

// Acts on whatever talent is studied at this moment, not on the one a panel was opened with.
// Without a study, or with a count below 1, nothing is sent. The message names the row of the
// table, not the item.
void UseToSpeedUp(const talentSpeedTemplateVO& row, int64_t count) {
  const Talent talent = TalentData::ShownStudy();
  if (talent && count > 0)
    EquiptalentCGMessage::CG_Speed_Study_Talent(talent->serverData->talentId, row.id,
                                                static_cast<int32_t>(count), true);
}

// A thing that shortens the study.
class UIEquipGiftsLearnSpeedItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<talentSpeedTemplateVO>();
    const int64_t owned = OwnedOf(*row);
    const CommonItemInfoBundle item = GetCommonItemInfo(row->type, row->itemId);
    awardCtrl->SetRewardData(CellOf(*row));
    itemName->SetText(item.myName);
    itemDesc->SetText(item.desc);
    itemNum->SetText(TextOf("Bag_Owned", MUtils::FormatNumber(owned)));
    // With none owned, neither one nor several can be used, so both buttons go off together.
    useOnceBtn->SetIsEnabled(owned > 0);
    continuousUseBtn->SetIsEnabled(owned > 0);
  }
  void OnClickUseOnce() { UseToSpeedUp(*Data<talentSpeedTemplateVO>(), 1); }
  void OnClickContinuousUse() {
    // Only the id travels; the other panel finds the row again in the table and closes if there is
    // none.
    Open(panels::EquipmentTalentUseSpeedItemPanel, Data<talentSpeedTemplateVO>()->id);
  }

 private:
  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<UILabel> itemName{"itemName"};
  Field<UILabel> itemDesc{"itemDesc"};
  Field<UILabel> itemNum{"itemNum"};
  Field<UIButton3> useOnceBtn{"useOnceBtn"};
  Field<UIButton3> continuousUseBtn{"continuousUseBtn"};
};
const ComponentClass<UIEquipGiftsLearnSpeedItem, &UIEquipGiftsLearnSpeedItem::OnClickUseOnce,
                     &UIEquipGiftsLearnSpeedItem::OnClickContinuousUse>
    kSpeedItem;

// Shortens the study that is under way, and closes with it. Opened with [the talent].
class UIEquipGiftsLearnSpeedPanel : public PanelOf<panels::EquipmentTalentQuickenStudyPanel> {
 public:
  void OnOpen(Talent talent) override {
    if (!IsStudied(talent)) return ClosePanel();
    // Must be set before the two subscriptions below, because both of their callbacks find the
    // talent by it.
    type_ = talent->serverData->talentType;
    superGrid->ResetPosition();
    // News of the study goes through OnUpdated, which may close the panel. A change in the bag
    // needs only a redraw, as it can alter the owned numbers and with them the order of the rows.
    Listen(EmDataType::EquipGiftsUpdate, &UIEquipGiftsLearnSpeedPanel::OnUpdated);
    Watch(EmDataType::ITEM_IN_SLOT, &UIEquipGiftsLearnSpeedPanel::Redraw);
    TalentData::AskForState(*talent);
  }

 private:
  void OnUpdated() {
    // Asks about the talent of this type, not about whichever study is running. If the next one in
    // the queue has begun, the panel closes instead of passing on to it.
    if (!IsStudied(TalentData::ShownTalent(type_))) return ClosePanel();
    // An update of the kind UpdateLearn is drawn without the effect; other kinds play it, provided
    // the talent is still being studied.
    if (TalentData::State().MessageType != EquipGiftsMessageType::UpdateLearn) learning->PlaySpeedEffect();
    Redraw();
  }
  void Redraw() {
    learning->Show(TalentData::ShownTalent(type_));
    std::vector<Ptr<const talentSpeedTemplateVO>> rows;
    // Pointers are sorted, not the rows, so the table keeps its own order.
    for (const auto& row : talentSpeedTemplateVODataCenter::All()) rows.emplace_back(&row);
    // False sorts before true, so owned things come first and each half follows its order. With
    // none of order 1 and five of order 2 the keys are (true, 1) and (false, 2), and the second
    // row leads. Rows with equal keys stay as in the table.
    std::ranges::stable_sort(rows, {},
                             [](const auto& row) { return std::pair(OwnedOf(*row) < 1, row->order); });
    superGrid->SetInfoList(rows, gridTemplate);
  }

  Field<StudiedTalent> learning{"learning"};
  Field<UISuperGrid> superGrid{"superGrid"};
  Field<UIEquipGiftsLearnSpeedItem> gridTemplate{"gridTemplate"};
  int32_t type_ = 0;
};
const PanelClass<UIEquipGiftsLearnSpeedPanel> kSpeed(panels::EquipmentTalentQuickenStudyPanel);

// Uses several of a thing that shortens the study. Opened with [the id of its row].
class UIEquipGiftsUseSpeedItemPanel : public PanelOf<panels::EquipmentTalentUseSpeedItemPanel> {
 public:
  void OnOpen(int32_t speedUp) override {
    row_ = talentSpeedTemplateVODataCenter::GetTemplateVO(speedUp, false);
    const Talent talent = TalentData::ShownStudy();
    if (!row_ || !talent) return ClosePanel();
    type_ = talent->serverData->talentType;
    const CommonItemInfoBundle item = GetCommonItemInfo(row_->type, row_->itemId);
    awardCtrl->SetRewardData(CellOf(*row_));
    nameLabel->SetText(item.myName);
    descLabel->SetText(item.desc);
    // The callbacks are set once row_ is known, because ShowTimeLeft reads the time of that row.
    stepper->onChange = {this, &UIEquipGiftsUseSpeedItemPanel::ShowTimeLeft};
    stepper->onLimit = {this, &UIEquipGiftsUseSpeedItemPanel::OnLimit};
    // Begins with nothing to choose. As most_ is 0 too, the first Recount that finds something
    // usable sees a difference and opens the range.
    stepper->Reset(0, 0, most_ = 0);
    Listen(EmDataType::EquipGiftsUpdate, &UIEquipGiftsUseSpeedItemPanel::OnUpdated);
  }
  void OnResume() override {
    // The limit sinks while the study runs, so it is counted repeatedly between OnResume and
    // OnPause. The name lets OnPause stop this routine alone.
    StartRoutine(Every(1, [this] { Recount(); }), kRecounting);
  }
  void OnPause() override { StopRoutine(kRecounting); }
  void OnClickBuy() {
    // Time has passed since the last count, so the limit is renewed before the stepper is read. If
    // nothing can be used any more, UseToSpeedUp sends nothing. The panel closes in either case,
    // without waiting for an answer.
    Recount();
    UseToSpeedUp(*row_, stepper->Count());
    ClosePanel();
  }

 private:
  void OnUpdated() {
    if (!IsStudied(TalentData::ShownTalent(type_))) ClosePanel();  // the next study may have begun
  }
  static constexpr std::string_view kRecounting = "recounting";

  // The study goes on meanwhile: no more are used than it still takes.
  void Recount() {
    const Talent talent = TalentData::ShownStudy();
    const int64_t owned = OwnedOf(*row_);
    // With 150000 milliseconds left and 60000 saved by each, 3 are needed. Owning 5 makes the
    // limit 3, owning 2 makes it 2. Without a study the need and the limit are 0.
    const int64_t needed = talent ? SpeedUpsFor(talent->GetLearnEnd().Left(), row_->time) : 0;
    const int64_t most = std::min(owned, needed);
    // A tie counts as the time's limit: with 3 needed and 3 owned, more would not help anyway.
    time_is_limit_ = needed <= owned;
    ownNum->SetText(TextOf("Bag_Owned", MUtils::FormatNumber(owned)));
    // The stepper is reset only when the limit has changed, and is handed the count chosen so far.
    // The lower end is 1, or 0 when none can be used, so it does not rise above the upper end.
    if (std::exchange(most_, most) != most)
      stepper->Reset(std::min<int64_t>(1, most), most, stepper->Count());
    // Needed even if the range is unchanged, since the time left has moved on.
    ShowTimeLeft();
    sureBtn->SetIsEnabled(most > 0);
  }
  void ShowTimeLeft() {
    const Talent talent = TalentData::ShownStudy();
    // With 150000 left and 60000 each, a count of 2 leaves 30000. A count of 3 gives -30000, which
    // is shown as the end of the study.
    const int64_t left = talent ? talent->GetLearnEnd().Left() - stepper->Count() * row_->time : 0;
    timeLeft->SetText(left > 0 ? TextOf("Talent_TimeLeftAfter", TimeLeftText(left))
                               : TextOf("Talent_EndsStudy"));
  }
  void OnLimit(CountStepper::Limit limit) {
    // A step beyond the maximum is explained only when the study's time sets the limit, not when
    // too few are owned.
    if (limit == CountStepper::Limit::MoreAtMax && time_is_limit_) Toast("talentTips66");
  }

  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> descLabel{"descLabel"};
  Field<UILabel> ownNum{"ownNum"};
  Field<CountStepper> stepper{"stepper"};
  Field<UILabel> timeLeft{"timeLeft"};
  Field<UIButton3> sureBtn{"sureBtn"};
  Ptr<const talentSpeedTemplateVO> row_;
  int32_t type_ = 0;
  int64_t most_ = 0;  // that can be used
  bool time_is_limit_ = false;
};
const PanelClass<UIEquipGiftsUseSpeedItemPanel, &UIEquipGiftsUseSpeedItemPanel::OnClickBuy> kUseSpeed(
    panels::EquipmentTalentUseSpeedItemPanel);

void BeginSampleStudy() {
  EquiptalentCGMessage::CG_Show_Equip_Talent();
  for (const int32_t talent : {2100, 1102, 1200, 1300, 3100})
    EquiptalentCGMessage::CG_Study_Talent(talent, 0);
}
// Given to the sample as a function, so the study is looked up when the arguments are wanted and
// not while the constants are being built.
Args SampleStudy() { return {TalentData::ShownStudy()}; }
const PanelSample kQueueSample(panels::EquipmentTalentStudyListPanel,
                               {.player = "veteran", .before = BeginSampleStudy});
const PanelSample kSpeedSample(panels::EquipmentTalentQuickenStudyPanel,
                               {.player = "veteran", .before = BeginSampleStudy, .args = SampleStudy});
// A study has to run before the panel opens, or it would close at once. The argument 1 below is
// the id of a row in the speed table.
void BeginLongStudy() {
  EquiptalentCGMessage::CG_Show_Equip_Talent();
  EquiptalentCGMessage::CG_Study_Talent(1102, 0);
}
const PanelSample kUseSpeedSample(panels::EquipmentTalentUseSpeedItemPanel, {.player = "veteran",
                                                                             .before = BeginLongStudy,
                                                                             .args = [] { return Args{1}; }});

}  // namespace
}  // namespace game::talents
