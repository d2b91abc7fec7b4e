/*
 * Encodes packets with PacketTransform and decodes them again, over the combinations of steps and
 * over lengths around that of the key, and checks that unusable parameters leave the transform
 * working as it did before Init. The bytes come from a seeded generator, so a failure repeats
 * exactly.
 */
#include "net/packet_transform.h"

#include <gmock/gmock.h>

#include <numeric>
#include <random>

#include "support/scale.h"

namespace game {
namespace {

Bytes SomeBytes(size_t size, uint32_t seed = 1) {
  std::mt19937 random(seed);
  Bytes bytes(size);
  for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(random());
  return bytes;
}

constexpr int kAllSteps = 0x7F;  // a mode is a set of seven bits, one for each step

TransformParams Params(int mode) {
  // 131071 * 174760 leaves 1 when divided by 262139, so multiplying by one factor undoes
  // multiplying by the other.
  return {.mode = static_cast<uint8_t>(mode), .pq = 262139, .e = 131071, .d = 174760, .key = SomeBytes(64)};
}

TEST(PacketTransform, EveryModeAndLengthReadsBack) {
  for (int mode = 0; mode <= kAllSteps; ++mode) {
    PacketTransform transform;
    transform.Init(Params(mode));
    // The key has 64 bytes, so these lengths stop just short of its end, meet it and run past it.
    for (const size_t size : {0, 1, 2, 3, 61, 62, 63, 64, 65, 257}) {
      const Bytes data = SomeBytes(size, mode);
      for (int serial = 0; serial < 256; serial += 13) {
        ASSERT_EQ(transform.Decode(transform.Encode(data, serial)), data)
            << mode << " " << size << " " << serial;
      }
    }
  }
}

TEST(PacketTransform, LongPacketsReadBack) {
  PacketTransform transform;
  const Bytes data = SomeBytes(200001);
  EXPECT_EQ(transform.Decode(transform.Encode(data, 7)), data);
  transform.Init(Params(kAllSteps));
  EXPECT_EQ(transform.Decode(transform.Encode(data, 7)), data);
}

TEST(PacketTransform, UnkeyedPacketsAreReadAfterTheHandshakeToo) {
  PacketTransform server, client;
  client.Init(Params(kRotate | kRecode | kKeyStream | kComplement));
  // The server never gets a key here, so the packet itself has to show the client that it is
  // unkeyed.
  EXPECT_EQ(client.Decode(server.Encode(SomeBytes(40), 3)), SomeBytes(40));
}

TEST(PacketTransform, FactorsCountModuloTheModulus) {
  PacketTransform usual, others;
  usual.Init({kRecode, 65537, 40503, 62995, {}});
  // 368188 and -2542 leave the same rests modulo 65537 as 40503 and 62995, so a negative factor
  // has to be reduced too.
  others.Init({kRecode, 65537, 40503 + 5 * 65537, 62995 - 65537, {}});
  EXPECT_EQ(others.Encode(SomeBytes(40), 3), usual.Encode(SomeBytes(40), 3));
  EXPECT_EQ(others.Decode(usual.Encode(SomeBytes(40), 3)), SomeBytes(40));
}

TEST(PacketTransform, UnusableParametersLeaveItUnkeyed) {
  const Bytes unkeyed = PacketTransform().Encode(SomeBytes(40), 3);
  const Bytes key = SomeBytes(64);
  for (const TransformParams& params : {
           // The first four have a long enough key and the last has factors that fit, so each case
           // is refused for one reason.
           TransformParams{kRecode, 0, 1, 1, key},               // no modulus
           TransformParams{kRecode, -65537, 40503, 62995, key},  // a negative one
           TransformParams{kRecode, 1 << 20, 1, 1, key},         // too large a one
           TransformParams{kRecode, 65537, 40503, 62994, key},   // factors that don't undo each other
           TransformParams{kKeyStream, 65537, 40503, 62995, SomeBytes(15)},  // too short a key
       }) {
    PacketTransform transform;
    transform.Init(params);
    EXPECT_EQ(transform.Encode(SomeBytes(40), 3), unkeyed) << params.pq << " " << params.d;
  }
}

}  // namespace
}  // namespace game
