/*
 * Runs two panels for friends of the social network: one to send and collect stamina, the other to
 * invite more friends. Both draw from the state in FBInviteDataCenter first and then start a
 * request, whose callback draws again with what has arrived. Ticks for the invitation are kept in
 * the shared FBInvite records and not in the cells, so totals, buttons and the request are all
 * worked out from the same list. Callbacks are made with the panel's Scope() because they hold a
 * plain pointer to the panel.
 */
#include "data/friends/fb_invite_data_center.h"
#include "data/lists.h"
#include "data_types/FBInvitation_CanGetPhysicFriendList.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/ui_context.h"
#include "panels/FBInviteMainUIPanel.h"
#include "panels/FBInvite_popUIpanel.h"
#include "panels/UIHelpPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/friends.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"

namespace game::friends {
namespace {

using Network = FBInviteDataCenter;

// An entry without a name is a free place and no friend, so it must not enable the send or collect
// button.
bool AnyGiftIsOpen(const Network::Players& friends) {
  return bool(FirstWhere(friends, [](const auto& one) { return !one->isComplete && !one->fbName.empty(); }));
}

// The network's pictures stay there: each name has a face of the game's own.
void ShowFace(UISprite& face, std::string_view name) {
  constexpr std::string_view kFaces[] = {"portraits/fox",    "portraits/panda", "portraits/witch",
                                         "portraits/cat",    "portraits/diver", "portraits/sister",
                                         "portraits/wizard", "portraits/deer"};
  // The face depends only on the bytes of the name, so a friend looks the same in each list and on
  // each start. "Al" gives 65 + 108 = 173, and 173 % 8 = 5 picks the sister. The cast keeps bytes
  // beyond ASCII from counting as negative where char is signed. Changing the number of faces
  // gives many names another one.
  size_t sum = 0;
  for (const char letter : name) sum += static_cast<unsigned char>(letter);
  face.SetSprite(name.empty() ? "menu/friends" : kFaces[sum % std::size(kFaces)]);
}

// A friend in the list of stamina to send or to collect.
class FBInvitePhysicalItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto one = Data<FBFriendPhysicalTempVO>();
    ShowFace(*face, one->fbName);
    lblFBName->SetText(one->fbName);
    // The amount is the same for each friend and comes from the limits, not from the entry.
    lblPhysicalNum->SetText(Join('+', Network::Limits().oneGiveNum));
    completeTip->SetActive(one->isComplete);
    openTip->SetActive(!one->isComplete);
  }

 private:
  Field<UISprite> face{"face"};
  Field<UILabel> lblFBName{"lblFBName"};
  Field<UILabel> lblPhysicalNum{"lblPhysicalNum"};
  Field<Node> completeTip{"completeTip"};
  Field<Node> openTip{"openTip"};
};

// An entry without a name is a free place, to which a friend can be invited.
class FBInvitePhysicalSendItemCtrl : public FBInvitePhysicalItemCtrl {
 public:
  void SetInfo() override {
    // The base fills the shared parts for a free place too; ShowFace then falls back to the
    // general friends picture.
    FBInvitePhysicalItemCtrl::SetInfo();
    const bool is_free = Data<FBFriendPhysicalTempVO>()->fbName.empty();
    inviteObj->SetActive(is_free);
    tips->SetActive(!is_free);
  }

 private:
  Field<Node> inviteObj{"inviteObj"};
  Field<Node> tips{"tips"};
};

// Stamina for the friends of the social network, and from them.
class FBInviteMainUIPanel : public PanelOf<panels::FBInviteMainUIPanel> {
 public:
  void OnOpen() override {
    curSelTab_ = -1;
    tabCtrl->OnTabSelected = {this, &FBInviteMainUIPanel::OnTabSelected};
    tabCtrl->SelectTab(TAB_INDEX_INVITE_FRIEND_PAGE);
    Watch(EmDataType::FBInvitation_CanGetPhysicFriendList, &FBInviteMainUIPanel::Redraw);
  }

  // LoadFriends looks at isBind again after the answer, so the friends are fetched only if the
  // account is really bound by then.
  void OnFBBindBtnClicked() { Network::FBGetMyInfo(Then(&FBInviteMainUIPanel::LoadFriends)); }
  void OnSendPhysicalBtnClicked() {
    Network::FBPhysicalSendAll(Then(&FBInviteMainUIPanel::UpdatePhysicalSendPanel));
  }
  // No callback is passed here; the collect page is drawn again when the list watched in OnOpen
  // changes.
  void OnGetPhysicalBtnClicked() { Network::FBPhysicalGet(); }
  void OnFBInviteFriendBtnClicked() {
    // The limit counts friends who have already been invited. At the limit the second panel does
    // not open at all.
    if (std::ssize(Network::State().fbInviteHasList) >= Network::Limits().friendMaxNum)
      return Toast("Facebook_invite_upper_limit");
    Open(panels::FBInvite_popUIpanel);
  }

