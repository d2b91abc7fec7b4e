/*
 * Sends the game's social questions and its Facebook login to a Java class, and takes the answers
 * back later. A question stores its callback in a member before the call goes out; the answer
 * arrives through a receiver listed by Receivers(), whose reaction finds the social port again and
 * runs the stored callback. The login has no stored callback: its answer goes to the login
 * reaction that other SDKs share.
 */
#include "platform/editions/facebook_util.h"

#include "enums/game_flow.h"
#include "enums/login.h"
#include "platform/login/level_manager_login.h"
#include "shell/game_state.h"

namespace game {
namespace {

using Form = SdkReceiver::Form;

constexpr CSharpCallJavaBridge kFaceBookSdk("com.korvane.lurch.FaceBookUtil");

// Must live as long as the program, since the reaction made from it keeps only a reference.
const SdkLogin kFaceBookLogin = {
    .values = "token|app",
    .address =
        "loginFaceBookyx.py?sdkToken={token}&gameCode=6&safeMd5={sign}&sdkAppId={app}&serverShowEnum=2",
    .signature = "app 6 token",
    .remembered = &LoginAccount::isFacebookLogin};

// A failure during the login state first brings back the choice of login type, then takes the
// shared path for failures.
void OnFaceBookLogin(const SdkReport& report) {
  if (!report.good && GameStateManager::Instance().IsIn(GameState::GS_LOGIN))
    LevelManagerLogin::GetInstance().SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE);
  sdk::Login(kFaceBookLogin)(report);
}

}  // namespace

void FaceBookUtil::FaceBookGetMyInfo(voidfunc callback) {
  my_info_ = std::move(callback);
  kFaceBookSdk.CallMethodReturnVoid("FaceBookGetMyInfo");
}

void FaceBookUtil::FaceBookGetFriendList(voidfunc callback) {
  friend_list_ = std::move(callback);
  kFaceBookSdk.CallMethodReturnVoid("FaceBookGetFriendList");
}

void FaceBookUtil::FaceBookFriendInvite(const std::string& friendList, const std::string& inviteTitle,
                                        const std::string& inviteMessage, voidfunc callback) {
  invited_ = std::move(callback);
  kFaceBookSdk.CallMethodReturnVoid("FaceBookFriendInvite", {friendList, inviteTitle, inviteMessage});
}

// Holds a pointer to a member, not to an object, so the port is looked up when the answer comes.
// If another kind of port is in use by then, the answer is dropped.
SdkReaction FaceBookUtil::Tell(voidfunc FaceBookUtil::*waiting) {
  return [waiting](const SdkReport& report) {
    if (auto* network = dynamic_cast<FaceBookUtil*>(&SocialPort::Get()))
      std::exchange(network->*waiting, {})(report.data);
  };
}

void FaceBookUtil::FaceBookLogin() {
  Guarded("SDK", [] { kFaceBookSdk.CallMethodReturnVoid("FaceBookLogin"); });
}

// The plain receivers need no event type, because Receive takes their first event without
// comparing.
std::vector<SdkReceiver> FaceBookUtil::Receivers() {
  return {{"OnFaceBookGameSdkCallback", {{"FacebookLogin", OnFaceBookLogin}}},
          {"FaceBookGetFriendListCallback", {{"", Tell(&FaceBookUtil::friend_list_)}}, Form::Plain},
          {"FaceBookInviteSuccessCallBack", {{"", Tell(&FaceBookUtil::invited_)}}, Form::Plain},
          {"FaceBookGetMyInfoSuccessCallBack", {{"", Tell(&FaceBookUtil::my_info_)}}, Form::Plain}};
}

}  // namespace game
