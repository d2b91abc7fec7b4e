/*
 * Packs numbers, texts and bytes into one growing storage and takes them out again. Writing and
 * reading share one position, so what was written is read back only after resetPosition().
 * toByteArray() cuts at that position, while getLength() also counts the spare room behind it.
 */
#include "core/bytes/byte_array.h"

namespace game {

void ByteArray::ensureCapacity(int32_t length) {
  // An exact fit grows too: 16 bytes for 16 free ones leave a storage of 48.
  if (length > 0 && length >= getLength() - current_pos_)
    data_.resize(data_.size() + 2 * static_cast<size_t>(length));
}

void ByteArray::writeByteArray(BinaryUtility::Source src) {
  ensureCapacity(static_cast<int32_t>(src.size()));
  BinaryUtility::writeBytes(data_, current_pos_, src);
}

ByteArray::Storage ByteArray::getByteArrFromUTF(std::string_view str) {
  if (str.size() > UINT16_MAX) throw GameError(Join("a text of ", str.size(), " bytes is too long"));
  ByteArray bytes;
  // The short keeps the low 16 bits: 40000 is stored as -25536, and readUnsignedShort() gives
  // 40000 again.
  bytes.writeShort(static_cast<int32_t>(str.size()));
  bytes.writeByteArray(BinaryUtility::stringToBytes(str));
  return bytes.toByteArray();
}

ByteArray::Storage ByteArray::readByteArray(int32_t length) {
  Storage bytes = readByteArray(current_pos_, length);
  current_pos_ += static_cast<int32_t>(bytes.size());
  return bytes;
}

ByteArray::Storage ByteArray::readByteArray(int32_t off, int32_t length) const {
  if (length == -1 || length > getLength() - off) length = getLength() - off;
  const auto bytes = BinaryUtility::Range<const uint8_t>(data_, off, length);
  return {bytes.begin(), bytes.end()};
}

std::string ByteArray::readUTF() {
  const int32_t length = readUnsignedShort();
  const auto bytes = BinaryUtility::Range<const uint8_t>(data_, current_pos_, length);
  current_pos_ += length;
  return Decode(std::string(bytes.begin(), bytes.end()), Encoding::UTF8);
}

void ByteArray::skip(int32_t length) {
  // The sum is taken in 64 bits, so a huge length can't wrap around; a negative one moves back, at
  // most to 0.
  current_pos_ = static_cast<int32_t>(std::clamp<int64_t>(int64_t{current_pos_} + length, 0, getLength()));
}

std::vector<int32_t> ByteArray::bytesToInts(BinaryUtility::Source bytes) {
  ByteArray source(Storage(bytes.begin(), bytes.end()));
  std::vector<int32_t> ints(bytes.size() / sizeof(int32_t));
  for (int32_t& value : ints) value = source.readInt();
  return ints;
}

ByteArray::Storage ByteArray::intsToBytes(std::span<const int32_t> ints) {
  // One byte more than needed, or the last number would be an exact fit and make ensureCapacity()
  // grow the storage.
  ByteArray bytes(static_cast<uint32_t>(ints.size_bytes() + 1));
  for (const int32_t value : ints) bytes.writeInt(value);
  return bytes.toByteArray();
}

}  // namespace game
