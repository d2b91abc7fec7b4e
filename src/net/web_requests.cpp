#include "net/web_requests.h"

#include "net/net_log.h"

namespace game {
namespace {

void AppendEscaped(std::string& out, std::string_view text) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  constexpr std::string_view kPlain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.*";
  for (const char letter : text) {
    if (kPlain.find(letter) != std::string_view::npos) {
      out += letter;
    } else if (letter == ' ') {
      out += '+';
    } else {
      const auto byte = static_cast<uint8_t>(letter);
      out += '%';
      out += kDigits[byte >> 4];
      out += kDigits[byte & 15];
    }
  }
}

// Login addresses carry passwords in their query: logs get the part before it.
std::string_view WithoutQuery(std::string_view url) { return url.substr(0, url.find('?')); }

void Answer(const WebRequests::Callback& callback, const std::string& url, const WebReply& reply) {
  if (!reply.Ok()) {
    LogNet(NetLog::Error, "URL =", WithoutQuery(url), " error is :", reply.status, " ", reply.error);
  }
  if (!callback) return;
  const std::string text(reply.body.begin(), reply.body.end());
  Guarded("answer of a web request", [&] { callback(reply.Ok() ? &text : nullptr); });
}

}  // namespace

void WebRequests::StartNewCoroutine(const std::string& url, Callback callback, bool popErrorNotice,
                                    const Form& form) {
  LogNet(NetLog::Detail, "GET，url=", WithoutQuery(url));
  std::string text;
  for (const auto& [name, value] : form) {
    if (!text.empty()) text += '&';
    AppendEscaped(text, name);
    text += '=';
    AppendEscaped(text, value);
  }
  http_.Post(url, "application/x-www-form-urlencoded", Bytes(text.begin(), text.end()),
             [this, url, callback = std::move(callback), popErrorNotice](const WebReply& reply) {
               ui_.HideInputBlocker();
               if (!reply.Ok() && popErrorNotice) ui_.ShowNotice("Connect_server_Fail", {});
               Answer(callback, url, reply);
             });
}

void WebRequests::StartWebRequest(const std::string& url, Callback callback) {
  LogNet(NetLog::Detail, "StartWebRequest:", WithoutQuery(url));
  http_.Get(url,
            [url, callback = std::move(callback)](const WebReply& reply) { Answer(callback, url, reply); });
}

}  // namespace game
