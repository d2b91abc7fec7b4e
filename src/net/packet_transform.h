#pragma once

#include <cstdint>
#include <optional>

#include "net/wire.h"

namespace game {

// The steps that a mode byte switches on, in the order in which a packet takes them, and how the key is
// walked. Fixed by the protocol.
enum TransformMode : uint8_t {
  kRotate = 0x01,
  kRecode = 0x02,  // 16-bit units multiplied modulo pq, written in six-bit digits
  kKeyStream = 0x04,
  kComplement = 0x08,
  kKeyBackwards = 0x10,
  kShortenKeyBy3 = 0x20,
  kShortenKeyBy5 = 0x40,
};

// What disguises the packets of one session.
struct TransformParams {
  uint8_t mode = 0;
  int32_t pq = 0, e = 0, d = 0;  // inverse to each other: e * d = 1 modulo pq
  Bytes key;
};

// What holds before the server has sent a session's own parameters. Server and client must agree on it.
struct TransformSettings {
  TransformParams unkeyed{kRotate | kRecode, 65537, 40503, 62995, {}};
  int32_t xor_key = 0x5A17;
};

// One set of parameters, ready for use.
class TransformSteps {
 public:
  // Throws GameError when packets made with these parameters could not be read back.
  TransformSteps(const TransformParams& params, int32_t xor_key);

  Bytes Encode(ByteView data, uint8_t packet_byte) const;
  Bytes Decode(ByteView data, uint8_t packet_byte) const;

 private:
  // x * factor modulo the modulus, without a division.
  struct Multiplier {
    uint32_t factor = 0, modulus = 1;
    uint64_t inverse = 0;

    Multiplier() = default;
    Multiplier(int32_t factor, int32_t modulus);
    uint32_t operator()(uint32_t x) const;
  };

  void Recode(ByteView units, Bytes& out) const;
  void Restore(ByteView digits, Bytes& out) const;
  void ApplyKey(uint8_t* data, size_t size, uint8_t packet_byte) const;
  void Complement(uint8_t* data, size_t size) const;

  uint8_t mode_;
  uint8_t complement_;
  Multiplier forward_, back_;
  Bytes walk_;  // the key twice, in the direction in which it is walked
  size_t key_length_ = 0;
};

// The scrambling of the packets between client and game server. Its first byte says whether a packet was made
// with the session's parameters. It hides nothing from anyone who tries: what must be secret needs TLS.
class PacketTransform {
 public:
  explicit PacketTransform(const TransformSettings& settings = {});

  // Takes the parameters of the login handshake. Unusable ones are logged, and packets stay unkeyed.
  void Init(const TransformParams& params);
  void Reset() { keyed_.reset(); }

  Bytes Encode(ByteView data, int16_t serial) const;
  Bytes Decode(ByteView packet) const;

 private:
  int32_t xor_key_;
  TransformSteps unkeyed_;
  std::optional<TransformSteps> keyed_;
};

}  // namespace game
