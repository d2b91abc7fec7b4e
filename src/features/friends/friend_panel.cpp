/*
 * Shows three lists of players and sends what the player does with them to the server as friend
 * operations. Selecting a tab requests its list and at once draws what FriendDataCenter already
 * holds; later changes to the watched data draw the current tab again. The cells keep no state of
 * their own: they read the FriendBean they are given and send operations for its roleId.
 * curSelTab_ decides both what is requested and what is drawn, so it is set before either happens.
 */
#include <algorithm>

#include "core/numbers.h"
#include "data/friends/friend_data_center.h"
#include "data/friends/social_port.h"
#include "data/role/last_seen.h"
#include "data/role/role_data_center.h"
#include "data_types/FriendApplyListData.h"
#include "data_types/FriendListData.h"
#include "data_types/FriendSearchData.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/pointer_callbacks.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/FriendPanel.h"
#include "panels/TalkPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/friends.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/kept_places.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/send_text.h"
#include "widgets/texts/written_text.h"

namespace game::friends {
namespace {

using Friends = FriendDataCenter;
using Operation = CG_Friend_OperationEnum;
using Players = std::vector<Shared<FriendBean>>;

// The member pointer picks the list. The result is a copy of the vector that still shares the
// beans, and it is empty while no friend data has arrived.
Players ListOf(Shared<List<Shared<FriendBean>>> GC_Friend_Init_Msg::*list) {
  const auto& data = Friends::FriendDataBuffer();
  return data ? Players(*((*data).*list)) : Players();
}

int32_t RandomGreeting() {
  // Ids are expected to run from 1 without gaps. With 20 rows the call is GetRandomInt(1, 21).
  return MUtils::GetRandomInt(1, static_cast<int32_t>(FriendApplyMsgTemplateVODataCenter::All().size()) + 1);
}

std::string GreetingText(int32_t id) {
  const auto row = FriendApplyMsgTemplateVODataCenter::GetTemplateVO(id, false);
  // An id without a row gives an empty text, which OnClickFindFriend takes as a reason not to open
  // the chat.
  return row ? TextOf(row->msgKey) : "";
}

// A player in one of the lists.
class FriendCell : public UISuperGridItemCtrl {
 public:
  // Cells that override this must call it as well, or the player's tag keeps showing whoever was
  // in the cell before.
  void SetInfo() override { player->Show(PlayerLook::Of(*Data<FriendBean>())); }
  void OnClick() override { profiles::Open(Role()); }

 protected:
  int64_t Role() const { return Data<FriendBean>()->roleId; }

 private:
  Field<PlayerTag> player{"player"};
};

// A friend, to whom the player sends a heart a day, and from whom he may get one. Hearts make the friendship
// grow.
class FriendPanel_FriendItem : public FriendCell {
 public:
  void OnWake() override {
    // The handler gets the press and the release, so the tip is visible only while the bar is
    // held.
    UIMouseEvent::On<UIMouseClick>(*friendshipPressObj).MouseEventUpDown = {
        this, &FriendPanel_FriendItem::OnPressFriendShip};
  }
  void SetInfo() override {
    FriendCell::SetInfo();
    const auto bean = Data<FriendBean>();
    playerLogStateLab->SetText(Friends::IsOnline(*bean) ? TextOf("Friend_friendOnline")
                                                        : LastSeenInList(bean->lastLoginTime));
    onlineMark->SetSprite(Friends::IsOnline(*bean) ? "marks/dot_green" : "marks/dot_grey");

    // A young friendship still shows a bit of bar: 5 of 100 would be 0.05 and is raised to 0.13,
    // while 50 of 100 stays 0.5.
    constexpr float kShortestBar = 0.13f;
    // At least 1, because the bar's value is divided by it.
    const int32_t full = std::max(1, StaticDataCenter::GetConstVO()->maxfriendshipnum),
                  privity = bean->privity;
    friendshipTipLab->SetText(TextOf("Friend_friendshipTip", privity, full));
    // Each fill hides the tip again, as the cell may now show another friend.
    friendshipTipLab->node().SetActive(false);
    friendshipFullObj->SetActive(privity >= full);
    friendshipSp->SetValue(std::max(kShortestBar, static_cast<float>(privity) / static_cast<float>(full)));

    // The collect button has three states: hidden when there is no heart, enabled when one is
    // waiting, and visible but disabled once it has been collected.
    const bool received = Friends::IsReceivedFriendship(Role());
    sendFirendshipBtn->SetIsEnabled(!Friends::IsSendFriendship(Role()));
    getFriendshipBtn->node().SetActive(received || Friends::IsCanReceivedFriendship(Role()));
    getFriendshipBtn->SetIsEnabled(!received);
  }
  void OnPressFriendShip(Node&, bool isPress) { friendshipTipLab->node().SetActive(isPress); }
  void OnClickSendFriendship() {
    // The button was set at the last fill, so the state is checked again on the click. The limit
    // on hearts sent is checked only here; the button does not show it.
    if (Friends::IsSendFriendship(Role())) return Toast("have_send_friend_ship");
    if (Friends::FriendDataBuffer()->sendCount >= StaticDataCenter::GetConstVO()->maxsendhart)
      return Toast("send_friend_ship_max");
    Friends::Operate(Operation::SendFriendship, Role());
  }
  void OnClickGetFriendship() {
    if (!Friends::IsCanReceivedFriendship(Role())) return Toast("have_receieve_friend_ship");
    Friends::Operate(Operation::ReceiveFriendship, Role());
  }

