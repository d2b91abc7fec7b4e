/*
 * Plays the title screen through guest play, registration, sign-in, binding and password recovery,
 * and checks both the login data and the game session. StartAgain imitates a new start of the
 * program, so whatever is still known after it must have been stored on the device. Signing in and
 * entering a server are separate steps: the first fills the login data, the second opens the
 * session. Where the usual test server is not enough, FakeHttp gives replies written in the test,
 * or a ServerProcess runs whose letters are read from its captured error output.
 */
#include <filesystem>

#include "app/back_key.h"
#include "app/server_process.h"
#include "engine/files.h"
#include "engine/scene/world.h"
#include "engine/ui/input_field.h"
#include "enums/game_flow.h"
#include "features/login/title.h"
#include "net/net_service.h"
#include "panels/Announcement.h"
#include "panels/BindAccountRegistpanel.h"
#include "panels/ChooseLoginTypePanel.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/LoginAndRegistpanel.h"
#include "panels/MainCityPanel.h"
#include "panels/MaintenanceNotice.h"
#include "panels/UILogPanel.h"
#include "panels/UILoginBgPanel.h"
#include "panels/UILoginServerPanel.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/texts.h"
#include "support/fake_http.h"
#include "support/game_test.h"

namespace game::login {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class LoginTest : public GameTest {
 protected:
  LoginTest() { StartAgain(); }

