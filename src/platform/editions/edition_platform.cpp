/*
 * Answers the platform interface from an EditionRow, which it keeps by reference, so the row must
 * outlive the object. The receivers are copied instead, because the Facebook ones may have to be
 * appended.
 */
#include "platform/editions/edition_platform.h"

#include "platform/editions/facebook_util.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"

namespace game {

std::string Purchase::Title() const { return Localization::Get(row.nameLangId); }
std::string Purchase::Content() const { return Localization::Get(row.rewardContent); }

EditionPlatform::EditionPlatform(const EditionRow& row) : row_(row), receivers_(row.receivers) {
  if (!row.facebook) return;
  network_ = std::make_unique<FaceBookUtil>();
  for (SdkReceiver& receiver : FaceBookUtil::Receivers()) receivers_.push_back(std::move(receiver));
}

// The result stays false if the row has no such call, or if the call throws before it returns.
bool EditionPlatform::Do(const SdkCall& call) {
  bool asked = false;
  if (call) Guarded("SDK", [&] { asked = call(); });
  return asked;
}

// A login that throws will bring no report from the SDK, so the failure is reported here; a row
// without a login does nothing.
void EditionPlatform::pxPlatformLogin() {
  if (row_.login && !Guarded("SDK", [this] { row_.login(); })) sdk::LoginFailed(SdkReport::kUnreadable);
}

// Starts a login only if an account is on record, and tells which was the case.
bool EditionPlatform::LogInSwitchedUser() {
  const SdkAccount& account = PlatformManager::Account();
  if (account) account.LogIn();
  return static_cast<bool>(account);
}

std::optional<std::string> EditionPlatform::AccountID() const {
  return row_.accounts_are_ids ? std::optional(UIN()) : std::nullopt;
}

std::string EditionPlatform::UIN() const { return PlatformManager::Account().Get("uin"); }

bool EditionPlatform::pxPlatformPayRMB(const std::string& orderID, const ChargeTemplateVO& row) {
  return row_.pay && row_.pay({orderID, row, Purchases::PriceOf(row)});
}

}  // namespace game
