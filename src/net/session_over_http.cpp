#include "net/session_over_http.h"

namespace game {
namespace {

Http::Done Answer(SessionHttp::Done done) {
  return [done = std::move(done)](const HttpReply& reply) {
    const bool answered = reply.Ok() || reply.error == HttpError::Status;
    done({.status = answered ? reply.status : 0,
          .body = Bytes(reply.body.begin(), reply.body.end()),
          .error = reply.message});
  };
}

}  // namespace

void SessionOverHttp::Post(const std::string& url, std::string_view content_type, Bytes body, Done done) {
  http_.Send(HttpRequest::Post(url, std::string(body.begin(), body.end()), content_type),
             Answer(std::move(done)));
}

void SessionOverHttp::Get(const std::string& url, Done done) {
  http_.Send({.url = url}, Answer(std::move(done)));
}

}  // namespace game
