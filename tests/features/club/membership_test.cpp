/*
 * Follows players through founding, joining, running, leaving and losing a club, mostly by tapping
 * through the client's screens. The three fixtures differ in who signs in: a player without a
 * club, a leader or a member. Tests act by taps or protocol calls, at times hand the client a
 * prepared reply, and then read texts, open panels, sent messages or the data centers. Where a
 * change must last, they sign in again and look once more. An expulsion is played on the client
 * alone, so a new login makes the player a member again.
 */
#include <set>

#include "data/club/club_data_center.h"
#include "data/club/club_rights.h"
#include "data/items/owned.h"
#include "data/pvp/journey.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data/system/system_data_center.h"
#include "enums/game_flow.h"
#include "enums/items.h"
#include "features/profiles/public/profile.h"
#include "panels/ClubCreateUIPanel.h"
#include "panels/ClubDetailInfoPanel.h"
#include "panels/ClubDonationPanel.h"
#include "panels/ClubInfoPanel.h"
#include "panels/ClubJoinPanel.h"
#include "panels/ClubLobbyPanel.h"
#include "panels/ClubNamePanel.h"
#include "panels/ClubSettingUpPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/TalkPanel.h"
#include "panels/UIHelpPanel.h"
#include "protocol/club.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/club.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class ClubTest : public GameTest {
 protected:
  explicit ClubTest(std::string_view player = "veteran") : GameTest(player) {}

  // As the city's building does.
  void EnterHall() {
    // A player who is already in the city keeps his scene; only from elsewhere is it started anew.
    if (!GameStateManager::Instance().IsIn(GameState::GS_CITY))
      GameStateManager::Instance().Start(SceneStart::City);
    for (int i = 0; i < 200 && !IsOpen(panels::MainCityPanel); ++i) Settle();
    // The reply to this request brings up the right screen: the join panel for a player without a
    // club, the lobby for a member.
    ClubCGMessage::CG_Get_Club_Id(1);
    Settle();
  }
  std::string JoinButton(std::string_view club) {  // of the club's row
    // Looks through the first twenty rows for one that is shown and has the club's name within one
    // of its texts, and gives the path of its button, such as clubGrid/3/join. Matches only tests
    // the texts, so rows of other clubs record no failure.
    for (int row = 0; row < 20; ++row) {
      const std::string place = Join("clubGrid/", row);
      if (IsShown(place) && testing::Matches(Contains(HasSubstr(std::string(club))))(Texts(place)))
        return place + "/join";
    }
    // No row names the club; the caller gets an empty path.
    return {};
  }
};
struct ClubLeaderTest : ClubTest {
  ClubLeaderTest() : ClubTest("leader") {}
};
struct ClubMemberTest : ClubTest {
  ClubMemberTest() : ClubTest("member") {}

  // Hands the client a role update as if the server had sent it. The bean starts as a copy of the
  // current role, so that only the club id changes and the other fields keep their values.
  static void Expel() {
    GC_Update_Role_Msg news;
    news.roleInfoBean = MakeShared<RoleInfoBean>(RoleDataCenter::Info());
    news.roleInfoBean->clubId = 0;
    RoleDataCenter::UpdataRoleBaseMsg(news);
  }
  void GoTo(SceneStart scene) {
    GameStateManager::Instance().Start(scene);
    // Waits a fixed number of rounds and for no particular panel, so that it serves scenes with
    // different main panels.
    for (int i = 0; i < 20; ++i) Settle();
  }
};

