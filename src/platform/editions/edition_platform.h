#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/friends/social_port.h"
#include "platform/base_platform.h"
#include "platform/editions/sdk_events.h"

namespace game {

// What an SDK must know of a purchase.
struct Purchase {
  std::string order;
  const ChargeTemplateVO& row;
  int64_t price;  // in hundredths

  std::string Title() const;
  std::string Content() const;  // what is in it
  std::string Price() const { return Join(price); }
};

// Returns false if it has asked nobody.
using SdkCall = std::function<bool()>;

// An edition in which only the SDK differs. The methods of EditionPlatform return what stands here, and
// BasePlatform says what each of them means.
struct EditionRow {
  int32_t code = 0;
  std::vector<SdkReceiver> receivers = {};
  bool is_binding = true;

  bool own_login = true;
  LoginButtons buttons = {.guest = true};
  float login_block = 3, request_block = 0;  // seconds; 0: until there is an answer
  bool accounts_are_ids = false;             // players know themselves by the SDK's id
  bool facebook = false;                     // carries that network's SDK too

  SdkCall start = {}, login = {}, social_login = {}, logout = {}, exit = {}, centre = {}, switch_user = {},
          service_question = {};
  std::function<void(RoleInfoType)> role = {};
  std::function<SdkCall(FriendPage)> friends = {};
  std::function<SdkCall(const Args& title_text_and_user)> invite = {};

  std::function<bool(const Purchase&)> pay = {};
  int64_t price_unit = 1;

  bool all_in_one = false;
  std::function<std::string()> server_id = {}, service_code = {}, channel = {}, branch = {};

  std::unique_ptr<BasePlatform> (*make)(const EditionRow&) = nullptr;  // one with more than a row can say
};

class EditionPlatform : public BasePlatform, public Object {
 public:
  explicit EditionPlatform(const EditionRow& row);

  void pxPlatformInit() override { Do(row_.start); }
  std::span<const SdkReceiver> Receivers() const override { return receivers_; }
  bool IsBinding() const override { return row_.is_binding; }

  bool HasOwnLogin() const override { return row_.own_login; }
  float LoginBlockSeconds() const override { return row_.login_block; }
  float RequestBlockSeconds() const override { return row_.request_block; }
  LoginButtons Buttons() const override { return row_.buttons; }
  void pxPlatformLogin() override;
  bool BeginSocialLogin() override { return Do(row_.social_login); }
  bool LogInSwitchedUser() override;
  std::optional<std::string> AccountID() const override;
  std::string UIN() const override;

  bool pxPlatformSwitchUser() override { return Do(row_.switch_user); }
  bool pxPlatformLogout() override { return Do(row_.logout); }
  void pxPlatformExit() override { Do(row_.exit); }
  void UpdateRoleInfoToSDK(RoleInfoType type) override {
    if (row_.role) row_.role(type);
  }

  bool pxPlatformPayRMB(const std::string& orderID, const ChargeTemplateVO& row) override;
  int64_t PriceUnit() const override { return row_.price_unit; }

  bool IsAllInOneSDK() const override { return row_.all_in_one; }
  std::string GetServerID() const override { return row_.server_id ? row_.server_id() : "0"; }
  std::string GetServiceCode() const override { return row_.service_code ? row_.service_code() : ""; }
  std::string GetADChannelID() const override { return row_.channel ? row_.channel() : "0"; }
  std::string GetBranchNum() const override { return row_.branch ? row_.branch() : ""; }

  bool pxPlatformCenter() override { return Do(row_.centre); }
  bool HasServiceQuestion() const override { return static_cast<bool>(row_.service_question); }
  void EnterServiceQuestion() override { Do(row_.service_question); }
  bool AskForFriends(FriendPage page) override { return row_.friends && Do(row_.friends(page)); }
  bool InviteFriend(const std::string& title, const std::string& text, const std::string& user) override {
    return row_.invite && Do(row_.invite({title, text, user}));
  }

 protected:
  // False after a failure too, so that the game does by itself what the SDK can't.
  static bool Do(const SdkCall& call);
  const EditionRow& row_;

 private:
  std::vector<SdkReceiver> receivers_;
  std::unique_ptr<SocialPort> network_;
};

// Null for the plain edition.
std::unique_ptr<BasePlatform> MakeEdition(int32_t code);
// What any edition's phone may tell.
std::span<const SdkReceiver> CommonReceivers();

}  // namespace game
