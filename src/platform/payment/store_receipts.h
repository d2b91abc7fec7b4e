#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"
#include "platform/payment/receipt_storage.h"

namespace game {

enum class EmPayOrderReturnCode : int32_t;

// How a store's receipts are put to the login server.
struct StoreRow {
  std::string_view key;  // of the stored receipts
  std::string_view script;
  char separator;
  std::vector<std::string_view> fields;  // of the form: the receipt's parts, the order's number first
  EmPayOrderReturnCode accepted;
  EmPayOrderReturnCode used;  // accepted before
};

// Keeps each receipt until the login server has taken it, over restarts and changes of the role.
class StoreReceipts : public Object {
 public:
  explicit StoreReceipts(const StoreRow& row) : row_(row) {}

  ChargeReceiptStorage Of(int64_t role) const { return {row_.key, role}; }
  // True for one that the store tells of again.
  bool IsKnown(std::string_view receipt) const;
  void Keep(int64_t role, const std::string& receipt) const;  // reaches the device with the next Save()
  // For one that has just been paid and kept.
  void Send(int64_t role, const std::string& receipt);
  // Those of this role that were left, and those that came while nobody was logged in: newest first, one
  // after another. A refused one stays and holds up none.
  void SendLeft(int64_t role);

 private:
  struct Upload {
    int64_t role;
    std::vector<std::string> receipts;  // the last one is next
    bool live;
  };
  int64_t OrderOf(std::string_view receipt) const;
  void SendLeftLater();  // after the login server couldn't be reached
  void Next(Upload upload);
  void OnAnswer(const Upload& upload, const std::string& receipt, std::string_view answer);

  const StoreRow& row_;
  std::set<std::string> under_way_;
};

}  // namespace game
