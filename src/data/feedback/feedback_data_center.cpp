/*
 * Sends the player's reports and messages to support, keeps the answers for one login and uploads
 * diagnostics. A report takes two steps: its text goes out as a game request, and only an accepted
 * answer, which brings the bugId, starts the HTTP upload of images and log. History and
 * conversation answers are stored first and then published, so listeners find the new state. The
 * limit queries depend on an earlier RequestShow, the chat flags on an open conversation.
 */
#include "data/feedback/feedback_data_center.h"

#include <algorithm>

#include "core/base64.h"
#include "core/deadline.h"
#include "core/encodings.h"
#include "core/lifetime.h"
#include "core/system_queries.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/FeedBackDetail.h"
#include "data_types/FeedBackHistory.h"
#include "engine/http.h"
#include "framework/operation_log.h"
#include "protocol/answers.h"
#include "protocol/send.h"
#include "shell/download_manager.h"
#include "shell/resource_facade.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

PerLogin<FeedbackState> feedback;
PerLogin<Deadline> next_message;

const std::string& FeedbackServer() { return DownloadManager::Instance().feedbackUrl; }

// No reply handler is given, so a failed report goes unnoticed here; without a server address
// nothing is sent.
void ReportToFeedbackServer(std::string_view path) {
  if (!FeedbackServer().empty()) Http::Current().Send({Join(FeedbackServer(), path)});
}

// Every text in it is a number or Base64, so nothing needs escaping.
std::string UploadBody(int64_t bugId, const FeedBackPackage& package) {
  // The comma goes before every image but the first: AA and BB become "AA","BB", and no images
  // leave an empty array. Without uploadLog, logInfo is an empty string.
  std::string images;
  for (const std::string& image : package.images) images += Join(images.empty() ? "\"" : ",\"", image, "\"");
  const std::string log = package.uploadLog ? ToBase64(MUtils::ZipCompress(OperationLog::GetLog())) : "";
  return Join(R"({"bugId":")", bugId, R"(","pictureList":[)", images, R"(],"logInfo":")", log, "\"}");
}

const AnswerHandlers kFeedbackHandlers{FeedbackDataCenter::ReceivedShow, FeedbackDataCenter::ReceivedHistory,
                                       FeedbackDataCenter::ReceivedFeedBack};

}  // namespace

void FeedBackPackage::SendToServ(const RequestEnded& ended) const {
  constexpr std::string_view kNames[] = {"FBT_BUG", "FBT_CHARGE", "FBT_ITEM", "FBT_SUGGESTION"};
  // The names follow the enum, which starts at 1, so FBT_ITEM, 3, reads index 2. A new type needs
  // its name at the same place.
  LogInfo(Format("FeedBackType: {0} FeedBackDate: {1} FeedBackMessage: {2} WithLog: {3}",
                 kNames[static_cast<int>(fbt) - 1], dateTime, customDesc, uploadLog));
  std::string model = PlatformName::DeviceModel();
  std::erase(model, ' ');
  const std::string version =
      ResourceManagerNew::Exists() ? ResourceManagerNew::Instance().ResVersionCode() : "";
  // The request keeps its package, since the next report may be written before this one is answered.
  const auto upload = [package = *this, ended](const RequestEnd& end) {
    // A refused or failed request uploads nothing, but the caller is told of the end either way.
    // It does not wait for the upload, whose result is only logged.
    const auto accepted = OutcomeOf<GC_Submit_Problem_Msg>(end);
    if (accepted) FeedbackDataCenter::ReceivedSubmitFeedBack(*accepted.answer, package);
    ended(end);
  };
  SurveyCGMessage::CG_Submit_Problem(static_cast<int32_t>(fbt), dateTime, customDesc, version, model,
                                     uploadLog, static_cast<int32_t>(images.size()), true, upload);
}

FeedbackState& FeedbackDataCenter::State() { return *feedback; }

void FeedbackDataCenter::SendMessage(int32_t recordID, std::string_view message, const RequestEnded& ended) {
  SurveyCGMessage::CG_Send_Supple_Message(recordID, message, true, [ended](const RequestEnd& end) {
    ended(end);
    // Only a finished request starts the wait; after any other end the earlier deadline stands and
    // the player can try again.
    if (end == RequestEnd::Done)
      *next_message = Deadline::In(StaticDataCenter::GetConstVO()->feedBackSupplementTime);
  });
}

void FeedbackDataCenter::ReceivedShow(const Shared<GC_Show_Survey_Info_Msg>& msg) {
  feedback->feedbackLimit = msg;
}

