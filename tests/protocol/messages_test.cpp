/*
 * Checks the wire format of the protocol's messages in both directions. Bodies made from the field
 * descriptions of each record type are read into records and written again, and have to come back
 * byte for byte. Damaged bodies have to end in a GameError or a record that can still be written,
 * and a few bodies written by hand pin down the exact layout. The steady clock is shared by the
 * whole process, so the tests that stop it put the real one back at their end.
 */
#include <gmock/gmock.h>

#include <random>

#include "core/calendar.h"
#include "protocol/club.h"
#include "protocol/codec.h"
#include "protocol/heronew.h"
#include "protocol/message_table.h"
#include "protocol/message_text.h"
#include "protocol/rank.h"
#include "support/scale.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Requests are among them as well as answers, so a caller that wants to read a body has to look at
// make first.
std::vector<const RecordType*> AllTypes() {
  std::vector<const RecordType*> types;
  for (const MessageTable* table : MessageTables()) {
    types.insert(types.end(), table->types.begin(), table->types.end());
  }
  return types;
}

// A body with seeded values, short lists and now and then an optional block.
class BodyWriter {
 public:
  explicit BodyWriter(uint32_t seed) : random_(seed) {}

  // All bodies come from one generator, so a body depends on the seed and on everything written
  // before it. A new field shifts the values of all that follows.
  Bytes Write(const RecordType& type) {
    Bytes body;
    WireWriter to(body);
    WriteFields(to, type);
    return body;
  }

 private:
  void WriteFields(WireWriter& to, const RecordType& type) {
    // The fields of the base go first, down to the deepest base, since the reader takes them in
    // that order.
    if (type.base) WriteFields(to, *type.base);
    for (const FieldType& field : type.fields) WriteField(to, field);
  }
  void WriteField(WireWriter& to, const FieldType& field) {
    switch (field.kind) {
      case FieldKind::UInt8: return to.Write<uint8_t>(Any());
      case FieldKind::Int16: return to.Write<int16_t>(Any());
      case FieldKind::Int32: return to.Write<int32_t>(Any());
      case FieldKind::Int64: return to.Write<int64_t>(Any());
      // The mask leaves the low 28 bits, 0 to 268435455, which fit in 32 bits with a positive
      // sign. An unmasked value could come back changed and break the comparison of the bytes.
      case FieldKind::MillisecondsLeft: return to.Write<int64_t>(Any() & kMaxTimeLeft);
      case FieldKind::MillisecondsLeft32:
      case FieldKind::SecondsLeft32: return to.Write<int32_t>(Any() & kMaxTimeLeft);
      case FieldKind::Text: return WriteText(to);
      case FieldKind::Record: return WriteFields(to, *field.record);
      case FieldKind::Int16List: return WriteList(to, [&] { to.Write<int16_t>(Any()); });
      case FieldKind::Int32List: return WriteList(to, [&] { to.Write<int32_t>(Any()); });
      case FieldKind::Int64List: return WriteList(to, [&] { to.Write<int64_t>(Any()); });
      case FieldKind::TextList: return WriteList(to, [&] { WriteText(to); });
      case FieldKind::RecordList: return WriteList(to, [&] { WriteFields(to, *field.record); });
      case FieldKind::Optional: {
        // Three blocks in four are empty at once and the rest have 0 to 4 bytes, so one in five
        // has any content.
        const auto size = random_() % 4 ? 0 : random_() % 5;
        to.Write<int16_t>(size);
        for (size_t i = 0; i < size; ++i) to.Write<uint8_t>(Any());
      }
    }
  }
  template <class WriteItem>
  void WriteList(WireWriter& to, WriteItem write_item) {
    // Zero to two items: the empty list comes up often, and records that hold lists of records
    // stay small.
    const int count = random_() % 3;
    to.Write<int32_t>(count);
    for (int i = 0; i < count; ++i) write_item();
  }
  // Zero to three times the same small letter, such as "ccc". The letters are ASCII, so each
  // length is valid text.
  void WriteText(WireWriter& to) { to.WriteText(std::string(random_() % 4, 'a' + random_() % 26)); }
  static constexpr int64_t kMaxTimeLeft = 0xFFFFFFF;  // one below 0 is told as 0

  // The full 64 bits are handed on and cut to the width of the field, so negative numbers turn up
  // too.
  int64_t Any() { return static_cast<int64_t>(random_()); }

  std::mt19937_64 random_;
};

Bytes Written(const MessageRecord& record) {
  Bytes bytes;
  WireWriter to(bytes);
  WriteRecord(to, record);
  return bytes;
}

TEST(Messages, EveryMessageSurvivesReadingAndWriting) {
  SetSteadyClock([]() -> int64_t { return 0; });  // what is left of a time must not run on meanwhile
  BodyWriter bodies(20014);
  for (int run = 0; run < Runs(200); ++run) {
    for (const RecordType* type : AllTypes()) {
      const Bytes body = bodies.Write(*type);
      // A body that breaks off ends its text with the place of the break, so the closing brace
      // shows that all fields were understood.
      EXPECT_THAT(MessageText(*type, body), testing::EndsWith("}"));
      if (!type->make) continue;  // a request: the server reads it
      const Shared<MessageRecord> message = type->make();
      WireReader from(body);
      ReadRecord(from, *type, *message);
      // With nothing left over, the reader has taken each field at its width; the bytes below then
      // show that values and order were kept.
      EXPECT_EQ(from.Left(), 0u) << type->name;
      EXPECT_EQ(Written(*message), body) << type->name;
    }
  }
  SetSteadyClock(nullptr);
}

