#include "platform/payment/store_receipts.h"

#include <algorithm>

#include "core/digest.h"
#include "core/kx_debug.h"
#include "core/split.h"
#include "data/charge/recharge_manager.h"
#include "data/login_timers.h"
#include "data/role/role_data_center.h"
#include "engine/http.h"
#include "engine/text.h"
#include "platform/editions/sdk_events.h"
#include "platform/payment/purchases.h"
#include "shell/download_manager.h"
#include "shell/notices.h"

namespace game {
namespace {

constexpr int64_t kNobody = 0, kUnknown = 0;  // a role and an order
constexpr size_t kKnownKept = 50;

// Digests of what has been kept, since stores repeat a receipt until they know that it has arrived.
ChargeReceiptStorage KnownReceipts() { return {"known", kNobody}; }

bool IsSignedIn(int64_t role) { return role == RoleDataCenter::Info().roleKey; }

// The order is the purchase's; what follows it is the store's receipt.
std::string DigestOf(std::string_view receipt, char separator) {
  return Md5(receipt.substr(receipt.rfind(separator) + 1));
}

}  // namespace

bool StoreReceipts::IsKnown(std::string_view receipt) const {
  return std::ranges::count(KnownReceipts().GetReceipts(), DigestOf(receipt, row_.separator)) > 0;
}

void StoreReceipts::Keep(int64_t role, const std::string& receipt) const {
  Of(role).AddReceiptToLocal(receipt);
  KnownReceipts().AddReceiptToLocal(DigestOf(receipt, row_.separator));
  if (const auto all = KnownReceipts().GetReceipts(); all.size() > kKnownKept)
    KnownReceipts().RemoveReceiptToLocal(all.front());
}

int64_t StoreReceipts::OrderOf(std::string_view receipt) const {
  return ParseNumber<int64_t>(receipt.substr(0, receipt.find(row_.separator))).value_or(kUnknown);
}

void StoreReceipts::Send(int64_t role, const std::string& receipt) { Next({role, {receipt}, true}); }

void StoreReceipts::SendLeft(int64_t role) {
  for (const std::string& receipt : Of(kNobody).GetReceipts()) {
    if (under_way_.contains(receipt)) continue;
    Of(role).AddReceiptToLocal(receipt);
    Of(kNobody).RemoveReceiptToLocal(receipt);
  }
  ChargeReceiptStorage::Save();
  Next({role, Of(role).GetReceipts(), false});
}

void StoreReceipts::SendLeftLater() {
  constexpr int64_t kDelay = 10'000;
  const int64_t role = RoleDataCenter::Info().roleKey;
  if (role == kNobody) return;  // the next login sends them
  StartLoginTimer(std::string(row_.script), kDelay, Callback<>(this, [this, role] { SendLeft(role); }));
}

void StoreReceipts::Next(Upload upload) {
  if (upload.receipts.empty()) return;
  const std::string receipt = std::move(upload.receipts.back());
  upload.receipts.pop_back();
  const auto parts = Split(receipt, row_.separator, EmptyPieces::Kept);
  if (parts.size() != row_.fields.size()) {
    LogError("a receipt for ", row_.script, " has ", parts.size(), " parts");
    if (upload.live) sdk::PaymentFailed();
    return Next(std::move(upload));
  }
  if (!under_way_.insert(receipt).second) return Next(std::move(upload));
  HttpFields form;
  for (size_t i = 0; i < parts.size(); ++i) form.emplace_back(row_.fields[i], parts[i]);
  const auto answered = [this, upload = std::move(upload), receipt](const HttpReply& reply) {
    under_way_.erase(receipt);
    if (!reply.Ok()) {
      LogWarning(row_.script, " can't be reached; the receipt is kept");
      const int64_t order = OrderOf(receipt);
      if (upload.live && order != kUnknown && IsSignedIn(upload.role)) RechargeManager::TellToWait(order);
      return SendLeftLater();
    }
    OnAnswer(upload, receipt, reply.body);
    Next(upload);
  };
  Http::Current().Send(
      HttpRequest::Form(Join(DownloadManager::Instance().loginServerInfo, row_.script), form),
      {this, answered});
}

void StoreReceipts::OnAnswer(const Upload& upload, const std::string& receipt, std::string_view answer) {
  const auto code = ParseNumber<int32_t>(answer.substr(0, answer.find('&')));
  KXDebug::LogRecharge(Join(row_.script, " ", code.value_or(-1)));
  const int64_t order = IsSignedIn(upload.role) ? OrderOf(receipt) : kUnknown;
  if (code == static_cast<int32_t>(row_.accepted) || code == static_cast<int32_t>(row_.used)) {
    Of(upload.role).RemoveReceiptToLocal(receipt);
    ChargeReceiptStorage::Save();
    if (order == kUnknown) return;
    const bool was_answer_lost = RechargeManager::IsAwaited(order);
    if (code == static_cast<int32_t>(row_.accepted) || was_answer_lost) RechargeManager::AddOrder(order);
  } else if (RechargeManager::EndWait(order) || upload.live) {
    MUtils::ShowNoticeWithoutCancel(Purchases::TextOfCode(code.value_or(-1)));
  }
}

}  // namespace game
