/*
 * Runs table loads frame by frame and checks their outcome, what they log and the data worked out
 * from the rows. Assets go through a TableList into InitDataMap, and LoadStep is called until the
 * state leaves Running. Tables and derived lists are shared by the whole process, so rows of one
 * load can outlive the next, and two tests rely on that.
 */
#include <gmock/gmock.h>

#include "support/log.h"
#include "support/tables.h"
#include "tables/derived.h"
#include "tables/lookup_context.h"
#include "tables/rows/companions.h"
#include "tables/rows/heroes.h"
#include "tables/rows/images.h"
#include "tables/rows/mail.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using State = StaticDataCenter::LoadState;

// Registers itself for as long as it lives, so it must be created before the load that should call
// it.
struct Scripts : LookupContext {
  Scripts() { SetLookupContext(this); }
  ~Scripts() override { SetLookupContext(nullptr); }
  void TakeUnknownTable(std::string_view name, std::string_view bytes) override {
    taken.push_back(Join(name, "=", bytes));
  }
  std::string Language() const override { return language; }
  void UseDefaultLanguage() override { language = "default"; }

  std::vector<std::string> taken;
  std::string language = "English";
};

TableSource::Asset Compiled(std::string name, std::string_view csv) {
  return {name, CompileTable(*FindTable(name), csv)};
}

// Returns how many calls of LoadStep it took until the state was no longer Running. It adds no
// constants, so a list that should load must bring its own.
int FramesToLoad(std::vector<TableSource::Asset> assets) {
  StaticDataCenter::InitDataMap(std::make_unique<TableList>(std::move(assets)));
  int frames = 0;
  for (; StaticDataCenter::State() == State::Running; ++frames) StaticDataCenter::LoadStep();
  return frames;
}

TEST(TableLoadTest, ReadsThirtyTablesAFrame) {
  std::vector<TableSource::Asset> assets;
  for (const Table* table : AllTables().first(61)) {
    // Four zero bytes are a row count of 0, which makes a valid table without rows.
    assets.push_back({std::string(table->Name()), std::string(4, '\0')});
  }
  // Without a row of constants the load would end as Unusable. English is in the list, so the
  // language stays.
  assets[7] = Compiled("constantTemplateVO", "id,mutiLanguages\n1,\"Korean,English\"\n");
  Scripts scripts;
  // 61 assets at thirty a frame fill three frames (30, 30, 1); the other three go to further
  // steps.
  EXPECT_EQ(FramesToLoad(assets), 6);
  EXPECT_EQ(StaticDataCenter::State(), State::Complete);
  EXPECT_EQ(scripts.language, "English");
}

TEST(TableLoadTest, GoesOnWithoutABrokenTable) {
  FramesToLoad({Compiled("constantTemplateVO", "id\n1\n"), Compiled("HeroQualityTemplateVO", "ID\n5\n")});
  Scripts scripts;
  LoggedLines log;
  // Two tables fail: one claims 2147483647 rows, the other has no text. The asset "picture" has no
  // text either but counts as no failure, and EquipTypeDesTemplateVO is passed over without a
  // word.
  FramesToLoad({{"HeroQualityTemplateVO", "\xFF\xFF\xFF\x7F"},
                {"HeroTemplateVO", std::nullopt},
                {"EquipTypeDesTemplateVO", "old"},
                {"mazeConsTemplateVO", "new"},
                {"picture", std::nullopt},
                Compiled("constantTemplateVO", "id,mutiLanguages\n1,Korean\n")});
  EXPECT_EQ(StaticDataCenter::State(), State::Incomplete);
  EXPECT_TRUE(StaticDataCenter::IsLoadComplete());
  EXPECT_THAT(StaticDataCenter::FailedTables(), ElementsAre("HeroQualityTemplateVO", "HeroTemplateVO"));
  EXPECT_THAT(log.Take(),
              ElementsAre(HasSubstr("HeroQualityTemplateVO: 2147483647 rows"), "HeroTemplateVO is no text"));
  EXPECT_THAT(scripts.taken, ElementsAre("mazeConsTemplateVO=new"));
  EXPECT_EQ(scripts.language, "default");
  // What an earlier load brought still answers.
  EXPECT_TRUE(HeroQualityTemplateVODataCenter::GetTemplateVO(5, true));
}

TEST(TableLoadTest, SaysWhenThePackageIsUseless) {
  LoggedLines log;
  FramesToLoad({});
  EXPECT_EQ(StaticDataCenter::State(), State::Unusable);
  // A row of constants with id 2 does not do; the loads that succeed bring id 1.
  FramesToLoad({Compiled("constantTemplateVO", "id\n2\n")});
  EXPECT_EQ(StaticDataCenter::State(), State::Unusable);
  EXPECT_FALSE(StaticDataCenter::IsLoadComplete());
}