TEST_F(ClubTest, AFoundedClubTakesInAMemberAndIsThereAtTheNextLogin) {
  const int64_t gems = OwnedCount(EItemType::Diamond);
  EnterHall();
  ASSERT_TRUE(IsOpen(panels::ClubJoinPanel));
  Tap("tabs/found");
  // Tapped with empty fields on purpose: the client has to ask for a name before anything is
  // founded.
  Tap("create");
  EXPECT_THAT(Texts(), Contains(TextOf("ClubRename_NoInput")));
  Type("nameInput", "Fox Den");
  Type("noticeInput", "Bring tea and a lantern.");
  Type("abbreviationInput", "FOX");
  Tap("nextRule");  // on application
  Tap("create");
  ASSERT_TRUE(IsOpen(panels::ClubLobbyPanel));
  EXPECT_FALSE(IsOpen(panels::ClubJoinPanel));
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems - 300);
  // The help panel comes up for a new member of a club. A second passes so that it is there to be
  // closed before the taps go on.
  Pass(1);
  Close(panels::UIHelpPanel);

  Tap("settings");
  Tap("tabs/applicants");
  // The rule chosen at the founding makes players apply, and the first applicant is let in here.
  // With the founder that makes two members, the 2/20 expected below.
  Tap("auditGrid/0/btnAgreen");
  Close(panels::ClubSettingUpPanel);
  // Checked twice, once right after the founding and once after a new login, so the texts must
  // come from what the server has kept.
  const auto holds = [&] {
    EXPECT_THAT(Texts("club"), testing::IsSupersetOf({"Fox Den", "FOX", "2/20", "Bring tea and a lantern."}));
    EXPECT_TRUE(IsShown("memberGrid/1"));
  };
  holds();
  SignInAgain();
  EnterHall();
  holds();
}

TEST_F(ClubTest, AFoundersNoticeNeedsNoShortName) {
  EnterHall();
  Tap("tabs/found");
  Type("nameInput", "Fox Den");
  Type("noticeInput", "Bring tea and a lantern.");
  Tap("create");
  Pass(1);
  Close(panels::UIHelpPanel);
  // No short name was typed, yet the club shows one that is taken from the beginning of Fox Den.
  EXPECT_THAT(Texts("club"), testing::IsSupersetOf({"Fox", "Bring tea and a lantern."}));
}

TEST_F(ClubTest, OneClubTakesInAtOnceAndAnotherThinksAboutIt) {
  EnterHall();
  Tap(JoinButton("Ember Court"));
  // Ember Court only notes the application: the button changes its text and the player stays on
  // the list. Quiet Thunder below opens its lobby with the first tap.
  EXPECT_THAT(Texts(JoinButton("Ember Court")), Contains(TextOf("Club_Application-ed")));
  Tap(JoinButton("Quiet Thunder"));
  EXPECT_TRUE(IsOpen(panels::ClubLobbyPanel));
  EXPECT_GT(RoleDataCenter::Info().clubId, 0);
  Pass(1);
  Close(panels::UIHelpPanel);
  // Going to the grounds and back opens the lobby a second time, and this time the help must not
  // come with it.
  GameStateManager::Instance().Start(SceneStart::Club);
  for (int i = 0; i < 20; ++i) Settle();
  GoBack();
  for (int i = 0; i < 20; ++i) Settle();
  Pass(1);
  ASSERT_TRUE(IsOpen(panels::ClubLobbyPanel));
  EXPECT_FALSE(IsOpen(panels::UIHelpPanel)) << "it was told upon joining";
  Tap("details");
  Tap("exitBtn");  // not during the alliance war
  EXPECT_THAT(Texts(), Contains(TextOf("crossAlliance100")));
  SignInAgain();
  EnterHall();
  EXPECT_THAT(Texts("club"), Contains("Quiet Thunder"));
}

TEST_F(ClubTest, AClubThatTakesInTheWaitingPlayerLeadsHimToItsHall) {
  EnterHall();
  Tap(JoinButton("Ember Court"));
  // The player taps nothing while the hour passes; being taken in must replace the join panel by
  // the lobby on its own.
  LetHoursPass(1);
  EXPECT_FALSE(IsOpen(panels::ClubJoinPanel));
  EXPECT_TRUE(IsOpen(panels::ClubLobbyPanel));
}

