#include "platform/payment/receipt_storage.h"

#include <algorithm>

#include "core/split.h"
#include "engine/base/log.h"
#include "engine/preferences.h"

namespace game {
namespace {

// Each receipt is followed by a mark, for which another character stands within a receipt.
constexpr char kReceiptEnd = '@', kEndWithin = '\x01';

std::string Replaced(std::string text, char old, char fresh) {
  std::ranges::replace(text, old, fresh);
  return text;
}

}  // namespace

ChargeReceiptStorage::ChargeReceiptStorage(std::string_view keyName, int64_t roleKey)
    : key_(Join("dickey", keyName, roleKey)) {}

std::vector<std::string> ChargeReceiptStorage::GetReceipts() const {
  const std::string stored = Preferences::Current().GetString(key_);
  std::vector<std::string> receipts;
  for (const std::string_view receipt : Split(stored, kReceiptEnd, EmptyPieces::Dropped))
    receipts.push_back(Replaced(std::string(receipt), kEndWithin, kReceiptEnd));
  return receipts;
}

void ChargeReceiptStorage::AddReceiptToLocal(std::string_view receiptValue) const {
  auto receipts = GetReceipts();
  if (receiptValue.empty() || std::ranges::count(receipts, receiptValue)) return;
  receipts.emplace_back(receiptValue);
  Store(receipts);
}

void ChargeReceiptStorage::RemoveReceiptToLocal(std::string_view receiptData) const {
  auto receipts = GetReceipts();
  if (std::erase(receipts, receiptData) > 0) Store(receipts);
}

void ChargeReceiptStorage::Store(const std::vector<std::string>& receipts) const {
  std::string all;
  for (const std::string& receipt : receipts) all += Replaced(receipt, kReceiptEnd, kEndWithin) + kReceiptEnd;
  Preferences::Current().SetString(key_, all);
}

void ChargeReceiptStorage::Save() { Preferences::Current().Save(); }

}  // namespace game
