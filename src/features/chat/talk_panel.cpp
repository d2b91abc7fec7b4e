/*
 * Frames the chat window and adds the ways to the forum, the feedback and the strategy page.
 * Opening chooses a channel and hands it to the chat tab, which does the chatting itself. The
 * close button and the background let the tab slide out first, and the panel closes when that is
 * done. On closing, the tab ends its subscriptions before the panel looks for unread club lines.
 */
#include "data/chat/chat_data_center.h"
#include "data/club/club_data_center.h"
#include "data/dots/dots.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "data_types/worldRedPacketRequestTime.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/red_points.h"
#include "enums/tasks.h"
#include "features/chat/chat_window.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/FeedBackInletPanel.h"
#include "panels/TalkPanel.h"
#include "platform/platform_manager.h"
#include "platform/set_up_info.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/web_page.h"

namespace game::chat {
namespace {

constexpr std::string_view kStrategyAddress = "strategyTips2";

// The chat, and the ways to the community beside it.
class UITalkPanel : public PanelOf<panels::TalkPanel> {
 public:
  // Opened with "ClubChat" for the alliance's channel, or with a line to begin with.
  void OnOpen(std::string text) override {
    const bool to_alliance = text == "ClubChat";
    EmTalkMsgType channel = to_alliance ? EmTalkMsgType::CrossAlliance : EmTalkMsgType::World;
    // The club scene outweighs the text: "ClubChat" given there opens the club's channel. The word
    // is a signal and is not passed on as a draft in either case.
    if (GameStateManager::Instance().IsIn(GameState::GS_CLUB)) channel = EmTalkMsgType::Club;
    useHornTab->OnOpen(channel, to_alliance ? "" : text);
    SetDot(EmRedPointType::CLUBCHAT_RESET, 0);  // the club's tab has its own
    Watch(EmDataType::worldRedPacketRequestTime, &UITalkPanel::RequestTimeEvent);
    CheckBtnOpen();
  }
  void OnClose() override {
    useHornTab->OnClose();
    // OnOpen has put the dot out, so it must be lit again if the player left without turning to
    // the club's channel.
    if (ChatDataCenter::State().hasNewClubMsg) LightClubChatDot();  // they wait still
  }
  void CloseClick() override {
    // The panel is closed from the callback, because closing it at once would cut the slide short.
    useHornTab->SlideOut({&Scope(), [this] { ClosePanel(); }});
  }

  void OnBgClick() { CloseClick(); }
  void OnBugBtnClick() { SetUpInfoManager::Instance()->FeedBackBug(); }
  void OnBBSBtnClick() { OpenWebPage(TextOf("Setting_BBS_address")); }
  void OnClickJump() { OpenWebPage(TextOf(kStrategyAddress)); }
  void OnFeedBackClick() {
    // Closes without the slide, so that the chat is gone before the next panel opens.
    ClosePanel();
    Open(panels::FeedBackInletPanel);
  }

 private:
  void RequestTimeEvent() {
    // Without this check the news could be passed on before its data has been received.
    if (DynamicDataCenter::Current().HasReceived(EmDataType::worldRedPacketRequestTime))
      ChatDataCenter::RequestTimeEvent();
  }

  void CheckBtnOpen() {
    // The forum is offered without the all-in-one SDK, or with it if there is a user centre. The
    // switch below can still hide the button.
    const bool has_forum = !PlatformManager::IsAllInOneSDK() || PlatformManager::IsSupportUserCenter();
    bbsObj->SetActive(has_forum && !FunctionOpenMgr::Current().CheckFunctionOffByGM(
                                       static_cast<int>(EmFunctionID::BBSBtn)));
    feedbackBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::ProblemFBEnter));
    // The key is checked before its text is read, and a text that exists but is empty hides the
    // button too, as there would be no page to open.
    jumpGo->SetActive(PlatformManager::Binding().HasStrategyTips() && HasText(kStrategyAddress) &&
                      !TextOf(kStrategyAddress).empty());
  }

  Field<UseHornSlideTab> useHornTab{"useHornTab"};
  Field<Node> bbsObj{"bbsObj"};
  Field<Node> feedbackBtn{"feedbackBtn"};
  Field<Node> jumpGo{"jumpGo"};
};

const PanelClass<UITalkPanel, &UITalkPanel::OnBgClick, &UITalkPanel::OnBugBtnClick,
                 &UITalkPanel::OnBBSBtnClick, &UITalkPanel::OnClickJump, &UITalkPanel::OnFeedBackClick>
    kTalkPanel(panels::TalkPanel);

}  // namespace
}  // namespace game::chat
