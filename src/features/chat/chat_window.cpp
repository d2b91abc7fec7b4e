/*
 * Runs the chat window: the tabs choose a channel, the grid shows a list of its lines, and the
 * input sends to it. New lines only mark the shown list as stale; OnUpdate fills the grid later,
 * once the player is at the newest line and the pause between fillings is over. Fillings go
 * through ShowNewest, except when a translation arrives while older lines are being read. A tab
 * index of -1 means that the window is closed, and both OnUpdate and the end of a sending check
 * for it.
 */
#include "features/chat/chat_window.h"

#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/chat/rtm_tool.h"
#include "data/club/club_data_center.h"
#include "data/heroes/hero_share.h"
#include "data/role/role_data_center.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/UseHornContent.h"
#include "data_types/UseHornContentTranslated.h"
#include "engine/scene/world.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/tasks.h"
#include "framework/anim/anim_center.h"
#include "protocol/role.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/texts/send_text.h"
#include "widgets/texts/written_text.h"

namespace game::chat {
namespace {

// However fast lines come, nobody reads more fillings than these.
constexpr float kSecondsBetweenFillings = 0.1f;

// Kept outside the window, so closing and opening it again doesn't send a second request while one
// is under way.
PerLogin<UnderWay> role_request;

// The open function isn't enough: a club id of 0 means that the player has no club.
bool IsClubOpen() {
  return RoleDataCenter::IsFunctionOpened(EmFunctionID::Club) && RoleDataCenter::Info().clubId > 0;
}

const ComponentClass<UseHornSlideTab, &UseHornSlideTab::OnItemClick, &UseHornSlideTab::OnNewLinesClick>
    kWindowClass;

}  // namespace

void UseHornSlideTab::OnOpen(EmTalkMsgType channel, std::string_view draft) {
  ShowAccess();
  maxWordNum_ = StaticDataCenter::GetConstVO()->worldoutmax;
  // With -1 the selection below counts as a change even for the channel shown last time;
  // OnTabSelected ignores a tab that is already current.
  curTabIndex_ = -1;
  // Set before SelectTab, so that the first selection already fills the list.
  tabCtrl->OnTabSelected = {this, &UseHornSlideTab::OnTabSelected};
  tabCtrl->SelectTab(static_cast<int>(channel));
  inputWords->onChange.Add(this, &UseHornSlideTab::LimitInput);
  if (!draft.empty()) inputWords->SetValue(draft);
  // Called once by hand, because a draft may be longer than the channel allows.
  LimitInput();

  subscriptions_.Watch(EmDataType::NEW_FUNCTION_OPEN, {this, &UseHornSlideTab::ShowAccess});
  subscriptions_.Watch(EmDataType::PLAYERINFO, {this, &UseHornSlideTab::OnReceiveRoleInfo});
  subscriptions_.Listen(EmDataType::UseHornContent, this, &UseHornSlideTab::OnReceiveWorldOut);
  subscriptions_.Listen(EmDataType::UseHornContentTranslated, this, &UseHornSlideTab::OnTranslateCallBack);
  subscriptions_.Listen(EmDataType::OperationActivityShowList, this,
                        &UseHornSlideTab::OnReceivedActivityData);
  UIAnimCenter::StartAnim(0, bigWindow, bigWindowStartPos, Vec3(), CurveMethod::Pos_EaseOut, animationTime);
}

void UseHornSlideTab::OnClose() {
  // Comes before the index is reset, so that no news reaches the handlers when there is no channel
  // to ask about.
  subscriptions_.End();
  curTabIndex_ = -1;
}

void UseHornSlideTab::SlideOut(Callback<> done) {
  UIAnimCenter::StartAnim(0, bigWindow, bigWindowStartPos, CurveMethod::Pos_EaseIn, animationTime,
                          std::move(done));
}

void UseHornSlideTab::ShowAccess() {
  const bool open = RoleDataCenter::IsFunctionOpened(EmFunctionID::Chat);
  canChatGroup->SetActive(open);
  cannotChatGroup->SetActive(!open);
  limitLv->SetText(ChatClosedText());
  // The club's own channel needs a membership. ClubJoin needs the function alone, so it is there
  // for players without a club.
  ShowTab(EmTalkMsgType::Club, IsClubOpen());
  ShowTab(EmTalkMsgType::ClubJoin, RoleDataCenter::IsFunctionOpened(EmFunctionID::Club));
  ShowTab(EmTalkMsgType::CrossAlliance, ChatDataCenter::IsCrossAllianceChatOpen());
}

void UseHornSlideTab::ShowTab(EmTalkMsgType channel, bool shown) {
  // The tabs stand in the order of EmTalkMsgType: a channel's number is the index of its cell and
  // also the id that OnTabSelected gets.
  tabCtrl->cellList[static_cast<size_t>(channel)]->node().SetActive(shown);
}

void UseHornSlideTab::OnTabSelected(int selectId) {
  // Stores the new tab and compares the old one in one step; a tap on the current tab neither
  // fetches nor scrolls.
  if (std::exchange(curTabIndex_, selectId) == selectId) return;
  const auto constants = StaticDataCenter::GetConstVO();
  // Channels not named here keep the limit of the tab before, or the one from OnOpen.
  if (Channel() == EmTalkMsgType::Club) maxWordNum_ = constants->cluboutmax;
  if (Channel() == EmTalkMsgType::World || Channel() == EmTalkMsgType::CrossAlliance)
    maxWordNum_ = constants->worldoutmax;
  if (Channel() == EmTalkMsgType::CrossAlliance) RtmTool::FetchRoomLines();
  AskWhetherSilenced();
  ShowNewest();
}

void UseHornSlideTab::OnReceivedActivityData() {
  const bool at_war = RoleDataCenter::IsFunctionOpened(EmFunctionID::CrossAlliance) &&
                      ListedActivities::IsActivityOpen(ActivityType::CrossAllianceActivity) &&
                      ClubDataCenter::State().isHaveClub;
  ShowTab(EmTalkMsgType::CrossAlliance, at_war);
  // Its tab has just been hidden, so a player who was in it is moved to the first one.
  if (!at_war && Channel() == EmTalkMsgType::CrossAlliance) tabCtrl->SelectTab(0);
}

// The server enforces the silence; here it is only announced.
void UseHornSlideTab::OnReceiveRoleInfo() {
  // Any time from 1 up counts as silenced and changes the hint in the empty input.
  const bool isForbid = RoleDataCenter::Info().lastShieldTime >= 1;
  inputWords->Set("defaultText", TextOf(isForbid ? "under_state_of_silence" : "Chat_defaulttext"));
  const bool in_club = IsClubOpen();
  ShowTab(EmTalkMsgType::Club, in_club);
  // Covers a player who loses his club while he reads its channel.
  if (!in_club && Channel() == EmTalkMsgType::Club) tabCtrl->SelectTab(0);
}

void UseHornSlideTab::OnTranslateCallBack(const Value& text, int32_t worldOutId, int32_t channel) {
  // No text at all means a failure, an empty one that nothing needed translating. Both are told
  // only if the player is still in the channel of the line.
  if (channel == curTabIndex_ && text.IsNone()) Toast("TranslationServerConnectionFailed_Tips");
  // A failure is read as "?" here, or else it would count as empty and bring up both messages.
  if (channel == curTabIndex_ && text.Or(std::string("?")).empty()) Toast("Chat_NeedsNoTranslation");
  // A list that stands still may hold lines that the channel has dropped.
  for (const auto& line : shown_) {
    if (line->worldOutId == worldOutId && !text.IsNone()) line->translated = text.As<std::string>();
  }
  if (IsAtNewest()) return ShowNewest();
  // A translation can change a row's height, so the same lines are laid out again, without
  // bResetPos, to keep the reader's place.
  grid->SetInfoList(shown_, itemPerfab, {.varyH = true});
}

void UseHornSlideTab::LimitInput() { CutInput(*inputWords, maxWordNum_); }

void UseHornSlideTab::ShowNewest() {
  shown_ = ChatDataCenter::Lines(Channel());
  stale_ = false;
  // Starts the pause anew after each filling, whatever caused it.
  rest_ = kSecondsBetweenFillings;
  // Filling the club's channel counts as having read it.
  if (Channel() == EmTalkMsgType::Club) ChatDataCenter::ReadClubMessages();
  grid->SetInfoList(shown_, itemPerfab, {.varyH = true, .bResetPos = true});
  // The list goes to its last row without selecting it. An empty list is left out, as its index
  // would be -1.
  if (!shown_.empty()) grid->SelectItem(grid->itemInfoCount() - 1, {.beSelect = false});
}

bool UseHornSlideTab::IsAtNewest() const {
  constexpr float kSlack = 24;
  const auto view = grid->scrollview();
  // With the clip region at y = -200 the limit is -224: a list at -210 counts as being at the
  // newest line, one at -230 does not. While the view moves the answer is no, so a filling can't
  // interrupt a drag.
  return !view->IsMoving() && view->Bounds().y > view->Panel().FinalClipRegion().y - kSlack;
}

void UseHornSlideTab::OnUpdate() {
  if (curTabIndex_ < 0) return;
  const float passed = world().Clock().real_delta;
  // Counted in real seconds, which do not depend on the speed of the game's clock.
  if ((refreshTimer_ -= passed) < 0) AskWhetherSilenced();
  rest_ -= passed;
  // A window that becomes lower would hide the newest line.
  const float height = grid->scrollview()->Panel().FinalClipRegion().height;
  // Goes by the answer from the last frame, because IsAtNewest already measures with the new
  // height. After ShowNewest the stale mark is gone, so the list isn't filled twice in one frame.
  if (std::exchange(shown_height_, height) != height && was_at_newest_) ShowNewest();
  const bool reads_back = stale_ && !IsAtNewest();
  // Lines that arrive within the pause share one filling: ten in 0.1 seconds cost one, not ten.
  if (stale_ && !reads_back && rest_ <= 0) ShowNewest();
  // Taken after any filling, for the height check of the next frame.
  was_at_newest_ = IsAtNewest();
  newLinesBtn->SetActive(reads_back);
  clubDot->SetActive(ChatDataCenter::State().hasNewClubMsg);
}

void UseHornSlideTab::AskWhetherSilenced() {
  // At least one second, so that a 0 in the table doesn't lead to asking in every frame.
  refreshTimer_ = static_cast<float>(std::max(1, StaticDataCenter::GetConstVO()->talkrefreshspacetime));
  // Nobody waits for the answer: the next line can be sent meanwhile.
  if (!role_request->Has()) RoleCGMessage::CG_Update_Role(false, role_request->Begin());
}

// The first obstacle found is the one told; an empty key means that the line may go.
std::string_view UseHornSlideTab::Obstacle() const {
  if (OneLine(inputWords->Value()).empty()) return "UseHorn_EmptyTips";
  if (Channel() == EmTalkMsgType::CrossAlliance) {
    const auto war = ListedActivities::GetActivityByTYpe(ActivityType::CrossAllianceActivity);
    // A war whose end has passed counts as over even while it is still in the list.
    if (!war || war->activityListData->endTime <= ServerNow()) return "chatChannelWar2";
  }
  return Channel() == EmTalkMsgType::ClubJoin ? "UseHorn_ForbidTips" : "";
}

void UseHornSlideTab::OnItemClick() {
  PointerEvents::Current().Select(&inputWords->node());  // so that the next line can be typed at once
  if (const auto key = Obstacle(); !key.empty()) return Toast(key);
  if (!next_send_.Passed()) return Toast("Chat_TooSoon");
  SendLine();
}

KXTask<> UseHornSlideTab::SendLine() {
  const int64_t hero = SharedHeroIn(inputWords->Value());
  // The channel is handed over before the wait, so turning to another tab meanwhile doesn't
  // redirect the line. Without a shared hero the parameters stay empty.
  const auto sending = SendText(*inputWords, SystemCGMessage::CG_Send_WorldOut, curTabIndex_,
                                inputWords->Value(), hero != 0 ? *HeroShareParam(hero) : CommonParamBean());
  const auto sent = co_await sending;
  if (!sent) co_return;
  if (hero != 0) EndHeroSharing();
  // The pause starts only after a success, so a line that failed can be tried again at once.
  next_send_ = Deadline::In(StaticDataCenter::GetConstVO()->talkspacetime);
  // The window may have been closed during the wait, and then there is no channel to show.
  if (curTabIndex_ >= 0) ShowNewest();
}

}  // namespace game::chat
