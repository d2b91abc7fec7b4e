#include <gmock/gmock.h>

#include "support/tables.h"
#include "tables/compiler/csv.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(CsvTest, KeepsWhatCellsHold) {
  const std::vector<CsvLine> lines = {{"a", "b,c", "say \"no\""}, {"", "two\nlines", ""}, {"月"}};
  EXPECT_EQ(ReadCsv(WriteCsv(lines)), lines);
  EXPECT_EQ(ReadCsv("\uFEFFa,b\r\n\r\n1,"), (std::vector<CsvLine>{{"a", "b"}, {"1", ""}}));
  EXPECT_THROW(ReadCsv("a,\"b\n"), GameError);
}

TEST(CompilerTest, MakesTheBytesThatTheGameReads) {
  // Columns in any order; the ones left out are 0 or empty.
  const std::string bytes = CompileTable(HeroQualityTemplateVO::table, "starLimit,ID\n-2,258\n,7\n");
  EXPECT_EQ(bytes, std::string("\x02\0\0\0\x02\x01\0\0\xFE\xFF\xFF\xFF\x07\0\0\0\0\0\0\0", 20));
  EXPECT_EQ(DecompileTable(HeroQualityTemplateVO::table, bytes), "ID,starLimit\n258,-2\n7,0\n");
}

TEST(CompilerTest, GivesEveryTableBackAsItWas) {
  for (const Table* table : AllTables()) {
    CsvLine names, cells;
    for (const Column& column : table->Columns()) {
      names.emplace_back(column.name);
      switch (column.type) {
        case ColumnType::Float:
        case ColumnType::Double: cells.emplace_back("0.1"); break;
        case ColumnType::Bool: cells.emplace_back("1"); break;
        case ColumnType::Floats: cells.emplace_back("1.5,-0.3"); break;
        case ColumnType::Ints: cells.emplace_back("1,-2147483648"); break;
        case ColumnType::Long: cells.emplace_back("-9223372036854775808"); break;
        default: cells.push_back(std::to_string(names.size())); break;
      }
    }
    const std::string csv = WriteCsv({names, cells, cells});
    EXPECT_EQ(DecompileTable(*table, CompileTable(*table, csv)), csv) << table->Name();
  }
}

TEST(CompilerTest, NamesThePlaceOfAFault) {
  const auto fault = [](std::string_view csv) -> std::string {
    try {
      CompileTable(SkillTargetTemplateVO::table, csv);
    } catch (const GameError& error) {
      return error.what();
    }
    return "none";
  };
  EXPECT_THAT(fault(""), HasSubstr("no line of column names"));
  EXPECT_THAT(fault("targetId,radius\n"), HasSubstr("SkillTargetTemplateVO has no column radius"));
  EXPECT_THAT(fault("targetId,targetId\n"), HasSubstr("two columns targetId"));
  EXPECT_THAT(fault("targetId\n1,2\n"), HasSubstr("row 1: too many cells"));
  EXPECT_THAT(fault("targetId\n1\n2x\n"), HasSubstr("row 2, targetId: \"2x\" does not fit"));
  EXPECT_THAT(fault("targetId\n2147483648\n"), HasSubstr("row 1, targetId"));
  EXPECT_THAT(fault("targetId,buffType\n1,\"1,,2\"\n"), HasSubstr("row 1, buffType: \"\" is no number"));
}

TEST(CompilerTest, FindsIdsThatLeadNowhere) {
  LoadTables({{"HeroTemplateVO", "heroID,fragmentID\n1,100\n2,-5\n"},
              {"HeroFragmentTemplateVO", "heroID\n200\n"},
              {"HeroSkillTemplateVO", "heroID\n1\n3\n"}});
  EXPECT_THAT(LostIds(), ElementsAre("HeroSkillTemplateVO row 2, heroID: no HeroTemplateVO 3",
                                     "HeroTemplateVO row 1, fragmentID: no HeroFragmentTemplateVO 100"));
}

}  // namespace
}  // namespace game
