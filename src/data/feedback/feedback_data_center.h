#pragma once

#include "protocol/survey.h"

namespace game {

enum class FeedBackType : int32_t { FBT_BUG = 1, FBT_CHARGE, FBT_ITEM, FBT_SUGGESTION };

// A report to the game's support.
struct FeedBackPackage {
  FeedBackType fbt = FeedBackType::FBT_SUGGESTION;
  std::string dateTime = {};
  std::string customDesc = {};
  std::vector<std::string> images = {};  // as ZipCompressImage writes them
  bool uploadLog = false;

  // The text goes to the game server; once that has given it a number, images and log go to the feedback
  // server.
  void SendToServ(const RequestEnded& ended = {}) const;
};

struct FeedbackState {
  Shared<GC_Show_Survey_Info_Msg> feedbackLimit;
  std::vector<Shared<TicklInfoNData>> feedBackHistory;  // newest first
  Shared<GC_Show_Problem_Dispose_Msg> feedBackInfo;     // the conversation that is being read
};

// The player's reports, the conversations about them, and the client's own diagnostic reports.
class FeedbackDataCenter {
 public:
  static constexpr int32_t kSettled = 1;  // a report's state

  static FeedbackState& State();
  static void EndConversation() { State().feedBackInfo = nullptr; }
  static void RequestShow() { SurveyCGMessage::CG_Show_Survey_Info(); }
  static void RequestHistory() { SurveyCGMessage::CG_Show_Tickl_Record(); }
  static void RequestFeedBack(int32_t recordID) { SurveyCGMessage::CG_Show_Problem_Dispose(recordID); }
  // The cool-down starts once it is accepted.
  static void SendMessage(int32_t recordID, std::string_view message, const RequestEnded& ended);

  static void ReceivedShow(const Shared<GC_Show_Survey_Info_Msg>& msg);
  static void ReceivedHistory(const Shared<GC_Show_Tickl_Record_Msg>& msg);
  static void ReceivedFeedBack(const Shared<GC_Show_Problem_Dispose_Msg>& msg);
  static void ReceivedSubmitFeedBack(const GC_Submit_Problem_Msg& msg, const FeedBackPackage& package);

  static bool HasTimes();
  static bool IsHistoryFull();
  static bool IsBanChat();
  static bool IsFreeChat();
  static int64_t ChatCoolDown();  // milliseconds still to wait
  static std::string KindName(int32_t kind);

  // A replayed fight in which the client counts other hit points than the server did.
  static void SendBattleInfoException(int64_t battle, int16_t round, uint8_t hero, uint8_t enemy,
                                      int64_t client_hp, int64_t server_hp);
  // Labels and their values in turn; nothing is sent for an odd number.
  static void OnLinePatchLogMethod(const std::vector<std::string>& args);
};

}  // namespace game
