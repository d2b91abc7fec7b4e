#include <gmock/gmock.h>

#include "support/tables.h"
#include "support/temp_folder.h"
#include "tables/compiler/csv.h"
#include "tables/compiler/marks.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(CsvTest, KeepsWhatCellsHold) {
  const std::vector<CsvLine> lines = {{"a", "b,c", "say \"no\""}, {"", "two\nlines", ""}, {"月"}};
  EXPECT_EQ(ReadCsv(WriteCsv(lines)), lines);
  // The byte order mark goes, CRLF ends a line, the blank line is skipped, and the comma after 1
  // still yields an empty second cell.
  EXPECT_EQ(ReadCsv("\uFEFFa,b\r\n\r\n1,"), (std::vector<CsvLine>{{"a", "b"}, {"1", ""}}));
}

TEST(CsvTest, AQuoteInsideACellSwallowsNothing) {
  // A quote opens a quoted cell only at the cell's start. If the one after 12 did so, the text up
  // to the quote after 9 would become one cell. The line of bare commas is dropped because all its
  // cells are empty.
  EXPECT_EQ(ReadCsv("1,12\" sword\n2,plain\n,,\n3,9\" nail\n"),
            (std::vector<CsvLine>{{"1", "12\" sword"}, {"2", "plain"}, {"3", "9\" nail"}}));
}

TEST(CompilerTest, MakesTheBytesThatTheGameReads) {
  // Columns in any order; the ones left out are 0 or empty.
  const std::string bytes = CompileTable(HeroQualityTemplateVO::table, "starLimit,ID\n-2,258\n,7\n");
  // The row count comes first, then the rows in the table's own column order, low byte first: 258
  // is 02 01 00 00 and -2 is FE FF FF FF. The length 20 is given because the literal holds zero
  // bytes.
  EXPECT_EQ(bytes, std::string("\x02\0\0\0\x02\x01\0\0\xFE\xFF\xFF\xFF\x07\0\0\0\0\0\0\0", 20));
  EXPECT_EQ(DecompileTable(HeroQualityTemplateVO::table, bytes), "ID,starLimit\n258,-2\n7,0\n");
}

