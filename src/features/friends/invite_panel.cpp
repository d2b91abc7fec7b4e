#include "data/friends/invite_data_center.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "engine/device.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "panels/InviteActivePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/activities.h"
#include "tables/rows/constants.h"
#include "tables/rows/players.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"

namespace game::friends {
namespace {

// A goal, its rewards, and at most one of three signs.
class InviteCell : public UISuperGridItemCtrl {
 protected:
  enum class Claim { NotReached, Open, Claimed, Outgrown };

  void ShowGoal(const std::string& text, const Rewards& rewards, Claim claim) {
    goal->SetText(text);
    awards->ShowAwards(rewards.ToRewardData());
    objNotReachBtn->SetActive(claim == Claim::NotReached);
    objGetAwardBtn->SetActive(claim == Claim::Open);
    objAlreadyGetAwardBtn->SetActive(claim == Claim::Claimed);
  }

 private:
  Field<UILabel> goal{"goal"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> objGetAwardBtn{"objGetAwardBtn"};
  Field<Node> objNotReachBtn{"objNotReachBtn"};
  Field<Node> objAlreadyGetAwardBtn{"objAlreadyGetAwardBtn"};
};

class InviteFriendItemCtrl : public InviteCell {
 public:
  void SetInfo() override {
    const auto row = Data<InviteTemplateVO>();
    const InviteState& state = InviteDataCenter::State();
    ShowGoal(Join(row->inviteNum), row->rewards(),
             state.inviteActiveData->invitationcount < row->inviteNum ? Claim::NotReached
             : Contains(state.inviteRewardidlist, row->id)            ? Claim::Claimed
                                                                      : Claim::Open);
  }
  void OnBtnGetAwardClick() { ShareCGMessage::CG_Get_InvitationReward(Data<InviteTemplateVO>()->id); }
};

class InviteActiveFriendItemCtrl : public InviteCell {
 public:
  void SetInfo() override {
    const auto row = Data<ActiveTemplateVO>();
    const auto& counts = *InviteDataCenter::State().actionCountInfo;
    ShowGoal(Format("{0}~{1}", row->activeNum1, row->activeNum2), row->rewards(),
             counts.yestodayactivecount < row->activeNum1   ? Claim::NotReached
             : counts.yestodayactivecount > row->activeNum2 ? Claim::Outgrown
             : counts.getactionstatus == 0                  ? Claim::Open
                                                            : Claim::Claimed);
  }
  void OnBtnGetAwardClick() { ShareCGMessage::CG_Get_ActionReward(); }  // the server picks the range
};

// The player's own code, rewards for those who entered it and keep playing, and a place for another's code.
class InviteMainUIPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args&) override {
    tabCtrl->OnTabSelected = {this, &InviteMainUIPanel::OnTabSelected};
    inputInviteCode->defaultText = TextOf("Invite_CodeInput");
    curSelTab_ = -1;
    tabCtrl->SelectTab(TAB_INDEX_INVITE_FRIEND_PAGE);
    for (const auto type : {EmDataType::InviteActiveMainInfo, EmDataType::InviteRewardidInfo,
                            EmDataType::InviteActiveCountInfo}) {
      Watch(type, &InviteMainUIPanel::Redraw);
    }
  }
  void OnCopyCodeBtnClicked() {
    Device::Current().SetClipboard(InviteDataCenter::State().inviteActiveData->invitationnum);
    Toast("InviteCode_Copy_OK");
  }
  void OnSubmitCodeBtnClicked() {
    if (inputInviteCode->Value().empty()) return Toast("InviteCode_Cannot_NULL");
    ShareCGMessage::CG_Invitation(inputInviteCode->Value());
  }

 private:
  enum Tab { TAB_INDEX_INVITE_FRIEND_PAGE, TAB_INDEX_ACTIVE_FRIEND_PAGE, TAB_INDEX_ENTER_CODE_PAGE };

  void OnTabSelected(int select) {
    if (std::exchange(curSelTab_, select) == select) return;
    if (select == TAB_INDEX_INVITE_FRIEND_PAGE) ShareCGMessage::CG_Get_Invitation();
    if (select == TAB_INDEX_ACTIVE_FRIEND_PAGE) ShareCGMessage::CG_Get_ActionCount();
    inputInviteCode->SetValue("");
    Redraw();
  }

  void Redraw() {
    const InviteState& state = InviteDataCenter::State();
    if (curSelTab_ == TAB_INDEX_INVITE_FRIEND_PAGE) {
      lblinvitedNum->SetText(Join(state.inviteActiveData->invitationcount));
      lblinviteCode->SetText(state.inviteActiveData->invitationnum);
      inviteFriendGrid->SetInfoList(InviteTemplateVODataCenter::All(), prefabInviteFriendItem);
    } else if (curSelTab_ == TAB_INDEX_ACTIVE_FRIEND_PAGE) {
      lblLastActiveNum->SetText(Join(state.actionCountInfo->yestodayactivecount));
      lblTodayActiveNum->SetText(Join(state.actionCountInfo->todayactivecount));
      activeFriendGrid->SetInfoList(ActiveTemplateVODataCenter::All(), prefabActiveFriendItem);
    } else {
      const bool entered = state.inviteActiveData->invitationstatus != 0;
      iconReward->ShowAwards(
          Rewards{{EItemType::GoodieBag, StaticDataCenter::GetConstVO()->invitegift, 1}}.ToRewardData());
      codeHint->SetText(TextOf(entered ? "Invite_CodeAccepted" : "Invite_CodeHint"));
      codeEntry->SetActive(!entered);
    }
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UILabel> lblinvitedNum{"lblinvitedNum"};
  Field<UILabel> lblinviteCode{"lblinviteCode"};
  Field<UISuperGrid> inviteFriendGrid{"inviteFriendGrid"};
  Field<InviteFriendItemCtrl> prefabInviteFriendItem{"prefabInviteFriendItem"};
  Field<UILabel> lblLastActiveNum{"lblLastActiveNum"};
  Field<UILabel> lblTodayActiveNum{"lblTodayActiveNum"};
  Field<UISuperGrid> activeFriendGrid{"activeFriendGrid"};
  Field<InviteActiveFriendItemCtrl> prefabActiveFriendItem{"prefabActiveFriendItem"};
  Field<AwardGridCtrl> iconReward{"iconReward"};
  Field<UILabel> codeHint{"codeHint"};
  Field<Node> codeEntry{"codeEntry"};
  Field<UIInput> inputInviteCode{"inputInviteCode"};
  int curSelTab_ = -1;
};

const ComponentClass<InviteFriendItemCtrl, &InviteFriendItemCtrl::OnBtnGetAwardClick> kInviteItem;
const ComponentClass<InviteActiveFriendItemCtrl, &InviteActiveFriendItemCtrl::OnBtnGetAwardClick> kActiveItem;
const PanelClass<InviteMainUIPanel, &InviteMainUIPanel::OnCopyCodeBtnClicked,
                 &InviteMainUIPanel::OnSubmitCodeBtnClicked>
    kInvitePanel(UIPanelDefine::InviteActivePanel);

}  // namespace
}  // namespace game::friends
