#include "data/activities/operation_activity_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/LevelUpNotepanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/award_grid.h"

namespace game::city {
namespace {

class LevelUpNotePanel : public PanelOf<panels::LevelUpNotepanel> {
 public:
  void OnOpen(int32_t reached, AwardList rewards) override {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::LevelUpNotePanelOpened);
    RoleDataCenter::LevelUpShown();
    const int32_t curLv = reached > 0 ? reached : RoleDataCenter::GetLevel();
    level->SetText(Join(curLv));
    labelLevelTo->SetText(TextOf("playerLvUp", curLv));
    award->node().SetActive(rewards && !rewards->empty());
    if (rewards && !rewards->empty()) award->SetRewardData(rewards->front());
  }
  // An offer that came with the new level has waited for the note.
  void OnClose() override { OperationActivityDataCenter::OpenPendingLimitOffer(); }
  void OnOkBtnClicked() { CloseClick(); }

 private:
  Field<UILabel> level{"level"};
  Field<UILabel> labelLevelTo{"labelLevelTo"};
  Field<AwardCtrl> award{"award"};
};

const PanelClass<LevelUpNotePanel, &LevelUpNotePanel::OnOkBtnClicked> kLevelUpPanel(
    UIPanelDefine::LevelUpNotepanel);

}  // namespace
}  // namespace game::city
