/*
 * Runs the game's real session, messages and data centers against a local server process over
 * HTTP. A Client signs in for a code, trades it for a session id and packing flags, and then plays
 * frames in which requests go out and answers come in. Time is a number that the client advances
 * itself, so timeouts and retries do not depend on how fast the machine is. The tests cover
 * logging in, changing players, the reach of the protocol, a server that misbehaves and the
 * download of content.
 */
#include <gmock/gmock.h>

#include <set>

#include <map>

#include "core/calendar.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/beasts/god_beast_data_center.h"
#include "data/charge/charge_data_center.h"
#include "data/companions/harem_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_queries.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/resonance/resonance_crystal.h"
#include "data/role/role_data_center.h"
#include "data/role/role_looks.h"
#include "data/skins/skin_data_center.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data/system/system_data_center.h"
#include "data/talents/equip_gifts_data_center.h"
#include "engine/scene/world.h"
#include "enums/functions.h"
#include "net/net_service.h"
#include "protocol/answers.h"
#include "protocol/message_ids.h"
#include "protocol/newguide.h"
#include "protocol/role.h"
#include "shell/game_state.h"
#include "support/folders.h"
#include "support/lit_dots.h"
#include "support/local_server.h"
#include "support/log.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

// Counts how often the session let the player into the game, so that a second login can be told
// from the first.
struct Entrance : ScenePort {
  void EnterGame() override { ++entered; }
  int entered = 0;
};

class Ui : public SessionUi {
 public:
  // Once asked, the panel counts as open for good, since nothing here closes it.
  void OpenReconnectPanel(std::string_view) override { asked = true; }
  bool ReconnectPanelIsOpen() override { return asked; }
  bool asked = false;
};

// The game's own session and messages, against the local server.
struct Client : Stores {
  // The tables start out empty; a test that needs real ones has to load them after this
  // constructor.
  explicit Client(std::vector<std::string> options = {}) : server(std::move(options)) { LoadTables({}); }

  std::string Get(const std::string& path) {
    std::string text;
    // The callback writes to a local variable, so the reply must be delivered by Arrive before
    // this returns. A reply that is not Ok becomes an empty text.
    http.Send({.url = url + path}, [&](const HttpReply& reply) { text = reply.Ok() ? reply.body : ""; });
    Arrive();
    return text;
  }
  std::string CheckLogin() {
    // The code follows the seven characters of "0&1001&" and is 32 characters long.
    const std::string code = Get("/test/sign_in").substr(7, 32);  // 0&1001&code&roles
    return Get("/checkLogin?uid=1001&usercode=" + code);          // 0&&&0&id&compress&scramble
  }
  void LogIn() {
    const std::string reply = CheckLogin();
    // The id follows the six characters of "0&&&0&", and stoi stops at the next ampersand. The two
    // flags are read from the end, because the length of the id varies: the last character is for
    // scrambling and the third from last for compression.
    net.uniqueId = std::stoi(reply.substr(6));
    net.NET_MESSAGE_COMPRESS = reply[reply.size() - 3] == '1';
    net.NET_MESSAGE_ENCODE = reply.back() == '1';
    net.SetUrl(url + "/hr?uid=1001");
    // Sent only after the flags and the address are set, since they decide how and where packets
    // go. The frames that follow let the login run to its end.
    SystemCGMessage::CG_Key(true);
    Play(5);
  }
  void Play(int frames) {
    for (; frames > 0; --frames) {
      // Half a second a frame, so Play(100) is 50 seconds for the session. Requests are sent by
      // Update before Arrive collects the replies.
      now += 0.5;
      net.Update();
      Arrive();
    }
  }
  // However long the server takes, no time passes for the session.
  void Arrive() {
    http.Flush(10);
    world.Frame(0);
  }

  // Members are initialised in this order: the address is taken from the running server, and the
  // session comes last because its clock reads the member now.
  LocalServer server;
  std::string url = server.url;
  double now = 1;
  Ui session_ui;
  Entrance entrance;
  CurlHttp http{world};
  NetService net{{{}, [this] { return now; }, [] { return true; }}, receivers};
};

