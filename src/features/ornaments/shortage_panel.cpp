/*
 * Fills a small panel for one item, given its kind and id: icon, coloured name, description and
 * the amount owned. The amount has two sources, since for ornaments the ordinary count gives way
 * to the data center's count of refining copies. Everything is set in OnOpen and the class keeps
 * no state of its own. The sample at the end opens the panel for an ornament whose count is zero.
 */
#include "data/items/item_info.h"
#include "data/lists.h"
#include "data/ornaments/ornament_data_center.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OrnamentRefiningMaterialNotEnoughPanel.h"
#include "shell/texts.h"
#include "tables/rows/ornaments.h"
#include "widgets/items/icon_ctrl.h"

namespace game::ornaments {
namespace {

// What a refining lacks, and how much of it there is. Of ornaments only untouched copies count.
class OrnamentRefiningMaterialNotEnoughPanel
    : public PanelOf<panels::OrnamentRefiningMaterialNotEnoughPanel> {
 public:
  void OnOpen(int32_t kind, int32_t id) override {
    const CommonItemInfoBundle item = GetCommonItemInfo(kind, id, "", /*getOwnCount=*/true);
    itemCtrl->SetInfo(id, EItemType{kind});
    lblName->SetText(item.ColoredName());
    lblDes->SetText(item.desc);
    // With the kind ornaments the bundle's ownCount is ignored, so a player can own copies that
    // this number leaves out.
    lblNum->SetText(TextOf("MaterialOrigin_Owned", EItemType{kind} == EItemType::ornaments
                                                       ? OrnamentDataCenter::CountRefineMaterials(id)
                                                       : item.ownCount));
  }

 private:
  Field<UIIconCtrl> itemCtrl{"itemCtrl"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblNum{"lblNum"};
  Field<UILabel> lblDes{"lblDes"};
};
const PanelClass<OrnamentRefiningMaterialNotEnoughPanel> kShortagePanel(
    panels::OrnamentRefiningMaterialNotEnoughPanel);
const PanelSample kShortageSample(
    panels::OrnamentRefiningMaterialNotEnoughPanel,
    {.player = "veteran", .args = [] {
       // This is the same count that OnOpen prints, so the sample shows an owned amount of 0.
       const auto lacking = Where(OrnamentsTemplateVODataCenter::All(), [](const OrnamentsTemplateVO& row) {
         return OrnamentDataCenter::CountRefineMaterials(row.ornamentsID) == 0;
       });
       return Args{static_cast<int32_t>(EItemType::ornaments), FirstOf(lacking).ornamentsID};
     }});

}  // namespace
}  // namespace game::ornaments
