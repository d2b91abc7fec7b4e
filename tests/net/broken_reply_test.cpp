#include <gmock/gmock.h>

#include <random>

#include "net/compression.h"
#include "net/fakes.h"
#include "support/scale.h"

namespace game {
namespace {

constexpr int16_t kBrokenAnswer = 12108;

// A packet of up to three answers, each with its size before it.
Bytes Block(int16_t serial, std::mt19937& random) {
  Bytes bytes;
  WireWriter writer(bytes);
  writer.Write<int16_t>(serial);
  const uint8_t count = random() % 4;
  writer.Write<uint8_t>(count);
  for (int i = 0; i < count; ++i) {
    writer.Write<int32_t>(4 + 2 + 4 + 8);  // the size counts itself
    writer.Write<int16_t>(kBrokenAnswer);
    writer.Write<int32_t>(1);  // a list of one
    writer.Write<int64_t>(random());
  }
  return bytes;
}

// Changes, removes and adds a few bytes; lengths are often made huge or negative.
void Break(Bytes& bytes, std::mt19937& random) {
  for (auto times = static_cast<int>(random() % 4); times >= 0 && !bytes.empty(); --times) {
    const auto at = bytes.begin() + static_cast<ptrdiff_t>(random() % bytes.size());
    switch (random() % 5) {
      case 0: *at = static_cast<uint8_t>(random()); break;
      case 1: *at = 0xFF; break;
      case 2: *at = 0x7F; break;
      case 3: bytes.erase(at, bytes.end()); break;
      case 4: bytes.insert(at, static_cast<uint8_t>(random())); break;
    }
  }
}

TEST(BrokenReply, CostsOneLogLine) {
  constexpr int16_t kRequest = 12106;
  std::mt19937 random(7);
  FakeWorld world;
  int lines = 0, answered = 0;
  world.receivers.Register(kBrokenAnswer, [&](WireReader& payload) {
    for (size_t left = payload.ReadCount(8); left > 0; --left) payload.Read<int64_t>();
    ++answered;
  });
  SetLogListener([&](LogKind, std::string_view) { ++lines; });
  const TransformParams key{0x7F, 262139, 131071, 174760, Bytes(64, 0x5A)};
  PacketTransform keyed;
  keyed.Init(key);
  for (int i = 0; i < Runs(200000); ++i) {
    world.net.ClearAllData();
    world.net.SetUrl("http://server");
    if (i % 2) world.net.InitKey(key);
    world.net.NET_MESSAGE_COMPRESS = random() % 2;
    world.net.NET_MESSAGE_ENCODE = random() % 2;
    world.http.Clear();
    world.Send(kRequest, true);

    Bytes reply = Block(0, random);
    const auto layer = random() % 3;  // where it breaks
    if (layer == 0) Break(reply, random);
    if (world.net.NET_MESSAGE_COMPRESS) reply = Compress(reply);
    if (layer == 1) Break(reply, random);
    if (world.net.NET_MESSAGE_ENCODE)
      reply = (i % 2 ? keyed : PacketTransform()).Encode(reply, random() % 10000);
    if (layer == 2) Break(reply, random);
    lines = 0;
    world.Reply(0, reply);
    ASSERT_LE(lines, 1);
    world.Wait(0.01);
  }
  SetLogListener({});
  EXPECT_GT(answered, 0);
}

}  // namespace
}  // namespace game
