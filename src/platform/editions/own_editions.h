#pragma once

#include "platform/editions/edition_platform.h"
#include "platform/payment/store_receipts.h"
#include "platform/web_social.h"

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
  void TakeReceipts(bool live);  // gives each to the role that has paid

  bool started_ = false;
  StoreReceipts receipts_{kStore};
  static const StoreRow kStore;
};

// Posts links by its SDK, which tells later whether the player has done so.
class TalvikPlatform : public EditionPlatform {
 public:
  using EditionPlatform::EditionPlatform;
  static void OnShare(const SdkReport& report);
  static void OnFriends(const SdkReport& report);  // {"friendList": [...], "next": whether more follow}
  static std::string Channel();                    // of the advertisement that has brought the player

 private:
  struct Feed : WebSocial {
    bool PostLink(const std::string& text, const std::string& link, Callback<> posted) override;
  } feed_;
};

// The SDK asks for a signature of the login server before it takes the money.
namespace vantor {

void OnPay(const SdkReport& report);
void SignForIos(const SdkReport& report);
void PaidOnIos(const SdkReport& report);

}  // namespace vantor
}  // namespace game