  // As the program starts: with nothing but what the device has stored.
  void StartAgain() {
    // The old player's data goes before the stored values are read, and these are read before
    // StartLevel, which acts on the login data it finds in memory.
    GameStateManager::Instance().ClearLastUserData();
    GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
    if (IsOpen(panels::MainCityPanel)) Close(panels::MainCityPanel);
    Close(panels::UILoginServerPanel);
    Close(panels::LoginAndRegistpanel);
    Login().ReadPlayerPrefs();
    Login().StartLevel();
    Settle();
  }
  void Type(std::string_view line, std::string_view text) {
    Find(line).GetComponentsInChildren<UIInput>().at(0)->SetValue(text);
  }
  void Register(std::string_view account, std::string_view password) {
    Type("inputAccount", account);
    Type("inputPassword", password);
    // The space at the end is deliberate: the recovery test later gives the same address without
    // it and must be recognised.
    Type("inputPhoneNumber", "wick@example.org ");
    Tap("toggleAgreenment");
    Tap("normalRegistPanel/register");
  }
  void SignInAs(std::string_view account, std::string_view password) {
    Type("inputAccount", account);
    Type("inputPassword", password);
    Tap("normalLoginPanel/signIn");
  }
  void CloseNews() {
    // The news open some time after the sign-in, so they are waited for before the check;
    // otherwise they could open over a later tap.
    Pass(4);
    Settle();
    if (IsOpen(panels::Announcement)) Tap("Announcement/ok");  // new ones only
  }
  void PlayAsGuest() {
    Tap("btnQuickLogin");
    Tap("GuestRegistNotice/guest");
    CloseNews();
  }
  // Stays in this scene, whatever the game server goes on to say.
  void Enter() {
    GameStateManager::Instance().SetCurState(GameState::GS_NONE);
    Tap("UILoginServerPanel/enter");
  }
};

TEST_F(LoginTest, AGuestGetsInAndIsRememberedWithItsServer) {
  Tap("selectServBtn");
  // The grid counts from 0, so this is server 2. It is chosen before anybody has signed in and
  // must survive both the sign-in and the next start.
  Tap("servGrid/1");
  PlayAsGuest();
  EXPECT_THAT(Texts("selectServBtn"), Contains("2 · Moth Market"));
  Enter();
  EXPECT_TRUE(NetService::Current().HasSession());
  const std::string guest = Login().userID;

  StartAgain();
  EXPECT_TRUE(IsOpen(panels::UILoginServerPanel));
  EXPECT_EQ(Login().userID, guest);
  EXPECT_EQ(Login().lastLoginGameServer->serverID, 2);
  // A guest is remembered for the next start but does not join the list of accounts to choose
  // from.
  EXPECT_THAT(Login().everLoginAccountLst, IsEmpty());
}

TEST_F(LoginTest, AfterAnotherAccountWasWishedForTheNextStartAsksWhoPlays) {
  PlayAsGuest();
  // Stores a mark of an earlier kind of login, so the test can show that leaving for another
  // account clears it on the device and not just in memory.
  Login().isGoogleLogin = true;
  Login().SavePlayerPrefs();
  GameStateManager::Instance().SetCurState(GameState::GS_CITY);
  GameStateManager::Instance().ReturnTOLogin(Leaving::ForAnotherAccount);
  Settle();
  StartAgain();
  EXPECT_TRUE(IsOpen(panels::ChooseLoginTypePanel));
  EXPECT_FALSE(IsOpen(panels::UILoginServerPanel));
  EXPECT_FALSE(Login().isGoogleLogin);
}

TEST_F(LoginTest, ATapOutlastsWhatTheTitleStillWaitsFor) {
  PlayAsGuest();
  GameStateManager::Instance().SetCurState(GameState::GS_NONE);
  ForceInputCtrl::ShowForceInputPanel();
  // Sent straight to the panel, as the forced input panel is up at this moment. The wish to enter
  // has to be kept: there is no session while the block lasts, and one follows after Hide without
  // a second tap.
  Find("UILoginServerPanel").Send("EnterGame");
  Settle();
  EXPECT_FALSE(NetService::Current().HasSession());
  ForceInputCtrl::Hide();
  Settle();
  EXPECT_TRUE(NetService::Current().HasSession());
}

TEST_F(LoginTest, TheSameNewsOpenByThemselvesOnlyOnce) {
  Tap("btnQuickLogin");
  Tap("GuestRegistNotice/guest");
  Pass(4);
  Settle();
  // Taps without asking whether the news are open, unlike CloseNews, because this test needs them
  // to have opened the first time.
  Tap("Announcement/ok");
  StartAgain();
  // Waits as long as the first time, so that news which did open again would be noticed. The
  // button still opens them on request.
  Pass(4);
  Settle();
  EXPECT_FALSE(IsOpen(panels::Announcement));
  Tap("notice");
  EXPECT_TRUE(IsOpen(panels::Announcement));
}

TEST_F(LoginTest, ATitleThatOpensAfterItsNewsKeepsThemUntilTheLanguageChanges) {
  PlayAsGuest();
  // Closing and opening the title puts its panel after the arrival of the news, which must then
  // still be held. A change of language empties them, since their text belongs to the old
  // language.
  Close(panels::UILoginBgPanel);
  Open(panels::UILoginBgPanel);
  EXPECT_NE(Login().AnnouncementSave, "");
  Localization::SetLanguage("ChineseSimplified");
  Settle();
  EXPECT_EQ(Login().AnnouncementSave, "");
  // The language is set for the whole program, so it is put back for the tests that follow.
  Localization::SetLanguage("English");
  Settle();
}

TEST_F(LoginTest, AnAccountIsRememberedWithoutAPlainPasswordAndLeavesNothingBehind) {
  // Full of characters that have a meaning in a web address. If they were sent unescaped, the
  // password could be cut at the & or the #.
  const std::string password = "a&b#c%2+= d";
  Tap("btnAccountLogin");
  Tap("registerTab");
  Register("lantern7", password);
  CloseNews();
  Tap("changeAccountBtn");
  Tap("btnAccountLogin");
  // Differs from the right password in the last character alone. If both were cut at the &, each
  // would be "a" and this sign-in would succeed.
  SignInAs("lantern7", "a&b#c%2+= e");
  EXPECT_THAT(Texts("lblErrorNotice"), ElementsAre(TextOf("LOGIN_PASSWORD_ERROR")));
  SignInAs("lantern7", password);
  CloseNews();
  Enter();
  // Looks through every stored file for a piece from the middle of the password, so it is also
  // found inside a longer text.
  for (const auto& file : std::filesystem::recursive_directory_iterator(PersistentFolder())) {
    if (file.is_regular_file()) {
      EXPECT_THAT(*ReadFile(file.path()), Not(HasSubstr("b#c"))) << file.path();
    }
  }

  StartAgain();
  CloseNews();
  EXPECT_TRUE(Login().HasEverlogined());
  // Changing the account has to clear the login in memory and on the device. After the next start
  // the password line therefore shows its placeholder, and deleting the account from the list does
  // the same for the account line.
  Tap("changeAccountBtn");
  EXPECT_FALSE(Login().HasEverlogined());
  EXPECT_EQ(Login().userCode, "");
  StartAgain();
  Tap("btnAccountLogin");
  EXPECT_THAT(Texts("inputPassword"), ElementsAre("Password"));
  Tap("arrow");
  Tap("btnDelete");
  EXPECT_THAT(Texts("inputAccount"), ElementsAre("Account"));
}

TEST_F(LoginTest, AForgottenPasswordIsAskedForAtOnce) {
  Tap("btnAccountLogin");
  Tap("registerTab");
  Register("lantern7", "secret7");
  CloseNews();
  Tap("changeAccountBtn");
  Tap("btnAccountLogin");
  SignInAs("lantern7", "secret8");
  // The input block of the failed sign-in must be gone already, or the player could not go on to
  // the recovery.
  EXPECT_FALSE(ForceInputCtrl::IsActive());
  Tap("forgot");
  // The name typed for the sign-in is carried over to the recovery panel.
  EXPECT_THAT(Texts("FindPasswordpanel/inputAccount"), Contains("lantern7"));
  // A valid address, but not the one registered for this account, so the recovery is refused until
  // the right one is entered.
  Type("FindPasswordpanel/inputPhoneNumber", "moth@example.org");
  Tap("recover");
  EXPECT_THAT(Texts("FindPasswordpanel"), Contains(TextOf("FINDPASSWORD_HASBIND_OTHERPHONE")));
  Type("FindPasswordpanel/inputPhoneNumber", "wick@example.org");
  Tap("recover");
  EXPECT_THAT(Texts(), Contains(TextOf("Password_FindBack_OK")));
}

// The letter that the local server prints, from `before` on until `after`.
std::string FromLetter(std::string_view before, char after) {
  // This also ends the capture, so each CaptureStderr allows one call. From "Your code is 4711."
  // with '.' as the end it returns 4711. If the letter is not there, the check fails with all that
  // was printed and the result is empty.
  const std::string printed = testing::internal::GetCapturedStderr();
  const size_t start = printed.find(before);
  EXPECT_NE(start, printed.npos) << printed;
  const std::string rest = start == printed.npos ? "" : printed.substr(start + before.size());
  return rest.substr(0, rest.find(after));
}

TEST_F(LoginTest, WhoeverHasForgottenThePasswordGetsInWithTheOneFromTheLetter) {
  // Must come before the server starts, because the new process inherits the error output as it is
  // at that moment.
  testing::internal::CaptureStderr();
  ServerProcess server;
  SignIn("keeper", server);
  // Registers the account at the server directly, so that the device knows nothing of it and the
  // form has to be filled by hand.
  server.Get("/registered.py?userName=lantern7&passWord=secret7&bindEmail=wick@example.org");
  Close(panels::MainCityPanel);
  StartAgain();
  Tap("btnAccountLogin");
  Tap("forgot");
  Type("FindPasswordpanel/inputAccount", "lantern7");
  Type("FindPasswordpanel/inputPhoneNumber", "wick@example.org");
  Tap("recover");
  Tap("UILogPanel/OKBtn");
  SignInAs("lantern7", FromLetter("To lantern7: Your new password is ", '.'));
  EXPECT_TRUE(IsOpen(panels::UILoginServerPanel));
  const std::string player = Login().userID;
  // The password from the letter has to be stored as well: this start reaches the server panel
  // without the form.
  StartAgain();
  EXPECT_TRUE(IsOpen(panels::UILoginServerPanel)) << "the device remembers it";
  EXPECT_EQ(Login().userID, player);
}

TEST_F(LoginTest, AnAccountIsMadeWithTheCodeFromTheLetterAlsoByAGuest) {
  // Each round starts its own server, so the same address can be registered twice, and its own
  // capture, as reading the letter ends the one before.
  for (const bool is_guest : {false, true}) {
    testing::internal::CaptureStderr();
    ServerProcess server;
    SignIn("keeper", server);
    // Signing in as keeper has left login data behind. It is emptied and saved so that StartAgain
    // finds no one to sign in.
    Login().SetLoginInfo(false, "", "");
    Login().SavePlayerPrefs();
    StartAgain();
    if (is_guest) {
      PlayAsGuest();
      Enter();
      Close(panels::UILoginServerPanel);
      Open(panels::GuestBindNoticeInGame);
      Tap("bind");
    } else {
      Tap("btnAccountLogin");
    }
    // Read before the registration for the comparison below: a guest who binds an account keeps
    // the userID, while a newly made account gets another.
    const std::string guest = Login().userID;
    Tap("codeTab");
    Type("phoneRegistPanel/inputPhoneNumber", "wick@example.org");
    Tap("btnSendMsg");
    EXPECT_THAT(Texts("phoneRegistPanel"), Contains(TextOf("Send_VarifyCode_OK")));
    Type("phoneRegistPanel/inputVarifyCode", FromLetter("To wick@example.org: Your code is ", '.'));
    Type("phoneRegistPanel/inputPassword", "secret7");
    Tap("phoneRegistPanel/toggleAgreenment");
    Tap("phoneRegistPanel/register");
    EXPECT_FALSE(IsOpen(panels::BindAccountRegistpanel) || IsOpen(panels::LoginAndRegistpanel));
    EXPECT_EQ(Login().loginAccount, "wick@example.org");
    EXPECT_EQ(Login().userID == guest, is_guest);
    StartAgain();
  }
}

TEST_F(LoginTest, AGuestsRoleMovesToTheAccountThatIsBound) {
  PlayAsGuest();
  Enter();
  const std::string guest = Login().userID;
  // Closed by hand, as Enter stays in this scene. The check after the binding can then tell that
  // the title's server panel was not brought back.
  Close(panels::UILoginServerPanel);
  Open(panels::GuestBindNoticeInGame);
  Tap("bind");
  Register("lantern7", "secret7");
  EXPECT_FALSE(IsOpen(panels::BindAccountRegistpanel));
  EXPECT_FALSE(IsOpen(panels::UILoginServerPanel));

  StartAgain();
  // The bound guest is no longer signed in silently. The form offers the account instead, and
  // signing in with it leads to the guest's userID.
  EXPECT_THAT(Texts("inputAccount"), Contains("lantern7"));
  SignInAs("lantern7", "secret7");
  EXPECT_EQ(Login().userID, guest);
}

TEST_F(LoginTest, AGuestStaysOneUntilTheServerHasMovedTheRole) {
  PlayAsGuest();
  Enter();
  const std::string guest = Login().userID, name = Login().loginAccount;
  Close(panels::UILoginServerPanel);
  Open(panels::BindAccountRegistpanel);
  {
    // Holds the registration request unanswered until Reply, which gives time for the back key and
    // for closing the panel. The block ends the fake before the game server's part begins.
    FakeHttp centre(World::Current());
    Register("lantern7", "secret7");
    // The back key must not close the panel while the request is under way.
    ReturnUtil::AndroidEscapeForReturn();
    EXPECT_TRUE(IsOpen(panels::BindAccountRegistpanel));
    Close(panels::BindAccountRegistpanel);
    // The registration succeeds after the panel is gone. That alone changes nothing: the player
    // remains the guest, under the old name, until the game server confirms the move.
    centre.Reply(0, {.body = "0&7007&code&0"});
    Settle();
  }
  EXPECT_FALSE(IsOpen(panels::UILoginServerPanel));
  EXPECT_EQ(Login().userID, guest);
  EXPECT_EQ(Login().loginAccount, name);
  Pass(6);  // the request was lost, so it is posted again
  // The confirmation changes the account's name but not the userID, since the role stays the same.
  Answer("GC_Role_Bind");
  EXPECT_EQ(Login().userID, guest) << "the account has taken it over";
  EXPECT_EQ(Login().loginAccount, "lantern7");
}

TEST_F(LoginTest, ARefusedBindingIsNoSuccessAndCanBeTriedAgainWithTheSameName) {
  PlayAsGuest();
  Enter();
  const std::string guest = Login().userID;
  Close(panels::UILoginServerPanel);
  Open(panels::BindAccountRegistpanel);
  // The registration still goes through while the binding is refused, which leaves the name taken
  // but not bound.
  Serve(Serving::Refusing);
  Register("lantern7", "secret7");
  EXPECT_TRUE(IsOpen(panels::BindAccountRegistpanel));
  EXPECT_THAT(Texts(), Not(Contains(HasSubstr(TextOf("LOGIN_SUCC")))));
  Serve(Serving::Usual);
  // Another password for the taken name is treated as a stranger's attempt. The same password as
  // before shows that the account is the player's own, so the binding is taken up again.
  Type("inputPassword", "secret8");
  Tap("normalRegistPanel/register");
  EXPECT_THAT(Texts("normalRegistPanel"), Contains(TextOf("REGISTER_USENAME_USED")))
      << "it may be somebody else's";
  Type("inputPassword", "secret7");
  Tap("normalRegistPanel/register");
  EXPECT_FALSE(IsOpen(panels::BindAccountRegistpanel));
  EXPECT_EQ(Login().loginAccount, "lantern7");
  StartAgain();
  SignInAs("lantern7", "secret7");
  EXPECT_EQ(Login().userID, guest);
}

TEST_F(LoginTest, AGuestWhoseGameEndedWhileTheRoleMovedIsLedToTheAccount) {
  ServerProcess server;
  SignIn("keeper", server);
  StartAgain();
  PlayAsGuest();
  Enter();
  const std::string guest = Login().userID;
  Close(panels::UILoginServerPanel);
  Open(panels::BindAccountRegistpanel);
  // The server loses its messages during the registration and is back to normal before the
  // restart. The account's name can then come only from what the device stored about the
  // unfinished binding.
  server.Get("/misbehave?lose=100");
  Register("lantern7", "secret7");
  server.Get("/misbehave?lose=0");
  StartAgain();
  EXPECT_THAT(Texts("inputAccount"), Contains("lantern7"));
  SignInAs("lantern7", "secret7");
  EXPECT_EQ(Login().userID, guest);
}

TEST_F(LoginTest, AClosedServerTellsForHowLong) {
  PlayAsGuest();
  Tap("selectServBtn");
  Tap("servGrid/2");
  Enter();
  EXPECT_FALSE(NetService::Current().HasSession());
  // The time left depends on the clock, so just its form is checked, as hours, minutes and
  // seconds.
  EXPECT_THAT(Texts("countdown"), ElementsAre(testing::ContainsRegex("^[0-2][0-9]:[0-5][0-9]:[0-5][0-9]$")));
  Close(panels::MaintenanceNotice);
  Tap("selectServBtn");
  Tap("servGrid/1");
  Pass(1);
  Tap("UILoginServerPanel/enter");
  EXPECT_TRUE(NetService::Current().HasSession()) << "the answer has ended the first try";
}

TEST_F(LoginTest, ABadAnswerEndsInANoticeOverTheTitle) {
  FakeHttp centre(World::Current());
  const HttpReply lost = {.error = HttpError::Transport};
  // Four ways to fail: no connection, a page instead of an answer, an answer with too few fields,
  // and a bare code. Each must end in the same notice and leave the choice of login open.
  for (const HttpReply& reply : {lost, {.body = "<html>"}, {.body = "0&1002"}, {.body = "1104"}}) {
    centre.answer = [&](const HttpRequest&) { return reply; };
    // With login data in memory StartLevel signs in at once, which sends the request that gets the
    // bad reply.
    Login().SetLoginInfo(true, "Guest1002", "");
    // Closed first, so that finding it open afterwards is the work of the failed login.
    Close(panels::ChooseLoginTypePanel);
    Login().StartLevel();
    Settle();
    EXPECT_TRUE(IsOpen(panels::UILogPanel)) << reply.body;
    EXPECT_TRUE(IsOpen(panels::ChooseLoginTypePanel)) << reply.body;
    EXPECT_THAT(TakeErrors(), Not(Contains(HasSubstr("IDFA")))) << "the query, which names the device";
    Close(panels::UILogPanel);
  }
  // One request for each reply: a failed login is not repeated on its own.
  EXPECT_EQ(centre.requests.size(), 4u);
}

TEST_F(LoginTest, WhereAPortalAnswersTheFormStaysFilled) {
  Tap("btnAccountLogin");
  FakeHttp centre(World::Current());
  for (const char* page : {"<html>", ""}) {
    centre.answer = [=](const HttpRequest&) { return HttpReply{.body = page}; };
    SignInAs("lantern7", "secret7");
    EXPECT_THAT(Texts(), Contains(TextOf("Connect_server_Fail")));
    Tap("UILogPanel/OKBtn");
    // Reads the value of the input itself, because a password line need not show what it holds.
    EXPECT_EQ(Find("inputPassword").GetComponentsInChildren<UIInput>().at(0)->Value(), "secret7");
  }
}

TEST_F(LoginTest, ALateAnswerDoesNotLogInWhomThePlayerHasLeft) {
  FakeHttp centre(World::Current());
  // No answer is set on the fake, so the request waits. The player leaves the account before the
  // reply arrives, and a reply that reports success must then be ignored.
  Login().AccountLoginCenterServer("lantern7", "secret7");
  Login().ChangeAccount();
  centre.Reply(0, {.body = "0&1002&code&0"});
  Settle();
  EXPECT_EQ(Login().userID, "");
}

TEST_F(LoginTest, TheLanguageChangesOnceItIsConfirmed) {
  // Opens the panel anew for each look and closes it again, so its button is read in the language
  // of that moment and the title is free for the next tap.
  const auto see_registration = [this] {
    Open(panels::LoginAndRegistpanel);
    Tap("codeTab");
    const std::vector<std::string> texts = Texts("btnSendMsg");
    Close(panels::LoginAndRegistpanel);
    return texts;
  };
  EXPECT_THAT(see_registration(), Contains("Send code"));
  Tap("language");
  // Choosing from the list changes nothing yet, so the English text must still be there until the
  // confirmation.
  Tap("grid/1");
  EXPECT_THAT(Texts(), Contains("Play as guest"));
  Tap("confirm");
  EXPECT_THAT(Texts(), Contains("游客登录"));
  EXPECT_THAT(see_registration(), Contains("发送验证码"));
  Localization::SetLanguage("English");
  Settle();
}

}  // namespace
}  // namespace game::login
