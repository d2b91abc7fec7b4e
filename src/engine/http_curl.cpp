/*
 * Carries out web requests with libcurl's multi interface, without threads of its own. Start wraps
 * each request in a Job, which adds itself to the shared multi handle. Poll, run by the world's
 * poll phase and by Work and Flush, moves all transfers on, takes each finished Job out of `jobs_`
 * and passes its reply to Http::Finish. A Job owns its curl handle, header list and partial file,
 * so destroying it is also how a transfer is cancelled.
 */
#include <curl/curl.h>

#include <algorithm>
#include <cstdio>
#include <thread>

#include "engine/clock.h"
#include "engine/http.h"
#include "engine/scene/world.h"
#include "engine/text.h"

namespace game {
namespace {

// Requests beyond this number wait inside curl until a connection is free.
constexpr long kConnectionsPerServer = 8;

}  // namespace

// One request and all that it holds while it runs.
class CurlHttp::Job {
 public:
  // curl keeps pointers to this object, its body text and its message buffer, so a Job must stay
  // at its address until its handle is cleaned up. That is why `jobs_` holds pointers.
  Job(CURLM* multi, HttpRequest request, Shared<HttpTransfer> transfer)
      : transfer(std::move(transfer)), request_(std::move(request)), multi_(multi), easy_(curl_easy_init()) {
    for (size_t blank; (blank = request_.url.find(' ')) != std::string::npos;)
      request_.url.replace(blank, 1, "%20");
    Set(CURLOPT_URL, request_.url.c_str());
    Set(CURLOPT_PATH_AS_IS, 1L);  // servers tell "//" from "/"
    Set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    // Narrower than the line above: a program may ask for a local file, but a server can't
    // redirect a request to one.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 10L);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_ERRORBUFFER, message_);
    Set(CURLOPT_TIMEOUT_MS, static_cast<long>(request_.timeout * 1000));
    Set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request_.timeout * 1000));
    if (request_.method != "GET") {
      // With the size given, the body may contain zero bytes. curl doesn't copy it, so `request_`
      // has to keep it. These options also make the request a POST, which other methods then
      // rename.
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
      Set(CURLOPT_POSTFIELDS, request_.body.c_str());
      if (request_.method != "POST") Set(CURLOPT_CUSTOMREQUEST, request_.method.c_str());
    }
    Set(CURLOPT_PREREQFUNCTION, &OnSend);
    Set(CURLOPT_PREREQDATA, this);
    headers_ = curl_slist_append(headers_, "Expect:");  // a big post shall not wait to be invited
    for (const auto& [name, value] : request_.headers) {
      headers_ = curl_slist_append(headers_, (name + ": " + value).c_str());
    }
    Set(CURLOPT_HTTPHEADER, headers_);
    Set(CURLOPT_HEADERFUNCTION, &OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &OnBody);
    Set(CURLOPT_WRITEDATA, this);
    curl_multi_add_handle(multi_, easy_);
  }

  ~Job() {
    // The handle leaves the multi handle before it is cleaned up, and the header list goes last,
    // as the handle points to it.
    curl_multi_remove_handle(multi_, easy_);
    curl_easy_cleanup(easy_);
    curl_slist_free_all(headers_);
    // A file that is still open was never stored, so the transfer failed or was given up, and its
    // part is deleted.
    if (!file_) return;
    std::fclose(file_);
    RemovePartialFile();
  }

  CURL* Handle() const { return easy_; }

  HttpReply Finish(CURLcode code) {
    long status = 0;
    curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
    reply_.status = static_cast<int>(status);
    // Addresses of local files have no status; it stays 0 and counts as success.
    if (code == CURLE_OK && reply_.status < 400) {
      if (!request_.file.empty() && !StoreFile()) Fail(HttpError::Transport, "the file can't be written");
    } else if (code == CURLE_OK) {
      Fail(HttpError::Status, reason_);
    } else if (code == CURLE_OPERATION_TIMEDOUT) {
      curl_off_t ready = 0;
      curl_easy_getinfo(easy_, CURLINFO_PRETRANSFER_TIME_T, &ready);
      // This time stays 0 until the connection is ready for the request, which tells a server that
      // was never reached from a slow one.
      Fail(ready == 0 ? HttpError::ConnectTimeout : HttpError::Timeout, message_);
    } else if (code == CURLE_PEER_FAILED_VERIFICATION) {
      // Kept apart from other failures so that callers can tell the player something of use.
      Fail(HttpError::Untrusted, message_);
    } else if (code == CURLE_ABORTED_BY_CALLBACK) {
      // OnSend is the only callback here that ends a transfer with this code.
      Fail(HttpError::Transport, "the server ended the connection without an answer");
    } else {
      Fail(HttpError::Transport, message_[0] ? message_ : curl_easy_strerror(code));
    }
    // Moves the reply out, so this can be called only once.
    return std::move(reply_);
  }

  const Shared<HttpTransfer> transfer;

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(easy_, option, value);
  }

  void Fail(HttpError error, std::string message) {
    if (error != HttpError::Status) reply_.body.clear();  // half an answer is none
    reply_.error = error;
    reply_.message = std::move(message);
  }

  // Half a file never stands under the final name.
  std::filesystem::path PartialFile() const {
    auto path = request_.file;
    return path += ".part";
  }

  void RemovePartialFile() const {
    std::error_code ignored;
    std::filesystem::remove(PartialFile(), ignored);
  }

  // Opened with the first bytes of the body, or by StoreFile if there were none. An answer with an
  // error status thus leaves no file behind.
  bool OpenFile() {
    if (file_) return true;
    std::error_code ignored;
    std::filesystem::create_directories(request_.file.parent_path(), ignored);
    file_ = std::fopen(PartialFile().c_str(), "wb");
    return file_ != nullptr;
  }

  bool StoreFile() {
    if (!OpenFile()) return false;  // an empty answer is an empty file
    std::error_code error;
    // Closing writes out what is still buffered and may fail, so it comes before the renaming. The
    // exchange keeps the destructor from closing the file again.
    if (std::fclose(std::exchange(file_, nullptr)) == 0) {
      std::filesystem::rename(PartialFile(), request_.file, error);
      if (!error) return true;
    }
    RemovePartialFile();
    return false;
  }

  // When a kept connection breaks, curl would send the request once more. But the server may have taken it
  // already, and some requests must not count twice.
  static int OnSend(void* self, char*, char*, int, int) {
    Job& job = *static_cast<Job*>(self);
    // The first sending sets the mark and goes ahead; a status line clears it in OnHeader. So a
    // redirection may send again, while a repetition without an answer in between is stopped.
    return std::exchange(job.unanswered_, true) ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
  }

  static size_t OnHeader(char* data, size_t, size_t size, void* self) {
    Job& job = *static_cast<Job*>(self);
    const std::string_view line = TrimBlanks({data, size});
    if (line.starts_with("HTTP/")) {  // after a redirection everything begins anew
      job.unanswered_ = false;
      job.reply_.headers.clear();
      // The reason stands behind the second blank: "HTTP/1.1 404 Not Found" gives "Not Found", and
      // "HTTP/2 200" gives an empty text.
      const size_t reason = line.find(' ', line.find(' ') + 1);
      job.reason_ = reason == line.npos ? "" : line.substr(reason + 1);
    } else if (const size_t colon = line.find(':'); colon != line.npos) {
      // Cut at the first colon only, so values may contain more of them.
      job.reply_.headers.emplace_back(line.substr(0, colon), TrimBlanks(line.substr(colon + 1)));
    }
    return size;
  }

  static size_t OnBody(char* data, size_t, size_t size, void* self) {
    Job& job = *static_cast<Job*>(self);
    job.transfer->received_ += static_cast<int64_t>(size);
    long status = 0;
    curl_easy_getinfo(job.easy_, CURLINFO_RESPONSE_CODE, &status);
    // The text of an error goes into the reply even if a file was asked for, so it never ends up
    // in that file.
    if (job.request_.file.empty() || status >= 400) {
      if (job.reply_.body.size() + size > job.request_.max_body) return 0;  // fails the transfer
      job.reply_.body.append(data, size);
      return size;
    }
    // Any count other than `size` makes curl fail the transfer, so a full disk or a file that
    // can't be opened ends it here.
    return job.OpenFile() ? std::fwrite(data, 1, size, job.file_) : 0;
  }

  HttpRequest request_;
  HttpReply reply_;
  CURLM* multi_;
  CURL* easy_;
  curl_slist* headers_ = nullptr;
  std::FILE* file_ = nullptr;
  std::string reason_;
  bool unanswered_ = false;  // sent, and nothing came back yet
  char message_[CURL_ERROR_SIZE] = "";
};

