/*
 * Writes and reads numbers in raw buffers, with the index moving along, and then through
 * ByteArray, which grows by itself. The raw functions report a lack of room by returning false or
 * zero, while crc16 and ByteArray throw GameError.
 */
#include <gmock/gmock.h>

#include "core/bytes/byte_array.h"

namespace game {
namespace {

namespace binary = BinaryUtility;
using testing::ElementsAre;

TEST(BinaryUtilities, NumbersKeepTheirByteOrder) {
  uint8_t buffer[12] = {};
  int32_t index = 0;
  EXPECT_TRUE(binary::writeInt(buffer, index, 0x01020304, true));
  EXPECT_TRUE(binary::writeLong(buffer, index, 0x0102030405060708));
  // Four and eight bytes have filled the buffer, so not even one more fits.
  EXPECT_FALSE(binary::writeBool(buffer, index, true));
  EXPECT_THAT(buffer, ElementsAre(1, 2, 3, 4, 8, 7, 6, 5, 4, 3, 2, 1));
  bool success = false;
  index = 0;
  EXPECT_EQ(binary::readInt(buffer, index, success, true), 0x01020304);
  int32_t ints[3] = {9, 9, 9};
  // Two numbers are left after index 4, read with the low byte first. The third has no bytes, so
  // its 9 becomes 0 and the call returns false.
  EXPECT_FALSE(binary::readInts(buffer, index, ints));
  EXPECT_THAT(ints, ElementsAre(0x05060708, 0x01020304, 0));
  EXPECT_EQ(binary::bytesToFloat(binary::toBytes(1.5f)), 1.5f);
}

TEST(BinaryUtilities, NothingReachesOutsideABuffer) {
  uint8_t buffer[4] = {1, 2, 3, 4}, block[2] = {};
  // Start 3 leaves one byte where two are needed, and INT32_MAX would overflow if the length were
  // simply added. A failed call must leave the index where it was.
  for (const int32_t start : {-1, 3, INT32_MAX}) {
    int32_t index = start;
    bool success = true;
    EXPECT_EQ(binary::readShort(buffer, index, success), 0);
    EXPECT_FALSE(success);
    EXPECT_FALSE(binary::writeShort(buffer, index, 1));
    EXPECT_FALSE(binary::readBytes(buffer, index, block, 100));
    EXPECT_FALSE(binary::writeBytes(buffer, index, block, 100));
    EXPECT_FALSE(binary::isMemoryEqual(buffer, buffer, 2, start, start));
    EXPECT_THROW(binary::crc16(0, buffer, 2, start), GameError);
    EXPECT_EQ(index, start);
  }
  // Source and target overlap: copying upwards byte by byte would give 1, 1, 1, 1.
  binary::memmove<uint8_t>(buffer, 1, 0, 3);
  EXPECT_THAT(buffer, ElementsAre(1, 1, 2, 3));
}

TEST(BinaryUtilities, ChecksumsBitsAndCodePages) {
  const auto digits = binary::stringToBytes("123456789");
  EXPECT_EQ(binary::crc16(0, digits, 9), 0xBB3D);
  EXPECT_EQ(binary::crc16(0xFFFF, digits, 9), 0x4B37);
  int16_t value = 1;
  binary::setHighestBit(value, 1);
  // Setting the top bit of 0x0001 gives 0x8001, which is -32767 as a signed number.
  EXPECT_EQ(value, -32767);
  EXPECT_EQ(binary::getHightestBit(uint8_t{0x80}), 1);
  EXPECT_THAT(binary::stringToBytes("中", binary::getGBK()), ElementsAre(0xD6, 0xD0));
  EXPECT_EQ(binary::UnicodeToUTF8("ab"), "a");
  EXPECT_EQ(binary::UTF8ToUnicode("-N"), "中");
}

TEST(ByteArrays, GrowAndAreReadBack) {
  ByteArray bytes;
  bytes.writeUTF("ab");
  bytes.writeLong(-2);
  bytes.writeInt(1);
  // The length is the room, not what was written: 4 + 8 + 4 = 16 bytes are in use, and 24 are
  // there.
  EXPECT_EQ(bytes.getLength(), 24);
  EXPECT_THAT(ByteArray::bytesToInts(bytes.toByteArray()), ElementsAre(0x00026162, -1, -2, 1));
  bytes.resetPosition();
  EXPECT_EQ(bytes.readUTF(), "ab");
  EXPECT_EQ(bytes.readLong(), -2);
  // The position is 12 after the text and the long, so a wish for 100 bytes is cut to the 12 up to
  // the end of the room.
  EXPECT_EQ(bytes.readByteArray(100).size(), 12u);
  EXPECT_THROW(bytes.readByte(), GameError);
  // The prefix promises five bytes but one follows. A text of 70,000 bytes does not fit a two-byte
  // length, which ends at 65,535.
  EXPECT_THROW(ByteArray(ByteArray::Storage({0, 5, 97})).readUTF(), GameError);
  EXPECT_THROW(bytes.writeUTF(std::string(70'000, 'a')), GameError);
}

}  // namespace
}  // namespace game
