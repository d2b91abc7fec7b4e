/*
 * Reads the binary form of a table and checks the cells, the reported faults and the search by id.
 * Read turns bytes into rows, and Init then makes them answer through the data center.
 * Sample::table is shared by the tests, and the one that searches by id expects to find it empty,
 * so no test before it may call Init.
 */
#include "tables/table.h"

#include <gmock/gmock.h>

#include "support/log.h"
#include "tables/arena.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using namespace std::string_literals;
using namespace std::string_view_literals;

struct Sample {
  int32_t id{};
  std::string_view name{};
  std::span<const int32_t> numbers{};
  int64_t time{};
  float ratio{};
  double exact{};
  bool open{};
  std::span<const float> offsets{};
  std::span<const std::string_view> words{};
  static Table table;
};
// Cells are read in this order, and the offsets tell where in a Sample each value goes. A change
// of order here has to be made in the byte strings below as well.
constexpr Column kSample[] = {
    {"id", ColumnType::Int, offsetof(Sample, id)},
    {"name", ColumnType::Text, offsetof(Sample, name)},
    {"numbers", ColumnType::Ints, offsetof(Sample, numbers)},
    {"time", ColumnType::Long, offsetof(Sample, time)},
    {"ratio", ColumnType::Float, offsetof(Sample, ratio)},
    {"exact", ColumnType::Double, offsetof(Sample, exact)},
    {"open", ColumnType::Bool, offsetof(Sample, open)},
    {"offsets", ColumnType::Floats, offsetof(Sample, offsets)},
    {"words", ColumnType::Texts, offsetof(Sample, words)},
};
Table Sample::table("Sample", kSample, sizeof(Sample));
using SampleDataCenter = DataCenter<Sample>;

Rows Read(std::string_view bytes) { return Sample::table.Read(bytes, Lasting()); }

// Numbers are little-endian, and a text or list has its length in front, written in octal: \003 is
// three bytes, \013 eleven. A bool of 2 is true, and bytes after the last row are ignored. The sv
// suffix keeps the zero bytes, which would otherwise end the string.
const std::string_view kOneRow =
    "\x01\0\0\0"                        // one row
    "\x07\0\0\0"                        // id
    "\003abc"                           // name
    "\0041,-2"                          // numbers
    "\xFE\xFF\xFF\xFF\xFF\xFF\xFF\xFF"  // time
    "\0\0\xC0\x3F"                      // ratio
    "\0\0\0\0\0\0\x04\xC0"              // exact
    "\x02"                              // open
    "\013 0.1 ,+5e1 "                   // offsets
    "\0041,,2"                          // words
    "left over"sv;

TEST(TableTest, ReadsEveryKindOfCell) {
  const auto rows = Read(kOneRow).As<Sample>();
  ASSERT_EQ(rows.size(), 1);
  const Sample& row = rows[0];
  EXPECT_EQ(row.id, 7);
  EXPECT_EQ(row.name, "abc");
  EXPECT_THAT(row.numbers, ElementsAre(1, -2));
  EXPECT_EQ(row.time, -2);
  EXPECT_EQ(row.ratio, 1.5f);
  EXPECT_EQ(row.exact, -2.5);
  EXPECT_TRUE(row.open);
  EXPECT_THAT(row.offsets, ElementsAre(0.1f, 50));
  EXPECT_THAT(row.words, ElementsAre("1", "", "2"));
}

// The cells of `kOneRow` after its name, in shorter forms.
const std::string kRest = "\0"s + std::string(21, '\0') + "\0\0"s;

TEST(TableTest, ReadsTextsOfAnyLength) {
  const std::string text(300, 'x');
  // 300 does not fit in seven bits, so the length takes two bytes: 0xAC gives 44 and says that
  // more follows, 0x02 adds 2 * 128.
  const std::string bytes = "\x01\0\0\0\x07\0\0\0\xAC\x02"s + text + kRest;
  const Sample& row = Read(bytes).As<Sample>()[0];
  EXPECT_EQ(row.name, text);
  EXPECT_TRUE(row.numbers.empty() && row.offsets.empty() && row.words.empty());
  // An empty cell is a text, unlike the text of a row that nobody read.
  const Sample& empty = Read("\x01\0\0\0\x07\0\0\0\0"s + kRest).As<Sample>()[0];
  EXPECT_TRUE(empty.name.empty() && empty.name.data() && !Sample().name.data());
}

