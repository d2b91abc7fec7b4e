/*
 * Compares the game's record reader with Protocol Buffers on the same 200 heroes. Inventor walks
 * through a message by reflection, makes up each value and writes it to both forms side by side.
 * HeroList does this once, and both benchmarks then parse its bytes again and again.
 */
#include <google/protobuf/message.h>

#include <random>

#include "heroes.pb.h"
#include "protocol/codec.h"
#include "protocol/heronew.h"
#include "ratio.h"

namespace game {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Invents a message and writes the same values in the game's form, which has the same fields in the same
// order.
class Inventor {
 public:
  explicit Inventor(Bytes& ours) : ours_(ours) {}

  void Fill(Message& message) {
    const auto& fields = *message.GetDescriptor();
    const auto& values = *message.GetReflection();
    // Fields come in the order of their declaration, which has to be the order in which the game's
    // record reads them, since its bytes carry no field numbers.
    for (int i = 0; i < fields.field_count(); ++i) {
      const FieldDescriptor* field = fields.field(i);
      // A list gets one to four items, so none is empty. Its length goes into the game's bytes
      // before the items.
      const int count = field->is_repeated() ? 1 + random_() % 4 : 0;
      if (field->is_repeated()) ours_.Write<int32_t>(count);
      for (int item = 0; item < count; ++item) {
        if (field->type() == FieldDescriptor::TYPE_MESSAGE) {
          // Nested records are written right here, between the fields of the outer one, and each
          // closes with its own zero. Items that aren't messages are taken to be 32-bit numbers.
          Fill(*values.AddMessage(&message, field));
        } else {
          values.AddInt32(&message, field, Number());
        }
      }
      if (field->is_repeated()) continue;
      if (field->type() == FieldDescriptor::TYPE_STRING) {
        values.SetString(&message, field, "1201,1305");
        ours_.WriteText("1201,1305");
      } else if (field->type() == FieldDescriptor::TYPE_INT64) {
        // Too large for 32 bits, as the field's type allows; the baseline needs six bytes for such
        // a number.
        const int64_t number = 1'700'000'000'000 + random_() % 1'000'000;
        values.SetInt64(&message, field, number);
        ours_.Write<int64_t>(number);
      } else {
        values.SetInt32(&message, field, Number());
      }
    }
    // Each record ends with an empty optional block, as the whole answer does.
    ours_.Write<int16_t>(0);
  }

 private:
  // Writes the number to the game's bytes and returns it for the message, so the two can't differ.
  // It lies between 0 and 19999.
  int32_t Number() {
    const int32_t number = random_() % 20000;
    ours_.Write<int32_t>(number);
    return number;
  }

  WireWriter ours_;
  // A fixed seed gives every run the same heroes.
  std::mt19937 random_{200};
};

struct HeroList {
  Bytes ours;
  std::string baseline;

  HeroList() {
    baseline::Heroes heroes;
    WireWriter to(ours);
    constexpr int32_t kFeedback = 1000, kIsInit = 1, kHeroes = 200;
    // The head of the answer, ending with the length of the list that follows.
    for (const int32_t number : {kFeedback, kIsInit, kHeroes}) to.Write<int32_t>(number);
    // Appends to the same bytes as the writer above, so the order of the calls is the order in the
    // answer.
    Inventor inventor(ours);
    for (int i = 0; i < kHeroes; ++i) inventor.Fill(*heroes.add_heroes());
    to.Write<int16_t>(0);  // no optional block
    heroes.SerializeToString(&baseline);
  }
};
// Built on the first call, which both benchmarks make before their loops.
const HeroList& Heroes() {
  static const HeroList heroes;
  return heroes;
}

void ReadHeroes(benchmark::State& state) {
  const Bytes& bytes = Heroes().ours;
  for (auto _ : state) {
    GC_HeroDetailedList_Show_Msg answer;
    WireReader from(bytes);
    ReadRecord(from, answer.Type(), answer);
    benchmark::DoNotOptimize(answer.showHeroDetailedList->back()->heroSkillList->size());
  }
}

void ReadBaselineHeroes(benchmark::State& state) {
  const std::string& bytes = Heroes().baseline;
  for (auto _ : state) {
    baseline::Heroes heroes;
    if (!heroes.ParseFromString(bytes)) state.SkipWithError("broken");
    benchmark::DoNotOptimize(heroes.heroes(199).heroskilllist_size());
  }
}
const Ratio kReadHeroes("reading 200 heroes", ReadHeroes, ReadBaselineHeroes, 1);

}  // namespace
}  // namespace game
