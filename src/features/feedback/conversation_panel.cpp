/*
 * Shows one report with the messages written about it, and sends further ones. The panel is opened
 * with a report record, keeps its content hidden and asks the feedback store for the detail by
 * record id. When the detail arrives, UpdateData fills the heading, the description and the
 * message grid. A new message goes out through the same store, after a check for whatever forbids
 * it. The record handed in and the store's detail are separate objects, matched by record id
 * before anything is drawn.
 */
#include "data/role/role_data_center.h"
#include "data_types/FeedBackDetail.h"
#include "engine/ui/input_field.h"
#include "enums/functions.h"
#include "features/feedback/report_heading.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FeedBackListTalkPanel.h"
#include "shell/pop_tips.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/send_text.h"
#include "widgets/texts/written_text.h"

namespace game::feedback {
namespace {

// A message, on the player's side or on the support's.
class FeedBackChatItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    constexpr int32_t kByPlayer = 2;
    const auto line = Data<ReplyInfoNData>();
    const bool mine = line->isSend == kByPlayer;
    myContent->SetActive(mine);
    gmContent->SetActive(!mine);
    // Support's text passes through Localization::Get, while the player's own words are shown
    // exactly as written.
    if (!mine) return gmMessage->SetText(Localization::Get(line->message));
    myMessage->SetText(line->message);
    player->Show(PlayerLook::Of(RoleDataCenter::Info()));
  }

 private:
  Field<Node> gmContent{"gmContent"};
  Field<UILabel> gmMessage{"gmMessage"};
  Field<Node> myContent{"myContent"};
  Field<UILabel> myMessage{"myMessage"};
  Field<PlayerTag> player{"player"};
};

// A report and what player and support have written about it.
class FeedBackChatUIPanel : public PanelOf<panels::FeedBackListTalkPanel> {
 public:
  void OnOpen(Shared<TicklInfoNData> report) override {
    content->SetActive(false);
    recordData_ = std::move(report);
    // Without a report the content stays hidden and nothing is requested. UpdateData relies on
    // this, as it uses the record without a null check.
    if (!recordData_) return;
    feedBackMsgInput->characterLimit = StaticDataCenter::GetConstVO()->feedBackSupplementNum;
    feedBackMsgInput->defaultText = TextOf("Feedback_AddMessage");
    feedBackMsgInput->SetValue("");
    // The watch is set before the request goes out, so that the answer finds it in place.
    Watch(EmDataType::FeedBackDetail, &FeedBackChatUIPanel::UpdateData);
    FeedbackDataCenter::RequestFeedBack(recordData_->recordId);
  }
  void OnClose() override { FeedbackDataCenter::EndConversation(); }

  void OnSendChat() {
    // This must come before ObstacleToMessage, which reads the detail without checking it.
    if (!FeedbackDataCenter::State().feedBackInfo) return;
    if (const std::string why = ObstacleToMessage(); !why.empty()) return UIPopTipsManager::PopText(why);
    const std::string& message = feedBackMsgInput->Value();
    if (OneLine(message).empty()) return Toast("UseHorn_EmptyTips");
    // A token that tests false means that nothing is sent. Otherwise it goes along with the
    // request, which reports its end through it.
    if (const RequestEnded taken = EmptyWhenDone(*feedBackMsgInput))
      FeedbackDataCenter::SendMessage(recordData_->recordId, message, taken);
  }

 private:
  // Gives the text for the first thing that forbids a message, or an empty string if it may be
  // sent.
  static std::string ObstacleToMessage() {
    if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::ProblemFBPart)) return TextOf("feedBack58");
    if (FeedbackDataCenter::IsBanChat()) return TextOf("under_state_of_silence");
    // Rounds up to the next whole number: a wait of 999 shows 1 and one of 2500 shows 3, so a
    // positive wait does not appear as 0.
    if (const int64_t wait = FeedbackDataCenter::ChatCoolDown()) return TextOf("feedBack49", wait / 1000 + 1);
    const bool used_up = FeedbackDataCenter::State().feedBackInfo->messageNum >=
                         StaticDataCenter::GetConstVO()->feedBackSupplementNum;
    return used_up && !FeedbackDataCenter::IsFreeChat() ? TextOf("feedBack50") : "";
  }

  void UpdateData() {
    const auto detail = FeedbackDataCenter::State().feedBackInfo;
    if (!detail || detail->recordId != recordData_->recordId) return;  // a late answer about another report
    content->SetActive(true);
    heading->Show(*recordData_, detail->lastSendTime);
    feedBackContentLbl->SetText(detail->describe);
    // A settled report can still be read, but its input is hidden. The state comes from the record
    // the panel was opened with, not from the detail.
    inputText->SetActive(recordData_->state != FeedbackDataCenter::kSettled);
    grid->SetInfoList(detail->replyInfoList, item, {.varyH = true, .bResetPos = true});
    // Goes to the newest entry without marking it as selected. In an empty grid the index would be
    // -1, hence the check.
    if (grid->itemInfoCount() > 0) grid->SelectItem(grid->itemInfoCount() - 1, {.beSelect = false});
  }

  Field<Node> content{"content"};
  Field<ReportHeading> heading{"heading"};
  Field<UILabel> feedBackContentLbl{"feedBackContentLbl"};
  Field<UISuperGrid> grid{"grid"};
  Field<FeedBackChatItem> item{"item"};
  Field<Node> inputText{"inputText"};
  Field<UIInput> feedBackMsgInput{"feedBackMsgInput"};
  Shared<TicklInfoNData> recordData_;
};

const ComponentClass<FeedBackChatItem> kChatItem;
const PanelClass<FeedBackChatUIPanel, &FeedBackChatUIPanel::OnSendChat> kConversationPanel(
    panels::FeedBackListTalkPanel);
// The arguments come from a callback, so the history is read when that is called and not when this
// constant is built. With no reports the panel gets no arguments.
const PanelSample kConversationSample(panels::FeedBackListTalkPanel,
                                      {.before = FeedbackDataCenter::RequestHistory, .args = [] {
                                         const auto& reports = FeedbackDataCenter::State().feedBackHistory;
                                         return reports.empty() ? Args() : Args{reports.front()};
                                       }});

}  // namespace
}  // namespace game::feedback
