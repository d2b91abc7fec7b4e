#pragma once

#include <string>
#include <vector>

#include "core/deadline.h"
#include "protocol/charge.h"
#include "protocol/month_card.h"

namespace game {

enum class EmMonthCardType : int32_t;
struct ChargeTemplateVO;

struct ChargeState {
  // Null until it comes. Its `chargeFirst` is 0 until the offer is bought.
  Shared<GC_Charge_First_By_Day_Msg> firstRechargeDayInfo;
  std::vector<Shared<ChargeFirstDoubleInfo>> chargeFirstDouble;
  std::vector<Shared<MonthCardInfo>> monthCardList;
  Shared<GC_Get_SeckillCharge_Msg> bestSellData;  // null until it comes
  bool canPlayFirstRechargeReward = false;
  bool hasGetDailyVipGifBag = false;
  bool newDayPrivileRedpoint = false;  // the next list of cards may light their dot
};

// What the player has bought for money, and what this edition sells. A miss is null.
class ChargeDataCenter {
 public:
  static constexpr int32_t DayHaveSec = 86400;
  static constexpr int32_t APPSTORE = 1, ANDROID = 2;  // kinds of stores
  using Product = Ptr<const ChargeTemplateVO>;

  static constexpr std::string_view TempAppId = "9000000047";  // `platform` of the testers' products
  // Outlives the login: the player has chosen to pay outside the store.
  static inline bool isChooseVantor = false;

  static ChargeState& State();

  static bool IsFirstRechargeOver();
  static bool NewFirstRechargeGiftIsOpen();
  static bool IsFitToShowBestSellOpen();
  static Deadline GetBestSellEnd();

  static std::vector<Product> GetChargeStatusTempData();  // the edition's products
  static Product GetChargeTemplateVOByStatus(int32_t status);
  static Product GetChargeTemplateVOByMonthCardType(EmMonthCardType first, EmMonthCardType second = {});
  static std::string GetPriceWithMultilanguage(int32_t id);
  static void ChooseWayToCharge(const ChargeTemplateVO& chargeVO);

  static Shared<MonthCardInfo> GetMonthCardInfo(int32_t chargeId);
  static Shared<MonthCardInfo> GetMonthCardInfoByMonthType(EmMonthCardType monthCardType);
  // Extra daily attempts: those that the player has by a running month card, and those that one would bring.
  static int32_t ExtraTriesOfCard();
  static int32_t ExtraTriesWithCard();
  static int64_t MonthCardTimeLeft();  // milliseconds left; -1 without a card
  static bool GetIsFirstMonthCard();
  static bool GetIsFirstWeekCard();
  struct CardTime {
    int32_t days = 0;
    int64_t remain = 0;  // milliseconds, on the last day only
  };
  static CardTime GetMonthCardRemainTime(const Shared<MonthCardInfo>& monthCard);
  static int32_t GetMonthCardRemainTimeInt(const MonthCardInfo& monthCard);  // whole days
};

// A base of the panel that lets the player choose how to pay.
class PaymentChoiceScreen {
 public:
  virtual ~PaymentChoiceScreen() = default;
  virtual void SetChargeTmpl(const ChargeTemplateVO& product) = 0;
};

}  // namespace game