TEST(TableTest, ReplacesWhatIsNoText) {
  // The length 7 counts bytes, not characters. 0xFF and the lone 0xC3 each become U+FFFD, and the
  // bracket after 0xC3 is kept.
  const std::string bytes = "\x01\0\0\0\x07\0\0\0\x07\xE6\x9C\x88\xFFz\xC3("s + kRest;
  EXPECT_EQ(Read(bytes).As<Sample>()[0].name, "月\uFFFDz\uFFFD(");
}

TEST(TableTest, NamesThePlaceOfAFault) {
  const auto fault = [](std::string bytes) -> std::string {
    try {
      Read(bytes);
    } catch (const GameError& error) {
      return error.what();
    }
    return "none";
  };
  const std::string cells = "\x07\0\0\0\0"s;
  EXPECT_THAT(fault("\x01"), HasSubstr("Sample: the asset ends"));
  EXPECT_THAT(fault("\xFF\xFF\xFF\x7F"s + cells + kRest), HasSubstr("2147483647 rows cannot lie in"));
  EXPECT_THAT(fault("\xFF\xFF\xFF\xFF"s + cells + kRest), HasSubstr("-1 rows"));
  EXPECT_THAT(fault("\x01\0\0\0\x07\0\0\0\x7F"s + kRest),
              HasSubstr("Sample row 1, name: a text of 127 bytes"));
  // Five bytes of seven bits already cover a 32-bit length, so a fifth byte that asks for another
  // is a fault.
  EXPECT_THAT(fault("\x01\0\0\0\x07\0\0\0\xFF\xFF\xFF\xFF\xFF\x01"s + kRest), HasSubstr("never ends"));
  // Unlike a list of texts, a list of numbers allows no empty entry. 2147483648 is one more than
  // an int32_t holds.
  for (const auto* list : {"1,,2", "1,", ",", "a", "1.5", "0x10", "2147483648", "- 1", "+-1"}) {
    const std::string cell = static_cast<char>(strlen(list)) + ""s + list;
    EXPECT_THAT(fault("\x01\0\0\0"s + cells + cell + kRest), HasSubstr("numbers: \"")) << list;
  }
}

TEST(TableTest, FindsRowsById) {
  const auto row = [](char id, char name) { return id + "\0\0\0\x01"s + name + kRest; };
  const std::string bytes = "\x03\0\0\0"s + row(7, 'a') + row(7, 'b') + row(8, 'c');
  const Rows rows = Read(bytes);
  LoggedLines log;
  // Read alone does not make rows findable; that takes Init.
  EXPECT_FALSE(SampleDataCenter::GetTemplateVO(7, true));
  EXPECT_FALSE(SampleDataCenter::CheckHasID(7));
  EXPECT_THAT(log.Take(), ElementsAre());

  Sample::table.Init(rows);
  EXPECT_THAT(log.Take(), ElementsAre("Sample has two rows of id 7"));
  // The first of two rows with the same id answers, but both stay in All.
  EXPECT_EQ(SampleDataCenter::GetTemplateVO(7, true)->name, "a");
  EXPECT_EQ(SampleDataCenter::All().size(), 3);
  // The second argument decides whether a miss is logged.
  EXPECT_FALSE(SampleDataCenter::GetTemplateVO(-1, false));
  EXPECT_THAT(log.Take(), ElementsAre());
  EXPECT_FALSE(SampleDataCenter::GetTemplateVO(-1, true));
  EXPECT_THAT(log.Take(), ElementsAre("Id=-1 isn't found in Sample"));

  // Adding does not replace: 8 keeps the file's row, and the added rows stay out of All.
  for (int32_t id = 7; id < 100; ++id) SampleDataCenter::AddTemplateVO(id, {.id = id, .name = "new"});
  EXPECT_EQ(SampleDataCenter::GetTemplateVO(8, true)->name, "c");
  EXPECT_EQ(SampleDataCenter::GetTemplateVO(99, true)->id, 99);
  EXPECT_EQ(SampleDataCenter::All().size(), 3);

  Sample::table.Clear();
  // After Clear, CheckHasID no longer knows row 8, yet GetTemplateVO still finds it, just as old
  // rows answer after a load in which their table failed.
  EXPECT_FALSE(SampleDataCenter::CheckHasID(8));
  EXPECT_EQ(SampleDataCenter::GetTemplateVO(8, true)->name, "c");
  EXPECT_FALSE(SampleDataCenter::CheckHasID(99));
}

}  // namespace
}  // namespace game