TEST(Messages, BrokenBodiesThrowOrAreRead) {
  std::mt19937 random(7);
  BodyWriter bodies(7);
  int refused = 0;
  for (int run = 0; run < Runs(400); ++run) {
    for (const RecordType* type : AllTypes()) {
      Bytes body = bodies.Write(*type);
      // Up to three bytes are overwritten. An empty body is left alone, as there is no index to
      // draw from it.
      for (int change = random() % 4; change > 0 && !body.empty(); --change)
        body[random() % body.size()] = random();
      // Half of the bodies are cut to a length from 0 to the full one, so they do not grow.
      if (random() % 2) body.resize(random() % (body.size() + 1));
      // Outside the try on purpose: the text of a broken body has to come without an exception, or
      // the test fails.
      MessageText(*type, body);
      if (!type->make) continue;
      const Shared<MessageRecord> message = type->make();
      try {
        WireReader from(body);
        ReadRecord(from, *type, *message);
      } catch (const GameError&) {
        ++refused;
      }
      // A read that threw leaves its record half filled, and that one must still be fit for
      // writing.
      Written(*message);
    }
  }
  // Guards the test itself: if the changes did no harm, the catch above would hardly run and
  // nothing would be shown.
  EXPECT_GT(refused, 100);
}

// Bytes left over after the last field go unnoticed here; a test that cares compares the written
// record with the body.
template <class T>
Shared<T> Read(const Bytes& body) {
  auto message = MakeShared<T>();
  WireReader from(body);
  ReadRecord(from, T::kType, *message);
  return message;
}

TEST(Messages, WhatIsLeftOfATimeIsCountedFromItsArrival) {
  SetSteadyClock([]() -> int64_t { return 0; });
  GC_Show_DonateData_Msg sent;
  sent.lastTime = Deadline::In(90'000);
  const auto answer = Read<GC_Show_DonateData_Msg>(Written(sent));
  EXPECT_EQ(answer->lastTime.Left(), 90'000);
  // The steady clock stands still, so only the server's time moves: 90000 - 30500 leaves 59500
  // milliseconds, which the text gives as 60 seconds and not as 59.
  SetServerNow(ServerNow() + 30'500);
  EXPECT_EQ(answer->lastTime.Left(), 59'500);
  EXPECT_THAT(MessageText(*answer), HasSubstr("lastTime: 60,")) << "whole seconds travel";
  SetSteadyClock(nullptr);
}

TEST(Messages, WireForms) {
  // Big-endian, field by field: four bytes for 1000 (3 * 256 + 232), two for the state, eight for
  // the club, whose high half is 1 and low half 5, then a two-byte size and the three bytes of the
  // block.
  const Bytes joined{0, 0, 3, 0xE8, 0, 2, 0, 0, 0, 1, 0, 0, 0, 5, 0, 3, 0xAA, 0xBB, 0xCC};
  const auto join = Read<GC_Join_Club_Msg>(joined);
  EXPECT_EQ(join->feedback, 1000);
  EXPECT_EQ(join->state, 2);
  EXPECT_EQ(join->clubId, 0x1'0000'0005);
  EXPECT_EQ(join->optionalSize, 3);
  EXPECT_THAT(*join->optionalData, ElementsAre(0xAA, 0xBB, 0xCC));
  EXPECT_EQ(Written(*join), joined);

  auto reward = MakeShared<RewardData>();
  reward->rewardKind = 1;
  reward->rewardCount = 500;
  // The 500 ends in 1, 0xF4, which is 256 + 244. Fields that were not set are still written, as
  // zeros.
  EXPECT_THAT(Written(*reward),
              ElementsAre(0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 1, 0xF4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
}

TEST(Messages, ARecordOverAnotherBringsBothTheirBlocks) {
  // The least size counts the two bytes of an empty block's size. Without them the zeros stop just
  // before the base's block, which is then given as 0, 1, 0xAA; the record's own number 5 and its
  // block of two bytes follow.
  Bytes body(RankInfo::kType.least_size - 2);
  body.insert(body.end(), {0, 1, 0xAA, 0, 0, 0, 5, 0, 2, 0xBB, 0xCC});
  const auto line = Read<ElisitcopyRankInfo>(body);
  // Both records have a member of this name and the derived one hides the other, so the base's has
  // to be named in full.
  EXPECT_THAT(*line->RankInfo::optionalData, ElementsAre(0xAA));
  EXPECT_EQ(line->checkpointIdNum, 5);
  EXPECT_THAT(*line->optionalData, ElementsAre(0xBB, 0xCC));
  EXPECT_EQ(Written(*line), body);
}

TEST(Messages, ANegativeCountIsAnEmptyListAndAHostileOneNamesItsPlace) {
  // The count of the list is at bytes 8 to 11 and is -1 here.
  Bytes body{0, 0, 3, 0xE8, 0, 0, 0, 1, 0xFF, 0xFF, 0xFF, 0xFF, 0, 0};
  EXPECT_THAT(*Read<GC_HeroDetailedList_Show_Msg>(body)->showHeroDetailedList, testing::IsEmpty());
  // Turns the count into 0x7FFFFFFF, over two thousand million items with two bytes left. The
  // error has to name the field and the byte where the count starts.
  body[8] = 0x7F;
  try {
    Read<GC_HeroDetailedList_Show_Msg>(body);
    FAIL();
  } catch (const GameError& error) {
    EXPECT_THAT(error.what(),
                HasSubstr("GC_HeroDetailedList_Show.showHeroDetailedList: message broken at byte 8"));
  }
}

}  // namespace
}  // namespace game
