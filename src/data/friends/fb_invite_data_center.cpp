/*
 * Runs the invitations and stamina gifts among social-network friends on one state kept for the
 * login. A public call that takes a callback stores it under a reply code, then asks the SDK or a
 * login-centre script; the SDK's answers lead to scripts, too. FBGetResultFromServer sends a reply
 * to the handler for its code, which updates the lists before the stored callback is called.
 * Received gifts are collected through the game server instead, whose answers publish the change.
 * The list of friends still to invite is derived from three others, so FilterFriendList has to run
 * after they change.
 */
#include "data/friends/fb_invite_data_center.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "core/digest.h"
#include "core/lifetime.h"
#include "core/split.h"
#include "data/lists.h"
#include "data/login/login_account.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data_types/FBInvitation_CanGetPhysicFriendList.h"
#include "engine/http.h"
#include "engine/text.h"
#include "net/net_service.h"
#include "protocol/answers.h"
#include "shell/download_manager.h"
#include "shell/texts.h"
#include "tables/rows/friends.h"

namespace game {
namespace {

// A script of the login centre, and the code with which its reply begins.
struct SocialScript {
  // The placeholders mean the same in each script: {0} passport, {1} own name, {2} friends, {3}
  // game code, {4} signature. One Format call in RunScript therefore serves them all, and a script
  // leaves out what it does not need.
  std::string_view address;
  int32_t code;
};
namespace FBInviteConfig {
constexpr SocialScript fbGetMyName{"buildFaceBook.py?passportId={0}&fbName={1}&gameCode={3}&safeMd5={4}",
                                   20500};
constexpr SocialScript fbMyFriendsToServer{
    "addFaceBookFriend.py?passportId={0}&fbName={1}&fbFriendNames={2}&gameCode={3}&safeMd5={4}", 20600};
constexpr SocialScript fbMyFriendsFromServer{
    "sendFaceBookFriend.py?passportId={0}&fbName={1}&gameCode={3}&safeMd5={4}", 20700};
constexpr SocialScript fbCheckfaceBook{"checkFaceBook.py?passportId={0}&gameCode={3}&safeMd5={4}", 20800};
constexpr SocialScript fbSendFaceBookVim{
    "sendFaceBookVim.py?passportId={0}&fbName={1}&fbFriendNames={2}&gameCode={3}&safeMd5={4}", 20900};
}  // namespace FBInviteConfig

using Social = FBInviteDataCenter;
// The reply's code, names (of invited friends, or the one the player is linked to), friends who play, and
// those who were sent stamina today.
using ReplyFields = std::vector<std::string_view>;

// As an object it silences the replies that come after the login's end.
struct SocialState : Object, Social::Data {
  // There is one place for each code, so a second request of the same kind replaces a callback
  // that is still waiting.
  std::map<int32_t, Social::voidfunc> waiting;  // by the reply's code
};
PerLogin<SocialState> social;

std::string EncodedTwice(std::string_view name) { return UrlEncode(UrlEncode(name)); }

// Joins the names of the friends that pass the test. The bars are added after the encoding, so
// they stay plain separators between encoded names.
template <class Friends, class Test>
std::string EncodedNames(const Friends& friends, Test test) {
  std::string names;
  for (const auto& one : Where(friends, test))
    names += Join(names.empty() ? "" : "|", EncodedTwice(one->fbName));
  return names;
}

// Builds the signed address and sends it; `friends` must come already encoded and joined, as
// EncodedNames returns it, while `name` is encoded here.
void RunScript(const SocialScript& script, std::string_view name = {}, const std::string& friends = {}) {
  const auto& downloads = DownloadManager::Instance();
  const std::string& passport = LoginAccount::Current().userID;
  // The signature covers the plain name but the encoded friends, in this order and with the key
  // last. A change to any of these parts has to be matched by the login centre.
  const auto signature =
      MUtils::Get16Md5Capitals(Join(passport, name, friends, downloads.Setting("socialSigningKey")));
  const std::string url = downloads.loginServerInfo + Format(script.address, passport, EncodedTwice(name),
                                                             friends, DownloadManager::gameCode, signature);
  // A null text is dropped here, so that neither the lists nor the waiting callback are touched.
  const NetService::TextCallback reply(&*social, [](const std::string* text) {
    if (text) Social::FBGetResultFromServer(*text);
  });
  // The report of invited friends is the one script that is fetched as a page; the others are
  // posted as a form.
  if (script.code == FBInviteConfig::fbMyFriendsToServer.code)
    return NetService::Current().GetWebPage(url, reply);
  NetService::Current().PostWebForm(url, reply);
}

template <class Friend, class Names>
std::vector<Shared<Friend>> FriendsNamed(const Names& names) {
  std::vector<Shared<Friend>> friends;
  for (const auto& name : names) friends.emplace_back(MakeShared<Friend>())->fbName = name;
  return friends;
}

ReplyFields NamesIn(std::string_view field) { return Split(field, '|', EmptyPieces::Dropped); }

// Expects the send list to be filled already. A name counts as often as it occurs: with a
// oneGiveNum of 5, "Ann|Ann|Bob" gives 10 for Ann and 5 for Bob, so physicalSend becomes 15. Free
// places have an empty name, which NamesIn drops, and so they stay incomplete.
void MarkSent(const ReplyFields& names) {
  social->physicalSend = 0;
  for (const auto& one : social->fbFriendPhysicalSendList) {
    const auto gifts = static_cast<int32_t>(std::count(names.begin(), names.end(), one->fbName));
    one->isComplete = gifts > 0;
    social->physicalSend += gifts * Social::Limits().oneGiveNum;
  }
}

void TakeLink(const ReplyFields&) { social->isBind = true; }

// A reply without the field keeps the invited list as it was. The filter runs in either case,
// because TakeFriendState may have just replaced the send list.
void TakeInvited(const ReplyFields& fields) {
  if (fields.size() > 1) social->fbInviteHasList = FriendsNamed<FBInvite>(NamesIn(fields[1]));
  Social::FilterFriendList();
}

// The order matters: MarkSent marks the entries of the new send list, and the filter in
// TakeInvited leaves out those who are on it. From "20700;Ann;Cid||Dee;Cid" come Ann as invited,
// the places Cid, free and Dee, and Cid as complete.
void TakeFriendState(const ReplyFields& fields) {
  if (fields.size() > 2) {
    // An empty name between others is a free place.
    const auto places = fields[2].empty() ? ReplyFields() : Split(fields[2], '|', EmptyPieces::Kept);
    social->fbFriendPhysicalSendList = FriendsNamed<FBFriendPhysicalTempVO>(places);
  }
  if (fields.size() > 3) MarkSent(NamesIn(fields[3]));
  TakeInvited(fields);
}

// The text "null" counts as no link, just like an empty field. The name is only overwritten when
// there is a link, so one learnt from the SDK survives a negative reply.
void TakeLinkState(const ReplyFields& fields) {
  if (fields.size() < 2) return;
  social->isBind = !fields[1].empty() && fields[1] != "null";
  if (social->isBind) social->fbName = fields[1];
}

void TakeSent(const ReplyFields& fields) {
  if (fields.size() > 3) MarkSent(NamesIn(fields[3]));
}

constexpr std::pair<int32_t, void (*)(const ReplyFields&)> kSocialReplies[] = {
    {FBInviteConfig::fbGetMyName.code, TakeLink},
    {FBInviteConfig::fbMyFriendsToServer.code, TakeInvited},
    {FBInviteConfig::fbMyFriendsFromServer.code, TakeFriendState},
    {FBInviteConfig::fbCheckfaceBook.code, TakeLinkState},
    {FBInviteConfig::fbSendFaceBookVim.code, TakeSent}};

// The text is "id,name", and only the name is used. It is stored before the script runs, since
// later requests send it as well.
void FBGetMyInfoCallback(const std::string& myInfo) {
  const auto fields = Split(myInfo, ',', EmptyPieces::Kept);
  if (fields.size() < 2) return LogError("The social network gave no name");
  social->fbName = fields[1];
  RunScript(FBInviteConfig::fbGetMyName, social->fbName);
}

void FBFriendListFromSDKCallback(const std::string& message) {
  // With exceptions off, bad JSON gives a discarded value, for which contains() is false; both it
  // and a field of another type end as an empty text.
  const auto json = nlohmann::json::parse(message, nullptr, false);
  const auto text = [&](const char* name) {
    return json.contains(name) && json[name].is_string() ? json[name].get<std::string>() : "";
  };
  social->fbInviteAllList.clear();
  // The pieces below are views into this string, so it has to outlive the loop.
  const std::string friends = text("friends");
  for (const std::string_view entry : Split(friends, ';', EmptyPieces::Dropped)) {
    const auto fields = Split(entry, ',', EmptyPieces::Kept);
    // An entry needs id, name and picture; a shorter one is skipped and the rest are still read.
    if (fields.size() < 3) continue;
    const auto one = social->fbInviteAllList.emplace_back(MakeShared<FBInvite>());
    one->fbId = fields[0];
    one->fbName = fields[1];
    one->physicalNum = Social::Limits().oneInvitationGiveNum;
  }
  // The new friends reach the invite list only with this script's reply, whose handler runs the
  // filter.
  if (!friends.empty()) RunScript(FBInviteConfig::fbMyFriendsFromServer, social->fbName);
}

void GC_Show_Draw_Data(const Shared<GC_Show_Draw_Data_Msg>& msg) {
  social->fbFriendPhysicalGetList = FriendsNamed<FBFriendPhysicalTempVO>(ItemsOf(msg->nameList));
  social->physicalGet = msg->draw;
  Publish(EmDataType::FBInvitation_CanGetPhysicFriendList);
}

// A friend once marked as collected stays so, even if a later answer does not name him. Names that
// are not on the list are ignored.
void GC_Do_Draw(const Shared<GC_Do_Draw_Msg>& msg) {
  for (const auto& one : social->fbFriendPhysicalGetList)
    one->isComplete = one->isComplete || Contains(ItemsOf(msg->nameList), one->fbName);
  social->physicalGet = msg->draw;
  Publish(EmDataType::FBInvitation_CanGetPhysicFriendList);
}

const AnswerHandlers kSocialHandlers{GC_Show_Draw_Data, GC_Do_Draw};

}  // namespace

const Social::Data& FBInviteDataCenter::State() { return *social; }

const FBInvitationTemplateVO& FBInviteDataCenter::Limits() {
  return ConstantsOrZero<FBInvitationTemplateVO>();
}

void FBInviteDataCenter::CheckFaceBook(voidfunc callback) {
  social->waiting[FBInviteConfig::fbCheckfaceBook.code] = std::move(callback);
  RunScript(FBInviteConfig::fbCheckfaceBook);
}

void FBInviteDataCenter::FBGetMyInfo(voidfunc callback) {
  social->waiting[FBInviteConfig::fbGetMyName.code] = std::move(callback);
  SocialPort::Get().FaceBookGetMyInfo({&*social, FBGetMyInfoCallback});
}

// Shares its code, and thus its waiting place, with FBFriendFromServer, because both end in the
// same script's reply.
void FBInviteDataCenter::FBFriendListFromSDK(voidfunc callback) {
  social->waiting[FBInviteConfig::fbMyFriendsFromServer.code] = std::move(callback);
  SocialPort::Get().FaceBookGetFriendList({&*social, FBFriendListFromSDKCallback});
}

void FBInviteDataCenter::FBFriendFromServer(voidfunc callback) {
  social->waiting[FBInviteConfig::fbMyFriendsFromServer.code] = std::move(callback);
  RunScript(FBInviteConfig::fbMyFriendsFromServer, social->fbName);
}

// An empty list returns before the callback is stored. The centre is told of the invitation only
// once the SDK has called back, so a cancelled dialog reports nothing.
void FBInviteDataCenter::FaceBookInvite(const std::string& invitelist, voidfunc callback) {
  if (invitelist.empty()) return;
  social->waiting[FBInviteConfig::fbMyFriendsToServer.code] = std::move(callback);
  // The names are taken now: the list may be gone when the network's dialog ends.
  const auto names = EncodedNames(social->fbInviteNoList, [](const auto& one) { return one->isCheck; });
  const auto report = [names](const std::string&) {
    RunScript(FBInviteConfig::fbMyFriendsToServer, social->fbName, names);
  };
  SocialPort::Get().FaceBookFriendInvite(invitelist, TextOf("FBInvite_Title"), TextOf("FBInvite_Message"),
                                         {&*social, report});
}

// Leaves out those who were sent stamina today and the free places, whose name is empty. Without
// anybody left no script runs.
void FBInviteDataCenter::FBPhysicalSendAll(voidfunc callback) {
  social->waiting[FBInviteConfig::fbSendFaceBookVim.code] = std::move(callback);
  const auto names = EncodedNames(social->fbFriendPhysicalSendList,
                                  [](const auto& one) { return !one->isComplete && !one->fbName.empty(); });
  if (!names.empty()) RunScript(FBInviteConfig::fbSendFaceBookVim, social->fbName, names);
}

void FBInviteDataCenter::FBPhysicalGet() {
  List<std::string> names;
  for (const auto& one : social->fbFriendPhysicalGetList) {
    if (!one->isComplete && std::ssize(names) * Limits().oneGiveNum <= Limits().dayMaxNum)
      names.push_back(one->fbName);
  }
  if (!names.empty()) FriendCGMessage::CG_Do_Draw(names);
}

// The code is the first field; a missing or unreadable one becomes -1, which matches no handler,
// so the message is ignored.
void FBInviteDataCenter::FBGetResultFromServer(const std::string& message) {
  const auto fields = Split(message, ';', EmptyPieces::Kept);
  const int32_t code = fields.empty() ? -1 : ParseNumber<int32_t>(fields[0]).value_or(-1);
  for (const auto& [known, take] : kSocialReplies) {
    if (known != code) continue;
    take(fields);
    // The callback is taken out before it is called. It runs once at most, after the lists are up
    // to date, and a new one that it stores for the same code is kept.
    std::exchange(social->waiting[code], {})(message);
  }
}

// Compares by name, as the centre's lists carry no ids. The result holds the same objects as
// fbInviteAllList, so a tick in isCheck is seen through both lists.
void FBInviteDataCenter::FilterFriendList() {
  social->fbInviteNoList.clear();
  for (const auto& one : social->fbInviteAllList) {
    const auto same = [&](const auto& other) { return other->fbName == one->fbName; };
    if (FirstWhere(social->fbInviteHasList, same) || FirstWhere(social->fbFriendPhysicalSendList, same))
      continue;
    if (std::ssize(social->fbInviteNoList) < Limits().friendMaxNum) social->fbInviteNoList.push_back(one);
  }
}

// The send list is left alone, so a later filter still leaves out the friends who are on it.
void FBInviteDataCenter::ClearFBInviteList() {
  social->fbInviteAllList.clear();
  social->fbInviteHasList.clear();
  social->fbInviteNoList.clear();
}

}  // namespace game
