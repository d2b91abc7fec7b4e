#pragma once

#include "platform/editions/edition_platform.h"
#include "platform/payment/store_receipts.h"

// The editions of which a row says too little.
namespace game {

class GooglePlayPlatform : public EditionPlatform {
 public:
  using EditionPlatform::EditionPlatform;
  void InitChargeData() override;
  // Each part of a receipt follows a '|'.
  static void OnReceipt(const SdkReport& report);

 private:
  StoreReceipts receipts_{kStore};
  static const StoreRow kStore;
};

// Its store tells only the product of a receipt, so every purchase is written down before the store hears of
// it.
class AppStorePlatform : public EditionPlatform {
 public:
  using EditionPlatform::EditionPlatform;
  void InitChargeData() override;
  bool pxPlatformPayRMB(const std::string& orderID, const ChargeTemplateVO& row) override;
  static void OnReceipt(const SdkReport& report);  // "product#receipt"

 private:
  void TakeReceipts(bool live);  // those of purchases by this role

  bool started_ = false;
  StoreReceipts receipts_{kStore};
  static const StoreRow kStore;
};

// The SDK asks for a signature of the login server before it takes the money.
namespace vantor {

void OnPay(const SdkReport& report);
void SignForPhone(const SdkReport& report);
void PaidByPhone(const SdkReport& report);

}  // namespace vantor
}  // namespace game
