#pragma once

#include "core/bytes/binary_utility.h"

namespace game {

// A growing buffer with one position for reading and writing; numbers stand high byte first. Reading a number
// beyond the end throws GameError.
class ByteArray {
 public:
  using Storage = std::vector<uint8_t>;
  static constexpr uint32_t DEFAULT_SIZE = 16;

  explicit ByteArray(uint32_t size = DEFAULT_SIZE) : data_(size) {}
  explicit ByteArray(Storage src) : data_(std::move(src)) {}

  void ensureCapacity(int32_t length);
  void writeBoolean(bool value) { Put(value); }
  void writeByte(int32_t value) { Put(static_cast<uint8_t>(value)); }
  void writeChar(char16_t value) { Put(value); }
  void writeShort(int32_t value) { Put(static_cast<int16_t>(value)); }
  void writeInt(int32_t value) { Put(value); }
  void writeLong(int64_t value) { Put(value); }
  void writeByteArray(BinaryUtility::Source src);
  void writeUTF(std::string_view str) { writeByteArray(getByteArrFromUTF(str)); }
  // The text behind its length in two bytes; a longer one than they can count throws GameError.
  static Storage getByteArrFromUTF(std::string_view str);

  bool readBoolean() { return Take<bool>(); }
  int8_t readByte() { return Take<int8_t>(); }
  uint8_t readUnsignedByte() { return Take<uint8_t>(); }
  char16_t readChar() { return Take<char16_t>(); }
  int16_t readShort() { return Take<int16_t>(); }
  uint16_t readUnsignedShort() { return Take<uint16_t>(); }
  int32_t readInt() { return Take<int32_t>(); }
  int64_t readLong() { return Take<int64_t>(); }
  // A length of -1, or one that is too large, means the rest.
  Storage readByteArray(int32_t length);
  Storage readByteArray(int32_t off, int32_t length) const;
  std::string readUTF();

  void skip(int32_t length);  // stays within the storage
  int32_t getPos() const { return current_pos_; }
  void resetPosition() { current_pos_ = 0; }
  Storage toByteArray() const { return readByteArray(0, current_pos_); }
  int32_t getLength() const { return static_cast<int32_t>(data_.size()); }  // of the storage
  void close() { *this = ByteArray(0); }

  static std::vector<int32_t> bytesToInts(BinaryUtility::Source bytes);
  static Storage intsToBytes(std::span<const int32_t> ints);

 private:
  template <class T>
  void Put(T value) {
    writeByteArray(BinaryUtility::toBytes(value, true));
  }
  template <class T>
  T Take() {
    bool success = false;
    const T value = BinaryUtility::Read<T>(data_, current_pos_, success, true);
    if (!success) throw GameError("reading beyond the end of a ByteArray");
    return value;
  }

  int32_t current_pos_ = 0;
  Storage data_;
};

}  // namespace game
