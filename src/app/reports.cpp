/*
 * Builds the requests that tell the statistics server about exceptions and about the player's
 * progress, and sends them without looking at the answers. ReportException cleans the text, lets
 * IsNew filter it, and writes it to the exception file and the operation log before it is sent.
 * SendLastException passes the text from MainStaticData through the same filter, so both ways
 * share one set and one limit. SendException itself does not filter.
 */
#include "app/reports.h"

#include "core/calendar.h"
#include "core/kx_debug.h"
#include "data/login/game_servers.h"
#include "data/role/role_data_center.h"
#include "engine/device.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/text.h"
#include "enums/statistics.h"
#include "framework/operation_log.h"
#include "platform/login/main_static_data.h"
#include "platform/platform_manager.h"
#include "shell/download_manager.h"

namespace game {
namespace {

constexpr size_t kMaxReports = 50;  // of one run
constexpr size_t kMaxReportLength = 1000;
constexpr int64_t kMaxExceptionFile = 256 << 10;

// A percent sign becomes %25 and then %2525, so one decoding still leaves a text that is fit for a
// URL.
std::string EncodedTwice(std::string_view text) { return UrlEncode(UrlEncode(text)); }

void SendInfobyHttp(std::string url) {
  // Without a server address the report is dropped, not kept for later.
  if (!DownloadManager::Instance().statisticianServer.empty()) Http::Current().Send({.url = std::move(url)});
}

void RecordException(std::string_view condition) {
  // The size is checked before writing, so the file can pass 256 KB by one record before the next
  // call deletes it.
  if (KXDebug::GetFileSize(KXDebug::kExceptionFile) > kMaxExceptionFile)
    KXDebug::DeleteFile(KXDebug::kExceptionFile);
  try {
    KXDebug::WriteFile(Join("[Exception]", MUtils::WriteDateTime(ToLocal(UtcNow())), "\n", condition),
                       KXDebug::kExceptionFile);
  } catch (const GameError&) {  // reporting it would write here again
  }
}

}  // namespace

void Reports::SendException(LogKind type, std::string_view errorInfo) {
  if (errorInfo.empty()) return;
  const RoleInfoBean& role = RoleDataCenter::Info();
  // Before a role is known its name is empty, and the key is then left empty too.
  SendInfobyHttp(Format(Config::ExceptionMarkUrl, DownloadManager::Instance().statisticianServer,
                        DownloadManager::gameCode, Device::Current().Id(),
                        role.name.empty() ? "" : Join(role.roleKey), EncodedTwice(role.name),
                        EncodedTwice(CutText(errorInfo, 0, kMaxReportLength)),
                        type == LogKind::Exception ? "Exception" : "Error", Main::BundleVersion,
                        PlatformManager::platformType(), EncodedTwice(Device::Current().Model()),
                        GameServers::Current().GetEffectServerId()));
}

void Reports::SendMarkPointInfo(EmMarkPoint markPoint) {
  const DownloadManager& startup = DownloadManager::Instance();
  Device& device = Device::Current();
  const auto server = GameServers::Current().GetEffectServerInfo();
  std::string url = Join(
      startup.statisticianServer, "/",
      Format(Config::StartGameMarkPointUrl, startup.gameCode, startup.AppId, PlatformManager::platformType(),
             PlatformManager::GetADChannelID(), server ? server->serverID : 0, "android", device.Id(),
             device.Id(), "", "", device.Model(), device.System(), Main::BundleVersion, NameOf(markPoint)));
  // Spaces are taken out of the whole address, not encoded: a model "AB 12" arrives as "AB12".
  std::erase(url, ' ');
  SendInfobyHttp(std::move(url));
}

bool Reports::IsNew(std::string_view text) {
  // The order matters: empty texts and those beyond the limit are turned away before they can
  // enter the set. After 50 different texts nothing counts as new for the rest of the run.
  return !text.empty() && reported_.size() < kMaxReports && reported_.emplace(text).second;
}

void Reports::ReportException(std::string_view condition) {
  // Cut before the comparison, so two exceptions that differ only past the limit count as one.
  condition = CutText(TrimBlanks(condition), 0, kMaxReportLength);
  if (!IsNew(condition)) return;
  RecordException(condition);
  OperationLog::WriteLog(Join("异常: ", condition));
  SendException(LogKind::Exception, condition);
}

void Reports::SendLastException() {
  const auto last = MainStaticData::TakeNewException();
  if (last && IsNew(*last)) SendException(LogKind::Error, *last);
}

}  // namespace game