TEST_F(ClubTest, AnAdvertInTheChatSaysWhatBecomesOfATap) {
  // The raw string breaks off inside the parameter list. The lambda puts in the club's id and then
  // closes the quote, the list and the braces, so the two parts must be changed together.
  constexpr std::string_view kLine =
      R"({"worldOutList": [{"msgtype": 4, "uid": 5, "content": "[Club] Come!",
          "chatParam": {"type": 2, "stringParamList": [")";
  const auto tap = [&](std::string_view club) {
    // The panel is closed before the new line arrives, so each call opens the chat afresh and
    // finds just this advert to tap.
    Close(panels::TalkPanel);
    Answer("GC_WorldOut_Content", Join(kLine, club, "\"]}}]}"));
    Open(panels::TalkPanel);
    Tap("clubJoinTab");
    Tap("shareClubComponent");
  };
  tap("30003");  // which takes in nobody unasked
  EXPECT_THAT(Texts(), Contains(TextOf("Club_HasApplied")));
  // Joins another club past the screens. The same advert tapped afterwards must then say that the
  // player is a member already, not that he has applied.
  ClubCGMessage::CG_Join_Club(130001);
  Settle();
  SignInAgain();
  tap("30003");
  EXPECT_THAT(Texts(), Contains(TextOf("error_club_member")));
}

TEST_F(ClubTest, AClubThatDoesNotTakeThePlayerSaysWhy) {
  EnterHall();
  // Puts two clubs on the list that refuse for different reasons: Summit by a level of 99, Hermits
  // by condition 3, which admits nobody. Only the second is marked on its button; the first tells
  // its reason when tapped.
  Answer("GC_Club_List_Info", R"({"clubList": [
           {"id": 70001, "clubName": "Summit", "clubLimitJoinBean": {"limitLv": 99}},
           {"id": 80001, "clubName": "Hermits", "clubLimitJoinBean": {"limitCond": 3}}]})");
  EXPECT_THAT(Texts(JoinButton("Hermits")), Contains("Closed"));
  Tap(JoinButton("Summit"));
  EXPECT_THAT(Texts(), Contains(TextOf("Club_JoinFromLevel", 99)));
  Tap(JoinButton("Hermits"));
  EXPECT_THAT(Texts(), Contains(TextOf("Club_TakesNobody")));
}

TEST_F(ClubTest, ASearchFindsAClubByAPartOfItsName) {
  EnterHall();
  Tap("tabs/search");
  EXPECT_THAT(Texts("finding"), Not(Contains(TextOf("Club_NoneFound")))) << "nothing was looked for yet";
  Tap("find");
  EXPECT_THAT(Texts(), Contains(TextOf("Id_General_InputCannotBeEmpty")));
  // A part in small letters must find Tin Soldiers, so the search heeds neither the case nor the
  // missing rest of the name.
  Type("searchInput", "soldier");
  Tap("find");
  EXPECT_THAT(Texts("searchGrid/0"), Contains(HasSubstr("Tin Soldiers")));
  EXPECT_FALSE(IsShown("searchGrid/1"));
  Type("searchInput", "nobody");
  Tap("find");
  EXPECT_THAT(Texts("finding"), Contains(TextOf("Club_NoneFound")));
}