 private:
  Field<UILabel> playerLogStateLab{"playerLogStateLab"};
  Field<UISprite> onlineMark{"onlineMark"};
  Field<Node> friendshipPressObj{"friendshipPressObj"};
  Field<UIProgressBar> friendshipSp{"friendshipSp"};
  Field<Node> friendshipFullObj{"friendshipFullObj"};
  Field<UILabel> friendshipTipLab{"friendshipTipLab"};
  Field<UIButton3> sendFirendshipBtn{"sendFirendshipBtn"};
  Field<UIButton3> getFriendshipBtn{"getFriendshipBtn"};
};

// A player who is suggested as a friend.
class FriendPanel_SearchItem : public FriendCell {
 public:
  void OnClickApplyBtn() {
    // The suggestion may be older than the friendship, so this is checked on the click and not
    // when the list is drawn.
    if (Friends::IsMyFriend(Role())) return Toast("have_friend");
    Friends::Operate(Operation::RequestAddFriend, Role());
  }
};

// Somebody who wants to be the player's friend.
class FriendPanel_ApplyListItem : public FriendCell {
 public:
  // An applicant keeps the greeting that was drawn for them as long as the application stands.
  void SetInfo() override {
    FriendCell::SetInfo();
    const auto& greetings = PlayerPreferEntries::ApplyFriendTextID;
    // A value below 1 means that nothing has been drawn yet. RandomGreeting starts at 1, so later
    // fills find the stored id and the text does not change with every redraw.
    if (greetings.Get(Role()) < 1) greetings.Set(Role(), RandomGreeting());
    playerApplyInfoLab->SetText(GreetingText(greetings.Get(Role())));
  }
  void OnClickAddFriend() { Friends::Operate(Operation::ArageAddFriend, Role()); }
  void OnClickRefuse() { Friends::Operate(Operation::RefuseAddFriend, Role()); }

 private:
  Field<UILabel> playerApplyInfoLab{"playerApplyInfoLab"};
};

// Friends, suggested players and applicants, a tab each.
class FriendPanel : public PanelOf<panels::FriendPanel> {
 public:
  void OnOpen() override {
    friendFuncTabCtrl->OnTabSelected = {this, &FriendPanel::OnTabSelected};
    socialBtn->SetActive(SocialPort::Get().IsAvailable());
    // With -1 no tab counts as selected, so selecting the first one below is handled as a change
    // even when the panel is opened again. The handler has to be set before that.
    curSelTab_ = -1;
    friendFuncTabCtrl->SelectTab(FriendPanelIndex);
    Watch({EmDataType::FriendListData, EmDataType::FriendSearchData, EmDataType::FriendApplyListData},
          &FriendPanel::RefreshUI);
  }

