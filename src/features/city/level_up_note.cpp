#include "data/activities/operation_activity_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/ui/label.h"
#include "features/city/public/screens.h"
#include "framework/panels/panel_class.h"
#include "panels/LevelUpNotepanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/award_grid.h"

namespace game::city {
namespace {

// Optional arguments: the level, and rewards of which the first is shown.
class LevelUpNotePanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::LevelUpNotePanelOpened);
    RoleDataCenter::State().isShowLevelUpPanel = false;
    const int32_t curLv = args.empty() ? RoleDataCenter::GetLevel() : args[0].As<int32_t>();
    level->SetText(Join(curLv));
    labelLevelTo->SetText(TextOf("playerLvUp", curLv));
    const AwardList rewards = ArgumentAt<AwardList>(args, 1);
    award->node().SetActive(rewards && !rewards->empty());
    if (rewards && !rewards->empty()) award->SetRewardData(rewards->front());
  }
  // An offer that came with the new level has waited for the note.
  void OnClose() override {
    if (game::HasScreen(UIPanelDefine::OperationLimitActivityPanel))
      OperationActivityDataCenter::OpenPendingLimitOffer("LevelUPNotePanel");
  }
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