TEST_F(ClubLeaderTest, TheRulesNoticeAndNameChangeForGood) {
  const int64_t gems = OwnedCount(EItemType::Diamond);
  Open(panels::ClubNamePanel);
  EXPECT_THAT(Texts("ClubNamePanel/cost"), Contains("200"));
  Close(panels::ClubNamePanel);
  Open(panels::ClubSettingUpPanel);
  for (const std::string_view button : {"confirmBtn", "noticeBtn"}) {
    // The message must be gone before each tap, or the second button would pass on the text that
    // the first one left. The five seconds at the end of the round let it fade.
    EXPECT_THAT(Texts(), Not(Contains(TextOf("Club_config_save_nochange"))));
    Tap(button);
    EXPECT_THAT(Texts(), Contains(TextOf("Club_config_save_nochange")));
    Pass(5);
  }
  Tap("renameBtn");
  EXPECT_THAT(Texts(), Contains(TextOf("ClubRename_SameWithCur")));
  // The refusals above are the client's own: not one request to modify the club may have gone out.
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Modify"))));

  Type("noticeInput", "Tea at four.");
  Tap("noticeBtn");
  EXPECT_THAT(Texts("settingPage"), Contains("Tea at four."));
  // This notice is not saved by its own button. The confirm button below must store it along with
  // the rule, as the check after the new login expects five and not four.
  Type("noticeInput", "Tea at five.");
  Tap("previousRule");  // everybody
  Tap("confirmBtn");
  Type("nameInput", "Round Table");
  Tap("renameBtn");
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems) << "not without a question";
  // Only the answer to the question takes the 200 gems.
  Tap("OKBtn");
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems - 200);
  SignInAgain();
  Open(panels::ClubSettingUpPanel);
  EXPECT_THAT(Texts("settingPage"), testing::IsSupersetOf({"Round Table", "Tea at five.",
                                                           TextOf("ClubJoinSetting_Everybody").c_str()}));
}

TEST_F(ClubMemberTest, ALockedRuleSaysWhoseItIs) {
  Open(panels::ClubSettingUpPanel);
  Tap("noticeLock");
  EXPECT_THAT(Texts(), Contains("Your office doesn't allow that."));
}

TEST_F(ClubTest, TheDialogThatHasFoundedAClubCloses) {
  Open(panels::ClubCreateUIPanel);
  Tap("create");
  EXPECT_TRUE(IsOpen(panels::ClubLobbyPanel));
  EXPECT_FALSE(IsOpen(panels::ClubCreateUIPanel));
}

TEST_F(ClubTest, ADissolvedClubLeavesNoScreenBehind) {
  EnterHall();
  Tap("tabs/found");
  Type("nameInput", "Fox Den");
  Type("noticeInput", "Not for long.");
  Tap("create");
  Pass(1);
  Close(panels::UIHelpPanel);
  Tap("settings");
  // The first try falls into the alliance war and is refused. The second, after the absence, gets
  // a question to confirm.
  Tap("dismissBtn");
  EXPECT_THAT(Texts(), Contains(TextOf("crossAlliance100")));
  ComeBackAfter(80);  // after the alliance war
  EnterHall();
  Tap("settings");
  Tap("dismissBtn");
  Tap("OKBtn");
  EXPECT_THAT(Texts(), Contains(TextOf("Club_Dissolve_ok")));
  // No scene is started here; dissolving the club has to lead back to the city by itself.
  for (int i = 0; i < 200 && !IsOpen(panels::MainCityPanel); ++i) Settle();
  EXPECT_FALSE(IsOpen(panels::ClubSettingUpPanel));
  SignInAgain();
  EnterHall();
  EXPECT_TRUE(IsOpen(panels::ClubJoinPanel));
}

TEST_F(ClubLeaderTest, OnAMergedServerTheServersMarkIsNoPartOfTheName) {
  // A static value that would outlast this test, so the last line puts it back to 0. Keep the
  // checks in between to EXPECT: a failing ASSERT would return early and leave the flag set for
  // the tests that follow.
  SystemDataCenter::isCombineServer = 1;
  Answer("GC_Update_Club_Info",
         R"({"clubInfo": {"id": 70001, "lv": 4, "clubName": "S3.Fox", "clubFlag": "FX"}})");
  Open(panels::ClubSettingUpPanel);
  EXPECT_THAT(Texts("nameInput"), Contains("Fox"));
  Sent();
  // The field shows Fox while the club is called S3.Fox. Comparing the two as they stand would see
  // a new name and send a request; without the mark they are equal and nothing goes out.
  Tap("renameBtn");
  EXPECT_THAT(Sent(), IsEmpty());
  SystemDataCenter::isCombineServer = 0;
}

