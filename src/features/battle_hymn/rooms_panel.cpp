/*
 * Lists the rooms, filtered by soul set, and tells what each one brings. The panel asks for the
 * rooms when it opens and redraws whenever one of three kinds of room data changes; the grid then
 * hands each cell its OneRoomData. A cell shows its room's state and starts what can be done with
 * it: choosing heroes, collecting the box, calling the heroes back or looking at the output.
 * Collecting and recalling use the same request with a different Ends value, and a refusal makes
 * LookAtRooms ask for the rooms again.
 */
#include "core/geometry.h"
#include "data/battle_hymn/on_hook_rooms.h"
#include "data/dots/dots.h"
#include "data/role/debts.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/VuvazavOnHookAwardData.h"
#include "data_types/VuvazavOnHookInitData.h"
#include "data_types/VuvazavOnHookOrUseItemData.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/red_points.h"
#include "features/battle_hymn/rules.h"
#include "features/battle_hymn/star_conditions.h"
#include "features/soul_gear/public/set_picker.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIVuvazavOnHookFormationPanel.h"
#include "panels/UIVuvazavOnHookPanel.h"
#include "panels/UIVuvazavOnHookRewardTipPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/battle_hymn.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/award_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::battle_hymn {
namespace {

using Rooms = VuvazavOnHookDataCenter;

// Sent as the first value of the reward request, so the numbers belong to the protocol and can't
// be changed here alone.
enum Ends : int32_t { kCollect = 2, kRecall = 3 };  // how heroes leave a room

// A room in one of four states: locked, free, at work, or done.
class VuvazavOnHookRoomItem : public UISuperGridItemCtrl {
 public:
  // room_ has to be set first, as ShowState and the click handlers read it.
  void SetInfo() override {
    room_ = Data<OneRoomData>();
    const elegyAutoHouseTemplateVO& row = *room_->roomTemplateData;
    roomName->SetText(TextOf(row.houseName));
    // The table counts stars in units of kOneStar, and the division turns them into whole stars
    // for the text.
    totalStarLabel->SetText(TextOf("elegyAutoTips6", row.totalStarNum / kOneStar));
    onHookTimeLabel->SetText(room_->GetOnHookTotalTime());
    notOpenLabel->SetText(TextOf(row.unlockTips));
    picture->SetTexture(row.housePicture);
    picture->uiTexture().SetColor(MUtils::HexToColor(row.houseResourcesColorValue));
    awards->ShowAwards(room_->GetMainOutputItem());
    // Nothing is said about which conditions are met, so no ticks appear here.
    conditions->Show(room_->GetHeroStar());
    ShowState();
  }

  // Debts are checked before anything else. The second check is about how many rooms may still be
  // used, not about this one.
  void OnClickOnHook() {
    if (!CheckNoDebt(kFunction)) return;
    if (Rooms::CountFreeRooms() < 1) return Toast("elegyAutoTipsClient1");
    Open(panels::UIVuvazavOnHookFormationPanel, room_);
  }
  // Collecting is refused once the bag is full: with 200 of 200 places taken the player gets a
  // hint and no request is sent.
  void OnClickBox() {
    if (YuHunDataCenter::GetYuHunCount() >= YuHunDataCenter::GetYuHunBagSize())
      return Toast("elegyAutoTipsClient10");
    StartRoutine(OpenBox(room_->roomTemplateData->ID));
  }
  void OnClickCancel() { StartRoutine(Recall(room_->roomTemplateData->ID)); }
  void OnClickCheck() { Open(panels::UIVuvazavOnHookRewardTipPanel, room_->roomTemplateData->ID); }