 private:
  enum Tab { TAB_INDEX_INVITE_FRIEND_PAGE, TAB_INDEX_PHYSICAL_GET_PAGE };

  // Makes a callback from a member function of the panel. The text that comes with the answer is
  // ignored, since the methods read the new state themselves.
  Network::voidfunc Then(void (FBInviteMainUIPanel::*next)()) {
    return {&Scope(), [this, next](const std::string&) { (this->*next)(); }};
  }

  void OnTabSelected(int select) {
    // The first selection after opening always passes, because OnOpen has set curSelTab_ to -1.
    if (std::exchange(curSelTab_, select) == select) return;
    AskWith(&FBInviteMainUIPanel::Ask);
    Redraw();
  }
  void Ask() {
    if (curSelTab_ == TAB_INDEX_PHYSICAL_GET_PAGE) return FriendCGMessage::CG_Show_Draw_Data();
    // Draws what is known and, for a bound account, fetches the friends. Otherwise the binding is
    // checked, and LoadFriends runs a second time with the result; it does not check again, so
    // this ends.
    LoadFriends();
    if (!Network::State().isBind) Network::CheckFaceBook(Then(&FBInviteMainUIPanel::LoadFriends));
  }
  void Redraw() {
    if (curSelTab_ == TAB_INDEX_PHYSICAL_GET_PAGE) return UpdatePhysicalGetUI();
    UpdatePhysicalSendPanel();
  }

  void LoadFriends() {
    UpdatePhysicalSendPanel();
    // The answer leads to the drawing method and not back to LoadFriends, which would ask the
    // server again after each answer.
    if (Network::State().isBind)
      Network::FBFriendFromServer(Then(&FBInviteMainUIPanel::UpdatePhysicalSendPanel));
  }

  // This can also run from a late answer while the collect page is open; it sets only the parts of
  // the send page.
  void UpdatePhysicalSendPanel() {
    const auto& state = Network::State();
    // Sending is limited by dayMaxNum1 and collecting by dayMaxNum. The two are easily confused.
    const int32_t max = Network::Limits().dayMaxNum1;
    bindObj->SetActive(!state.isBind);
    inviteObjDown->SetActive(state.isBind);
    sendPhyysicalGrid->SetInfoList(state.fbFriendPhysicalSendList, sendPhysicalItem);
    lblsendPhysicalNum->SetText(Join(state.physicalSend, '/', max));
    // Both are needed: an open gift and room below the day's limit. With 50 of 50 sent, the button
    // is disabled even if friends are still open.
    btnPhysicalSend->SetIsEnabled(AnyGiftIsOpen(state.fbFriendPhysicalSendList) && state.physicalSend < max);
  }

  void UpdatePhysicalGetUI() {
    const auto& state = Network::State();
    const int32_t max = Network::Limits().dayMaxNum;
    getPhysicalGrid->SetInfoList(state.fbFriendPhysicalGetList, getPhysicalItem);
    lblGetPhysicalNum->SetText(Join(state.physicalGet, '/', max));
    btnPhysicalGet->SetIsEnabled(AnyGiftIsOpen(state.fbFriendPhysicalGetList) && state.physicalGet < max);
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<Node> bindObj{"bindObj"};
  Field<Node> inviteObjDown{"inviteObjDown"};
  Field<UISuperGrid> sendPhyysicalGrid{"sendPhyysicalGrid"};
  Field<Node> sendPhysicalItem{"sendPhysicalItem"};
  Field<UILabel> lblsendPhysicalNum{"lblsendPhysicalNum"};
  Field<UIButton3> btnPhysicalSend{"btnPhysicalSend"};
  Field<UISuperGrid> getPhysicalGrid{"getPhysicalGrid"};
  Field<Node> getPhysicalItem{"getPhysicalItem"};
  Field<UILabel> lblGetPhysicalNum{"lblGetPhysicalNum"};
  Field<UIButton3> btnPhysicalGet{"btnPhysicalGet"};
  int curSelTab_ = -1;
};

// A friend who can be invited. The whole row is the box that is ticked.
class FBInviteFriendItemCtrl : public UISuperGridItemCtrl {
 public:
  // The tick is read from the record at each fill, so it stays with the friend when the cell is
  // used for another one.
  void SetInfo() override {
    const auto one = Data<FBInvite>();
    ShowFace(*face, one->fbName);
    lblFBName->SetText(one->fbName);
    lblPhysicalNum->SetText(Join('+', one->physicalNum));
    tick->SetActive(one->isCheck);
  }

