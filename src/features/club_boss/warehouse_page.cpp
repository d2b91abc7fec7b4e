/*
 * Shows the club's warehouse and leads an officer from an entry to the choice of its receiver. The
 * page lists the entries, and a tap opens the panel of one of them. From there a single thing goes
 * straight to ChooseMember, while a stack first passes through the panel that asks how many.
 * ChooseMember then picks one of two member panels by the entry's itemWay. The entry travels along
 * as a shared pointer, and a panel copies it before it closes itself.
 */
#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_war_data_center.h"
#include "data/club/own_club.h"
#include "data/items/owned.h"
#include "data_types/ARMY_BOSS_FENFAITEM.h"
#include "data_types/ARMY_BOSS_WAREHOUSE.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubAssignTheTreasurePanel.h"
#include "panels/ClubBossPropsPanel.h"
#include "panels/ClubBossSendItemPanel.h"
#include "panels/ClubWarAllotPanel.h"
#include "protocol/clubboss.h"
#include "protocol/clubfight.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/items.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/parts/show_count.h"

namespace game::club_boss {
namespace {

using Boss = ClubBossDataCenter;
using Entry = Shared<ClubWarehouseItemData>;

constexpr int32_t kForMerit = 2;  // an itemWay: it goes to those who have won stars in the war

// Lets an officer choose who receives so many of an entry.
void ChooseMember(const Entry& entry, int32_t count) {
  // The table row is not checked again, because both callers have already read it before they get
  // here.
  if (entry->tmpl->itemWay != kForMerit) return Open(panels::ClubAssignTheTreasurePanel, count, entry->Key());
  // If the check fails, no panel opens here, and the caller's own panel is already closed by then.
  if (ClubWarDataCenter::CheckMembersToReward()) Open(panels::ClubWarAllotPanel, count, entry->Key());
}

void ShowIcon(UIIconCtrl& icon, const Entry& entry) {
  // An entry may lack its table row. The icon is then emptied, since its id and type could only be
  // read through a null pointer.
  if (!entry->tmpl) return icon.SetNone();
  icon.SetInfo(entry->tmpl->itmeID, entry->tmpl->type, entry->bossItem->count);
}

// A cell of the warehouse. A tap opens the entry.
class ClubBossWarehouseItemUI : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { ShowIcon(*icon, Data<ClubWarehouseItemData>()); }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Open(panels::ClubBossPropsPanel, Data<ClubWarehouseItemData>());
  }

 private:
  Field<UIIconCtrl> icon{"item"};
};

// What the bosses have left to the club. The piece is `ClubWarehousePage`.
class ClubBossWarehousePage : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::ARMY_BOSS_WAREHOUSE, &ClubBossWarehousePage::UpdateWarehouseInfo);
    // One message does two things: it redraws the list and, through TellSent, confirms the sending
    // with a toast.
    Watch(EmDataType::ARMY_BOSS_FENFAITEM, &ClubBossWarehousePage::UpdateWarehouseInfo);
    Listen(EmDataType::ARMY_BOSS_FENFAITEM, &ClubBossWarehousePage::TellSent);
    AskWith(&ClubBossWarehousePage::Ask);
  }

 private:
  void Ask() {
    ClubbossCGMessage::CG_ClubBoss_Show_BagInfo_List();
    // The page shows no stars itself. They are fetched ahead for ClubWarAllotPanel, which sends no
    // request when it opens.
    ClubfightCGMessage::CG_Club_Fight_Member_Star_Info(OwnShortClubId());
  }
  void UpdateWarehouseInfo() {
    const auto& entries = Boss::wareHouseList();
    list->SetInfoList(entries, item);
    // The limit counts entries, not things: a stack of 20 takes up one place of bagCap.
    part::ShowCount(limit, entries.size(), StaticDataCenter::GetConstVO()->bagCap);
  }

  void TellSent() { Toast("Club_SendItemSuccess"); }

  Field<UISuperGrid> list{"warehouse"};
  Field<ClubBossWarehouseItemUI> item{"warehouseItem"};
  Field<UILabel> limit{"limitCount"};
};

