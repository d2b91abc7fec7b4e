/*
 * Keeps the receipts that the Google Play and App Store SDKs report and sends them for the role
 * that paid. A Google Play receipt is kept and sent as it comes. An App Store report names only
 * its product, so it waits in a list of unclaimed ones until TakeReceipts pairs it with a purchase
 * that pxPlatformPayRMB wrote down. InitChargeData sends what was left for the current role.
 */
#include <algorithm>

#include "core/split.h"
#include "data/charge/charge_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/base/log.h"
#include "engine/text.h"
#include "enums/functions.h"
#include "enums/payment.h"
#include "framework/dots/function_switches.h"
#include "platform/editions/own_editions.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"
#include "shell/input_blocker.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

constexpr CSharpCallJavaBridge kAppStoreSdk("AppStoreGameSDK");

int64_t CurrentRole() { return RoleDataCenter::Info().roleKey; }  // 0 without one

bool IsOff(EmFunctionID function) {
  return FunctionOpenMgr::Current().CheckFunctionOffByGM(static_cast<int>(function));
}

// Nobody takes payments outside the store, so those products and choices are paid nowhere.
bool IsPaidInStore(const ChargeTemplateVO& row) {
  // With VANTOR_IOS_CHARGE off, the store takes the remaining rows. With it on, it takes them only
  // while VANTOR_PANEL_OPEN is on and isChooseVantor is false.
  if (row.platform == ChargeDataCenter::TempAppId) return false;
  const bool outside = IsOff(EmFunctionID::VANTOR_PANEL_OPEN) || ChargeDataCenter::isChooseVantor;
  return IsOff(EmFunctionID::VANTOR_IOS_CHARGE) || !outside;
}

// "role#order#price#product", oldest first. Cancelled ones stay, so a receipt belongs to the newest purchase
// of its product, and the oldest leave.
constexpr size_t kPurchasesKept = 50;
ChargeReceiptStorage Purchased() { return {"orders", 0}; }

void WriteDown(std::string_view purchase) {
  Purchased().AddReceiptToLocal(purchase);
  // One purchase is added at a time, so dropping one is enough: the 51st pushes out the first.
  if (const auto all = Purchased().GetReceipts(); all.size() > kPurchasesKept)
    Purchased().RemoveReceiptToLocal(all.front());
  ChargeReceiptStorage::Save();
}

// "product#receipt": those without a purchase so far.
ChargeReceiptStorage Unclaimed() { return {"unclaimed", 0}; }

}  // namespace

const StoreRow GooglePlayPlatform::kStore = {
    .key = "googleplay",
    .script = "chargeAndroidgoogle.py",
    .separator = '|',
    .fields = {"transactionid", "inappDataSignature", "money", "orderId", "packageName", "productId",
               "purchaseTime", "purchaseState", "developerPayload", "purchaseToken"},
    .accepted = EmPayOrderReturnCode::GOOGLECHARGE_SUCC,
    .used = EmPayOrderReturnCode::GOOGLECHARGE_SUCC};

void GooglePlayPlatform::InitChargeData() { receipts_.SendLeft(CurrentRole()); }

void GooglePlayPlatform::OnReceipt(const SdkReport& report) {
  ForceInputCtrl::HideForceInputPanel();
  // A readable report of failure ends quietly here, while an unreadable one goes on to
  // PaymentFailed.
  if (report.code != SdkReport::kUnreadable && !report.good) return;
  auto* store = dynamic_cast<GooglePlayPlatform*>(&PlatformManager::Binding());
  if (!store || !report.good || report.data.empty()) return sdk::PaymentFailed();
  if (store->receipts_.IsKnown(report.data)) return;
  // Kept and saved before it is sent, so that SendLeft still has it if the sending fails or the
  // game ends.
  store->receipts_.Keep(CurrentRole(), report.data);
  ChargeReceiptStorage::Save();
  store->receipts_.Send(CurrentRole(), report.data);
}

// The three fields are in the order in which TakeReceipts joins them.
const StoreRow AppStorePlatform::kStore = {.key = "",
                                           .script = "chargeAppstore.py",
                                           .separator = '#',
                                           .fields = {"orderId", "amount", "chargeData"},
                                           .accepted = EmPayOrderReturnCode::APPSTORECHARGE_SUCC,
                                           .used = EmPayOrderReturnCode::APPSTORECHARGE_CHARGEDATA_USED};

void AppStorePlatform::InitChargeData() {
  if (!std::exchange(started_, true)) kAppStoreSdk.CallMethodReturnVoid("SDKInitCharge");
  // Comes before SendLeft, which then sends the newly paired receipts too.
  TakeReceipts(/*live=*/false);
  receipts_.SendLeft(CurrentRole());
}

bool AppStorePlatform::pxPlatformPayRMB(const std::string& orderID, const ChargeTemplateVO& row) {
  if (!IsPaidInStore(row)) return false;
  const std::string price = Purchases::PriceText(row);
  // Must be written before the SDK is called, since the receipt brings back neither role, order
  // nor price. Role 7 buying gem6 for 6 under order 1001 gives "7#1001#6#gem6".
  WriteDown(Join(CurrentRole(), '#', orderID, '#', price, '#', row.appstoreType));
  kAppStoreSdk.CallMethodReturnVoid("SDKBuyProduct", {orderID, price, row.appstoreType});
  return true;
}

void AppStorePlatform::OnReceipt(const SdkReport& report) {
  ForceInputCtrl::HideForceInputPanel();
  auto* store = dynamic_cast<AppStorePlatform*>(&PlatformManager::Binding());
  const auto parts = Split(report.data, '#', EmptyPieces::Kept);
  if (!store || parts.size() != 2 || parts[0].empty() || parts[1].empty()) return sdk::PaymentFailed();
  if (store->receipts_.IsKnown(parts[1])) return;
  // Saved before the pairing, so a receipt that finds no purchase now is tried again by the next
  // TakeReceipts.
  Unclaimed().AddReceiptToLocal(report.data);
  ChargeReceiptStorage::Save();
  store->TakeReceipts(/*live=*/true);
}

// Pairs waiting receipts with purchases. "gem6#R1" and "7#1001#6#gem6" become "1001#6#R1", kept
// for role 7.
void AppStorePlatform::TakeReceipts(bool live) {
  std::vector<std::string> of_this_role;
  for (const std::string& receipt : Unclaimed().GetReceipts()) {
    const size_t end = receipt.find('#');
    const std::string product = receipt.substr(0, end);
    auto purchases = Purchased().GetReceipts();
    std::ranges::reverse(purchases);
    // The '#' before the product keeps gem6 from matching a purchase of biggem6.
    const auto purchase = std::ranges::find_if(
        purchases, [&](const std::string& each) { return each.ends_with('#' + product); });
    if (purchase == purchases.end()) continue;
    const auto bought = Split(*purchase, '#', EmptyPieces::Kept);
    const int64_t role = ParseNumber<int64_t>(bought[0]).value_or(0);
    const std::string paid = Join(bought[1], '#', bought[2], receipt.substr(end));
    receipts_.Keep(role, paid);
    // A receipt of another role is only kept, under that role, until its own InitChargeData.
    if (role == CurrentRole()) of_this_role.push_back(paid);
    // The used purchase goes, so the next receipt of this product takes the next older one.
    Purchased().RemoveReceiptToLocal(*purchase);
    Unclaimed().RemoveReceiptToLocal(receipt);
  }
  ChargeReceiptStorage::Save();
  if (!live) return;  // they are sent with the others that were left
  for (const std::string& receipt : of_this_role) receipts_.Send(CurrentRole(), receipt);
}

}  // namespace game
