#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "enums/heroes.h"
#include "features/ornaments/ornament_head.h"
#include "framework/panels/open_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/OrnamentDetailPanel.h"
#include "panels/OrnamentStrengthAndRefiningPanel.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "tables/rows/ornaments.h"

namespace game::ornaments {
namespace {

// What the second argument is.
enum DetailKind : int32_t {
  SimpleOrnament,        // a row
  OrnamentInBag,         // an owned ornament
  OrnamentChips,         // the row of a piece
  ComposeAwardOrnament,  // an ornament that has just been composed
  OrnamentID
};

// All about one ornament.
class OrnamentDetailPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override {
    owned_ = nullptr;
    if (args.size() < 2) return;
    const DetailKind kind{args[0].As<int32_t>()};
    Ptr<const OrnamentsTemplateVO> row;
    if (kind == OrnamentInBag || kind == ComposeAwardOrnament) {
      owned_ = args[1].As<Shared<OrnamentDataInfo>>();
      row = owned_->ornamentsTempVO;
    } else if (kind == OrnamentID) {
      row = OrnamentsTemplateVODataCenter::GetTemplateVO(args[1].As<int32_t>(), true);
    } else {
      row = &args[1].As<Shared<RowArgument>>()->As<OrnamentsTemplateVO>();
    }
    ObjGetAward->SetActive(kind == ComposeAwardOrnament);
    if (row) SetUIInfo(*row, kind == OrnamentChips);
  }

  void onEnhanceClick() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::OrnamentBag)) OpenWorkshop(0);
  }
  void onRefineClick() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::OrnamentBag) &&
        RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::OrnamentRefine))
      OpenWorkshop(1);
  }

 private:
  void SetUIInfo(const OrnamentsTemplateVO& row, bool is_piece) {
    const bool material = EmEquipPosition{row.equipType} == EmEquipPosition::JINGYANSHIPING;
    const bool refinable = owned_ && OrnamentDataCenter::IsOrnamentCanRefine(*owned_);
    const int32_t level = owned_ ? owned_->OrnamentBagInfo->lv : 0;
    if (owned_) {
      head->Show(*owned_);
    } else {
      is_piece ? head->ShowPiece(row) : head->Show(row);
    }
    lblPosition->SetText(TextOf(Join("equipment", row.equipType)));
    description->SetText(TextOf(row.ornamentsTypeID));
    ShowAttributes(*currentSection, material ? AttributeTexts() : ValuesAt(row, level));
    ShowAttributes(*growthSection, material ? AttributeTexts() : GrowthOf(row));
    ShowAttributes(*ObjRefineAtt,
                   refinable ? RefinedAt(row, owned_->OrnamentBagInfo->refinelv) : AttributeTexts());
    strengthBtn->SetActive(owned_ && !material);
    btnRefine->SetActive(refinable);
  }
  void OpenWorkshop(int32_t page) {
    if (!owned_) return;
    MUtils::OpenPanel(UIPanelDefine::OrnamentStrengthAndRefiningPanel, {owned_, page});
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
    kDetailPanel(UIPanelDefine::OrnamentDetailPanel);
const PanelSample kDetailSample(UIPanelDefine::OrnamentDetailPanel,
                                {.player = "veteran", .args = [] {
                                   return Args{static_cast<int32_t>(OrnamentInBag),
                                               OrnamentDataCenter::GetFirstShiPingsInBagExcludeExp()};
                                 }});

}  // namespace
}  // namespace game::ornaments
