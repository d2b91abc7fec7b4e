/*
 * Measures two stretches of the way a packet takes: packing and unpacking it, against Snappy
 * alone, and handing 1,000 waiting answers to a receiver, against only reading their fields. For
 * the second, Posts takes the place of the network and the benchmark writes the replies itself.
 */
#include <snappy.h>

#include "engine/scene/world.h"
#include "net/compression.h"
#include "net/net_service.h"
#include "ratio.h"

namespace game {
namespace {

constexpr int kFields = 50;

// Numbers as a hero's record has them: many small ones, some alike, a name.
Bytes Hero(int32_t number) {
  Bytes bytes;
  WireWriter writer(bytes);
  // Every seventh field is zero, eight of the 50 in all; the others are multiples of the number,
  // so field 2 of Hero(3) is 6.
  for (int32_t i = 0; i < kFields; ++i) writer.Write<int32_t>(i % 7 ? number * i : 0);
  writer.WriteText("Lantern keeper");
  return bytes;
}

Bytes TypicalPacket() {
  Bytes packet;
  // Five records of the same form with different numbers give the compression both repeats and
  // changes.
  for (int i = 1; i <= 5; ++i) {
    const Bytes hero = Hero(i * 131);
    packet.insert(packet.end(), hero.begin(), hero.end());
  }
  return packet;
}

void SnappyAlone(benchmark::State& state) {
  const Bytes packet = TypicalPacket();
  for (auto _ : state) {
    std::string packed, plain;
    snappy::Compress(reinterpret_cast<const char*>(packet.data()), packet.size(), &packed);
    snappy::Uncompress(packed.data(), packed.size(), &plain);
    benchmark::DoNotOptimize(plain.data());
  }
}

void PackAndUnpack(benchmark::State& state, const TransformParams* key) {
  const Bytes packet = TypicalPacket();
  PacketTransform transform;
  if (key) transform.Init(*key);
  for (auto _ : state) {
    // Read from the inside out: compress, encode, decode, uncompress. Without a key the transform
    // is used as constructed, so the unkeyed run still goes through both of its calls.
    const Bytes plain = Uncompress(transform.Decode(transform.Encode(Compress(packet), 77)));
    benchmark::DoNotOptimize(plain.data());
  }
}
void Keyed(benchmark::State& state) {
  // Four steps are switched on together, so the keyed run pays for each of them.
  const TransformParams key{kRotate | kRecode | kKeyStream | kComplement, 262139, 131071, 174760,
                            Bytes(64, 0x5A)};
  PackAndUnpack(state, &key);
}
void Unkeyed(benchmark::State& state) { PackAndUnpack(state, nullptr); }

const Ratio kKeyed("pack and unpack a packet, keyed", Keyed, SnappyAlone, 2);
const Ratio kUnkeyed("pack and unpack a packet, unkeyed", Unkeyed, SnappyAlone, 2);

constexpr int kBlocks = 10;
constexpr int kMessages = 100;

// Sends nothing: Start only keeps the transfer, and Finish is made public so that the benchmark
// can answer it.
class Posts : public Http {
 public:
  explicit Posts(World& world) : Http(world) {}
  using Http::Finish;
  void Start(HttpRequest, const Shared<HttpTransfer>& transfer) override { posts.push_back(transfer); }
  std::vector<Shared<HttpTransfer>> posts;
};

// Reads the 50 numbers that Hero wrote and leaves the name unread. The baseline and the receiver
// share it, so their difference is the cost of dispatching.
int64_t Sum(WireReader& payload) {
  int64_t sum = 0;
  for (int i = 0; i < kFields; ++i) sum += payload.Read<int32_t>();
  return sum;
}

void ReadFields(benchmark::State& state) {
  const Bytes hero = Hero(3);
  const std::vector<Bytes> answers(kBlocks * kMessages, hero);
  for (auto _ : state) {
    for (const Bytes& answer : answers) {
      WireReader payload(answer);
      benchmark::DoNotOptimize(Sum(payload));
    }
  }
}

// A frame with a thousand answers waiting; an allocation for each field alone would miss the goal.
void DispatchAnswers(benchmark::State& state) {
  World world;
  Posts http(world);
  ReceiverTable receivers;
  receivers.Register(1, [](WireReader& payload) { benchmark::DoNotOptimize(Sum(payload)); });
  NetService net({{}, [] { return 1.0; }, [] { return true; }}, receivers);
  // The replies below are written plain, and packing is measured on its own above.
  net.NET_MESSAGE_COMPRESS = net.NET_MESSAGE_ENCODE = false;
  const Bytes hero = Hero(3);
  for (auto _ : state) {
    state.PauseTiming();
    // Each pass starts over, so that the serials count from 0 again and match the places in posts.
    net.ClearAllData();
    net.SetUrl("http://server");
    http.posts.clear();
    for (int16_t serial = 0; serial < kBlocks; ++serial) {
      net.SendPackage(2, Bytes{0, 0}, true);
      Bytes reply;
      WireWriter writer(reply);
      writer.Write<int16_t>(serial);
      // The count is a single byte, so kMessages can't go above 255.
      writer.Write<uint8_t>(kMessages);
      for (int i = 0; i < kMessages; ++i) {
        // The length includes its own four bytes and the two of the type that follow, hence the 6.
        writer.Write<int32_t>(static_cast<int32_t>(6 + hero.size()));
        // Must be the number under which the receiver was registered above.
        writer.Write<int16_t>(1);
        writer.WriteBytes(hero);
      }
      // Relies on SendPackage having started its transfer already, as the one at this serial is
      // looked up right away.
      http.Finish(http.posts[serial], {.status = 200, .body = {reply.begin(), reply.end()}});
    }
    // Runs before the clock goes on, so that Update alone is timed.
    world.Frame(0);
    state.ResumeTiming();
    net.Update();
  }
}
const Ratio kDispatch("dispatch 1,000 answers", DispatchAnswers, ReadFields, 5);

}  // namespace
}  // namespace game
