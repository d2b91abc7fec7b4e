/*
 * Plays the hall against the game: HallServer is a real websocket server on this machine, while
 * the HTTP answers are scripted through the test fixture. The words given to StartHall carry the
 * player's id and token, and a port among them makes the SDK open its socket. The server moves
 * only when Update is called, so the socket test serves it and runs the game's frames by turns.
 * The last test needs neither and checks the dates of a membership.
 */
#include <libwebsockets.h>

#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/login.h"
#include "platform/hall/qq_game_hall_sdk.h"
#include "protocol/newguide.h"
#include "scripted_phone.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The hall's side of the socket.
class HallServer {
 public:
  // Port 0 lets the system pick a free port, which Port reads back afterwards. The context keeps
  // this pointer for On, so the object must stay where it was built.
  HallServer() {
    lws_set_log_level(0, nullptr);
    lws_context_creation_info settings = {};
    settings.port = 0;
    settings.iface = "127.0.0.1";
    settings.protocols = kProtocols;
    settings.user = this;
    context_ = lws_create_context(&settings);
  }
  ~HallServer() { lws_context_destroy(context_); }

  int Port() const { return lws_get_vhost_listen_port(lws_get_vhost_by_name(context_, "default")); }
  // A negative timeout serves what is pending and returns without waiting, so the game's frames in
  // the same loop aren't held up.
  void Update() { lws_service(context_, -1); }

  std::vector<std::string> guests, heard;

 private:
  // The library wants a plain function, so the object comes from the user pointer that the
  // constructor put into the context.
  static int On(lws* wsi, lws_callback_reasons reason, void*, void* data, size_t size) {
    auto* self = static_cast<HallServer*>(lws_context_user(lws_get_context(wsi)));
    if (reason == LWS_CALLBACK_ESTABLISHED) {
      char path[200] = {};
      lws_hdr_copy(wsi, path, sizeof(path), WSI_TOKEN_GET_URI);
      self->guests.emplace_back(path);
    }
    // The data comes with its length and needn't end in a zero, so the size has to go along.
    if (reason == LWS_CALLBACK_RECEIVE) self->heard.emplace_back(static_cast<char*>(data), size);
    return 0;
  }
  // The library finds the end of this list by the entry without a name.
  static constexpr lws_protocols kProtocols[] = {{"text", On, 0, 1 << 12, 0, nullptr, 0},
                                                 {nullptr, nullptr, 0, 0, 0, nullptr, 0}};
  lws_context* context_;
};

struct HallTest : PhoneTest {
  QQGameHallSDK& StartHall(std::vector<std::string> words) {
    Begin(PlatformManager::PLATFORM_QQGAME_SDK);
    QQGameHallSDK::Instance()->Init(words);
    return *QQGameHallSDK::Instance();
  }
};

TEST_F(HallTest, PaysThroughTheSocketOfTheHall) {
  HallServer hall;
  // The token holds "id=" and "port" itself. It must arrive whole, which shows that a word is
  // known by its beginning and cut at its first "=" only.
  StartHall({Join("port=", hall.Port()), "id=ABC", "token=s3cr3t-id=7-port", "pfkey=s3cr3t"});
  // Serves both ends until the condition holds. The limit of 2000 turns makes a lost message fail
  // the check that follows instead of hanging the test.
  const auto until = [&](const auto& done) {
    for (int i = 0; i < 2000 && !done(); ++i) {
      hall.Update();
      Frame();
    }
  };
  until([&] { return !hall.guests.empty(); });
  EXPECT_THAT(hall.guests, ElementsAre("/websocket/ABC"));

  Purchases::SDKRecharge(gems);
  EXPECT_FALSE(blocked);
  // The name of the goods is escaped twice: the space becomes %20, and its percent sign then
  // becomes %25, which gives %2520.
  EXPECT_THAT(Asked(),
              ElementsAre("http://c/qqGameBuyGoods.py?passportId=a1&sdkToken=s3cr3t-id%3D7-port"
                          "&sdkAppId=7309441529&serverId=7&pf=qqgame&pfKey=s3cr3t&productId=9&amount=60"
                          "&productName=Six%2520gems&productDesc=Six%2520gems"
                          "&goodsurl=%2FLurch%2FMicroClient%2Fgoodsurl%2Ficon_recharge06.png&gameCode=6"
                          "&safeMd5=E5BC5228D70DCF6E"));
  Purchases::SDKRecharge(gems);
  // Only the first two "&" part the fields. The token of the goods may hold more of them, so
  // "U1&U2" must reach the hall in one piece.
  Reply("20200&123&U1&U2");  // accepted, the order, and the token of the goods
  until([&] { return !hall.heard.empty(); });
  EXPECT_THAT(hall.heard,
              ElementsAre(Join(
                  "{ \"cmd\":\"pay\", \"param\":\"",
                  UrlEncode(R"({"action":"buy","appid":"7309441529","sandbox":0,"goodstokenurl":"U1&U2",)"
                            R"("openid":"ABC","openkey":"s3cr3t-id=7-port"})"),
                  "\"}")));
  Purchases::OnBuySuccess();
  EXPECT_THAT(Polled(), ElementsAre(123));

  // Once the platform has ended, even an accepted order can't be handed to the hall, and the
  // player is told so.
  PlatformManager::Exit();
  Purchases::SDKRecharge(gems);
  messages.Take();
  Reply("20200&124&U");
  EXPECT_THAT(messages.Take(), ElementsAre("notice not here"));
}