 private:
  Field<UISprite> face{"face"};
  Field<UILabel> lblFBName{"lblFBName"};
  Field<UILabel> lblPhysicalNum{"lblPhysicalNum"};
  Field<Node> tick{"tick"};
};

// Invites friends of the social network, who bring stamina once they play.
class FBInviteFriendPopUIPanel : public PanelOf<panels::FBInvite_popUIpanel> {
 public:
  void OnOpen() override {
    lblInviteAwardPhysicalTip->SetText(
        TextOf("FBInvite_Success_Get_Physical", Network::Limits().invitationSuccessNum));
    // Set before the first fill, so a tap on any row reaches the handler, which flips the tick of
    // that row's record.
    fbFriendGrid->SetItemCallbackAction({this, &FBInviteFriendPopUIPanel::OnFBFriendCheck});
    UpdateFriendList();
    Network::FBFriendListFromSDK(ThenUpdate());
  }
  // The records outlive the panel, and the ticks with them, so the list is cleared on closing.
  void OnClose() override { Network::ClearFBInviteList(); }

  void OnBtnFBInviteCheckAll() {
    // Gives each friend the value of the toggle. UpdateFriendList then works out the toggle, the
    // total and the button from the records.
    for (const auto& one : Network::State().fbInviteNoList) one->isCheck = btnAllCheck->Value();
    UpdateFriendList();
  }
  void OnBtnFBInviteClick() {
    std::string ids;
    // The separator goes before each id but the first: 11 and 12 become "11|12".
    for (const auto& one : Ticked()) ids += Join(ids.empty() ? "" : "|", one->fbId);
    Network::FaceBookInvite(ids, ThenUpdate());
  }
  void OnHelpInfoBtnClick() { Open(panels::UIHelpPanel, TextOf("FBInvitePopPanel_HelpInfo")); }

 private:
  // Worked out anew on each call, so there is no second list of ticked friends that would have to
  // be kept in step.
  static Network::Invites Ticked() {
    return Where(Network::State().fbInviteNoList, [](const auto& one) { return one->isCheck; });
  }
  Network::voidfunc ThenUpdate() {
    return {&Scope(), [this](const std::string&) { UpdateFriendList(); }};
  }

  void OnFBFriendCheck(UISuperGridItemCtrl& cell) {
    // Changes the record and not the cell; the redraw below brings the tick, the total and both
    // buttons into line.
    cell.Data<FBInvite>()->isCheck ^= true;
    UpdateFriendList();
  }

  void UpdateFriendList() {
    const auto& friends = Network::State().fbInviteNoList;
    int32_t inviteGetPhysicalNum = 0;
    for (const auto& one : Ticked()) inviteGetPhysicalNum += one->physicalNum;
    fbFriendGrid->SetInfoList(friends, fbFriendItem);
    // On only when each friend is ticked: 3 of 3, but not 2 of 3. An empty list needs its own
    // test, as 0 of 0 would count as all.
    btnAllCheck->SetValue(!friends.empty() && Ticked().size() == friends.size(), false);
    lblInviteAwardPhysical->SetText(Join('+', inviteGetPhysicalNum));
    // Depends on the stamina total and not on the number of ticks. Two friends worth 10 each show
    // +20 and enable it; with nobody ticked the total is 0, so no empty list of ids is sent.
    btnInvite->SetIsEnabled(inviteGetPhysicalNum > 0);
  }

  Field<UISuperGrid> fbFriendGrid{"fbFriendGrid"};
  Field<Node> fbFriendItem{"fbFriendItem"};
  Field<UIToggle> btnAllCheck{"btnAllCheck"};
  Field<UIButton3> btnInvite{"btnInvite"};
  Field<UILabel> lblInviteAwardPhysicalTip{"lblInviteAwardPhysicalTip"};
  Field<UILabel> lblInviteAwardPhysical{"lblInviteAwardPhysical"};
};

// The cells have no click handlers of their own. Taps on rows of the invitation list go through
// the callback that its panel gives the grid.
const ComponentClass<FBInvitePhysicalItemCtrl> kGiftItem;
const ComponentClass<FBInvitePhysicalSendItemCtrl> kSendItem;
const ComponentClass<FBInviteFriendItemCtrl> kInvitableItem;
const PanelClass<FBInviteMainUIPanel, &FBInviteMainUIPanel::OnFBBindBtnClicked,
                 &FBInviteMainUIPanel::OnSendPhysicalBtnClicked,
                 &FBInviteMainUIPanel::OnGetPhysicalBtnClicked,
                 &FBInviteMainUIPanel::OnFBInviteFriendBtnClicked>
    kNetworkPanel(panels::FBInviteMainUIPanel);
const PanelClass<FBInviteFriendPopUIPanel, &FBInviteFriendPopUIPanel::OnBtnFBInviteCheckAll,
                 &FBInviteFriendPopUIPanel::OnBtnFBInviteClick, &FBInviteFriendPopUIPanel::OnHelpInfoBtnClick>
    kNetworkInvitePanel(panels::FBInvite_popUIpanel);

}  // namespace
}  // namespace game::friends