CurlHttp::CurlHttp(World& world) : Http(world), multi_(curl_multi_init()) {
  // A burst of requests shares a few connections: servers turn away who opens fifty at once.
  curl_multi_setopt(static_cast<CURLM*>(multi_), CURLMOPT_MAX_HOST_CONNECTIONS, kConnectionsPerServer);
  world.At(Phase::Poll).Add(this, &CurlHttp::Poll);
}

CurlHttp::~CurlHttp() {
  // Transfers may outlive this object, and their `abort_` would reach into it. The jobs go before
  // the multi handle, because their destructors still use it.
  for (auto& job : jobs_) job->transfer->abort_ = nullptr;
  jobs_.clear();
  curl_multi_cleanup(static_cast<CURLM*>(multi_));
}

void CurlHttp::Start(HttpRequest request, const Shared<HttpTransfer>& transfer) {
  auto job = std::make_unique<Job>(static_cast<CURLM*>(multi_), std::move(request), transfer);
  // The bare pointer holds as long as the job is in `jobs_`; Http::Finish clears `abort_` when the
  // job leaves. Erasing the job runs its destructor, which stops the transfer.
  transfer->abort_ = [this, job = job.get()] {
    std::erase_if(jobs_, [&](const auto& other) { return other.get() == job; });
  };
  jobs_.push_back(std::move(job));
}