TEST(DerivedTablesTest, ListWavesByKind) {
  for (int load = 0; load < 2; ++load) {  // a second load brings them anew
    LoadTables(
        {{"BattleNormalSetVO",
          "waveID,chapter,levelID,isXtreme\n20101,2,201,0\n20102,2,201,3\n20103,2,201,4\n20104,2,201,5\n"}});
  }
  // An isXtreme of 3 puts 20102 among the specials as well as the normals, while 4 takes 20103 out
  // of the normals; 20104 with 5 stays in.
  EXPECT_THAT(StaticDataCenter::GetBattleNormalsInLevel(201), ElementsAre(20101, 20102, 20104));
  EXPECT_THAT(StaticDataCenter::GetBattleSpecialsInChapter(2), ElementsAre(20102));
  EXPECT_THAT(StaticDataCenter::GetBattleNightmaresInChapter(2), ElementsAre(20103));
  EXPECT_THAT(StaticDataCenter::GetBattleNormalsInLevel(2), IsEmpty());
}

TEST(DerivedTablesTest, MakeMessagesFromLists) {
  LoggedLines log;
  LoadTables({{"messageTemplateVO",
               "ID,parameter2,otherid,chmessageTriggerID\n500,9,11||12|x|13,note\n502,0,|,\n"}});
  EXPECT_THAT(log.Take(),
              ElementsAre("messageTemplateVO has two rows of id 502", HasSubstr("\"x\" is no id")));
  // Made messages are numbered on from their source row 500: 11 becomes 501 and 13 becomes 504.
  // They take over parameter2 but not the trigger text.
  const auto made = messageTemplateVODataCenter::GetTemplateVO(501, true);
  EXPECT_EQ(made->ID, 501);
  EXPECT_EQ(made->parameter1, 11);
  EXPECT_EQ(made->parameter2, 9);
  EXPECT_EQ(made->chmessageTriggerID, "");
  EXPECT_EQ(messageTemplateVODataCenter::GetTemplateVO(504, true)->parameter1, 13);
  // Made messages answer by id but do not join the file's rows.
  EXPECT_EQ(messageTemplateVODataCenter::All().size(), 2);
}

TEST(DerivedTablesTest, MergeImages) {
  LoggedLines log;
  LoadTables({{"FIXIDIMAGE", "imageID,imageName\n1,fixed\n2,other\n"},
              {"IconImageData", "imageID,imageName\n2,icon\n3,own\n"}});
  EXPECT_THAT(log.Take(), ElementsAre("IconImageDataDataCenter, ID is exist in this Dic!2"));
  EXPECT_EQ(StaticDataCenter::GetIconImageData(2)->imageName, "other");
  EXPECT_EQ(StaticDataCenter::GetIconImageData(3)->imageName, "own");
  // Rows of IconImageData are found through the merged list, not through their own data center.
  EXPECT_FALSE(IconImageDataDataCenter::GetTemplateVO(3, true));
}

TEST(DerivedTablesTest, ServeTheHaremsSettings) {
  for (const char* gift : {"77", "78"}) {  // a second load brings them anew
    LoadTables({{"HaremGeneralTemplateVO", Join("ID,giftId\n1,", gift, "\n")}});
    EXPECT_EQ(Join(HaremConstantTemplateVODataCenter::All()[0].giftId), gift);
  }
}

TEST(TableLoadTest, AFailedTableKeepsWhatFollowsFromItsOldRows) {
  LoadTables({{"BattleNormalSetVO", "waveID,levelID\n10101,101\n"},
              {"IconImageData", "imageID\n7\n"},
              {"CardTemplateVO", "ID,weight\n1,5\n2,3\n3,0\n"}});
  LoggedLines log;
  FramesToLoad({Compiled("constantTemplateVO", "id\n1\n"),
                {"BattleNormalSetVO", "cut"},
                {"IconImageData", "cut"},
                {"CardTemplateVO", "cut"}});
  // One line for each cut table: three bytes are too few even for the row count, which takes four.
  EXPECT_THAT(log.Take(), testing::SizeIs(3));
  EXPECT_EQ(StaticDataCenter::State(), State::Incomplete);
  EXPECT_THAT(StaticDataCenter::GetBattleNormalsInLevel(101), ElementsAre(10101));
  EXPECT_TRUE(StaticDataCenter::GetIconImageData(7));
  // 5 + 3 + 0, the weights of the first load.
  EXPECT_EQ(DerivedData().card_weights, 8);
}

}  // namespace
}  // namespace game
