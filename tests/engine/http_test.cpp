/*
 * Tests HTTP on two levels: FakeHttp answers from memory to pin down when callbacks run within a
 * frame, and CurlHttp talks over real sockets to a small server on the loopback address. The
 * server accepts connections on its own thread and chooses an answer by the path it finds in the
 * request. The fixture alternates Work and Frame until the callback has stored a reply, so a test
 * reads like a plain call.
 */
#include "engine/http.h"

#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/scene/world.h"
#include "support/fake_http.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Runs first_ inside its first update, which lets a test send requests in the middle of a frame.
// The log then shows where answers fall between updates.
class Player : public Component {
 public:
  void OnUpdate() override {
    if (first_) first_();
    first_ = nullptr;
    log.push_back("update");
  }
  std::function<void()> first_;
  std::vector<std::string> log;
};

TEST(Http, AnswersComeNextFrameInOrderBeforeTheUpdates) {
  World world;
  FakeHttp http(world);
  http.answer = [](const HttpRequest& request) { return HttpReply{.status = 200, .body = request.url}; };
  auto& player = world.NewNode().AddComponent<Player>();
  player.first_ = [&] {
    const auto note = [&](const HttpReply& reply) { player.log.push_back(reply.body); };
    http.Send(HttpRequest::Post("a", "", ""), note);
    http.Send(HttpRequest::Post("b", "", ""), note);
    // Disposing the handle silences the callback, but the request still counts as sent.
    http.Send({.url = "c"}, note)->Dispose();
    http.Send({.url = "d"}, {&world.NewNode(), note});  // its owner is gone by then
    // The node made for d is the newest root. Destroying it before the answer comes must drop that
    // answer.
    world.Roots().back()->DestroyNow();
  };
  world.Frame(0.1);
  // All four went out, though only a and b are heard in the next frame.
  EXPECT_EQ(http.requests.size(), 4u);
  world.Frame(0.1);
  EXPECT_THAT(player.log, ElementsAre("update", "a", "b", "update"));
}

// A web server of one answer for each path, on a port of its own.
class Server {
 public:
  // The port stays zero at bind, so the system picks a free one and getsockname reads it back for
  // the url. Listening begins before the thread does, so a client may connect as soon as the
  // constructor returns.
  Server() : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(socket_, 8);
    url = Join("http://127.0.0.1:", ntohs(address.sin_port));
    thread_ = std::thread([this] { Serve(); });
  }
  ~Server() {
    // Shutting the socket down wakes the blocked accept with an error, which ends Serve and lets
    // join return. The descriptor is closed only after that, or the thread could still be using
    // its number.
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
  }
  std::string url;
  std::atomic<int> unanswered = 0;  // requests over a kept connection, which then breaks

 private:
  void Serve() {
    // Serves one client at a time. Closing is the loop's step, so it also happens on continue.
    for (int client; (client = accept(socket_, nullptr, nullptr)) >= 0; close(client)) {
      std::string request(65536, '\0');
      // A failed read gives -1, which is raised to 0 and leaves an empty request.
      request.resize(static_cast<size_t>(std::max<ssize_t>(0, read(client, request.data(), request.size()))));
      const std::string answer = Answer(request);
      if (write(client, answer.data(), answer.size()) < 0) return;
      // Only /slow has an empty answer. The connection then stays open for 0.3 s, longer than the
      // 0.1 s timeout that the test sets.
      if (answer.empty()) std::this_thread::sleep_for(std::chrono::milliseconds(300));
      if (request.find("/keep") == request.npos) continue;
      // Waits for a second request on the same connection and counts it without answering; the
      // loop then closes the connection. If the client hangs up instead, read returns 0 and
      // nothing is counted.
      if (read(client, request.data(), request.size()) > 0) ++unanswered;
    }
  }
  // Searches the whole request, so the first matching path wins. Everything else gets its own
  // request back as the body, which shows the tests what was really sent.
  static std::string Answer(const std::string& request) {
    const auto asks = [&](const char* path) { return request.find(path) != request.npos; };
    const auto reply = [](const char* status, const std::string& body) {
      // The two cookie headers differ in case, and both must be found.
      return Join("HTTP/1.1 ", status,
                  "\r\nSet-Cookie: id=7; Path=/\r\nset-cookie: b=c\r\nConnection: close\r\n",
                  "Content-Length: ", body.size(), "\r\n\r\n", body);
    };
    if (asks("/slow")) return "";
    if (asks("/missing")) return reply("404 Not Found", "no such page");
    if (asks("/moved")) return "HTTP/1.1 302 Found\r\nLocation: /echo\r\nConnection: close\r\n\r\n";
    if (asks("/keep")) return "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
    // Promises 100 bytes but sends four, so the transfer breaks off when the connection closes.
    if (asks("/half")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
    return reply("200 OK", request);
  }

  int socket_;
  std::thread thread_;
};

