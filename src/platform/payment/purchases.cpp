#include "platform/payment/purchases.h"

#include <cmath>
#include <optional>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/charge/recharge_manager.h"
#include "data/items/after_rewards.h"
#include "data/login_timers.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "engine/http.h"
#include "engine/tapped_spot.h"
#include "engine/text.h"
#include "enums/payment.h"
#include "framework/ui_context.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/OperationLevelRecommendedPanel.h"
#include "panels/UIRechargeRebateOperationPanel.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "platform/platform_manager.h"
#include "protocol/charge.h"
#include "shell/download_manager.h"
#include "shell/input_blocker.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

using enum EmPayOrderReturnCode;

// Touches are blocked while an order is asked for, and free again when the login ends meanwhile.
struct ChargeBlock {
  ChargeBlock() { PlatformManager::ShowForceInputWhenStartCharge(); }
  ~ChargeBlock() { ForceInputCtrl::HideForceInputPanel(); }
};

struct OrderRequest : Object {
  std::optional<ChargeBlock> block;
};
PerLogin<OrderRequest> order_request;

std::string OrderAddress(const ChargeTemplateVO& row) {
  const DownloadManager& settings = DownloadManager::Instance();
  return settings.loginServerInfo + "chargeOrderServlet.py?" +
         settings.SignedQuery({{"passportId", LoginAccount::Current().userID},
                               {"humanId", Join(RoleDataCenter::Info().roleKey)},
                               {"sdkUin", PlatformManager::GetSDKUin()},
                               {"productId", Join(row.statusID)},
                               {"appId", settings.AppId},
                               {"serverId", GameServers::Current().GetEffectServerId()},
                               {"gameCode", std::string(DownloadManager::gameCode)}});
}

void ShowOrderRefused(int32_t code) {
  KXDebug::LogRecharge(Join("GetRechargeOrdFailed : ", code));
  MUtils::ShowNoticeWithoutCancel(Purchases::TextOfCode(code));
}

// "code&order"; what can't be read is a refused order.
void OnReceiveOrdRespon(std::string_view answer, const ChargeTemplateVO& row) {
  const size_t end = std::min(answer.find('&'), answer.size());
  const auto code = ParseNumber<int32_t>(answer.substr(0, end));
  const std::string order(TrimBlanks(answer.substr(std::min(end + 1, answer.size()))));
  constexpr auto kRefused = static_cast<int32_t>(CHARGEORDER_FAIL);
  if (code != static_cast<int32_t>(CHARGEORDER_SUCC) && code != static_cast<int32_t>(QQGAMEBUYGOODS_SUCC))
    return ShowOrderRefused(code.value_or(kRefused));
  const auto id = PlatformManager::ParseOrderId(order);
  if (!id) return ShowOrderRefused(kRefused);
  KXDebug::LogRecharge(Join("GetRechargeOrdSuccess : ", id->orderId));
  RechargeManager::HandOver(id->orderId);
  if (PlatformManager::Recharge(id->url, row)) RechargeManager::Remember(id->orderId);
}

// Comes after all that the purchase has brought, as closing it would seem to bring what lies below.
void OfferAccount() {
  constexpr std::string_view kGifts[] = {panels::OperationLevelRecommendedPanel,
                                         panels::UIRechargeRebateOperationPanel};
  for (const std::string_view gift : kGifts) {
    if (IsLocalPanelOpen(gift)) return WhenPanelCloses(gift, OfferAccount);
  }
  Open(panels::GuestBindNoticeInGame);
}

}  // namespace

int64_t Purchases::PriceOf(const ChargeTemplateVO& row) {
  return std::llround(static_cast<double>(row.chargeRmb) * 100);
}

std::string Purchases::PriceText(const ChargeTemplateVO& row) {
  return Format("{0:0.##}", static_cast<double>(PriceOf(row)) / 100);
}

std::string Purchases::TextOfCode(int32_t code) {
  const std::string_view name = NameOf(EmPayOrderReturnCode{code});
  return HasText(name) ? TextOf(name) : TextOf("Pay_Refused", code);
}

void Purchases::SDKRecharge(const ChargeTemplateVO& row) {
  if (TappedSpot::IsTooSoonToOrder()) return;  // that agrees to nothing
  if (!DownloadManager::Instance().directlyRecharge) return Recharge(row);
  UIPopTipsManager::PopText(Localization::Get("直充通道。。。"));
  ChargeCGMessage::CG_Charge_Direct(row.ID);
}

void Purchases::Recharge(const ChargeTemplateVO& row) {
  if (PriceOf(row) % PlatformManager::Binding().PriceUnit() != 0) {
    LogError("this edition can't ask for the price of product ", row.ID);
    return MUtils::ShowNoticeWithoutCancel(TextOf("Pay_Unavailable"));
  }
  KXDebug::LogRecharge("Recharge Start");
  OrderRequest& request = *order_request;
  request.block.emplace();
  const auto own = PlatformManager::Binding().PlatformCustomOrderIdUrl(row);
  const auto answered = [&request, &row](const HttpReply& reply) {
    if (!reply.Ok()) LogError("request pay order error,error is:", reply.message);
    OnReceiveOrdRespon(reply.Ok() ? std::string_view(reply.body) : "", row);
    request.block.reset();
  };
  Http::Current().Send({.url = own.value_or(OrderAddress(row))}, {&request, answered});
}

void Purchases::OnBuySuccess() {
  ChargeCGMessage::CG_Charge_Info(true);
  const int64_t paid = RechargeManager::AskAboutAll();
  constexpr int64_t kOthersLoad = 500;
  if (LoginAccount::Current().isGuest)
    AfterRewards([] { StartLoginTimer("account offer", kOthersLoad, OfferAccount); });
  Analytics::Get().SendRevenue(paid);
}

void Purchases::OnVerifyingUpdate() { RechargeManager::AskAboutAll(); }

}  // namespace game