TEST_F(ClubLeaderTest, TheSameShortNameIsRefusedWithItsLimit) {
  Answer("GC_Update_Club_Info", R"({"clubInfo": {"id": 70001, "lv": 4, "clubAbbreviation": "FOX"}})");
  Open(panels::ClubSettingUpPanel);
  Tap("abbreviationBtn");
  EXPECT_THAT(Texts(), Contains(TextOf("clubAbbreviation2", 4)));
}

TEST_F(ClubMemberTest, WhoIsNoOfficerReadsTheRulesOnly) {
  EnterHall();
  Tap("settings");
  for (const std::string_view hidden : {"renameBtn", "abbreviationBtn", "confirmBtn", "joinRule"})
    EXPECT_FALSE(IsShown(hidden)) << hidden;
  // The button by which a leader dissolves the club is the one by which a member leaves it; only
  // its text tells them apart.
  EXPECT_THAT(Texts("dismissBtn"), Contains("Leave the club"));
  Tap("dismissBtn");
  Tap("OKBtn");
  EXPECT_EQ(RoleDataCenter::Info().clubId, 0);
  EXPECT_FALSE(IsOpen(panels::ClubSettingUpPanel));
  SignInAgain();
  EnterHall();
  EXPECT_TRUE(IsOpen(panels::ClubJoinPanel));
}

TEST_F(ClubMemberTest, WhoHasLeftIsNotCalledToTheClubAnyMore) {
  Open(panels::MainCityPanel);
  Answer("GC_WorldOut_Content", R"({"worldOutList": [{"msgtype": 1, "uid": 5, "content": "Hello!"}]})");
  // Both dots must be lit first, or finding them dark after the quit would prove nothing.
  for (const std::string_view dot : {"clubs/ClubRedPoint/dot", "CLUBCHAT_RESET/dot"})
    EXPECT_TRUE(IsShown(dot)) << dot;
  ClubCGMessage::CG_Quit_Club(RoleDataCenter::Info().clubId);
  Settle();
  for (const std::string_view dot : {"clubs/ClubRedPoint/dot", "CLUBCHAT_RESET/dot"})
    EXPECT_FALSE(IsShown(dot)) << dot;
}

TEST_F(ClubMemberTest, AnExpulsionClosesTheHallWithAWord) {
  EnterHall();
  // Laid ready before the tap, because the tap on the contribution sends the request that this
  // refusal answers.
  WillAnswer("GC_Get_Contribute_State", R"({"feedback": -1279})");  // the player is in no club
  Tap("contribution");
  EXPECT_THAT(Texts(), Contains(TextOf("Club_You_Exited_Club")));
  // The player now learns of the expulsion twice, from the refusal and from the role update. One
  // answered box must be enough for both.
  Expel();  // which the same reply tells
  Pass(2);
  Tap("OKBtn");
  EXPECT_FALSE(IsOpen(panels::ClubLobbyPanel));
  EXPECT_FALSE(IsShown("OKBtn")) << "it is told once";
}