class CurlHttpTest : public testing::Test {
 protected:
  // Gives up after 500 rounds. value() then throws, so a lost answer fails the test instead of
  // hanging it.
  HttpReply Get(HttpRequest request) {
    std::optional<HttpReply> reply;
    http.Send(std::move(request), [&](const HttpReply& r) { reply = r; });
    for (int i = 0; i < 500 && !reply; ++i) {
      http.Work(0.01);
      world.Frame(0.01);
    }
    return reply.value();
  }
  std::string Read(const std::filesystem::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
  }

  // Members are destroyed in reverse order: the client goes before the world it was given, and the
  // server goes last.
  Server server;
  World world;
  CurlHttp http{world};
  // The process id keeps test programs that run side by side out of each other's folders.
  std::filesystem::path folder = std::filesystem::temp_directory_path() / Join("http_test_", getpid());
};

TEST_F(CurlHttpTest, SendsWhatItIsGiven) {
  HttpRequest request = HttpRequest::Form(server.url + "//a b?x", {{"name", "灯 &"}, {"n", "1"}});
  request.headers.emplace_back("Cookie", "id=7");
  const HttpReply reply = Get(std::move(request));
  EXPECT_TRUE(reply.Ok());
  EXPECT_THAT(reply.body, HasSubstr("POST //a%20b?x HTTP/1.1"));
  EXPECT_THAT(reply.body, HasSubstr("Cookie: id=7"));
  // The lamp sign is three bytes in UTF-8, each escaped. The space becomes %20 rather than a plus,
  // and the escaped & can't be taken for a separator.
  EXPECT_THAT(reply.body, HasSubstr("\r\n\r\nname=%E7%81%AF%20%26&n=1"));
  // Attributes such as Path are left out, so the result can be sent back as a Cookie header.
  EXPECT_EQ(reply.Cookies(), "id=7; b=c");
  EXPECT_THAT(Get({.url = server.url + "/x", .method = "PUT", .body = "{}"}).body, HasSubstr("PUT /x"));
  // The redirect is followed, and its Location is resolved against the server's address.
  EXPECT_THAT(Get({.url = server.url + "/moved"}).body, HasSubstr("GET /echo"));
}

TEST_F(CurlHttpTest, TellsFailuresApart) {
  const HttpReply missing = Get({.url = server.url + "/missing"});
  EXPECT_EQ(missing.error, HttpError::Status);
  EXPECT_EQ(missing.status, 404);
  EXPECT_EQ(missing.message, "Not Found");
  EXPECT_EQ(missing.body, "no such page");
  EXPECT_EQ(Get({.url = server.url + "/half"}).error, HttpError::Transport);
  // The body has 12 bytes, one over the limit, and that failure takes precedence over the status
  // 404.
  EXPECT_EQ(Get({.url = server.url + "/missing", .max_body = 11}).error, HttpError::Transport);
  EXPECT_EQ(Get({.url = "http://127.0.0.1:1/"}).error, HttpError::Transport);
  EXPECT_EQ(Get({.url = server.url + "/slow", .timeout = 0.1}).error, HttpError::Timeout);
}

