/*
 * Checks the bytes that WireWriter makes and that WireReader reads them back, and throws rather
 * than read past the end or believe a count too large for the rest.
 */
#include "net/wire.h"

#include <gmock/gmock.h>

namespace game {
namespace {

TEST(Wire, NumbersAreBigEndianAndTextIsCounted) {
  Bytes bytes;
  WireWriter writer(bytes);
  writer.Write<int16_t>(-2);
  writer.Write<int32_t>(0x01020304);
  writer.WriteText("abc");
  EXPECT_THAT(bytes, testing::ElementsAre(0xFF, 0xFE, 1, 2, 3, 4, 0, 0, 0, 3, 'a', 'b', 'c'));

  WireReader reader(bytes);
  EXPECT_EQ(reader.Read<int16_t>(), -2);
  EXPECT_EQ(reader.Read<int32_t>(), 0x01020304);
  EXPECT_EQ(reader.ReadText(), "abc");
  EXPECT_THROW(reader.Read<uint8_t>(), GameError);
}

TEST(Wire, CountsThatCannotFitThrowAndConsumeNothing) {
  // The counts are 2147483647, -1 and 2, each with a single byte behind it.
  for (const Bytes& bytes :
       {Bytes{0x7F, 0xFF, 0xFF, 0xFF, 1}, Bytes{0xFF, 0xFF, 0xFF, 0xFF, 1}, Bytes{0, 0, 0, 2, 1}}) {
    WireReader reader(bytes);
    EXPECT_THROW(reader.ReadCount(1), GameError);
    EXPECT_EQ(reader.Position(), 0u);
  }
}

}  // namespace
}  // namespace game
