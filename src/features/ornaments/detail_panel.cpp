/*
 * Shows one ornament, either a real one with its level and refinement or just a table row, such as
 * a piece or a new find. The opening argument decides which: an ornament object is kept for the
 * workshop buttons, and anything else is read as a row id. All sections are then filled from the
 * row, with the object adding what is its own. Both workshop buttons end in the same step, which
 * opens the workshop and closes this panel.
 */
#include "data/ornaments/ornament_card.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "features/ornaments/ornament_head.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OrnamentDetailPanel.h"
#include "panels/OrnamentStrengthAndRefiningPanel.h"
#include "shell/row_id.h"
#include "shell/texts.h"
#include "tables/rows/ornaments.h"

namespace game::ornaments {
namespace {

// All about one ornament.
class OrnamentDetailPanel : public PanelOf<panels::OrnamentDetailPanel> {
 public:
  void OnOpen(OrnamentCard kind, Value ornament) override {
    // Null if the argument is not an ornament object, which also drops the one from an earlier
    // opening.
    owned_ = ornament.Or(Shared<OrnamentDataInfo>());
    const auto row = owned_ ? owned_->ornamentsTempVO
                            : OrnamentsTemplateVODataCenter::GetTemplateVO(RowIdIn(ornament), true);
    ObjGetAward->SetActive(kind == OrnamentCard::OfNew);
    // An id without a row leaves the sections unfilled.
    if (row) SetUIInfo(*row, kind == OrnamentCard::OfPiece);
  }

  void onEnhanceClick() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::OrnamentBag)) OpenWorkshop(false);
  }
  void onRefineClick() {
    // Needs both functions. The second is not tested when the first is locked, so the player gets
    // the tip for one of them.
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::OrnamentBag) &&
        RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::OrnamentRefine))
      OpenWorkshop(true);
  }

 private:
  void SetUIInfo(const OrnamentsTemplateVO& row, bool is_piece) {
    // An experience ornament has no attributes of its own: it only strengthens others.
    const bool material = EmEquipPosition{row.equipType} == EmEquipPosition::JINGYANSHIPING;
    const bool refinable = owned_ && OrnamentDataCenter::IsOrnamentCanRefine(*owned_);
    // Without an object the values are those of level 0.
    const int32_t level = owned_ ? owned_->OrnamentBagInfo->lv : 0;
    if (owned_) {
      head->Show(*owned_);
    } else {
      is_piece ? head->ShowPiece(row) : head->Show(row);
    }
    // The text key is built from the position: an equipType of 3 gives "equipment3".
    lblPosition->SetText(TextOf(Join("equipment", row.equipType)));
    description->SetText(TextOf(row.ornamentsTypeID));
    // Empty texts make ShowAttributes hide the section, which is how materials lose both their
    // values and their growth.
    ShowAttributes(*currentSection, material ? AttributeTexts() : ValuesAt(row, level));
    ShowAttributes(*growthSection, material ? AttributeTexts() : GrowthOf(row));
    ShowAttributes(*ObjRefineAtt,
                   refinable ? RefinedAt(row, owned_->OrnamentBagInfo->refinelv) : AttributeTexts());
    const bool is_own = owned_ && owned_->Key() != 0;  // another player's is only looked at
    // Materials cannot be strengthened, and refining needs an ornament that allows it.
    strengthBtn->SetActive(is_own && !material);
    btnRefine->SetActive(is_own && refinable);
  }
  void OpenWorkshop(bool refines) {
    // A panel opened from a row id has nothing to hand to the workshop.
    if (!owned_) return;
    Open(panels::OrnamentStrengthAndRefiningPanel, owned_, refines);
    ClosePanel();
  }

  Field<Node> ObjGetAward{"ObjGetAward"};
  Field<OrnamentHead> head{"head"};
  Field<UILabel> lblPosition{"lblPosition"};
  Field<UILabel> description{"description"};
  Field<Node> currentSection{"currentSection"};
  Field<Node> growthSection{"growthSection"};
  Field<Node> ObjRefineAtt{"ObjRefineAtt"};
  Field<Node> strengthBtn{"strengthBtn"};
  Field<Node> btnRefine{"btnRefine"};
  Shared<OrnamentDataInfo> owned_;
};
const PanelClass<OrnamentDetailPanel, &OrnamentDetailPanel::onEnhanceClick,
                 &OrnamentDetailPanel::onRefineClick>
    kDetailPanel(panels::OrnamentDetailPanel);
const PanelSample kDetailSample(
    panels::OrnamentDetailPanel,
    {.player = "veteran", .args = [] {
       return Args{OrnamentCard::OfOwned, OrnamentDataCenter::GetFirstOrnamentExceptMaterials()};
     }});

}  // namespace
}  // namespace game::ornaments
