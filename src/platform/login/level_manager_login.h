#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "data/login/game_servers.h"
#include "data/login/login_account.h"
#include "engine/base/signal.h"
#include "engine/base/value.h"
#include "engine/http.h"

namespace game {

enum class EURLTYPE : int32_t;
enum class LoginState : int32_t;

// Takes the player from the title to a session with a game server: chooses the way to log in, asks the login
// centre, opens the login's panels and starts the handshake. One object serves the whole run.
class LevelManagerLogin : public Object, public GameServers, public LoginAccount {
 public:
  static LevelManagerLogin& GetInstance() { return static_cast<LevelManagerLogin&>(GameServers::Current()); }

  // The login scene begins: shows the stage and starts the login.
  void StartLevel();
  // Runs the state's entry action, records the state, and then runs the operation that `args` name.
  void SetLoginState(LoginState ls, const Args& args = {});
  LoginState curLoginState() const { return state_; }
  bool isSwitchUser = false;  // the SDK has reported another account

  void AccountLogin();
  void GuestLogin();
  // Forgets the login, also for the next start, and returns to the title.
  void ChangeAccount();
  void EnterUserCenter();
  std::string AccountID() const;
  // The player's pick. One made on the title holds for the login that follows.
  void ChooseServer(Shared<GameServerVO> server);

  void AccountLoginCenterServer(std::string account, std::string password);
  void SDKLoginAt(std::string url);  // which holds all that the login centre must know
  void SDKLoginLoginServer(std::string loginMethod, std::string uin, std::string sessionStr);
  void RegistAccountNormal(std::string account, std::string password, std::string email);
  void RegistAccountPhoneNew(std::string phone, std::string password, std::string code);
  void RegistAccountPhone(std::string phone, std::string code);  // the older way, without a password
  void RequestPhoneVarifyCode(std::string phone);
  void SendFindPassword(std::string account, std::string email, std::string code);
  void RequestFindPasswordVarifyCode(std::string account, std::string email);
  // `show` gets an answer that is no refusal; without it the maintenance panel opens.
  void RequestServerMaintenance(Callback<const std::string&> show = {});
  static std::string GetUrl(EURLTYPE type, std::initializer_list<std::string> args = {});

  // The answers' handlers, in login_answers.cpp; a lost answer is an empty one.
  void ReceiveLoginResult(std::string_view reply);
  void ReceiveNormalRegistResult(std::string_view reply);
  void ReceiveTakenAccount(std::string_view reply);
  void ReceivePhoneVarifyCode(std::string_view reply);
  void ReceiveFindPasswordResult(std::string_view reply);
  void ReceiveFindVarifyCode(std::string_view reply);
  void ReceiveLoginGameResult(std::string_view reply);

  // Takes the account and its roles from a login answer, without showing anything. False if it is too short.
  bool TakeSignIn(std::span<const std::string_view> fields);
  void AccountBound();  // the game server has confirmed it

  std::string AnnouncementSave;  // the game notice as it was last fetched
  bool is_news_awaited = false;  // by whoever enters the game

 private:
  using Handler = void (LevelManagerLogin::*)(std::string_view);

  void Enter(LoginState ls, bool plain);  // plain: no operation follows
  void RunOperation(const Args& args);
  void LoginStart();
  void LoginGameServer();
  void SetGameServerUrl();
  void ForgetSignIn();

  void AskCentre(EURLTYPE type, std::initializer_list<std::string> args, Handler handler,
                 float closeAuto = 0);
  void AskCentreAt(std::string url, Handler handler, float closeAuto);
  void Post(const std::string& url, const HttpFields& form, Handler handler);
  bool LoginLoginServerOK(std::span<const std::string_view> fields);
  void GuestLoginSuccess();
  bool WasBound(std::span<const std::string_view> fields);
  void NoAnswer(std::string_view why = "Connect_server_Fail");
  void Refused(int32_t code);

  LoginState state_{};
  // The account that is being made, until the centre accepts it.
  std::string registering_, registering_password_;
  std::string why_not_registered_;
  bool binds_ = false;  // the answer being handled is that of a guest who binds an account
  Shared<GameServerVO> chosen_before_login_;
  int refusals_ = 0;  // in a row
  int newest_request_ = 0;
};

}  // namespace game