TEST_F(ClubMemberTest, WhoIsExpelledKeepsNothingOfTheClub) {
  const auto expel = [this] {
    // Silent only while the expulsion is told; the usual service comes back at the end, since the
    // next login needs it.
    Serve(Serving::Silent);  // which takes him for a member still
    Expel();
    Pass(1);
    Settle();
    EXPECT_THAT(Texts(), Contains(TextOf("Club_You_Exited_Club")));
    Serve(Serving::Usual);
  };
  const auto keeps_nothing = [] { EXPECT_FALSE(ClubDataCenter::State().clubInfo); };
  EnterHall();
  expel();
  Tap("OKBtn");
  EXPECT_FALSE(IsOpen(panels::ClubLobbyPanel));
  keeps_nothing();

  // Expel has changed nothing on the server, so a new login restores the membership for the next
  // place. The three places are the hall, the chat and the grounds.
  SignInAgain();
  Open(panels::TalkPanel);
  Tap("clubTab");
  expel();
  // Only the club's tab goes away. In the hall the whole panel closed, as it belongs to the club
  // alone.
  EXPECT_FALSE(IsShown("clubTab"));
  EXPECT_TRUE(IsOpen(panels::TalkPanel)) << "it is for everybody";
  keeps_nothing();

  SignInAgain();
  GoTo(SceneStart::Club);
  expel();
  Tap("OKBtn");
  for (int i = 0; i < 200 && !IsOpen(panels::MainCityPanel); ++i) Settle();
  EXPECT_TRUE(IsOpen(panels::MainCityPanel));
  keeps_nothing();
}

TEST_F(ClubMemberTest, AFightIsFoughtToItsEndBeforeAnExpulsionIsTold) {
  GameStateManager& game = GameStateManager::Instance();
  for (const SceneStart grounds : {SceneStart::Club, SceneStart::ArmyBoss}) {
    GoTo(grounds);
    // Remembered because the fight is only pretended: the state is set by hand, no battle is
    // loaded, and the scene must get its own state back afterwards.
    const GameState there = game.GetCurState();
    game.SetCurState(GameState::GS_CLUB_PVP);
    Expel();
    Pass(2);
    // The update has arrived, but during the fight no box may come up.
    EXPECT_FALSE(IsShown("OKBtn"));
    game.SetCurState(there);
    // Once the state is back, the news held until now has ten seconds to appear.
    Pass(10);
    EXPECT_THAT(Texts(), Contains(TextOf("Club_You_Exited_Club")));
    Tap("OKBtn");
    for (int i = 0; i < 200 && !IsOpen(panels::MainCityPanel); ++i) Settle();
    EXPECT_TRUE(game.IsIn(GameState::GS_CITY));
    EXPECT_FALSE(ClubDataCenter::State().clubInfo);
    // Makes the player a member again for the second of the two grounds.
    SignInAgain();
  }
}

TEST_F(ClubMemberTest, ARefusalInAnotherSceneLeadsTheExpelledToTheCity) {
  GoTo(SceneStart::Tower);
  WillAnswer("GC_Get_Contribute_State", R"({"feedback": -1279})");
  // Here the refusal comes alone, without a role update. It must be enough to tell the player and
  // to bring him from the tower to the city.
  ClubCGMessage::CG_Get_Contribute_State(RoleDataCenter::Info().clubId);
  Settle();
  Tap("OKBtn");
  for (int i = 0; i < 200 && !IsOpen(panels::MainCityPanel); ++i) Settle();
  EXPECT_TRUE(IsOpen(panels::MainCityPanel));
}

TEST_F(ClubMemberTest, WhoLeavesOnTheGroundsIsNotToldOfAnExpulsion) {
  GoTo(SceneStart::Club);
  Open(panels::ClubSettingUpPanel);
  Tap("dismissBtn");
  Tap("OKBtn");
  for (int i = 0; i < 200 && !IsOpen(panels::MainCityPanel); ++i) Settle();
  // Leaving also sets the club id to 0, as an expulsion does. Ten seconds give a mistaken box the
  // time to show up.
  Pass(10);
  EXPECT_FALSE(IsShown("OKBtn"));
}

TEST_F(ClubMemberTest, ALeaderWhoIsAwayForLongIsReplacedForTheClubsPrice) {
  // The office comes first, so that the missing button below is due to the leader's last login and
  // not to the member's post.
  Answer("GC_Update_My_Club_Info", R"({"myInfo": {"title": 2, "rewardTitle": 2}})");
  EnterHall();
  EXPECT_FALSE(IsShown("replaceBtn"));
  Answer(
      "GC_Update_Club_Info",
      R"({"clubInfo": {"id": 10001, "lv": 3, "clubName": "Night Watch", "leadName": "Marigold", "leadLastLoginTime": 1000}})");
  Open(panels::ClubInfoPanel);
  Tap("replaceBtn");
  EXPECT_THAT(Texts("UILogPanel/costItem"), Contains("300"));
  Tap("OKBtn");
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Replace_Lead")));
}