TEST(LocalServer, APlayerLogsInHoweverPacketsArePacked) {
  const std::vector<std::string> packings[] = {
      {}, {"--no-compression"}, {"--no-scrambling"}, {"--no-compression", "--no-scrambling"}};
  for (const auto& options : packings) {
    // Both sides are compared in whole seconds, with one second to spare at either end.
    const int64_t began = MUtils::UnixSeconds();
    Client client(options);
    client.LogIn();
    EXPECT_EQ(client.entrance.entered, 1);
    EXPECT_EQ(RoleDataCenter::Info().name, "Wick");
    EXPECT_GE(SystemDataCenter::Now() / 1000, began - 1);  // which is rounded
    EXPECT_LE(SystemDataCenter::Now() / 1000, MUtils::UnixSeconds() + 1);

    // Mixes a character outside ASCII, quotation marks and 3000 repeated letters, so that
    // encoding, quoting and a long packet are tried under each packing.
    const std::string poem = "\u706f \"Tallow\" " + std::string(3000, 'x');
    RoleCGMessage::CG_Rename(poem);
    client.Play(2);
    EXPECT_EQ(RoleDataCenter::Info().name, poem);
    // The new name must have reached the server's own record, not just the client's copy.
    EXPECT_THAT(client.server.Player(), testing::HasSubstr("Tallow"));
  }
}

// How many entries each of the player's lists has.
std::map<std::string, size_t> Holdings() {
  // Reads the sizes as they are at the moment of the call; the names tell which list failed.
  return {{"owned hero ids", RoleDataCenter::GetOwendHeroIds().size()},
          {"heads", RoleLooks::Get().playerHeadDic.size()},
          {"heroes", HeroQueries::GetAllHero().size()},
          {"hero fragments", HeroFragments::GetHeroDebrisData().size()},
          {"hero materials", HeroMaterialControl::HeroMaterialList().size()},
          {"team", CommonFormation::GetFormation(CommonFormation::BattleFormationTag).size()},
          {"crystal", ResonanceCrystalDataCenter::State().BaselineHeroList.size()},
          {"skins", SkinDataCenter::GetAllSkin().size()},
          {"skin fragments", SkinDataCenter::GetAllSkinFragment().size()},
          {"items", BagDataCenter::GetItemsInBag().size()},
          {"bag equipment", BagDataCenter::GetEquipsInBag().size()},
          {"equipment fragments", BagDataCenter::GetFragmentInBag().size()},
          {"strengthen equipment", EquipmentDataCenter::GetDataList().size()},
          {"artifacts", ArtifactDataCenter::GetServerArtifactList(false).size()},
          {"artifact fragments", ArtifactDataCenter::GetArtifactDebrisData().size()},
          {"ornaments", OrnamentDataCenter::GetOrnamentsInBag().size()},
          {"ornament chips", OrnamentDataCenter::State().ornamentsChipLst.size()},
          {"soul gear", YuHunDataCenter::GetNormalYuhunDatas().size()},
          {"experience stones", YuHunDataCenter::GetAllExpYuhun().size()},
          {"statues", PantheonDataCenter::PantheonStatueList().size()},
          {"statue parts", PantheonDataCenter::GetPackPartsDatas().size()},
          {"talents", EquipGiftsDataCenter::ShownTalents().size()},
          {"beast souls", GodBeastDataCenter::Souls().size()},
          {"companions", HaremDataCenter::GetHaremHeroList().size()},
          {"month cards", ChargeDataCenter::State().monthCardList.size()}};
}

