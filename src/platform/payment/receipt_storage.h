#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// A list of receipts or purchases that outlives the program, for one role. Changes reach the device with the
// next Save(), all of them or none.
class ChargeReceiptStorage {
 public:
  ChargeReceiptStorage(std::string_view keyName, int64_t roleKey);

  std::vector<std::string> GetReceipts() const;  // oldest first
  // Nothing empty is stored, and nothing twice.
  void AddReceiptToLocal(std::string_view receiptValue) const;
  void RemoveReceiptToLocal(std::string_view receiptData) const;
  static void Save();

 private:
  void Store(const std::vector<std::string>& receipts) const;

  std::string key_;
};

}  // namespace game
