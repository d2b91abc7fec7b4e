/*
 * Drives the download queue frame by frame against a simulated server and looks at three things:
 * the order in which callers are told, the requests the server saw, and the files on disk. The
 * fixture's Add queues a file announced with 10000 bytes, and Frames moves world, server and
 * loader on together. What a test sets on the server, such as a fault or the bytes per frame,
 * stays until it is changed.
 */
#include "resources/web_loader.h"

#include <gmock/gmock.h>

#include "engine/files.h"
#include "resource_server.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using DownloadFault = ResourceServer::Fault;
using Names = std::vector<std::string>;

// One first round and three more after being queued again, of three tries each: 4 * 3 = 12.
constexpr size_t kAttempts = 12;  // three in a row, and a file is queued again three times

class WebLoaderTest : public testing::Test {
 protected:
  WebLoaderTest() {
    for (const char* name : {"a", "b", "c", "d"}) server.files[name] = std::string(10000, *name);
    loader.OnNetworkError = [this](NetErrorType, const std::string&, const std::string& info) {
      reports.push_back(info);
    };
  }
  void Add(const std::string& name, bool prioritize = false) {
    loader.AddWebResourceLoader(
        {name, 10000, "http://server/" + name, "", folder.Path("files/" + name)},
        [this](const std::string& file, const std::string& error) {
          done.push_back(error.empty() ? file : file + ": " + error);
          // Runs once, inside the loader's callback, and is cleared before the call. A test can
          // use it to add a file while another one is being reported.
          if (also) std::exchange(also, nullptr)();
        },
        prioritize);
  }
  void Frames(int count, double seconds = 0.1, bool can_start_new = true) {
    for (int i = 0; i < count; ++i) {
      world.Frame(seconds);
      // The server works before the loader, so a request begun in one frame gets its first bytes
      // in the next.
      server.Work();
      loader.Update(can_start_new);
    }
  }
  Names Asked() {
    Names names;
    // The address prefix that Add writes has 14 characters, so only the name is left. Taking the
    // list also empties it.
    for (const std::string& url : std::exchange(server.asked, {})) names.push_back(url.substr(14));
    return names;
  }

  World world;
  ResourceServer server{world};
  TempFolder folder;
  WebResLoader loader{folder.Path("partial")};
  Names done;
  Names reports;
  std::function<void()> also;
};

TEST_F(WebLoaderTest, FilesComeOneByOneTheUrgentOnesFirst) {
  int64_t progress = 0;
  loader.UpdateDownLoadProgress = [&](int64_t bytes) { progress = bytes; };
  server.bytes_per_frame = 6000;
  for (const char* name : {"a", "b", "c", "b"}) Add(name);
  Frames(2);
  EXPECT_THAT(Asked(), ElementsAre("a"));
  // The first frame sends the request and the second brings 6000 bytes. A file that has not begun
  // reports -1.
  EXPECT_EQ(loader.GetDownloadBytes("a"), 6000);
  EXPECT_EQ(loader.GetDownloadBytes("b"), -1);
  EXPECT_EQ(progress, 6000);
  Add("c", true);
  also = [&] { Add("d", true); };
  Frames(20);
  // The urgent c overtakes a, which had already begun. Its callback adds d, which still comes
  // before the waiting b. Both callers of b and of c are told.
  EXPECT_THAT(done, ElementsAre("c", "c", "a", "d", "b", "b")) << "whoever asked is told";
  EXPECT_EQ(folder.Read("files/b"), server.files["b"]);
  // Four files of 10000 bytes; those asked for twice count once.
  EXPECT_EQ(progress, 40000);
  EXPECT_TRUE(std::filesystem::is_empty(folder.Path("partial")));
}

TEST_F(WebLoaderTest, WhilePausedOnlyUrgentFilesGoOn) {
  server.fault = [](const std::string&) { return DownloadFault::Drop; };
  Add("a");
  Add("b", true);
  // With the last argument false, a is not requested at all, while b uses up its twelve attempts.
  Frames(40, 0.1, false);
  EXPECT_THAT(Asked(), testing::AllOf(SizeIs(kAttempts), Each("b"))) << "also after they were queued again";
  EXPECT_THAT(done, ElementsAre("b: connection reset"));
  server.fault = [](const std::string&) { return DownloadFault::None; };
  Frames(3);
  EXPECT_EQ(done.back(), "a");
}

TEST_F(WebLoaderTest, EveryFailureIsTriedAgainUntilItIsGivenUp) {
  for (const auto& [fault, error] : {std::pair(DownloadFault::Missing, "Not Found"),
                                     {DownloadFault::Truncated, "Size Not Fit!"},
                                     {DownloadFault::NoFile, "File Not Written!"},
                                     {DownloadFault::Stall, "Logic TimeOut!"}}) {
    // The fault is copied because the server keeps the function beyond this round of the loop.
    server.fault = [fault = fault](const std::string&) { return fault; };
    done.clear();
    Add("a");
    // 200 seconds of game time, enough for twelve tries even where each ends only by a timeout.
    Frames(400, 0.5);
    EXPECT_THAT(done, ElementsAre(Join("a: ", error)));
    EXPECT_THAT(Asked(), SizeIs(kAttempts));
    EXPECT_FALSE(FileExists(folder.Path("files/a")));
    // A file that was given up is forgotten, so the next round can add it anew.
    EXPECT_FALSE(loader.Has("a"));
  }
  EXPECT_THAT(reports, testing::Contains(HasSubstr("ReTryItem name = a  ReTryCount = 3 DownSpeed = ")));

  int attempts = 0;
  server.fault = [&](const std::string&) {
    // Seven tries fail and the eighth, the second one of the third round, succeeds. The caller
    // hears of no error.
    return ++attempts < 8 ? DownloadFault::Drop : DownloadFault::None;
  };
  done.clear();
  Add("a");
  Frames(40);
  EXPECT_THAT(done, ElementsAre("a"));
}

TEST_F(WebLoaderTest, NothingIsFetchedThatTheDeviceCannotKeep) {
  // One byte less than the announced size. The space is checked before any request, so the server
  // is asked for nothing.
  server.device.space = 9999;
  Add("a");
  Frames(40);
  EXPECT_THAT(done, ElementsAre("a: No Room!"));
  EXPECT_THAT(Asked(), IsEmpty());
}

TEST_F(WebLoaderTest, AFileLargerThanAnnouncedIsNotFetchedToItsEnd) {
  server.files["a"] = std::string(1000000, 'a');
  server.bytes_per_frame = 4000;
  Add("a");
  // 80 frames bring at most 320000 of the million bytes. All twelve tries fit in only because each
  // is cut off soon after it passes 10000.
  Frames(80);
  EXPECT_THAT(done, ElementsAre("a: Size Not Fit!"));
}

TEST_F(WebLoaderTest, StoppingDropsWhatWaits) {
  server.bytes_per_frame = 100;
  for (const char* name : {"a", "b", "c", "d"}) Add(name);
  Frames(2);
  Add("c", true);
  loader.Stop();
  server.bytes_per_frame = 10000;
  Frames(10);
  // Stopping drops b and d, which only waited. The begun a and the urgent c still end, c for both
  // of its callers.
  EXPECT_THAT(done, ElementsAre("c", "c", "a"));
  Add("b");
  loader.Abort();
  // Abort reports the error before it returns; no frame is needed.
  EXPECT_EQ(done.back(), "b: the download was ended");
}

}  // namespace
}  // namespace game