TEST(LocalServer, TheVeteranHasSomethingInEveryListAndLeavesNothingToTheNewcomer) {
  const auto tables = CompileTables(SourceFolder() + "/content/tables");
  const auto seen = [] {
    auto dots = LitDots();  // those of a day go out by themselves, and somebody may have given a packet
    std::erase_if(dots,
                  [](std::string_view dot) { return dot.ends_with("EveryDay") || dot == "RedPackets"; });
    return std::tuple(RoleDataCenter::Info().name, RoleDataCenter::IsFunctionOpened(EmFunctionID::YuHun),
                      Holdings(), dots);
  };
  // Runs at once, and its client is gone before the veteran's is made. What it returns is how a
  // newcomer looks with nothing before him.
  const auto on_a_new_device = [&] {
    Client client({"--player", "newcomer"});
    // Follows the constructor, which would otherwise replace these tables with empty ones.
    LoadOnly(tables);
    client.LogIn();
    return seen();
  }();

  Client client({"--player", "veteran"});
  LoadOnly(tables);
  // Listens from after the tables are loaded, so that it hears only the login: no thing the
  // veteran owns may be missing from the tables.
  LoggedLines log;
  client.LogIn();
  EXPECT_THAT(log.Take(), testing::Each(testing::Not(testing::HasSubstr("isn't found"))));
  for (const auto& [list, size] : Holdings()) EXPECT_GT(size, 0u) << list;
  EXPECT_THAT(LitDots(),
              testing::IsSupersetOf({"OrnementCanComposite", "UIBagPanelTab0", "PantheonRedPoint"}));

  // The session and the stores are emptied separately, and both have to be before another player
  // logs in.
  client.net.ClearAllData();
  client.LogOut();
  for (const auto& [list, size] : Holdings()) EXPECT_EQ(size, 0u) << list;

  // A second server for the other player; the client reaches it because LogIn builds its addresses
  // from url.
  const LocalServer other({"--player", "newcomer"});
  client.url = other.url;
  client.LogIn();
  // Equal names, functions, list sizes and dots mean that nothing seen here is left of the
  // veteran.
  EXPECT_EQ(seen(), on_a_new_device);
}

TEST(LocalServer, LoginCentreAndCentreServerTellTheWay) {
  Client client;
  // The port is taken from the server's address, and the server list below must name the same one.
  const std::string port = client.server.url.substr(client.server.url.rfind(':') + 1);
  EXPECT_THAT(client.Get("/center?branch=quay"),
              testing::MatchesRegex("100;http://.*/;http://.*/content;.*;quay;+http://.*/support/"));
  EXPECT_THAT(client.Get("/clientGameServerData.py"),
              testing::EndsWith(";3,Lamplight Quay,127.0.0.1," + port + ",1,0"));
  // Registering comes first, so that the login after it fails for its password and not for an
  // unknown name.
  EXPECT_THAT(client.Get("//registered.py?userName=a&passWord=b"),
              testing::MatchesRegex("0&1001&[0-9a-f]+&0"));
  EXPECT_EQ(client.Get("//login.py?userName=a&passWord=c"), "11");
  // A code that no sign-in gave out is turned away.
  EXPECT_EQ(client.Get("/checkLogin?uid=1001&usercode=guess"), "20001");
}

TEST(LocalServer, EveryRequestOfTheGameIsAnswered) {
  Client client;
  client.LogIn();
  std::vector<std::string> failures;
  // Exceptions logged while answers are read are collected here, so that the loop goes on and
  // reports them together.
  SetLogListener([&](LogKind kind, std::string_view text) {
    if (kind == LogKind::Exception) failures.emplace_back(text);
  });
  int sent = 0;
  std::set<std::string> unanswered;
  // Tries the numbers up to the largest int16_t, 32767, and skips those that are no message or not
  // a request of the game.
  for (int id = 10000; id < 1 << 15; ++id) {
    const Ptr<const RecordType> request = FindMessage(static_cast<int16_t>(id));
    if (!request || !std::string_view(request->name).starts_with("CG_")) continue;
    // The smallest body that the request's type allows.
    const Bytes empty(request->least_size);
    unanswered.emplace(request->name);
    // The request is captured by value because the answer may come in a later frame, when the
    // loop's variable is gone. A refusal is an answer too; what counts is that each request ends.
    client.net.SendPackage(request->id, empty, true, [&, request](RequestEnd end) {
      const bool ended = end == RequestEnd::Done || end == RequestEnd::Refused;
      EXPECT_TRUE(ended) << request->name;
      unanswered.erase(std::string(request->name));
    });
    ++sent;
    client.Play(1);
  }
  client.Play(10);  // some have waited for the others
  // The listener refers to a local variable, so it is removed before the test ends.
  SetLogListener({});
  // Guards against a loop that found hardly any requests and so proved nothing.
  EXPECT_GT(sent, 600);
  EXPECT_THAT(unanswered, testing::IsEmpty());
  EXPECT_THAT(failures, testing::IsEmpty()) << "answers that the game cannot read";
  EXPECT_THAT(client.server.Log(), testing::Not(testing::HasSubstr("does not fit")));
}