TEST_F(HallTest, LogsInWhomTheHallNames) {
  StartHall({"id=ABC", "token=s3cr3t"});  // no port: no socket
  GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
  login.SetLoginState(LoginState::LS_LOGIN_START);
  EXPECT_THAT(Asked(),
              ElementsAre("http://c/loginQQGame.py?sdkUin=ABC&sdkToken=s3cr3t&sdkAppId=7309441529&pf=qqgame"
                          "&gameCode=6&safeMd5=F3E8977C1CE73FC6&serverShowEnum=2"));
}

TEST_F(HallTest, ALostLoginWaitsForThePlayer) {
  StartHall({"id=ABC", "token=s3cr3t"});
  GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
  http.answer = [](const HttpRequest&) -> HttpReply { return {.error = HttpError::Transport}; };
  login.SetLoginState(LoginState::LS_LOGIN_START);
  // Twenty frames give an unwanted retry the time to show up as a second request.
  Frames(20);
  EXPECT_EQ(Asked().size(), 1u);
  // It has to stop here on failure, as the next line uses the last notice.
  ASSERT_THAT(messages.Take(), ElementsAre("notice no login"));
  messages.notices.back().ok();
  Frames(20);
  EXPECT_EQ(Asked().size(), 1u);
}

// It comes after the role.
TEST_F(HallTest, TellsTheGameServerOfThePlayerOnceHisFunctionsAreKnown) {
  StartHall({"id=ABC", "token=s3cr3t"});
  Receive<GC_Load_OpenFunction_Msg>([](auto& msg) {
    Add(msg.openFunctionList).openFunctionId = static_cast<int32_t>(EmFunctionID::QQBlueDiamondGiftbag);
  });
  EXPECT_THAT(sink.Take(), Contains("CG_Send_Token"));
}

TEST_F(HallTest, RenewsWithTheHallsProgramOnly) {
  QQGameHallSDK& hall = StartHall({"id=ABC", "token=s3cr3t"});
  // An answer without a number counts as -1. The last one isn't refused, but no hall is connected
  // that could take the token.
  const std::pair<const char*, const char*> cases[] = {
      {"20310&x", "notice refused 20310"}, {"", "notice refused -1"}, {"20300&s3cr3t", "notice not here"}};
  for (const auto& [answer, notice] : cases) {
    hall.PayBlueVipRenewal();
    // Drops what the call itself has said, so that only the notice about the answer is compared.
    messages.Take();
    Reply(answer);
    EXPECT_THAT(messages.Take(), ElementsAre(notice));
  }
}

TEST(BlueDiamond, EndsOnTheServersClock) {
  const int64_t now = MUtils::UnixSeconds();
  // Builds an answer whose server clock runs ahead of the local one by the given seconds. The
  // result is dereferenced unchecked, which is right only because this text can be read.
  const auto info = [&](int64_t end, int64_t ahead) {
    return *BlueDiamondInfo::Read(Join(R"({"serverTime": )", now + ahead,
                                       R"(, "blueVipLevel": 3, "isBlueVip": 1,)", R"("vipValidTime": )", end,
                                       "}"));
  };
  EXPECT_TRUE(info(now + 1800, 0).IsBlueVip());
  // By the local clock half an hour is left, but on the server, an hour ahead, the membership
  // ended 1800 seconds ago. It can still be renewed then, though no longer when the server is four
  // days ahead.
  EXPECT_FALSE(info(now + 1800, 3600).IsBlueVip());
  EXPECT_TRUE(info(now + 1800, 3600).isCanRenewal());
  EXPECT_FALSE(info(now + 1800, 4 * 86400).isCanRenewal());
  EXPECT_FALSE(BlueDiamondInfo::Read("<html>"));
}

}  // namespace
}  // namespace game
