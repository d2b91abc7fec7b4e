#include "net/net_log.h"
#include "net/net_service.h"

namespace game {
namespace {

// Login addresses carry passwords in their query: logs get the part before it.
std::string_view WithoutQuery(std::string_view url) { return url.substr(0, url.find('?')); }

void Answer(const NetService::TextCallback& callback, const std::string& url, const HttpReply& reply) {
  if (!reply.Ok()) LogNet(NetLog::Error, "URL =", WithoutQuery(url), " error is :", reply.message);
  callback(reply.Ok() ? &reply.body : nullptr);
}

}  // namespace

void NetService::PostWebForm(const std::string& url, TextCallback callback, bool popErrorNotice,
                             const HttpFields& wwwForm) {
  LogNet(NetLog::Detail, "a form posted to ", WithoutQuery(url));
  Http::Current().Send(HttpRequest::Form(url, wwwForm), [=](const HttpReply& reply) {
    SessionUi::Get().HideInputBlocker();
    if (!reply.Ok() && popErrorNotice) SessionUi::Get().ShowNotice("Connect_server_Fail", {});
    Answer(callback, url, reply);
  });
}

void NetService::GetWebPage(const std::string& url, TextCallback callback, double timeout) {
  LogNet(NetLog::Detail, "a page asked for: ", WithoutQuery(url));
  Http::Current().Send({.url = url, .timeout = timeout},
                       [=](const HttpReply& reply) { Answer(callback, url, reply); });
}

}  // namespace game
