#pragma once

#include <any>
#include <memory>

#include "engine/base/shared.h"

namespace game {

// What a cell shows, if that is no record: a row of a table, or a plain value, which lives as long as this.
template <class T>
class Item : public Ptr<const T> {
 public:
  using Ptr<const T>::Ptr;
  Item() = default;
  explicit Item(std::shared_ptr<const T> value) : Ptr<const T>(value.get()), value_(std::move(value)) {}

 private:
  std::shared_ptr<const T> value_;
};

// One item of a list, of whatever kind the list is: a shared record, a row of a table, or a plain value.
class CellData {
 public:
  CellData() = default;
  template <class T>
  requires std::is_base_of_v<Record, T> CellData(const Shared<T>& record) : data_(Shared<Record>(record)) {}
  template <class T>
  CellData(const T* row) : data_(Ptr<const T>(row)) {}
  template <class T>
  CellData(Ptr<T> row) : data_(Ptr<const T>(row)) {}
  template <class T>
  requires(!std::is_pointer_v<T> && !std::is_base_of_v<CellData, T>) explicit CellData(T value)
      : data_(std::make_shared<const T>(std::move(value))) {}

  bool IsNone() const { return !data_.has_value(); }
  bool IsRecord() const { return data_.type() == typeid(Shared<Record>); }

  // A Shared<T> for records and an Item<T> for the rest, which is null without data. Another kind of item
  // than the list holds throws GameError.
  template <class T>
  auto As() const {
    if constexpr (std::is_base_of_v<Record, T>) {
      const auto* record = std::any_cast<Shared<Record>>(&data_);
      if (!record && !IsNone()) ThrowBadCast(data_.type(), typeid(T));
      return record ? record->template As<T>() : Shared<T>();
    } else {
      if (const auto* row = std::any_cast<Ptr<const T>>(&data_)) return Item<T>(row->Get());
      const auto* value = std::any_cast<std::shared_ptr<const T>>(&data_);
      if (!value && !IsNone()) ThrowBadCast(data_.type(), typeid(T));
      return value ? Item<T>(*value) : Item<T>();
    }
  }

 private:
  std::any data_;
};

}  // namespace game