 private:
  // The room's id is a copy, so the request still names the clicked room if the cell is given
  // another one during the wait.
  Routine OpenBox(int32_t room) {
    constexpr float kOpening = 1.4f;
    // Held by the routine until it ends, which covers the effect as well as the request, so the
    // box can't be clicked again in between.
    const auto block = BlockTouches();
    boxOpenEffect->Play();
    co_await RealSeconds(kOpening);
    const auto asking = Send(ElegyCGMessage::CG_Elegy_Auto_Receieve_Reward, int32_t{kCollect}, room);
    const auto opened = co_await asking;
    LookAtRooms(opened.end);
  }
  // Uses nothing of the cell, which may show another room by the time the player has answered. The
  // room is looked up again by its id for the same reason.
  static Routine Recall(int32_t room) {
    const auto asking = Ask(TextOf("elegyAutoTips33"));
    const bool agreed = co_await asking;
    const auto data = Rooms::GetRoomDataByID(room);
    // Stops if the player said no, if the room is no longer known, or if its time ran out while
    // the question was open. In the last case there is a box to collect and nobody to recall.
    if (!agreed || !data || data->End().Passed()) co_return;  // they may have left a box by now
    ElegyCGMessage::CG_Elegy_Auto_Receieve_Reward(kRecall, room, true, LookAtRooms);
  }

  // Exactly one of the four nodes is on, as each is compared with the same state. The badge for
  // new rooms also needs the room to be free.
  void ShowState() {
    const RoomState state = room_->State();
    locked->SetActive(state == RoomState::Locked);
    free->SetActive(state == RoomState::Free);
    working->SetActive(state == RoomState::Working);
    done->SetActive(state == RoomState::Done);
    newSprite->SetActive(state == RoomState::Free && IsNew());
    picture->SetGray(state == RoomState::Locked);
    timer->StartCountDown(room_->End());
    // A room without server data counts as having no offer. The bonus text is then empty, and so
    // it is if the offer has no row in the table.
    const int32_t offer = room_->roomDataByServer ? room_->roomDataByServer->useItemType : 0;
    const auto speed_up = offer > 0 ? elegyAutoPayTemplateVODataCenter::GetTemplateVO(offer, true) : nullptr;
    speedUp->SetText(speed_up ? TextOf("elegyAutoBonus", Join("+", PercentText(speed_up->mainSpeedUp))) : "");
  }
  bool IsNew() const {
    return std::ranges::count(Rooms::State().NewOpenRoomList, room_->roomTemplateData->ID) > 0;
  }

  Field<UILabel> roomName{"roomName"}, totalStarLabel{"totalStars"}, onHookTimeLabel{"runTime"};
  Field<UILabel> notOpenLabel{"unlockTip"}, speedUp{"speedUp"};
  Field<UITextureCtrl> picture{"picture"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<StarConditions> conditions{"conditions"};
  Field<Node> locked{"locked"}, free{"free"}, working{"working"}, done{"done"}, newSprite{"newBadge"};
  Field<UICountDownTimer> timer{"timer"};
  Field<UIParticleEffect> boxOpenEffect{"boxOpenEffect"};
  Shared<OneRoomData> room_;
};

// Rooms in which heroes practise the hymn, and bring soul stones for it.
class VuvazavOnHookPanel : public PanelOf<panels::UIVuvazavOnHookPanel> {
 public:
  // Starts with every set, even if another was picked last time. The filter must be in place
  // before Watch, since Redraw reads it.
  void OnOpen() override {
    filter_ = soul_gear::kEverySet;
    sets->Close();
    sets->onPick = {this, &VuvazavOnHookPanel::OnSelectTypeCallback};
    Watch({EmDataType::VuvazavOnHookInitData, EmDataType::VuvazavOnHookAwardData,
           EmDataType::VuvazavOnHookOrUseItemData},
          &VuvazavOnHookPanel::Redraw);
    SetDot(EmRedPointType::VuvazavOnHookClient, 0);
    roomGrid->ResetPosition();
    AskWith(&VuvazavOnHookPanel::Ask);
  }
  void OnClose() override { Rooms::EndAnnouncements(); }

