/*
 * Holds what web requests need whatever carries them: building requests, reading cookies and
 * delivering replies. Send makes a transfer and hands it to the Start of a derived class, which
 * reports back through Finish. Finish only posts the delivery to the world, so a callback never
 * runs inside the transport's own work. Delivery and Dispose both set `done_`, and whichever comes
 * first shuts out the other.
 */
#include "engine/http.h"

#include <algorithm>

#include "engine/scene/world.h"

namespace game {
namespace {

bool SameName(std::string_view a, std::string_view b) {
  // Only ASCII letters are folded, independent of the locale.
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [&](char x, char y) { return lower(x) == lower(y); });
}

}  // namespace

std::string UrlEncode(std::string_view text) {
  constexpr std::string_view kPlain = "-._~";
  std::string result;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    // Bytes from 128 on are always escaped, so é in UTF-8 becomes %C3%A9.
    if ((byte < 128 && std::isalnum(byte)) || kPlain.find(c) != kPlain.npos) {
      result += c;
    } else {
      result += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    }
  }
  return result;
}

HttpRequest HttpRequest::Post(std::string url, std::string body, std::string_view content_type) {
  return {.url = std::move(url),
          .method = "POST",
          .body = std::move(body),
          .headers = {{"Content-Type", std::string(content_type)}}};
}

HttpRequest HttpRequest::Form(std::string url, const HttpFields& form) {
  std::string body;
  for (const auto& [name, value] : form) {
    if (!body.empty()) body += '&';
    body += UrlEncode(name) + '=' + UrlEncode(value);
  }
  return Post(std::move(url), std::move(body), "application/x-www-form-urlencoded");
}

std::string HttpReply::Cookies() const {
  std::string cookies;
  for (const auto& [key, value] : headers) {
    if (!SameName(key, "Set-Cookie")) continue;
    if (!cookies.empty()) cookies += "; ";
    // Keeps the pair and drops its attributes: "id=7; Path=/" gives "id=7".
    cookies += value.substr(0, value.find(';'));
  }
  return cookies;
}

void HttpTransfer::Dispose() {
  if (std::exchange(done_, true)) return;
  callback_ = {};
  // Taken out before it runs, as it may release the transfer that holds it.
  if (abort_) std::exchange(abort_, nullptr)();
}

Shared<HttpTransfer> Http::Send(HttpRequest request, Done done) {
  auto transfer = MakeShared<HttpTransfer>(std::move(done));
  Start(std::move(request), transfer);
  return transfer;
}

KXTask<HttpReply> Http::Fetch(HttpRequest request) {
  const KXTaskProducer<HttpReply> answer;  // whoever waits for a transfer that is given up is dropped with it
  Send(std::move(request), [answer](const HttpReply& reply) { answer->TrySetResult(reply); });
  return answer->Task();
}

void Http::Finish(Shared<HttpTransfer> transfer, HttpReply reply) {
  // The transport drops its side after this, so a later Dispose must not reach for it.
  transfer->abort_ = nullptr;
  world_.Post([transfer = std::move(transfer), reply = std::move(reply)] {
    // Dispose may have come between the answer and this frame.
    if (std::exchange(transfer->done_, true)) return;
    const Done callback = std::exchange(transfer->callback_, {});
    callback(reply);
  });
}

}  // namespace game
