#include <algorithm>

#include "core/split.h"
#include "data/charge/charge_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/base/log.h"
#include "platform/editions/own_editions.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"
#include "shell/input_blocker.h"
#include "tables/rows/recharge.h"
#include "ui/framework/dots/function_switches.h"

namespace game {
namespace {

constexpr CSharpCallJavaBridge kAppStoreSdk("AppStoreGameSDK");

int64_t CurrentRole() { return RoleDataCenter::Info().roleKey; }  // 0 without one

bool IsOff(EmFunctionID function) {
  return FunctionOpenMgr::Current().CheckFunctionOffByGM(static_cast<int>(function));
}

// Nobody takes payments outside the store, so those products and choices are paid nowhere.
bool IsPaidInStore(const ChargeTemplateVO& row) {
  if (row.platform == ChargeDataCenter::TempAppId) return false;
  const bool outside = IsOff(EmFunctionID::VANTOR_PANEL_OPEN) || ChargeDataCenter::isChooseVantor;
  return IsOff(EmFunctionID::VANTOR_IOS_CHARGE) || !outside;
}

// "order#price#product", by role. Cancelled ones stay, so the newest are tried first and the oldest leave.
constexpr size_t kPurchasesKept = 20;
ChargeReceiptStorage PurchasesOf(int64_t role) { return {"orders", role}; }

void WriteDown(int64_t role, std::string_view purchase) {
  const ChargeReceiptStorage purchases = PurchasesOf(role);
  purchases.AddReceiptToLocal(purchase);
  if (const auto all = purchases.GetReceipts(); all.size() > kPurchasesKept)
    purchases.RemoveReceiptToLocal(all.front());
  ChargeReceiptStorage::Save();
}

// "product#receipt": what no purchase of a role has claimed yet.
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
  auto* store = dynamic_cast<GooglePlayPlatform*>(&PlatformManager::Binding());
  if (report.code != SdkReport::kUnreadable && !report.good) return ForceInputCtrl::HideForceInputPanel();
  if (!store || !report.good || report.data.empty()) return sdk::PaymentFailed();
  if (store->receipts_.IsSettled(report.data)) return;
  store->receipts_.Of(CurrentRole()).AddReceiptToLocal(report.data);
  ChargeReceiptStorage::Save();
  store->receipts_.Send(CurrentRole(), report.data);
}

const StoreRow AppStorePlatform::kStore = {.key = "",
                                           .script = "chargeAppstore.py",
                                           .separator = '#',
                                           .fields = {"orderId", "amount", "chargeData"},
                                           .accepted = EmPayOrderReturnCode::APPSTORECHARGE_SUCC,
                                           .used = EmPayOrderReturnCode::APPSTORECHARGE_CHARGEDATA_USED};

void AppStorePlatform::InitChargeData() {
  if (!std::exchange(started_, true)) kAppStoreSdk.CallMethodReturnVoid("SDKInitCharge");
  TakeReceipts(false);
  receipts_.SendLeft(CurrentRole());
}

bool AppStorePlatform::pxPlatformPayRMB(const std::string& orderID, const ChargeTemplateVO& row) {
  if (!IsPaidInStore(row)) return false;
  const std::string price = Purchases::PriceText(row);
  WriteDown(CurrentRole(), Join(orderID, '#', price, '#', row.appstoreType));
  kAppStoreSdk.CallMethodReturnVoid("SDKBuyProduct", {orderID, price, row.appstoreType});
  return true;
}

void AppStorePlatform::OnReceipt(const SdkReport& report) {
  auto* store = dynamic_cast<AppStorePlatform*>(&PlatformManager::Binding());
  const auto parts = Split(report.data, '#', EmptyPieces::Kept);
  if (!store || parts.size() != 2 || parts[0].empty() || parts[1].empty()) return sdk::PaymentFailed();
  if (store->receipts_.IsSettled(parts[1])) return;
  Unclaimed().AddReceiptToLocal(report.data);
  ChargeReceiptStorage::Save();
  store->TakeReceipts(true);
}

void AppStorePlatform::TakeReceipts(bool live) {
  const int64_t role = CurrentRole();
  std::vector<std::string> taken;
  for (const std::string& receipt : Unclaimed().GetReceipts()) {
    const size_t end = receipt.find('#');
    const std::string product = receipt.substr(0, end);
    auto purchases = PurchasesOf(role).GetReceipts();
    std::ranges::reverse(purchases);
    const auto purchase = std::ranges::find_if(
        purchases, [&](const std::string& each) { return each.ends_with('#' + product); });
    if (purchase == purchases.end()) continue;
    taken.push_back(purchase->substr(0, purchase->size() - product.size()) + receipt.substr(end + 1));
    receipts_.Of(role).AddReceiptToLocal(taken.back());
    PurchasesOf(role).RemoveReceiptToLocal(*purchase);
    Unclaimed().RemoveReceiptToLocal(receipt);
  }
  ChargeReceiptStorage::Save();
  if (!live) return;  // they are sent with the others that were left
  for (const std::string& receipt : taken) receipts_.Send(role, receipt);
}

}  // namespace game
