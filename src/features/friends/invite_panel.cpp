/*
 * Turns the invitation state and two reward tables into the three tabs of the invitation panel.
 * Selecting a tab sends its request, if it has one, and draws the state that is already there;
 * when a watched data type changes, the visible tab is drawn again. The reward lines are built
 * anew on each draw from counts and flags in InviteDataCenter, so collecting a reward only sends a
 * message and changes nothing locally.
 */
#include <algorithm>
#include <cctype>

#include "data/friends/invite_data_center.h"
#include "data/lists.h"
#include "data_types/InviteActiveCountInfo.h"
#include "data_types/InviteActiveMainInfo.h"
#include "data_types/InviteRewardidInfo.h"
#include "engine/device.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/InviteActivePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/friends.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/reward_list.h"
#include "widgets/texts/written_text.h"

namespace game::friends {
namespace {

// For guests who have entered the player's code.
std::vector<RewardLine> RewardsForGuests() {
  const InviteState& state = InviteDataCenter::State();
  const int32_t guests = state.inviteActiveData->invitationcount;
  std::vector<RewardLine> lines;
  for (const InviteTemplateVO& row : InviteTemplateVODataCenter::All()) {
    // Collected rewards are kept as a list of row ids. With 3 guests, a row for 2 is reached and a
    // row for 5 shows 3 of 5. The id goes into the line because onCollect sends it back.
    const bool collected = Contains(state.inviteRewardidlist, row.id);
    lines.push_back({.id = row.id,
                     .title = TextOf("Invite_Joined", row.inviteNum),
                     .rewards = row.rewards(),
                     .state = RewardLine::StateOf(guests >= row.inviteNum, collected),
                     .have = guests,
                     .need = row.inviteNum});
  }
  return lines;
}

// For those who played yesterday. Only one range holds their number, and the server picks it; those below are
// left out.
std::vector<RewardLine> RewardsForCompany() {
  const auto& counts = *InviteDataCenter::State().actionCountInfo;
  const int32_t active = counts.yestodayactivecount;
  std::vector<RewardLine> lines;
  for (const ActiveTemplateVO& row : ActiveTemplateVODataCenter::All()) {
    // With 12 active and the ranges 1 to 10, 11 to 20 and 21 to 30, the first is left out, the
    // second is reached and the third is shown as still ahead.
    if (active > row.activeNum2) continue;
    const bool reached = active >= row.activeNum1;
    // There is one status for all ranges, so it counts only for the reached one; otherwise the
    // higher ranges would look collected too. The line has no id, as the request names no range.
    lines.push_back({.title = TextOf("Invite_Company", row.activeNum1, row.activeNum2),
                     .rewards = row.rewards(),
                     .state = RewardLine::StateOf(reached, reached && counts.getactionstatus != 0)});
  }
  return lines;
}

// In small letters as well.
bool IsOwnCode(std::string_view code) {
  // Codes of different length are never equal. The letters are taken as unsigned char because
  // tolower is undefined for negative values other than EOF.
  return std::ranges::equal(
      code, InviteDataCenter::State().inviteActiveData->invitationnum,
      [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
}

// The player's own code, rewards for those who entered it and keep playing, and a place for another's code.
class InviteMainUIPanel : public PanelOf<panels::InviteActivePanel> {
 public:
  void OnOpen() override {
    tabCtrl->OnTabSelected = {this, &InviteMainUIPanel::OnTabSelected};
    inputInviteCode->defaultText = TextOf("Invite_CodeInput");
    // Both collect handlers and the tab handler are set before SelectTab, whose first selection
    // already draws the reward list.
    guestRewards->onCollect = [](const RewardLine& line) {
      ShareCGMessage::CG_Get_InvitationReward(line.id);
    };
    companyRewards->onCollect = [](const RewardLine&) { ShareCGMessage::CG_Get_ActionReward(); };
    curSelTab_ = -1;
    tabCtrl->SelectTab(TAB_INDEX_INVITE_FRIEND_PAGE);
    Watch(
        {EmDataType::InviteActiveMainInfo, EmDataType::InviteRewardidInfo, EmDataType::InviteActiveCountInfo},
        &InviteMainUIPanel::Redraw);
  }
  void OnCopyCodeBtnClicked() {
    Device::Current().SetClipboard(InviteDataCenter::State().inviteActiveData->invitationnum);
    Toast("InviteCode_Copy_OK");
  }
  // Only an empty code and the player's own are turned down here. The entry stays in place after
  // sending; Redraw hides it once invitationstatus is no longer 0.
  void OnSubmitCodeBtnClicked() {
    const std::string code = CodeIn(*inputInviteCode);
    if (code.empty()) return Toast("InviteCode_Cannot_NULL");
    if (IsOwnCode(code)) return Toast("InviteCode_IsOwn");
    ShareCGMessage::CG_Invitation(code);
  }

 private:
  enum Tab { TAB_INDEX_INVITE_FRIEND_PAGE, TAB_INDEX_ACTIVE_FRIEND_PAGE, TAB_INDEX_ENTER_CODE_PAGE };

  void OnTabSelected(int select) {
    // A tab that is selected again is ignored, so a half-written code is not cleared. On a real
    // change curSelTab_ is already new when Ask and Redraw read it.
    if (std::exchange(curSelTab_, select) == select) return;
    AskWith(&InviteMainUIPanel::Ask);
    // Cleared here and not in Redraw, or data arriving while the player types would wipe the code.
    inputInviteCode->SetValue("");
    Redraw();
  }
  void Ask() {
    // The page for entering a code has no request: it draws from inviteActiveData, which the first
    // page uses as well, and OnOpen starts on that page.
    if (curSelTab_ == TAB_INDEX_INVITE_FRIEND_PAGE) ShareCGMessage::CG_Get_Invitation();
    if (curSelTab_ == TAB_INDEX_ACTIVE_FRIEND_PAGE) ShareCGMessage::CG_Get_ActionCount();
  }

  // Only the visible page is filled. The others may hold old values until they are selected, when
  // OnTabSelected draws them.
  void Redraw() {
    const InviteState& state = InviteDataCenter::State();
    if (curSelTab_ == TAB_INDEX_INVITE_FRIEND_PAGE) {
      lblinvitedNum->SetText(Join(state.inviteActiveData->invitationcount));
      lblinviteCode->SetText(state.inviteActiveData->invitationnum);
      guestRewards->Show(RewardsForGuests());
    } else if (curSelTab_ == TAB_INDEX_ACTIVE_FRIEND_PAGE) {
      lblLastActiveNum->SetText(Join(state.actionCountInfo->yestodayactivecount));
      lblTodayActiveNum->SetText(Join(state.actionCountInfo->todayactivecount));
      companyRewards->Show(RewardsForCompany());
    } else {
      // The gift is shown in both cases. Once a code has been accepted the entry is hidden, so a
      // second one cannot be written.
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
  Field<RewardList> guestRewards{"guestRewards"};
  Field<UILabel> lblLastActiveNum{"lblLastActiveNum"};
  Field<UILabel> lblTodayActiveNum{"lblTodayActiveNum"};
  Field<RewardList> companyRewards{"companyRewards"};
  Field<AwardGridCtrl> iconReward{"iconReward"};
  Field<UILabel> codeHint{"codeHint"};
  Field<Node> codeEntry{"codeEntry"};
  Field<UIInput> inputInviteCode{"inputInviteCode"};
  int curSelTab_ = -1;
};

const PanelClass<InviteMainUIPanel, &InviteMainUIPanel::OnCopyCodeBtnClicked,
                 &InviteMainUIPanel::OnSubmitCodeBtnClicked>
    kInvitePanel(panels::InviteActivePanel);

}  // namespace
}  // namespace game::friends