TEST_F(ClubMemberTest, OnlyWhoMayReplaceAnAbsentLeaderIsOfferedItOnHisCard) {
  ClubDataCenter::RequestClubMemberLstInfo(true);
  Settle();
  // The leader is taken to be first in the member list.
  const int64_t leader = ClubDataCenter::State().myClubMemberList.front()->uid;
  Answer("GC_Update_Club_Info",
         R"({"clubInfo": {"id": 10001, "lv": 3, "clubName": "Night Watch", "leadLastLoginTime": 1000}})");
  // The login time stays the same in both rounds, so the office alone decides. The vice leader has
  // to come last, because the taps after the loop use the card that this round leaves open.
  for (const auto& [title, offered] :
       {std::pair(ClubDataCenter::JOB_MEMBER, false), {ClubDataCenter::JOB_VICE_LEADER, true}}) {
    Answer("GC_Update_My_Club_Info", Join(R"({"myInfo": {"title": )", int{title}, "}}"));
    profiles::Open(leader, OtherPlayerInfoType::Club);
    Settle();
    EXPECT_EQ(IsShown("replaceBtn"), offered);
  }
  Tap("replaceBtn");
  Tap("OKBtn");
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Replace_Lead")));
}

TEST_F(ClubMemberTest, OnlyMembersOfThePlayersServerCanBecomeFriends) {
  ClubDataCenter::RequestClubMemberLstInfo(true);
  Settle();
  const auto members = ClubDataCenter::State().myClubMemberList;
  const int32_t own_server = ClubDataCenter::GetClubMemberInfo(MUtils::GetSelfUID())->serverId;
  // Gathers true for a member of the player's server and false for one of another. Only a size of
  // two shows that both cases were really met in the loop.
  std::set<bool> near;
  int64_t far = 0;
  for (const auto& member : members) {
    if (member->uid == MUtils::GetSelfUID()) continue;
    // Ends up as the last member found on another server, for the check after the new login.
    if (member->serverId != own_server) far = member->uid;
    near.insert(member->serverId == own_server);
    for (const auto mode : {OtherPlayerInfoType::Club, OtherPlayerInfoType::ArenaNew}) {
      profiles::Open(member->uid, mode);
      Settle();
      EXPECT_EQ(IsShown("addFriendBtn"), member->serverId == own_server) << member->roleName;
    }
  }
  EXPECT_EQ(near.size(), 2U) << "some of either kind";

  SignInAgain();
  // The list of members is not loaded after the login, so the card must learn in another way that
  // this player is from another server.
  profiles::Open(far, OtherPlayerInfoType::ArenaNew);
  Settle();
  EXPECT_FALSE(IsShown("addFriendBtn")) << "before any screen has asked for the members";
}

TEST_F(ClubMemberTest, ThePostSaysWhatIsDoneAboutAMember) {
  // The deputy is 2 and the elder 3 by counting on from 1; the plain member is set apart at 6.
  enum { kLeader = 1, kDeputy, kElder, kMember = 6 };
  const auto deeds = [](int32_t own, int32_t title) {
    // MayDo is given only the other member and takes the player's own post from the club's state,
    // so the post is put there first.
    ClubDataCenter::State().myJobTempData = JobTemplateVODataCenter::GetTemplateVO(own, true);
    ClubMemberInfoBean member;
    member.uid = 20050001;
    member.title = title;
    std::string may;
    for (const auto& [deed, letter] : {std::pair(club::Deed::Appoint, 'A'),
                                       {club::Deed::Dismiss, 'D'},
                                       {club::Deed::HandOver, 'H'},
                                       {club::Deed::Expel, 'E'}}) {
      // One letter for each deed allowed, in the fixed order A, D, H, E. A leader facing an elder
      // gets AHE: appoint, hand over and expel, but not dismiss.
      if (club::MayDo(deed, member)) may += letter;
    }
    return may;
  };
  EXPECT_EQ(deeds(kLeader, kElder), "AHE");
  EXPECT_EQ(deeds(kLeader, kDeputy), "DHE");
  EXPECT_EQ(deeds(kDeputy, kMember), "E");
  // Nobody has a say over his own rank or a higher one, so these last two strings are empty.
  EXPECT_EQ(deeds(kDeputy, kDeputy), "");
  EXPECT_EQ(deeds(kMember, kLeader), "");
}