TEST(CompilerTest, GivesEveryTableBackAsItWas) {
  for (const Table* table : AllTables()) {
    CsvLine names, cells;
    for (const Column& column : table->Columns()) {
      names.emplace_back(column.name);
      // The values sit where a round trip easily goes wrong: the lowest 32-bit and 64-bit
      // integers, and fractions that must come back as 0.1 and not as a longer decimal. Other
      // columns get their position as value, so that swapped columns show.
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
    // The same row twice, key included: CompileTable() lets ids repeat, and it is CompileTables()
    // that refuses them.
    const std::string csv = WriteCsv({names, cells, cells});
    EXPECT_EQ(DecompileTable(*table, CompileTable(*table, csv)), csv) << table->Name();
  }
}

TEST(CompilerTest, NamesThePlaceOfAFault) {
  constexpr struct {
    const char *table, *csv, *fault;
  } kCases[] = {
      {"SkillTargetTemplateVO", "", "no line of column names"},
      {"SkillTargetTemplateVO", "targetId,radius\n", "line 1: SkillTargetTemplateVO has no column radius"},
      {"SkillTargetTemplateVO", "targetId,targetId\n", "two columns targetId"},
      {"SkillTargetTemplateVO", "targetId\n1,2\n", "line 2: too many cells"},
      {"SkillTargetTemplateVO", "targetId\n1\n\n2x\n", "line 4, targetId: \"2x\" does not fit"},
      {"SkillTargetTemplateVO", "targetId\n2147483648\n", "line 2, targetId"},
      {"SkillTargetTemplateVO", "targetId,buffType\n1,\"1,,2\"\n", "line 2, buffType: \"\" is no number"},
      {"SoundTemplateVO", "priority\n1\n", "line 2: the key soundID is missing"},
      {"SoundTemplateVO", "soundID,priority\n,1\n", "line 2: the key soundID is missing"},
      {"SoundTemplateVO", "soundID,soundName\n1,\"a\nb\"\n2,\"c\n", "VO line 4: a quote is never closed"},
      {"SoundTemplateVO", "soundID,soundName\n1,\"a\n2,\"b\n", "line 3: text follows a closing quote"},
      {"SoundTemplateVO", "soundID,soundName\n1,caf\xE9\n", "line 2, soundName: the text is not UTF-8"},
      {"SoundTemplateVO", "soundID,soundVolume\n1,nan\n", "line 2, soundVolume: \"nan\" does not fit"},
      {"constantTemplateVO", "column,value\ntime,1000\n", "the key id is missing"},
      {"constantTemplateVO", "column,value\nid,1\ntime,soon\n", "line 3, time"},
  };
  for (const auto& [table, csv, fault] : kCases) {
    EXPECT_THAT([&] { CompileTable(*FindTable(table), csv); }, ThrowsMessage<GameError>(HasSubstr(fault)));
  }
}

TEST(CompilerTest, TakesPlainDigitsForFullWidthOnes) {
  int found = 0;
  for (const Table* table : AllTables()) {
    if (!table->FindColumn("rewardType３")) continue;
    ++found;
    const std::string key(table->Columns()[0].name);
    EXPECT_EQ(CompileTable(*table, key + ",rewardType3\n1,8\n"),
              CompileTable(*table, key + ",rewardType３\n1,8\n"));
  }
  // Without a table that has such a column, the loop would have compared nothing.
  EXPECT_GT(found, 0);
}

class TableFolderTest : public testing::Test {
 protected:
  // The bytes of the first table; at() and value() throw when there is no table or it has no
  // bytes.
  std::string Only() { return CompileTables(folder.Path()).at(0).bytes.value(); }
  void ExpectRefused(std::string_view one, std::string_view other) {
    // A clash is useful only if both places are named, so one message must contain both parts.
    EXPECT_THAT([&] { Only(); }, ThrowsMessage<GameError>(testing::AllOf(HasSubstr(one), HasSubstr(other))));
  }
  TempFolder folder;
};

TEST_F(TableFolderTest, JoinsTheTopicsAndIgnoresOtherFiles) {
  folder.Write("shop/SoundTemplateVO.csv", "soundID,priority\n1,7\n");
  folder.Write("city/SoundTemplateVO.csv", "soundName,soundID\nbell,2\n");
  // The id 9 in these would show up as an extra row if one of them were read.
  for (const char* name : {"SoundTemplateVO.csv~", "SoundTemplateVO.bak", "~$SoundTemplateVO.csv",
                           ".~lock.SoundTemplateVO.csv#", "README.md"})
    folder.Write(Join("shop/", name), "soundID\n9\n");
  EXPECT_EQ(CompileTables(folder.Path()).size(), 1);
  // The files' rows follow one another by path, not by id or time of writing: city comes before
  // shop, so 2 precedes 1. A column that one file lacks is empty or 0 in its rows.
  EXPECT_EQ(Only(),
            CompileTable(*FindTable("SoundTemplateVO"), "soundID,soundName,priority\n2,bell\n1,,7\n"));

  folder.Write("old/SoundTemplateVO.csv", "soundID\n3\n1\n");
  // Id 3 is new and passes; id 1 is already in the shop file, so both places are named.
  ExpectRefused("shop/SoundTemplateVO.csv line 2: id 1", "old/SoundTemplateVO.csv line 3");
}

TEST_F(TableFolderTest, MakesOneRowOfSettingsWrittenDownwards) {
  folder.Write("base/constantTemplateVO.csv", "column,value\nid,1\ntime,1000\n");
  folder.Write("vip/constantTemplateVO.csv", "column,value\nvip,15\n");
  // In this form a line holds one column's name and value, and the lines of both files fill a
  // single row. Only one file needs to give the id.
  EXPECT_EQ(Only(), CompileTable(*FindTable("constantTemplateVO"), "id,time,vip\n1,1000,15\n"));

  folder.Write("shop/constantTemplateVO.csv", "column,value\nvip,12\n");
  // A setting may be given once over all files, even though the files themselves are joined.
  ExpectRefused("vip/constantTemplateVO.csv line 2: vip", "shop/constantTemplateVO.csv line 2");
}

TEST_F(TableFolderTest, LetsDialoguesRepeatTheirIds) {
  const Table& table = *FindTable("WaveDialogueTemplateVO");
  const std::string csv = Join(table.Columns()[0].name, "\n5\n5\n");
  folder.Write("WaveDialogueTemplateVO.csv", csv);
  // The repeated 5 that other tables would be refused for is kept here as two rows.
  EXPECT_EQ(Only(), CompileTable(table, csv));
}

TEST(TableMarksTest, FindIdsAndTextKeysThatLeadNowhere) {
  LoadTables({{"HeroTemplateVO", "heroID,fragmentID,piture,nameType\n1,100,7,known\n2,-5,8,unknown\n"},
              {"HeroFragmentTemplateVO", "heroID\n200\n"},
              {"HeadIconImageData", "imageID\n7\n"},
              {"HeroSkillTemplateVO", "heroID,skill1\n1,999\n3\n"}});
  // Picture 7 counts as found although only HeadIconImageData has it. The fragment -5 and the
  // empty skill1 of hero 3 are not reported, so they stand for no reference. Skill 999 is lost
  // because no skills are loaded. The order is left open, but a further entry would fail the test.
  EXPECT_THAT(LostIds(),
              testing::UnorderedElementsAre("HeroSkillTemplateVO 3, heroID: no HeroTemplateVO 3",
                                            "HeroSkillTemplateVO 1, skill1: no SkillTemplateVO 999",
                                            "HeroTemplateVO 2, piture: no IconImageData 8",
                                            "HeroTemplateVO 1, fragmentID: no HeroFragmentTemplateVO 100"));
  // The function passed in says whether a text exists; here only `known` does, so hero 1 is left
  // out.
  EXPECT_THAT(LostTextKeys([](std::string_view key) { return key == "known"; }),
              ElementsAre("HeroTemplateVO 2, nameType: no text unknown"));
}

}  // namespace
}  // namespace game