  void OnclickSendAndGet() {
    // One operation without a role covers all friends, both collecting and sending, so it is
    // enough that a single heart is open in either direction.
    if (!IsHeartOwed()) return Toast("Friend_sendFriendshipSucceed");
    Friends::Operate(Operation::GetAndSendFriendShip);
  }

  // Applies to the player whose number was written.
  void OnClickSearchBtn() {
    const std::string written = CodeIn(*uidInput);
    if (written.empty()) return Toast("Friend_inputIdIsEmpty");
    // Text that is not a number becomes 0 and goes through the same checks as a written number.
    const int64_t role = ParseNumber<int64_t>(written).value_or(0);
    if (role == RoleDataCenter::Info().roleKey) return Toast("friend_addOwn");
    if (Friends::IsMyFriend(role)) return Toast("have_friend");
    // The request is sent only if EmptyWhenDone hands out a callback, which then travels with it.
    if (const RequestEnded taken = EmptyWhenDone(*uidInput))
      Friends::Operate(Operation::RequestAddFriend, role, taken);
  }
  // Leads to the chat, with a greeting ready to be sent.
  void OnClickFindFriend() {
    const std::string greeting = GreetingText(RandomGreeting());
    if (!greeting.empty()) Open(panels::TalkPanel, greeting);
  }
  void OnClickDeleteAll() {
    if (ListOf(&GC_Friend_Init_Msg::applyList).empty()) return;
    Friends::Operate(Operation::RequestDelateAllApply);
  }
  void OnClickAgreedAll() {
    // The limit comes first, so a player with a full list is told about that even when nobody has
    // applied. Without friend data both checks are skipped and the request is sent.
    const auto& data = Friends::FriendDataBuffer();
    if (data && std::ssize(*data->friendList) >= StaticDataCenter::GetConstVO()->maxfriendnum)
      return Toast("demand185Tips03");
    if (data && data->applyList->empty()) return Toast("demand185Tips02");
    Friends::Operate(Operation::RequestAgreedAllApply);
  }

 private:
  enum Tab { FriendPanelIndex, SearchPanelIndex, ApplyListPanelIndex };

  static bool IsHeartOwed() {  // by a friend or to one
    // Needs the friend data to be there. ShowTab asks only after it has found friends in the list.
    // With no friends all_of is true, so only hearts waiting to be collected would count.
    const auto& data = *Friends::FriendDataBuffer();
    return !data.canReceieveFriendShipList->empty() ||
           !std::ranges::all_of(*data.friendList, Friends::IsSendFriendship, &FriendBean::roleId);
  }

  void OnTabSelected(int select) {
    // Selecting the current tab again does nothing, which keeps the written number, the scroll
    // position and the order of the friends.
    if (std::exchange(curSelTab_, select) == select) return;
    uidInput->defaultText = TextOf("Friend_searchInputText");
    uidInput->SetValue("");
    // Suggestions are requested directly. The other two lists go through Ask, which picks its
    // request by curSelTab_ at the time it runs.
    if (select == SearchPanelIndex) {
      Friends::Operate(Operation::SearchFriend);
    } else {
      AskWith(&FriendPanel::Ask);
    }
    // The draw below may still use an old list and remember its order. is_new_ therefore lets the
    // answer to the request drop the places once more.
    places_.Forget();
    is_new_ = true;
    // Only a change of tab moves the list to its start; RefreshUI leaves the position alone, so
    // arriving data does not throw the player back.
    ShowTab({.bResetPos = true});
  }
  void Ask() {
    // Role 0 stands for no particular player. Only the friend list needs to hear of the answer,
    // because only its order is kept.
    if (curSelTab_ == FriendPanelIndex)
      Friends::Operate(Operation::RequestFriendList, 0, RequestEnded(this, &FriendPanel::OnAnswered));
    if (curSelTab_ == ApplyListPanelIndex) Friends::Operate(Operation::RequestApplyList);
  }
  void OnAnswered(RequestEnd /*end*/) {
    // The flag is cleared by the first answer after a change of tab. Further answers leave the
    // places as they are, so friends do not jump while the player goes down the list.
    if (std::exchange(is_new_, false)) places_.Forget();
  }
  void RefreshUI() { ShowTab({}); }

