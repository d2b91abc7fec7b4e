#pragma once

#include <cstdint>
#include <string>

namespace game {

struct ChargeTemplateVO;

// Buys for money: the login server makes an order, the edition's SDK takes the money, and RechargeManager
// asks until the goods have come. All of it ends with the login, but for the orders that it remembers.
class Purchases {
 public:
  static void SDKRecharge(const ChargeTemplateVO& row);  // what every buy button calls
  static void Recharge(const ChargeTemplateVO& row);     // never as a direct charge
  // A payment is reported: the newest order is taken for the paid one.
  static void OnBuySuccess();
  static void OnVerifyingUpdate();  // the store still checks a payment: only its order is asked about

  // In hundredths of the edition's money.
  static int64_t PriceOf(const ChargeTemplateVO& row);
  static std::string PriceText(const ChargeTemplateVO& row);  // such as 4.99 or 6
  // What players read of a refusal. Codes that only a broken client can get share one text.
  static std::string TextOfCode(int32_t code);
};

}  // namespace game