TEST_F(ClubLeaderTest, AMembersCardOffersFromTheChatWhatItOffersInTheHall) {
  ClubDataCenter::RequestClubMemberLstInfo(true);
  Settle();
  const int64_t member = ClubDataCenter::State().myClubMemberList.back()->uid;
  SignInAgain();
  // Makes sure that the new login has emptied the list; otherwise the card could draw on what the
  // hall had loaded and the test would show nothing about the chat.
  ASSERT_TRUE(ClubDataCenter::State().myClubMemberList.empty());
  profiles::Open(member, OtherPlayerInfoType::Club);
  Settle();
  for (const std::string_view button : {"giveJobBtn", "giveClubBtn", "kickOutBtn"})
    EXPECT_TRUE(IsShown(button)) << button;
  EXPECT_THAT(Texts("giveJobBtn"), Contains("Make vice leader"));
}

TEST_F(ClubMemberTest, OnlyItsButtonAnswersARequestForFragments) {
  Open(panels::ClubDonationPanel);
  // Both taps work on the same count, so their order matters: the icon must leave it at 3 before
  // the button brings it to 2.
  for (const auto& [tapped, left] : {std::pair("heroIcon", 3), {"donationBtn", 2}}) {
    Tap(Join("donationGrid/0/", tapped));
    EXPECT_EQ(ClubDataCenter::State().todayDonationCount, left) << tapped;
  }
}

TEST_F(ClubMemberTest, AMemberWritesToTheWholeClub) {
  EnterHall();
  Tap("details");
  Tap("tabs/memberTab");
  Tap("letter");
  Type("content", "Tea at four.");
  Tap("send");
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Send_Mail content=\"Tea at four.\"")));
  EXPECT_THAT(Texts(), Contains(TextOf("Club_MailSent")));
  // Lets the message of the first letter fade, as the last check wants it absent.
  Pass(5);
  Serve(Serving::Refusing);
  Type("content", "Tea at five.");
  Tap("send");
  // A refused letter stays in its field, so the player can send it again without typing it anew.
  EXPECT_THAT(Texts("content"), Contains("Tea at five."));
  EXPECT_THAT(Texts(), Not(Contains(TextOf("Club_MailSent"))));
}

TEST_F(ClubMemberTest, TheLogFillsItsTemplatesByTheirMarkers) {
  // The second entry lacks its second parameter on purpose. Its place is left empty, while
  // club_offer_oil in the first is looked up and becomes Lamp Oil. The later time of 5000 puts
  // Quill above Wren.
  Answer("GC_Load_Club_Log_Info", R"({"logInfoList": [
    {"logTime": 1000, "modelId": 8, "parameterList": ["Wren", "club_offer_oil"]},
    {"logTime": 5000, "modelId": 8, "parameterList": ["Quill"]}]})");
  Open("Club/ClubAnnouncementPanel");
  EXPECT_THAT(Texts("logGrid/0"), Contains("Quill has contributed: ."));
  EXPECT_THAT(Texts("logGrid/1"), Contains("Wren has contributed: Lamp Oil."));
}

}  // namespace
}  // namespace game