// /keep leaves a connection open, and the next request is lost on it. The client can't know
// whether the server acted on that request, so it must report the failure. A silent second try
// would reach a fresh connection and come back as 200, which could mean buying twice.
TEST_F(CurlHttpTest, NothingIsSentTwice) {
  EXPECT_TRUE(Get({.url = server.url + "/keep"}).Ok());
  EXPECT_EQ(Get(HttpRequest::Post(server.url + "/buy", "", "")).error, HttpError::Transport);
  EXPECT_EQ(server.unanswered, 1);
  EXPECT_TRUE(Get({.url = server.url + "/buy"}).Ok());
}

TEST_F(CurlHttpTest, AFileAppearsOnlyWhenItIsComplete) {
  const auto file = folder / "deep" / "a.bin";
  EXPECT_TRUE(Get({.url = server.url + "/a", .file = file}).Ok());
  EXPECT_THAT(Read(file), HasSubstr("GET /a"));
  // One download breaks off and the other completes with an error status; neither may replace the
  // earlier file.
  for (const char* path : {"/half", "/missing"}) {
    EXPECT_FALSE(Get({.url = server.url + path, .file = file}).Ok());
    EXPECT_THAT(Read(file), HasSubstr("GET /a")) << "the good file was lost";
  }
  // A single entry means that no partial file was left beside the good one.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1);
  EXPECT_THAT(Get({.url = "file://" + file.string()}).body, HasSubstr("GET /a"));
  std::filesystem::remove_all(folder);
}

TEST_F(CurlHttpTest, AFileThatCannotBeWrittenLeavesNothingBehind) {
  EXPECT_FALSE(Get({.url = server.url + "/a", .file = "/proc/nowhere/a"}).Ok());
  std::filesystem::create_directories(folder);
  for (const size_t size : {0, 20000}) {  // noticed when the file is closed, or before
    // The link stands where the unfinished download is written. /dev/full refuses data as a full
    // disk would, so a short answer may sit in a buffer until closing, while a long one fails
    // earlier.
    std::filesystem::create_symlink("/dev/full", folder / "a.part");
    HttpRequest request = HttpRequest::Post(server.url, std::string(size, 'a'), "text/plain");
    request.file = folder / "a";
    EXPECT_FALSE(Get(std::move(request)).Ok()) << size;
    EXPECT_TRUE(std::filesystem::is_empty(folder));
  }
  std::filesystem::remove_all(folder);
}

TEST_F(CurlHttpTest, ATaskWaitsForTheAnswerAndIsDroppedWithTheClient) {
  std::vector<std::string> log;
  // The coroutine reaches log through this lambda's captures, so ask must outlive its tasks. The
  // url is taken by value and lives in the coroutine's frame.
  const auto ask = [&](std::string url, Http& by) -> KXTask<> {
    struct Guard {
      // Runs when the coroutine's frame is destroyed, whether it finished or was dropped while
      // waiting.
      ~Guard() { log.push_back("frame gone"); }
      std::vector<std::string>& log;
    } guard{log};
    const auto fetched = by.Fetch({.url = url});
    const HttpReply reply = co_await fetched;
    log.push_back(std::to_string(reply.status));
  };
  const auto task = ask(server.url + "/missing", http);
  while (!task.IsCompleted()) {
    http.Work(0.005);
    world.Frame(0.005);
  }
  EXPECT_THAT(log, ElementsAre("404", "frame gone"));
  {
    CurlHttp brief(world);
    const auto lost = ask(server.url + "/slow", brief);
    // The task is still waiting: it has logged no status, and its frame is alive.
    EXPECT_EQ(log.size(), 2u);
  }
  // The frame was destroyed without resuming, so there is no second status.
  EXPECT_THAT(log, ElementsAre("404", "frame gone", "frame gone"));
}

}  // namespace
}  // namespace game
