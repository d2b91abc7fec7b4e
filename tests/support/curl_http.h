/*
 * Queues web requests and carries them out with libcurl when Work is called. Work blocks and calls
 * each done itself, so replies come in the order of the requests and on the caller's thread.
 */
#pragma once

#include <curl/curl.h>

#include <deque>
#include <memory>

#include "net/session_ports.h"

namespace game {

// Real web requests, each done from start to end when the test says so.
class CurlHttp : public SessionHttp {
 public:
  void Post(const std::string& url, std::string_view content_type, Bytes body, Done done) override {
    waiting_.push_back({url, Join("Content-Type: ", content_type), std::move(body), std::move(done)});
  }
  void Get(const std::string& url, Done done) override { waiting_.push_back({url, "", {}, std::move(done)}); }

  void Work() {
    // A done may queue another request; it goes to the end and is still served by this call.
    for (; !waiting_.empty(); waiting_.pop_front()) {
      const Transfer transfer = waiting_.front();
      transfer.done(Perform(transfer));
    }
  }

 private:
  struct Transfer {
    std::string url, header;
    Bytes body;
    Done done;
  };

  static size_t Receive(const char* data, size_t size, size_t count, void* body) {
    static_cast<Bytes*>(body)->insert(static_cast<Bytes*>(body)->end(), data, data + size * count);
    // libcurl aborts the transfer if fewer bytes are reported than it handed over.
    return size * count;
  }

  WebReply Perform(const Transfer& transfer) {
    WebReply reply;
    CURL* curl = curl_.get();
    curl_slist* headers = nullptr;
    // The handle is used again, and without this a Get would inherit the body of the Post before
    // it.
    curl_easy_reset(curl);
    if (!transfer.header.empty()) {
      headers = curl_slist_append(nullptr, transfer.header.c_str());
      curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
      // libcurl doesn't copy the body, so transfer must live until the request is done. The size
      // is given because the body may contain zero bytes.
      curl_easy_setopt(curl, CURLOPT_POSTFIELDS, transfer.body.data());
      curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE, static_cast<long>(transfer.body.size()));
    }
    curl_easy_setopt(curl, CURLOPT_URL, transfer.url.c_str());
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, 10L);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &reply.body);
    const CURLcode result = curl_easy_perform(curl);
    curl_slist_free_all(headers);
    // Status 0 means that no full reply came, and a partial body is dropped. An answer such as 404
    // is no failure here and keeps its status and body.
    if (result != CURLE_OK) return {0, {}, curl_easy_strerror(result)};
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    return reply;
  }

  std::unique_ptr<CURL, void (*)(CURL*)> curl_{curl_easy_init(), curl_easy_cleanup};
  std::deque<Transfer> waiting_;
};

}  // namespace game