// An entry of the warehouse. Officers may hand it out.
class ClubBossPropsUIPanel : public PanelOf<panels::ClubBossPropsPanel> {
 public:
  void OnOpen(Entry entry) override {
    entry_ = entry;
    ShowIcon(*icon, entry);
    const auto row = entry->tmpl;
    name->SetText(row ? TextOf(row->nameID) : "");
    about->SetText(row ? TextOf(row->displayID) : "");
    const bool sends = row && row->isDistribution == 1;
    // The right to send is needed in either case. A row with isDistribution 0 and use 1 still
    // shows the button, with the other caption; without a row it is hidden.
    action->SetActive(Boss::State().canSentItem && row && (sends || row->use == 1));
    caption->SetText(TextOf(sends ? "Club_Send" : "Bag_button_Use"));
  }

  void ClickOnDistribute() {
    if (!entry_ || !entry_->tmpl) return Toast("Club_ItemCannotSend");
    // The local copy keeps the entry alive beyond ClosePanel, so nothing after that call depends
    // on the fields of this panel.
    const Entry entry = entry_;
    ClosePanel();
    if (entry->tmpl->isDistribution != 1) return;
    // A stack of 5 goes to the panel with the stepper; a single thing skips it, with 1 as the
    // count.
    entry->bossItem->count > 1 ? Open(panels::ClubBossSendItemPanel, entry) : ChooseMember(entry, 1);
  }

 private:
  Entry entry_;
  Field<UIIconCtrl> icon{"item"};
  Field<UILabel> name{"itemName"}, about{"content"}, caption{"actionCaption"};
  Field<Node> action{"action"};
};

// How many of a stack somebody shall have.
class ClubBossSendItemPanel : public PanelOf<panels::ClubBossSendItemPanel> {
 public:
  void OnOpen(Entry entry) override {
    entry_ = entry;
    ShowIcon(*icon, entry_);
    // The entry must have a table row. ClickOnDistribute tests this before it opens the panel.
    const auto& row = *entry_->tmpl;
    name->SetText(TextOf(row.nameID));
    owned->SetText(TextOf("ClubWarehouse_OwnBag", OwnedCount(row.type, row.itmeID)));
    // The stack's own count bounds the stepper, so a stack of 5 allows 1 to 5.
    stepper->Reset(1, entry_->bossItem->count, 1);
  }
  void OnConfirm() {
    const Entry entry = entry_;
    // The count is read while the panel is still open, because the stepper belongs to it.
    const auto count = static_cast<int32_t>(stepper->Count());
    ClosePanel();
    ChooseMember(entry, count);
  }

 private:
  Entry entry_;
  Field<UIIconCtrl> icon{"item"};
  Field<UILabel> name{"itemName"}, owned{"ownNum"};
  Field<CountStepper> stepper{"stepper"};
};

const ComponentClass<ClubBossWarehouseItemUI> kItemClass;
const ComponentClass<ClubBossWarehousePage> kPageClass;
const PanelClass<ClubBossPropsUIPanel, &ClubBossPropsUIPanel::ClickOnDistribute> kPropsPanel(
    panels::ClubBossPropsPanel);
const PanelClass<ClubBossSendItemPanel, &ClubBossSendItemPanel::OnConfirm> kSendPanel(
    panels::ClubBossSendItemPanel);

constexpr auto kAskForWarehouse = [] { ClubbossCGMessage::CG_ClubBoss_Show_BagInfo_List(); };
const PanelSample kPropsSample(panels::ClubBossPropsPanel,
                               {.player = "leader", .before = kAskForWarehouse, .args = [] {
                                  // The entry is looked up inside the lambda, as the list has not
                                  // been requested yet when this static object is built.
                                  return Args{FirstOf(Boss::wareHouseList())};
                                }});
const PanelSample kSendSample(panels::ClubBossSendItemPanel,
                              {.player = "leader", .before = kAskForWarehouse, .args = [] {
                                 return Args{FirstOf(Boss::wareHouseList())};
                               }});

}  // namespace
}  // namespace game::club_boss