  void ShowTab(GridUpdate how) {
    if (curSelTab_ == FriendPanelIndex) {
      // Sorted first and then arranged by roleId: a friend whose rank has changed keeps the old
      // place until the places are forgotten.
      Players friends = Friends::SortedFriends();
      places_.Arrange(friends, &FriendBean::roleId);  // the next heart stays where it is
      friendTitle->SetText(
          TextOf("Friend_friendList", friends.size(), StaticDataCenter::GetConstVO()->maxfriendnum));
      getAndSendFriendshipBtn->node().SetActive(!friends.empty());
      // The test for friends must come first, since IsHeartOwed reads the friend data without
      // checking it.
      getAndSendFriendshipBtn->SetIsEnabled(!friends.empty() && IsHeartOwed());
      friendListGrid->SetInfoList(friends, friendListItem, how);
    } else if (curSelTab_ == SearchPanelIndex) {
      friendTitle->SetText(TextOf("Friend_searchFriend"));
      searchListGrid->SetInfoList(ListOf(&GC_Friend_Init_Msg::findFriendBean), searchListItem, how);
    } else {
      // The count, the empty notice and the grid all use this one copy, so they agree with each
      // other.
      const Players applicants = ListOf(&GC_Friend_Init_Msg::applyList);
      friendTitle->SetText(TextOf("Friend_applyList"));
      applyCountLab->SetText(TextOf("Friend_ApplyCount", applicants.size()));
      emptyObj->SetActive(applicants.empty());
      notEmptyObj->SetActive(!applicants.empty());
      applyListGrid->SetInfoList(applicants, applyListItem, how);
    }
  }

  Field<UITabCtrl> friendFuncTabCtrl{"friendFuncTabCtrl"};
  Field<UILabel> friendTitle{"friendTitle"};
  Field<UISuperGrid> friendListGrid{"friendListGrid"};
  Field<FriendPanel_FriendItem> friendListItem{"friendListItem"};
  Field<UIButton3> getAndSendFriendshipBtn{"getAndSendFriendshipBtn"};
  Field<UISuperGrid> searchListGrid{"searchListGrid"};
  Field<FriendPanel_SearchItem> searchListItem{"searchListItem"};
  Field<UIInput> uidInput{"uidInput"};
  Field<UISuperGrid> applyListGrid{"applyListGrid"};
  Field<FriendPanel_ApplyListItem> applyListItem{"applyListItem"};
  Field<UILabel> applyCountLab{"applyCountLab"};
  Field<Node> socialBtn{"socialBtn"};
  Field<Node> emptyObj{"emptyObj"};
  Field<Node> notEmptyObj{"notEmptyObj"};
  KeptPlaces places_;    // of the friends
  bool is_new_ = false;  // the tab, whose list is on its way
  int curSelTab_ = -1;
};

// The click handlers are named in these registrations; nothing in the classes attaches them. The
// press on the friendship bar is the exception and is attached in OnWake.
const ComponentClass<FriendPanel_FriendItem, &FriendPanel_FriendItem::OnClickSendFriendship,
                     &FriendPanel_FriendItem::OnClickGetFriendship>
    kFriendItem;
const ComponentClass<FriendPanel_SearchItem, &FriendPanel_SearchItem::OnClickApplyBtn> kSearchItem;
const ComponentClass<FriendPanel_ApplyListItem, &FriendPanel_ApplyListItem::OnClickAddFriend,
                     &FriendPanel_ApplyListItem::OnClickRefuse>
    kApplyItem;
const PanelClass<FriendPanel, &FriendPanel::OnclickSendAndGet, &FriendPanel::OnClickSearchBtn,
                 &FriendPanel::OnClickFindFriend, &FriendPanel::OnClickDeleteAll,
                 &FriendPanel::OnClickAgreedAll>
    kFriendPanel(panels::FriendPanel);

}  // namespace
}  // namespace game::friends
