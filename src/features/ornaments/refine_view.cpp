/*
 * Shows how far an ornament is refined, what the next level brings and what it costs, and sends
 * the request to refine it. RefineView::Show has to run before a click, since it works out the
 * step and the missing player level that OnJingLianClicked goes by. The two material boxes
 * remember their cost and stock, so the same click can ask them whether they suffice and let them
 * lead to the sources. RefineSuccess is separate and compares the ornament before and after.
 */
#include "features/ornaments/refine_view.h"

#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "panels/MaterialOriginPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/ornaments.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"

// The page that refines an ornament.
namespace game::ornaments {
namespace {

using RefineMaterial = OrnamentRefineMaterialItem;
const ComponentClass<RefineMaterial, &RefineMaterial::OnMaterialItemClicked> kMaterialClass;
using RefineSuccess = OrnamentRefineSucessDlg;
const ComponentClass<RefineSuccess, &RefineSuccess::OnClick> kSuccessClass;
using RefineView = OrnamentRefiningPanel;
const ComponentClass<RefineView, &RefineView::OnJingLianClicked> kRefineClass;

}  // namespace

void RefineMaterial::Show(const Cost& cost, int64_t owned) {
  // Both values are stored even if the box then hides, because Enough still reads them. A step
  // that takes 0 copies leaves 0 >= 0, which is true, and so does not hold up the refining.
  cost_ = cost;
  owned_ = owned;
  node().SetActive(cost.count > 0);
  if (cost.count <= 0) return;
  consumeMaterialIcon->SetInfo(cost.id, static_cast<int32_t>(cost.kind), 0);
  part::ShowOwned(lblConsumeMatNumber, owned, cost.count);
}

// How many there are is told only if all of them count here.
void RefineMaterial::OnMaterialItemClicked() {
  // For copies, owned_ comes from SpareCopies and can be lower than cost_.Owned(). With 3 owned
  // and 2 to spare the last argument is false.
  Open(panels::MaterialOriginPanel, cost_.id, cost_.kind, owned_ == cost_.Owned());
}

void RefineSuccess::SetData(const OrnamentsInfo& before, const OrnamentsInfo& after) {
  const auto row = OrnamentsTemplateVODataCenter::GetTemplateVO(before.itemId, true);
  if (!row) return;
  upToOrnamentImage->SetOrnamentWithOutName(*row);
  upFromOrnamentStar->SetText(TextOf("Ornament_Refined", before.refinelv));
  upToOrnamentStar->SetText(TextOf("Ornament_Refined", after.refinelv));
  ShowAttributes(*attributes, RefiningFrom(*row, before.refinelv));
  sheet->Come();
}

void RefineView::Show(const Shared<OrnamentDataInfo>& ornament) {
  ornament_ = ornament;
  const OrnamentsTemplateVO& row = *ornament->ornamentsTempVO;
  const int32_t refined = ornament->OrnamentBagInfo->refinelv;
  const Refining refining = RefiningOf(row.grade, refined, RoleDataCenter::GetLevel());
  const bool at_cap = refined >= RefineCap(row.grade);
  step_ = refining.step;
  // 0 means that the player's level is no obstacle. Any other value disables the button, shows the
  // hint and makes a click end with that hint.
  needed_level_ = refining.role_level;
  objReachMaxLev->SetActive(at_cap);
  btnRefining->node().SetActive(!at_cap);
  btnRefining->SetIsEnabled(needed_level_ == 0);
  part::ShowText(lblNextRefineLev, {needed_level_ > 0 ? LevelHint() : ""});
  part::ShowCount(lblrefiningLevNow, refined, refining.unlocked);
  nextRefining->SetActive(!at_cap);
  part::ShowCount(lblrefiningLevNext, refined + 1, refining.unlocked);
  ShowAttributes(*attributes, RefiningFrom(row, refined));
  ShowCosts(step_);
}

void RefineView::ShowCosts(Ptr<const RefineTemplateVO> step) {
  costs->SetActive(bool(step));
  // The boxes keep the costs of an earlier step in this case, which is why OnJingLianClicked tests
  // step_ before it asks them.
  if (!step) return;
  material->Show({EItemType{step->itmeType}, step->itmeID, step->itmeNum},
                 OwnedCount(step->itmeType, step->itmeID));
  // The copies are of the same kind as the ornament being refined, so SpareCopies counts them with
  // regard to this one, where the material takes the plain OwnedCount.
  copies->Show({EItemType::ornaments, ornament_->ornamentsTempVO->ornamentsID, step->ornaments},
               SpareCopies(*ornament_));
  lblconsumeMoney->Show(Cost{EItemType::Silver, 0, step->money});
}

std::string RefineView::LevelHint() const {
  // The braces belong to the key of the text; the number is passed separately.
  return TextOf("OrnamentRefine_Get{0}Lev_CanContinue", needed_level_);
}

// The first thing that is lacking leads to its sources.
void RefineView::OnJingLianClicked() {
  // The checks run from the player's level over the step and the money to the material and the
  // copies. Each one returns, so the player is told of one lack at a time and the request goes out
  // only when all have passed.
  if (needed_level_ > 0) return UIPopTipsManager::PopText(LevelHint());
  if (!step_ || !lblconsumeMoney->cost().Check()) return;
  if (!material->Enough()) return material->OnMaterialItemClicked();
  if (!copies->Enough()) return copies->OnMaterialItemClicked();
  OrnamentCGMessage::CG_Refine_Ornaments(ornament_->Key(), true);
}

}  // namespace game::ornaments