 private:
  void Ask() { ElegyCGMessage::CG_Elegy_Auto_Init(true); }
  // Another set means another list, so the grid goes back to its start. A redraw after new data
  // leaves the position alone.
  void OnSelectTypeCallback(int32_t set) {
    filter_ = set;
    roomGrid->ResetPosition();
    Redraw();
  }
  void Redraw() {
    setName->SetText(soul_gear::NameOfSet(filter_));
    part::ShowImage(setIcon, soul_gear::IconOfSet(filter_));
    // Before the rooms have arrived the counts would mean nothing, so the label stays empty.
    const bool known = !Rooms::State().AllRoomData.empty();
    canOnHookRoomLabel->SetText(
        known ? TextOf("elegyAutoTips5", Rooms::CountFreeRooms(), Rooms::GetCanOnHookRoomTotalNum()) : "");
    roomGrid->SetInfoList(
        filter_ == soul_gear::kEverySet ? Rooms::SortAllRoom() : Rooms::GetRoomDataBySortCondition(filter_),
        roomItem);
    todayOutputLabel->SetText(Rooms::DescribeTodaysBonus());
    // The icons are reused between redraws. Each one needed is switched on again, since an earlier
    // redraw may have hidden it, and those left over are hidden at the end. After three kinds and
    // then two, the third icon disappears.
    size_t count = 0;
    const auto output = Rooms::GetTodaySecretStoneOutput();
    for (const auto& type : *output) {
      UIImageCtrl& icon = icons_.At(count++, todayIcon);
      icon.node().SetActive(true);
      icon.SetImage(type->rewardId);
    }
    icons_.HideFrom(count);
  }

  Field<UILabel> todayOutputLabel{"todayOutput"}, canOnHookRoomLabel{"freeRooms"}, setName{"setName"};
  Field<UIImageCtrl> todayIcon{"todayIcon"}, setIcon{"setIcon"};
  Field<UISuperGrid> roomGrid{"roomGrid"};
  Field<VuvazavOnHookRoomItem> roomItem{"room"};
  Field<soul_gear::SoulSetPicker> sets{"sets"};
  Copies<UIImageCtrl> icons_;
  int32_t filter_ = soul_gear::kEverySet;
};

// What comes out of a room, and how often.
class VuvazavOnHookAwardTipPanel : public PanelOf<panels::UIVuvazavOnHookRewardTipPanel> {
 public:
  // The outputs are looked up by the room's id and don't need the table row. If that is missing,
  // only the two time labels stay as they were.
  void OnOpen(int32_t room) override {
    mainOutput->ShowAwards(Rooms::GetRoomMainOrAttachedOuputItem(room, Rooms::kMainOutput));
    attachedOutput->ShowAwards(Rooms::GetRoomMainOrAttachedOuputItem(room, Rooms::kAttachedOutput));
    const auto row = elegyAutoHouseTemplateVODataCenter::GetTemplateVO(room, true);
    if (!row) return;
    // The table's times are in milliseconds. 5,400,000 gives 90 minutes, and a part of a minute is
    // dropped, so 90,000 gives 1.
    constexpr int32_t kMinute = 60'000;
    mainOutputLabel->SetText(TextOf("elegyAutoTips31", row->mainTime / kMinute));
    attachOutputLabel->SetText(TextOf("elegyAutoTips32", row->viceTime / kMinute));
  }

 private:
  Field<AwardGridCtrl> mainOutput{"mainOutput"}, attachedOutput{"attachedOutput"};
  Field<UILabel> mainOutputLabel{"mainTime"}, attachOutputLabel{"attachedTime"};
};

const ComponentClass<VuvazavOnHookRoomItem, &VuvazavOnHookRoomItem::OnClickOnHook,
                     &VuvazavOnHookRoomItem::OnClickBox, &VuvazavOnHookRoomItem::OnClickCancel,
                     &VuvazavOnHookRoomItem::OnClickCheck>
    kRoomClass;
const PanelClass<VuvazavOnHookPanel> kRoomsPanel(panels::UIVuvazavOnHookPanel);
const PanelClass<VuvazavOnHookAwardTipPanel> kOutputPanel(panels::UIVuvazavOnHookRewardTipPanel);

const PanelSample kRoomsSample(panels::UIVuvazavOnHookPanel, {.player = "veteran", .before = AskForHymn});
const PanelSample kOutputSample(panels::UIVuvazavOnHookRewardTipPanel,
                                {.player = "veteran", .before = AskForHymn, .args = [] { return Args{1}; }});

}  // namespace
}  // namespace game::battle_hymn
