/*
 * Lets the player choose a slot of one kind and a part for it, then fits, swaps or removes the
 * part or shows where to get it. The choice lives in type_, slot_ and part_. Tabs and slots lead
 * through ChooseSlot to Redraw, as does a refresh event directly, and Redraw ends in ChoosePart,
 * which fills the details. Action derives the next step from the part's status and the slot, and
 * both the button's label and OnSure follow it.
 */
#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data_types/PlaneWarEquipmentRefresh.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/guide/public/mount_point.h"
#include "features/plane_war/part_cells.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AirshipEquipmentPanel.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/plane_war.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::plane_war {
namespace {

// Fits guns and armour, and takes them off again. Opens with a kind of part and one of its slots.
class UIPlaneWarEquipmentChoosePanel : public PanelOf<panels::AirshipEquipmentPanel> {
 public:
  void OnOpen(int32_t type, int32_t slot) override {
    slots_->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) { ChooseSlot(cell.nDataIndex); });
    parts_->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) {
      if (!Airships::CheckActivityOpen()) return;
      parts_->NotifySelect(cell.nDataIndex);
      ChoosePart(cell.Data<Part>());
    });
    // SelectTab could otherwise call the handler of an earlier opening, which would draw slot 0
    // before the requested slot is set.
    tabs_->OnTabSelected = {};
    // Kinds count from 1 and tabs from 0. A type outside 1 to 3 is pulled to the nearest: 5
    // becomes 3 and selects tab 2.
    type_ = std::clamp(type, 1, kKinds);
    tabs_->SelectTab(type_ - 1);
    tabs_->OnTabSelected = [this](int tab) {
      type_ = tab + 1;
      ChooseSlot(0);
    };
    // The slot is taken as given, and Redraw puts it back to 0 if the list doesn't reach that far.
    slot_ = slot;
    part_ = nullptr;
    Watch(EmDataType::PlaneWarEquipmentRefresh, &UIPlaneWarEquipmentChoosePanel::Redraw);
  }

  void OnSure() {
    constexpr int32_t kNoPart = 0;
    if (!Airships::CheckActivityOpen() || !part_) return;
    switch (Action()) {
      case Way::GetOne: return MUtils::ShowItemSources(EItemType::PlaneWarEquipment, part_->equipmentId);
      case Way::IsElsewhere: return;
      // Removing sends 0 in place of a part's id, while Send still takes the group from the chosen
      // part.
      case Way::Remove: return Send(kNoPart);
      case Way::Fit:
      case Way::Swap: return IsLocked() ? Toast("airShip54") : Send(part_->equipmentId);
    }
  }

 private:
  static constexpr int32_t kKinds = 3;  // of parts, each with a tab

  // The order matters twice: the number goes into the request, and it is also the index into
  // kActions in ChoosePart.
  enum class Way { GetOne, Fit, Remove, Swap, IsElsewhere };  // as requests number them

  size_t Slot() const { return static_cast<size_t>(slot_); }
  bool IsLocked() const { return slots_list_[Slot()]->equipmentId == Part::kLockedSlot; }
  Way Action() const {
    if (part_->equipmentStatus == Part::kNotOwned) return Way::GetOne;
    const bool is_full = slots_list_[Slot()]->equipmentId > 0;
    if (part_->equipmentStatus == Part::kSpare) return is_full ? Way::Swap : Way::Fit;
    // Above kSpare the status is the seat a part sits in, counted from 1. With slot_ at 1, a part
    // with status 2 can be removed here, and one with status 3 belongs to another slot.
    return part_->equipmentStatus == slot_ + 1 ? Way::Remove : Way::IsElsewhere;
  }
  void Send(int32_t part) {
    const auto place = MakeShared<CrossPlanePartRData>();
    place->partId = part;
    // Seats count from 1 in the request and slots from 0 here, so slot 0 is sent as seat 1.
    place->partSeat = slot_ + 1;
    place->type = type_;
    place->sonType = part_->equipmentGroup;
    CrossplaneCGMessage::CG_CrossPlane_Equip_Part(static_cast<int32_t>(Action()), {place}, true,
                                                  RequestEnded(&Scope(), [this](const RequestEnd& end) {
                                                    // The effect plays only when the request is done,
                                                    // not at the tap.
                                                    if (end == RequestEnd::Done) changed_->Play();
                                                  }));
  }

  void ChooseSlot(int32_t slot) {
    if (!Airships::CheckActivityOpen()) return;
    slot_ = slot;
    // A choice made for the previous slot is forgotten, so that Redraw starts from the part that
    // is fitted.
    part_ = nullptr;
    Redraw();
  }

  void Redraw() {
    const auto& constants = ConstantsOrZero<airShipConsTemplateVO>();
    // Indexed by type_ - 1, so the order has to follow the kinds: type 2 reads auxiliarGunMax.
    const int32_t counts[kKinds] = {constants.mainGunMax, constants.auxiliarGunMax, constants.armorMax};
    slots_list_ = Airships::State().planeData.GetEquipmentByType(type_, counts[type_ - 1]);
    // The list may be shorter than before or than the caller assumed. A slot outside it becomes 0,
    // and an empty list has nothing to select.
    if (slot_ < 0 || slot_ >= std::ssize(slots_list_)) slot_ = 0;
    slots_->SetInfoList(slots_list_, slot_item_);
    if (!slots_list_.empty()) slots_->NotifySelect(slot_);
    const PlaneParts parts = Airships::GetEquipmentByType(type_, slot_);
    parts_->SetInfoList(parts, part_item_);
    detail_->SetActive(!parts.empty());
    // The choice is carried over by id, as the refreshed list may hold new objects. Clearing part_
    // also makes OnSure do nothing when the list is empty.
    const int32_t chosen = part_ ? part_->equipmentId : 0;
    part_ = nullptr;
    if (parts.empty()) return;
    // What the player has chosen, or else what is fitted.
    const auto is_chosen = [chosen](const auto& part) { return part->equipmentId == chosen; };
    const auto is_fitted = [](const auto& part) { return part->equipmentStatus > Part::kSpare; };
    const int32_t known = IndexWhere(parts, is_chosen);
    // If the chosen id is gone, the first fitted part is shown, and if there is none, the search's
    // -1 is raised to 0, the first in the list.
    const int32_t shown = std::max(known >= 0 ? known : IndexWhere(parts, is_fitted), 0);
    parts_->NotifySelect(shown);
    constexpr int32_t kGuidePoint[] = {214603};
    guide::BindUIObject(*parts_, kGuidePoint);
    ChoosePart(parts[static_cast<size_t>(shown)]);
  }

  void ChoosePart(const Shared<Part>& part) {
    part_ = part;
    constexpr std::string_view kActions[] = {"airShip28", "airShip27", "airShip25", "airShip26",
                                             "Airship_Elsewhere"};
    icon_->SetInfo(part->equipmentId, static_cast<int32_t>(EItemType::PlaneWarEquipment), 0);
    const auto item = GetCommonItemInfo(EItemType::PlaneWarEquipment, part->equipmentId);
    name_->SetText(item.myName);
    about_->SetText(item.desc);
    // Action looks into the slot list, so without slots the button is left as it is.
    if (!slots_list_.empty()) {
      sure_->label->SetText(TextOf(kActions[static_cast<size_t>(Action())]));
      // Fitting into a locked slot is barred here, and OnSure checks the lock again before
      // sending.
      sure_->SetIsEnabled(Action() != Way::IsElsewhere && !(Action() == Way::Fit && IsLocked()));
    }
  }

  int32_t type_ = 1, slot_ = 0;
  // Kept from the last Redraw, so that Action and IsLocked can look up the chosen slot between
  // refreshes.
  PlaneParts slots_list_;
  Shared<Part> part_;
  Field<UITabCtrl> tabs_{"tabs"};
  Field<UISuperGrid> slots_{"slots"}, parts_{"parts"};
  Field<PartItem> slot_item_{"slotItem"}, part_item_{"partItem"};
  Field<Node> detail_{"detail"};
  Field<UIIconCtrl> icon_{"partIcon"};
  Field<UIParticleEffect> changed_{"changed"};
  Field<UILabel> name_{"partName"}, about_{"partAbout"};
  Field<UIButton3> sure_{"sure"};
};

const PanelClass<UIPlaneWarEquipmentChoosePanel, &UIPlaneWarEquipmentChoosePanel::OnSure> kPartsPanel(
    panels::AirshipEquipmentPanel);
const PanelSample kPartsSample(panels::AirshipEquipmentPanel,
                               {.player = "veteran", .before = [] {
                                  // Opening this panel requests nothing, so both requests go out
                                  // beforehand.
                                  CrossplaneCGMessage::CG_Show_CrossPlane_Info(Airships::UPDATEDATA);
                                  CrossplaneCGMessage::CG_CrossPlane_Host();
                                }});

}  // namespace
}  // namespace game::plane_war