void FeedbackDataCenter::ReceivedHistory(const Shared<GC_Show_Tickl_Record_Msg>& msg) {
  // The list is copied, so sorting leaves the message's own order alone; reports with the same
  // time keep their order.
  feedback->feedBackHistory = ItemsOf(msg->ticklInfoList);
  std::ranges::stable_sort(feedback->feedBackHistory, std::greater(),
                           [](const auto& report) { return report->submitTime; });
  Publish(EmDataType::FeedBackHistory);
}

void FeedbackDataCenter::ReceivedFeedBack(const Shared<GC_Show_Problem_Dispose_Msg>& msg) {
  feedback->feedBackInfo = msg;
  Publish(EmDataType::FeedBackDetail);
  // Opening a conversation marks its report as read in the held history, which is then published
  // again so that lists show it without a new request.
  for (const auto& report : feedback->feedBackHistory) {
    if (report->recordId == msg->recordId) report->unread = 0;
  }
  Publish(EmDataType::FeedBackHistory);
}

void FeedbackDataCenter::ReceivedSubmitFeedBack(const GC_Submit_Problem_Msg& msg,
                                                const FeedBackPackage& package) {
  constexpr std::string_view URL_FB_KEY = "feedBackURL", FB_ServerParam = "surveylog/savalog";
  // The configured server comes first, then the address among the texts if there is one. With
  // neither, the upload is dropped, though the report itself has already been accepted.
  const std::string base =
      FeedbackServer().empty() && HasText(URL_FB_KEY) ? TextOf(URL_FB_KEY) : FeedbackServer();
  if (base.empty()) return;
  const std::string url = Join(base, FB_ServerParam);
  HttpRequest request = HttpRequest::Post(url, UploadBody(msg.bugId, package), "application/json");
  // Post is used to set the body and content type; only the method is then changed.
  request.method = "PUT";
  Http::Current().Send(std::move(request), [url](const HttpReply& reply) {
    LogInfo("地址：", url);
    reply.Ok() ? LogInfo("日志上传完成") : LogError("日志上传出错:", reply.message, "---", url);
  });
}

// False until the limits have arrived. With a daily limit of 3, a submitNum of 2 still allows a
// report and 3 does not.
bool FeedbackDataCenter::HasTimes() {
  const auto& limit = feedback->feedbackLimit;
  return limit && limit->submitNum < StaticDataCenter::GetConstVO()->feedBackDailyLimit;
}

bool FeedbackDataCenter::IsHistoryFull() {
  const auto& limit = feedback->feedbackLimit;
  return limit && limit->totalNum >= StaticDataCenter::GetConstVO()->feedBackStorageLimit;
}

// EndConversation clears the message, so this flag and the next are false when no conversation is
// open.
bool FeedbackDataCenter::IsBanChat() { return feedback->feedBackInfo && feedback->feedBackInfo->isMute == 1; }

bool FeedbackDataCenter::IsFreeChat() {
  return feedback->feedBackInfo && feedback->feedBackInfo->isUnfreeze == 1;
}

int64_t FeedbackDataCenter::ChatCoolDown() { return next_message->Left(); }

std::string FeedbackDataCenter::KindName(int32_t kind) {
  constexpr std::string_view kKeys[] = {"feedBack16", "feedBack17", "feedBack18", "feedBack19"};
  // Kind 2 reads index 1, "feedBack17"; a kind outside 1 to 4 gives an empty name.
  return kind >= 1 && kind <= std::ssize(kKeys) ? TextOf(kKeys[kind - 1]) : "";
}

void FeedbackDataCenter::SendBattleInfoException(int64_t battle, int16_t round, uint8_t hero, uint8_t enemy,
                                                 int64_t client_hp, int64_t server_hp) {
  // The small integers are widened to int because uint8_t is a character type and could be written
  // as a character instead of a number.
  ReportToFeedbackServer(Join("/errorCollect/battle?BattleID=", battle, "&Round=", int{round},
                              "&HeroIndex=", int{hero}, "&EneHeroIndex=", int{enemy}, "&clientHp=", client_hp,
                              "&serverHp=", server_hp));
}

void FeedbackDataCenter::OnLinePatchLogMethod(const std::vector<std::string>& args) {
  // An even count also keeps args[i + 1] in range below.
  if (args.empty() || args.size() % 2 != 0) return;
  std::string path = "test/testData";
  for (size_t i = 0; i < args.size(); i += 2) {
    // Encoding keeps a "&" or "=" inside a value from splitting the query. The arguments a, 1, b,
    // 2 give "test/testData?a=1&b=2".
    path += Join(i == 0 ? "?" : "&", UrlEncode(args[i]), "=", UrlEncode(args[i + 1]));
  }
  ReportToFeedbackServer(path);
}

}  // namespace game