void CurlHttp::Poll() {
  if (jobs_.empty()) return;
  auto* multi = static_cast<CURLM*>(multi_);
  int count = 0;
  curl_multi_perform(multi, &count);
  while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
    if (message->msg != CURLMSG_DONE) continue;
    // Copied, as the message is no longer valid once the job's destructor removes the handle at
    // the end of this round.
    const CURLcode code = message->data.result;
    const auto found = std::find_if(jobs_.begin(), jobs_.end(),
                                    [&](const auto& job) { return job->Handle() == message->easy_handle; });
    // Moved out first, so that the job outlives its place in the list and can still build its
    // reply.
    const std::unique_ptr<Job> job = std::move(*found);
    jobs_.erase(found);
    Finish(job->transfer, job->Finish(code));
  }
}

void CurlHttp::Work(double seconds) {
  const double end = DeviceSeconds() + seconds;
  double left = seconds;
  // Below a millisecond the wait would round down to 0 and the loop would spin; the rest is slept
  // away instead.
  for (; left >= 0.001 && !jobs_.empty(); left = end - DeviceSeconds()) {
    const size_t count = jobs_.size();
    curl_multi_poll(static_cast<CURLM*>(multi_), nullptr, 0, static_cast<int>(left * 1000), nullptr);
    Poll();
    // Returns early when a transfer has finished, so that its answer need not wait for the time to
    // run out.
    if (jobs_.size() < count) return;
  }
  // Without jobs the whole time is spent here, so the caller can count on the pause.
  if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
}

void CurlHttp::Flush(double seconds) {
  const double end = DeviceSeconds() + seconds;
  // Ends as soon as nothing is under way, and otherwise checks the clock at least about every 10
  // milliseconds.
  while (!jobs_.empty() && DeviceSeconds() < end) {
    curl_multi_poll(static_cast<CURLM*>(multi_), nullptr, 0, 10, nullptr);
    Poll();
  }
}

}  // namespace game
