/*
 * Hosts the strengthening and the refining page over one sorted list of ornaments; refines_, set
 * on opening, picks both page and list. The current ornament is remembered by key in shown_.
 * Redraw, tied to ornament, player and item changes and also run on paging, rebuilds the list,
 * finds that key again and hands the record to the head and the active page. Results arrive
 * through the two OrnamentGrowthScreen overrides.
 */
#include <algorithm>

#include "data/lists.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_screens.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/ornaments/refine_view.h"
#include "features/ornaments/strengthen_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OrnamentStrengthAndRefiningPanel.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/buttons/pager.h"

namespace game::ornaments {
namespace {

// Strengthens or refines an ornament, and leads to the others.
class OrnamentStrengthAndRefiningPanel : public PanelOf<panels::OrnamentStrengthAndRefiningPanel>,
                                         OrnamentGrowthScreen {
 public:
  void OnOpen(Shared<OrnamentDataInfo> ornament, bool refines) override {
    Keep(ScreenSlot<OrnamentGrowthScreen>::Fill(*this));
    // Opened without an ornament, the panel takes the first that is no mere material. If there is
    // none, shown_ is 0.
    if (!ornament) ornament = OrnamentDataCenter::GetFirstOrnamentExceptMaterials();
    shown_ = ornament ? ornament->Key() : 0;
    refines_ = refines;
    title->SetText(TextOf(refines_ ? "Ornament_Refining" : "Ornament_Strengthening"));
    refineSuccessDlg->OnClick();
    // Makes the page treat even the same ornament as new, so no choice survives from an earlier
    // opening.
    strengthPanel->Reset();
    pager->onTurn = [this](int place) {
      // The place is an index into ornaments_, which holds because Redraw gives the pager its keys
      // in that same order.
      shown_ = ornaments_[place]->Key();
      Redraw();
    };
    Watch(EmDataType::ORNAMENT_IN_SLOT, &OrnamentStrengthAndRefiningPanel::Redraw);
    // The player's level limits how far an ornament can be strengthened, so the page has to follow
    // it.
    Watch(EmDataType::PLAYERINFO, &OrnamentStrengthAndRefiningPanel::Redraw);
    Watch(EmDataType::ITEM_IN_SLOT, &OrnamentStrengthAndRefiningPanel::Redraw);
  }
  void CloseClick() override {
    // While the material list is open, the first click closes only that list and the next one
    // closes the panel. Refining skips this check.
    if (refines_ || !strengthPanel->CloseMaterialList()) UIPanelCtrlBase::CloseClick();
  }

 private:
  // An ornament that has gone gives way to the first.
  void Redraw() {
    ornaments_ = refines_ ? OrnamentDataCenter::GetRefinableOrnaments()
                          : OrnamentDataCenter::GetOrnamentsExceptMaterials();
    for (const auto& each : ornaments_) each->UpdateHeroSortValue();
    std::ranges::sort(ornaments_, OrnamentDataInfo::BagListSortFunc);
    // Searched by key, since the list is built anew each time. shown stays null only when the list
    // is empty, and then just the empty note is visible.
    auto shown = FirstWhere(ornaments_, [this](const auto& each) { return each->Key() == shown_; });
    if (!shown) shown = EntryAt(ornaments_, 0);
    empty->SetActive(!shown);
    target->SetActive(bool(shown));
    strengthPanel->node().SetActive(shown && !refines_);
    refiningPanel->node().SetActive(shown && refines_);
    if (!shown) return;
    // Stored again because the fallback may have picked another ornament; paging and the refining
    // result rely on the key that is really shown.
    shown_ = shown->Key();
    std::vector<int64_t> keys;
    for (const auto& each : ornaments_) keys.push_back(each->Key());
    pager->Show(std::move(keys), shown_);
    head->Show(*shown);
    refines_ ? refiningPanel->Show(shown) : strengthPanel->Show(shown);
  }

  void StrengthSuccess() override {
    if (!refines_) strengthPanel->StrengthSuccess();
  }
  void OrnamentRefineRaised(const Shared<OrnamentsInfo>& before,
                            const Shared<OrnamentsInfo>& after) override {
    // A result for an ornament that the player has since paged away from opens no dialog.
    if (refines_ && before->key == shown_) refineSuccessDlg->SetData(*before, *after);
  }

  Field<UILabel> title{"title"};
  // The layout calls this node "nothing", unlike the field.
  Field<Node> empty{"nothing"};
  Field<Node> target{"target"};
  Field<Pager> pager{"pager"};
  Field<OrnamentHead> head{"head"};
  Field<OrnamentStrengthPanel> strengthPanel{"strengthPanel"};
  Field<OrnamentRefiningPanel> refiningPanel{"refiningPanel"};
  Field<OrnamentRefineSucessDlg> refineSuccessDlg{"refineSuccessDlg"};
  OrnamentList ornaments_;
  int64_t shown_ = 0;
  bool refines_ = false;
};
const PanelClass<OrnamentStrengthAndRefiningPanel> kWorkshop(panels::OrnamentStrengthAndRefiningPanel);
const PanelSample kWorkshopSample(panels::OrnamentStrengthAndRefiningPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::ornaments