constexpr int32_t kSignedInElsewhere = -1087;

TEST(LocalServer, WhoSignsInElsewhereEndsTheLoginBeforeAndThatHearsWhy) {
  Client client;
  client.LogIn();
  // Signs in again for the same account without touching the session that is already running.
  client.CheckLogin();
  // Starts as Done, so that an answer that never comes fails the check as well.
  RequestEnd refusal{RequestEnd::Done};
  RoleCGMessage::CG_Update_Role(true, [&](const RequestEnd& end) { refusal = end; });
  client.Play(2);
  EXPECT_EQ(refusal, RequestEnd::Refused);
  EXPECT_EQ(refusal.feedback, kSignedInElsewhere);

  // After the old session is cleared, the same client can log in again and enters a second time.
  client.net.ClearAllData();
  client.LogIn();
  EXPECT_EQ(client.entrance.entered, 2);
}

TEST(LocalServer, MisbehavesWhenToldTo) {
  // The seed fixes the server's random choices, so that a run can be repeated.
  Client client({"--seed", "3"});
  client.LogIn();
  client.Get("/misbehave?lose=20&repeat=20&cut=20");
  int answered = 0;
  // Only requests that end as Done are counted, so one that got lost, or whose answer was counted
  // twice, would show in the total.
  for (int i = 0; i < 50; ++i) {
    client.net.SendPackage(NetMessageType::CG_Update_Role, Bytes(2), true,
                           [&](RequestEnd end) { answered += end == RequestEnd::Done; });
  }
  client.Get("/misbehave?restart=1");
  client.Play(20);
  // Proves that the faults had an effect; otherwise the 50 below would say little about recovery.
  EXPECT_LT(answered, 50);
  client.Get("/misbehave?lose=0&repeat=0&cut=0");
  client.Play(60);
  // Once the faults stop, each request has been answered exactly once, and the player was never
  // asked to reconnect.
  EXPECT_EQ(answered, 50);
  EXPECT_FALSE(client.session_ui.asked);

  // A server that has forgotten the session cannot be waited out: within 50 seconds of session
  // time the player is asked.
  client.Get("/misbehave?forget=1");
  RoleCGMessage::CG_Update_Role();
  client.Play(100);
  EXPECT_TRUE(client.session_ui.asked);
}

TEST(LocalServer, OffersAFolderWithFaults) {
  Client client({"--content", SourceFolder() + "/tools/gameserver"});
  const std::string path = "/content/Android//players/keeper/role.json";
  const std::string file = client.Get(path);
  EXPECT_THAT(file, testing::HasSubstr("Wick"));
  // A path that is absolute after the prefix yields nothing, as it lies outside the offered
  // folder.
  EXPECT_EQ(client.Get("/content//etc/passwd"), "");
  // A missing file and a stopped transfer both end as an empty text in Get. A changed file keeps
  // its length, so only its content gives it away.
  const std::pair<const char*, size_t> faults[] = {{"missing", 0}, {"stop", 0}, {"change", file.size()}};
  for (const auto& [fault, size] : faults) {
    client.Get(Join("/misbehave?", fault, "=players/*"));
    const std::string faulty = client.Get(path);
    EXPECT_EQ(faulty.size(), size) << fault;
    EXPECT_NE(faulty, file) << fault;
    // An empty pattern ends the fault, so that the next one is tried alone and the last check gets
    // the file as it was.
    client.Get(Join("/misbehave?", fault, "="));
  }
  EXPECT_EQ(client.Get(path), file);
}

}  // namespace
}  // namespace game
