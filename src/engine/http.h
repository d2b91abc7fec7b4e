#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "engine/task.h"

namespace game {

class World;

using HttpFields = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string url;
  std::string method = "GET";
  std::string body = {};
  HttpFields headers = {};
  // Where the answer's body goes instead of into the reply. The file appears once it is complete.
  std::filesystem::path file = {};
  double timeout = 30;         // seconds until the whole answer must be there; 0 waits for ever
  size_t max_body = 16 << 20;  // bytes that the reply may hold; a file has no limit

  static HttpRequest Post(std::string url, std::string body, std::string_view content_type);
  static HttpRequest Form(std::string url, const HttpFields& form);
};

enum class HttpError {
  None,
  Status,          // an answer with a status of 400 or more; it has a body nevertheless
  Transport,       // no answer, or half of one
  Untrusted,       // the server's certificate doesn't hold, as always while this device's clock is wrong
  ConnectTimeout,  // the server was not reached in time
  Timeout,         // it was, but did not finish in time
};

struct HttpReply {
  HttpError error = HttpError::None;
  int status = 0;
  std::string message = {};  // what the server or the network says of the failure
  std::string body = {};
  HttpFields headers = {};

  bool Ok() const { return error == HttpError::None; }
  // All cookies that the answer sets, as the "Cookie" header of later requests wants them.
  std::string Cookies() const;
};

// A request under way. It goes on if nobody keeps it.
class HttpTransfer : public Record {
 public:
  int64_t Received() const { return received_; }  // bytes of the body so far
  bool Done() const { return done_; }
  // Ends it here and now; its callback never runs.
  void Dispose();

 private:
  friend class Http;
  friend class CurlHttp;
  template <class T, class... Args>
  friend Shared<T> MakeShared(Args&&...);
  explicit HttpTransfer(Callback<const HttpReply&> callback) : callback_(std::move(callback)) {}

  Callback<const HttpReply&> callback_;
  int64_t received_ = 0;
  bool done_ = false;
  std::function<void()> abort_;
};

// The way to web servers. Requests run side by side and are never repeated. Callbacks come in the order in
// which the answers did, in a later frame before all updates; the callback of an owner that is gone is left
// out.
class Http : public Object, public Singular<Http> {
 public:
  using Done = Callback<const HttpReply&>;

  Shared<HttpTransfer> Send(
      HttpRequest request, Done done = [](const HttpReply&) {});
  KXTask<HttpReply> Fetch(HttpRequest request);

 protected:
  explicit Http(World& world) : world_(world) {}
  virtual void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) = 0;
  void Finish(Shared<HttpTransfer> transfer, HttpReply reply);
  static void SetReceived(HttpTransfer& transfer, int64_t bytes) { transfer.received_ = bytes; }

  World& world_;
};

// The real one. Certificates are checked against those that the system trusts.
class CurlHttp : public Http {
 public:
  explicit CurlHttp(World& world);
  ~CurlHttp() override;

  // Moves the transfers on for so long. The frame loop spends its spare time here, so that an answer doesn't
  // wait a frame for each step on its way.
  void Work(double seconds);
  // Gives what was just sent a moment to leave, before the program ends.
  void Flush(double seconds);

 private:
  class Job;
  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override;
  void Poll();

  void* multi_;
  std::vector<std::unique_ptr<Job>> jobs_;
};

// Everything but letters, digits and -._~ as %XX.
std::string UrlEncode(std::string_view text);

}  // namespace game
