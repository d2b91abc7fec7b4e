/*
 * Tests the pieces that the start-up is made of: settings, encrypted requests, version checks,
 * error reports, download queues, network notices, timers, game pace and the unpacking scene. Most
 * cases set up one such object by hand, feed it input or let frames pass, and read its fields, the
 * recorded HTTP requests or the texts on screen. FakeHttp stands in for the network. Some
 * settings, such as Config::keyUrlAES and AESHelper::iv, are shared by the whole program and
 * outlast the object that loaded them.
 */
#include "app/reports.h"
#include "app/startup/download_condition.h"
#include "app/startup/init_scene.h"
#include "app/startup/sync_handler.h"
#include "app/startup/update_version.h"
#include "core/aes_text.h"
#include "core/deadline.h"
#include "core/digest.h"
#include "core/url_util.h"
#include "engine/scene/template.h"
#include "features/global/public/loading_panel.h"
#include "framework/lasting_layout.h"
#include "framework/ui_context.h"
#include "panels/UILogPanel.h"
#include "shell/download_manager.h"
#include "shell/game_content.h"
#include "shell/game_state.h"
#include "shell/server_timer.h"
#include "shell/texts.h"
#include "support/fake_http.h"
#include "support/game_test.h"
#include "support/own_folders.h"

namespace game {
namespace {

using testing::ElementsAre;

class StartupPartsTest : public GameTest {
 protected:
  // LoadSettingDone may switch this on for the whole program; left on, it would reach into later
  // tests.
  ~StartupPartsTest() override { Config::keyUrlAES = false; }
  DownloadManager& startup = DownloadManager::Instance();
};

TEST_F(StartupPartsTest, SettingsHaveDefaultsAndTheirOwnIdeaOfTrue) {
  DownloadManager startup;
  // An empty settingID becomes 1 and the unreadable regionID 0. "True" with a capital counts for
  // keyUrlAES but not for directlyRecharge.
  startup.LoadSettingDone(
      "settingID=\nregionID = x\nkeyUrlAES = True\ndirectlyRecharge = True\nsigningKey = c");
  EXPECT_EQ(startup.setting.settingID, 1);
  EXPECT_EQ(startup.setting.regionID, 0);
  EXPECT_EQ(startup.AppId, "0");
  EXPECT_TRUE(Config::keyUrlAES);
  EXPECT_FALSE(startup.directlyRecharge);
  // The key "c" is appended to "ab", and of the 32 hex digits of the MD5 the middle 16 are kept,
  // in capitals.
  EXPECT_EQ(startup.Sign("ab"), "3CD24FB0D6963F7D");  // of MD5("abc")
}

TEST_F(StartupPartsTest, TheCentreServerIsAskedAndUnderstoodEncrypted) {
  FakeHttp http(World::Current());
  http.answer = [](const HttpRequest&) {
    // The key is the first 16 characters of the address's last part, after centre.py has become
    // door.py and with the placeholders still unfilled.
    return HttpReply{.body = AESHelper::EncodeAES("100;login;content;statistics", "door.py?b={0}&g=")};
  };
  startup.LoadSettingDone(
      "keyUrlAES=true\naesIV=0123456789abcdef\nbranchNumber=7\ncentre.py=door.py\n"
      "centerServerAddress=http://c/centre.py?b={0}&g={1}");
  startup.RequestCenterServer([&](const std::string& answer) { startup.SetServerInfos(answer); });
  Frames(2);
  // The query has moved into the body: names go as short MD5 digests, values encrypted under the
  // script's name.
  EXPECT_EQ(http.requests.at(0).url, "http://c/door.py");
  EXPECT_THAT(http.requests[0].body, testing::StartsWith(MUtils::Get16Md5Str("b") + "=" +
                                                         UrlEncode(AESHelper::EncodeAES("7", "door.py"))));
  EXPECT_EQ(startup.resouceServer, "content");
  EXPECT_EQ(startup.resoruceBanch, "WAN2.5.0_00000_00001");
}

TEST(EncryptedTexts, MatchTheStandardAndKeepWholeValues) {
  AESHelper::iv = "";
  EXPECT_EQ(AESHelper::EncodeAES(std::string(16, '\0'), ""), "ZulL1O+KLDuITPpZyjQrLg==");  // all zero
  // Valid Base64, but only three bytes, which is no whole AES block of 16.
  EXPECT_THROW(AESHelper::DecodeAES("YWJj", "key"), GameError);
  EXPECT_EQ(URLUtil::DecryptAnswer("<html>", "http://c/a.py?x", {}), "");
  // The token must keep its trailing equals signs, so a pair is split at its first one only. The
  // escaped ampersand is decoded after the split, or it would cut the value in two.
  std::string url = "http://c/login.py?token=ab==&pass=a%26b";
  const HttpFields form = URLUtil::EncryptQuery(url, {});
  EXPECT_EQ(AESHelper::DecodeAES(form.at(0).second, "login.py"), "ab==");
  EXPECT_EQ(AESHelper::DecodeAES(form.at(1).second, "login.py"), "a&b");
}

TEST(Versions, CompareAsTextsAndAChannelFileNamesTheDownload) {
  // Text order decides: at the fifth character '1' sorts before '9', so 1.0.10 counts as older.
  EXPECT_TRUE(IsOlderVersion("1.0.10", "1.0.9"));
  EXPECT_TRUE(IsOlderVersion("", "1"));
  EXPECT_FALSE(IsOlderVersion("1.2", "1.2"));
  EXPECT_FALSE(IsOlderVersion("1.2", ""));
  // The name is matched without regard to case, and the carriage return is cut off the address.
  EXPECT_EQ(ChannelAddress("a=1\nMy.Game=http://x/y\r\n", "my.game"), "http://x/y");
  EXPECT_EQ(ChannelAddress("a=1", "my.game"), "");
}

TEST_F(StartupPartsTest, AnExceptionIsReportedOnceAndAgainAtTheNextStart) {
  FakeHttp http(World::Current());
  startup.statisticianServer = "http://s";
  Reports reports;
  for (const char* text : {"a & b", "a & b", " "}) reports.ReportException(text);
  // The repeated text and the blank one send nothing.
  ASSERT_EQ(http.requests.size(), 1u);
  EXPECT_THAT(http.requests[0].url,
              testing::HasSubstr("exceptionInfo=a%2520%2526%2520b&exceptionLv=Exception"));
  reports.ReportException("last");
  Reports next_run;
  next_run.SendLastException();
  next_run.SendLastException();
  // One for "a & b", one for "last" and one for its repetition by the next run; the second
  // SendLastException finds nothing left to send.
  ASSERT_EQ(http.requests.size(), 3u);
  EXPECT_THAT(http.requests[2].url, testing::ContainsRegex("last.*exceptionLv=Error"));
}

TEST_F(StartupPartsTest, QueuedDownloadsMoveOneAtATimeAndUrgentOnesFirst) {
  DownloadCondition queue;
  // The second "a" and the empty name are dropped.
  for (const char* name : {"a", "b", "a", ""}) queue.AddDownloadFile(name);
  queue.highPriorityDownload.push_back("urgent");
  const auto run = [&] {
    for (int i = 0; i < 25; ++i, Frames(1)) queue.Update();
  };
  run();
  EXPECT_THAT(queue.needDownloadRes, ElementsAre("urgent"));
  queue.RemoveNeedDownloadRes("urgent");
  run();
  // By now "a" has moved over alone; VipAsset takes "b" out of the waiting list and puts it in
  // front.
  queue.VipAsset("b");
  EXPECT_THAT(queue.needDownloadRes, ElementsAre("b", "a"));
  EXPECT_TRUE(queue.allNeedDown.empty());
}

TEST_F(StartupPartsTest, ABatchShowsItsProgressUntilEveryFileHasEnded) {
  DownloadCondition queue;
  bool called = false;
  queue.downloadCallback = [&] { called = true; };
  queue.showProgress = true;
  queue.totalCount = 2;
  queue.totalBytes = 3 << 20;
  queue.downloadedBytes = 1 << 19;
  queue.Update();
  Settle();
  EXPECT_THAT(Texts("UILogPanel"), testing::Contains(testing::HasSubstr("0.50Mb/3.00Mb")));
  EXPECT_FALSE(called);
  // A failed file counts as ended too: one loaded and one failed make up the total of 2.
  queue.downloadedCount = queue.exceptionCount = 1;
  queue.Update();
  queue.Update();
  EXPECT_FALSE(IsOpen(panels::UILogPanel));
  EXPECT_TRUE(called);
}

TEST_F(StartupPartsTest, WhatASceneWaitsForIsToldUntilItHasCome) {
  struct : ScenePort {
    bool IsLoading() override { return true; }
  } scene;
  RemoteSyncHandler sync;
  sync.OnNetworkError(NetErrorType::DownBundleInfo, "chat", "lost", nullptr);  // in the background
  global::UILoadingPanel::Show(true);
  // The notice appears somewhere between 4 and 6 seconds of standstill and goes once the count is
  // back at 0.
  const auto stalls = [&](double still) {
    sync.OnWaiting(still);
    Frames(1);
    return testing::Value(Texts("LoadingScreen"), testing::Contains(TextOf("DownloadStalls")));
  };
  EXPECT_FALSE(stalls(4));
  EXPECT_TRUE(stalls(6));
  EXPECT_FALSE(stalls(0));
  EXPECT_TRUE(stalls(6));

  // The failed "chat" was only wanted in the background, so it has opened no dialog; the files
  // needed for use below do.
  EXPECT_FALSE(IsOpen(panels::UILogPanel));
  for (const char* file : {"road", "towers"})
    sync.OnNetworkError(NetErrorType::DownBundleForUse, file, "lost", nullptr);
  Frames(5);
  EXPECT_THAT(Texts("UILogPanel"), testing::Contains(TextOf("InternetDisable")));
  sync.OnWaitOver();
  Frames(5);
  EXPECT_FALSE(IsOpen(panels::UILogPanel));
  EXPECT_THAT(Texts("LoadingScreen"), testing::Not(testing::Contains(TextOf("DownloadStalls"))));
  global::UILoadingPanel::Hide();
}

TEST_F(StartupPartsTest, TheNoticeOfAnUpdateEndsWithIt) {
  DownloadManager updating;
  // In this state the same kind of error that stayed silent for "chat" does open the notice.
  updating.state = DownloadManager::STATE_CHECKDOWNLOAD;
  RemoteSyncHandler sync;
  sync.OnNetworkError(NetErrorType::DownBundleInfo, "road", "lost", nullptr);
  Frames(5);
  EXPECT_TRUE(IsOpen(panels::UILogPanel));
  sync.OnForceDownloadCompleted();
  Frames(5);
  EXPECT_FALSE(IsOpen(panels::UILogPanel));
}

TEST_F(StartupPartsTest, AScreenWithoutItsPackageStaysClosed) {
  struct : AssetProvider {
    KXTask<Ref<Asset>> Load(const std::string&, const ClassInfo&, LoadPriority) override {
      return Ref<Asset>();
    }
  } nothing_arrives;
  UIPanelManagerLocal::Instance().OpenPanel("City/MailPanel");
  Frames(3);
  EXPECT_FALSE(IsOpen("City/MailPanel"));
}

TEST_F(StartupPartsTest, ATimerThatFiresMayRegisterItsKeyAgain) {
  int fired = 0;
  // The callback calls arm through a reference, so arm must live until the last tick. The key is
  // registered again while its own timer is firing.
  std::function<void()> arm = [&] {
    const auto tick = [&](double left, const std::string&) {
      if (left == 0 && ++fired < 3) arm();
    };
    ServerTimer::AddExecuteTimeList("key", tick, ServerNow() + 410, 0, true);
  };
  arm();
  Pass(5);
  EXPECT_EQ(fired, 3);
  arm();
  ServerTimer::RemoveExecuteTimeKey("key");
  Pass(1);
  EXPECT_EQ(fired, 3);

  LocalTimer timer(0.3f);
  timer.EventHandle.Add([&] { ++fired; });
  // One second holds three whole intervals of 0.3, and StayUpdate fires for each of them, from 3
  // to 6. Update fires just once.
  Frames(1, 1);
  timer.StayUpdate();
  EXPECT_EQ(fired, 6);
  timer.Update();
  EXPECT_EQ(fired, 7);
}

TEST_F(StartupPartsTest, ThePaceReturnsAfterAPause) {
  const auto scale = [this] {
    Frames(1);
    return World::Current().Clock().scale;
  };
  Main::SetGameSpeed(2);
  Main::SetGameSlow(true, 0.25f);
  EXPECT_EQ(scale(), 0.5f);
  Main::Pause();
  // The end of the slow motion is taken in even during the pause, while the new speed is refused
  // with an error. So Resume gives 2, neither 0.5 nor the product 2 * 0.25 from before.
  Main::SetGameSlow(false, 1);
  Main::SetGameSpeed(0.5f);
  EXPECT_THAT(TakeErrors(), ElementsAre("SetGameSpeed = 0.5"));
  EXPECT_EQ(scale(), 0);
  Main::Resume();
  EXPECT_EQ(scale(), 2);
}

TEST_F(StartupPartsTest, TheAlternativeSceneGoesOnWithATapOnceAllIsUnpacked) {
  const OwnFolders folders;
  folders.packaged.Write("zipNames.txt", "a.tar");
  // Two zero blocks of 512 bytes are the end mark of a tar archive.
  folders.packaged.Write("a.tar", std::string(1024, '\0'));  // without entries
  std::string next;
  // Catches the name of the next scene instead of loading it, so the test can see that nothing
  // happens before the tap.
  AddToGlobalRoot(*Content().Keep<Template>({"InitScene"})[0]).GetComponent<InitScripts>()->loadScene =
      [&](const std::string& scene) { next = scene; };
  while (!FileExists(folders.persistent.Path("UnZipAllFlag____Over")) && TakeErrors().empty()) Frames(1, 0);
  Pass(2);
  EXPECT_THAT(Texts("InitScene"), ElementsAre("1/1"));
  Pass(3);
  EXPECT_THAT(Texts("InitScene"), ElementsAre(testing::HasSubstr("CLICK TO CONTINUE")));
  EXPECT_EQ(next, "");
  Tap("InitScene/wall");
  EXPECT_EQ(next, "Game");
}

}  // namespace
}  // namespace game
