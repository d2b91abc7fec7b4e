/*
 * Drives the stored artifacts with server messages and checks the answers: order, counts, growth,
 * looks, refining and the resonance crystal. The fixture loads small tables and then the role. A
 * test sends records through the Receive helpers and asks the static functions of
 * ArtifactDataCenter, so each answer depends on the messages before it and on their order. Where
 * the bag does not matter, a test builds a single artifact from a record with MakeArtifact and
 * works on that.
 */
#include <gmock/gmock.h>

#include "data/artifacts/artifact_data_center.h"
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "data/profiles/other_player_data_center.h"
#include "data/resonance/artifact_crystal.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "support/heroes.h"
#include "tables/rows/artifacts.h"

namespace game {
namespace {

using testing::ElementsAre;

struct ArtifactTest : HeroStoreTest {
  using Stores::Receive;
  using Center = ArtifactDataCenter;
  using Crystal = ArtifactResonanceCrystalDataCenter;
  // Sent as a number in statusType, so the order of the names is part of the message: 0 removes, 1
  // adds, 2 changes.
  enum Status { Removed, Added, Changed };
  static constexpr int32_t kHeroOnly = 3000;  // the kind of properties that only one hero uses
  // Short form of a server record. {3} sets the key alone and leaves an unworn piece of artifact 1
  // at grade 2 and level 1. Designated initializers must follow the order of the fields here.
  struct Piece {
    int64_t key;
    int32_t id = 1, grade = 2;
    int64_t hero = 0;
    int32_t level = 1, serial = 0, trial = 0;
  };

  ArtifactTest() {
    // The tests' numbers come from these rows. Artifact 1 belongs to hero 15 and goes from grade 2
    // to 3. That advance costs 100, takes one more copy of grade 2 and needs the hero at 50000,
    // which is the star in the hero's row.
    Tables({{"ArtifactTemplateVO",
             "artifactID,ownHero,basicgrade,maxgrade,Icon1,Icon2,Icon5,artifactModelOnHero2\n"
             "1,15,2,3,11,12,15,72\n2,25,2,3,21,22,25,0\n"},
            {"ArtifactFragmentTemplateVO", "ID,synthesis\n5,10\n"},
            {"ArtifactGradeTemplateVO",
             "ID,grade,advanceItmeType,advanceItmeNum,advanceNeedArtifactGrade,advanceArtifactNum,"
             "advanceNeedFiveLv,needHeroAdvance\n2,2,1,100,2,1,1,50000\n"},
            {"ArtifactEnhConsumeTemplateVO", "ID,itmeType1,number1\n1,1,2000000000\n"},
            {"ArtifactFiveLevelTemplateVO", "id,fiveLevel,pro1,value1\n1,2,3,5\n2,2,3,7\n"},
            {"ArtifactBasicAttribuTemplateVO",
             "ID,artifactID,grade1,pro1,value1,pro2,value2\n1,1,2,3,10,1,40\n2,1,2,3,20,0,0\n"},
            {"ArtifactRefineTemplateVO", "ID,attributeDes\n7,speed\n"},
            {"HeroTemplateVO", "heroID,baseheroID,star,heroQuality\n15,15,50000,3\n"},
            {"crystaArtifactlConsTemplateVO", "id,artifactNum,positionNum\n1,2,2\n"},
            {"crystalArtifactPositionTemplate", "id\n1\n2\n3\n"}});
    Constants().exclusiveValue = kHeroOnly;
    Constants().artifactenhanceitemcost = 2;
    LoadRole();
  }

  // The level has no field of its own in the record. It travels as propLevel of the first
  // strengthening entry, so the list must hold one before it is written.
  static Shared<ArtifactData> RecordOf(const Piece& piece) {
    auto record = MakeShared<ArtifactData>();
    record->artifactKey = piece.key;
    record->artifactId = piece.id;
    record->artifactGrade = piece.grade;
    record->heroKey = piece.hero;
    record->serialNumber = piece.serial;
    record->isTrial = piece.trial;
    record->StrengPropList = ListOf({MakeShared<StrengPropData>()});
    record->StrengPropList->front()->propLevel = piece.level;
    return record;
  }
  // One status holds for the whole list, and the pieces stay in the order given, which the test of
  // stale records relies on.
  void Receive(Status status, std::vector<Piece> pieces) {
    Receive<GC_UpDate_Artifact_List_Msg>([&](auto& answer) {
      answer.statusType = status;
      answer.updateArtifactList = MakeShared<List<Shared<ArtifactData>>>();
      for (const Piece& piece : pieces) answer.updateArtifactList->push_back(RecordOf(piece));
    });
  }
  // Key and fragment id are fixed, so a second Added is a repeated key and not another stack.
  void ReceiveFragments(Status status, int32_t count) {
    const auto bean = MakeShared<ArtifactFragmentBean>();
    bean->key = 1;
    bean->artifactFragmentId = 5;
    bean->count = count;
    bean->statusType = status;
    Receive<GC_Update_ArtifactFragment_Msg>(
        [&](auto& answer) { answer.artifactFragmentBean = ListOf({bean}); });
  }
  static std::vector<int64_t> Keys(const ArtifactList& list) {
    std::vector<int64_t> keys;
    for (const auto& artifact : list) keys.push_back(artifact->Key());
    return keys;
  }
};

TEST_F(ArtifactTest, TheBagKeepsItsOrderAndEndsWithTheLogin) {
  Receive(Added, {{.key = 1, .id = 2},
                  {3},
                  {2},
                  {.key = 4, .level = 9},
                  {.key = 5, .id = 2, .hero = 77},
                  {.key = 6, .id = 2, .grade = 3},
                  {.key = 7, .id = 404, .trial = 1}});
  // Piece 6 leads by its grade, 5 by its wearer and 4 by its level. The rest go by artifact id and
  // then by key, so 2 and 3 precede 1. Piece 7, on trial and without a row, ends the list.
  EXPECT_THAT(Keys(Center::GetServerArtifactList(true)), ElementsAre(6, 5, 4, 2, 3, 1, 7));
  // The same piece has no index once the flag is false, although the list made with true contains
  // it.
  EXPECT_EQ(Center::GetServerArtifactIndex(*Center::GetArtifactByKey(7), false), -1);
  Receive(Removed, {{4}});
  Receive(Changed, {{.key = 3, .grade = 5}});
  // Piece 4 is gone, and 3 has moved ahead of 2 because its grade rose to 5, so a change sorts the
  // bag again.
  EXPECT_THAT(Keys(Center::GetArtifactListByHeroID(15)), ElementsAre(3, 2));
  // Pieces 1, 5 and 6 are of artifact 2. The one worn by hero 77 counts as owned too.
  EXPECT_EQ(OwnedCount(EItemType::Artifact, 2), 3);
  LogOut();
  EXPECT_TRUE(Center::GetServerArtifactList(true).empty());
}

TEST_F(ArtifactTest, AStaleRecordEndsItsChange) {
  Receive(Added, {{1}, {.key = 2, .serial = 5}, {3}});
  // Serial 4 is older than the stored 5, so the message ends at piece 2. Piece 1, with an equal
  // serial, has already risen to level 4, while piece 3 behind the stale record stays at 1.
  Receive(Changed, {{.key = 1, .level = 4}, {.key = 2, .level = 4, .serial = 4}, {.key = 3, .level = 4}});
  for (const auto& [key, level] : {std::pair(1, 4), {2, 1}, {3, 1}})
    EXPECT_EQ(Center::GetTotalLevel(Center::GetArtifactByKey(key)), level) << key;
}

TEST_F(ArtifactTest, OnlyAnAnnouncedAdvanceIsKeptForTheEffect) {
  Receive(Added, {{1}});
  Center::State().advingPlaying = true;
  Receive(Changed, {{.key = 1, .grade = 3}});
  // The grade rose from 2 to 3 with the effect playing, but no advance message came first, so
  // nothing is cached.
  EXPECT_FALSE(Center::State().newDataCache);
  Receive<GC_Advance_Artifact_Msg>([](auto&) {});
  // Only the wearer changes here. The announcement must outlast such a record; if this one used it
  // up, the cache would not show the step from 3 to 4.
  Receive(Changed, {{.key = 1, .grade = 3, .hero = 77}});
  Receive(Changed, {{.key = 1, .grade = 4}});
  EXPECT_EQ(Center::State().oldDataCache->artifactGrade, 3);
  EXPECT_EQ(Center::State().newDataCache->artifactGrade, 4);
  EXPECT_FALSE(Center::State().isAdvance);
}

TEST_F(ArtifactTest, FragmentsRefuseARepeatedKeyAndCompoundFromTheRowsCount) {
  ReceiveFragments(Added, 9);
  // The repeated key is refused and the count stays 9, one short of the 10 that the row's
  // synthesis asks for. Had the 50 been taken, the fragment could compound.
  ReceiveFragments(Added, 50);
  ASSERT_EQ(Center::GetArtifactDebrisData().size(), 1);
  EXPECT_FALSE(Center::GetArtifactDebrisData()[0]->canCompound);
  ReceiveFragments(Changed, 10);
  EXPECT_TRUE(Center::GetArtifactDebrisData()[0]->canCompound);
  ReceiveFragments(Removed, 0);
  EXPECT_EQ(OwnedCount(EItemType::ArtifactDebris, 5), 0);
}

TEST_F(ArtifactTest, GrowthNeedsMoneyACopyAndTheHero) {
  RoleDataCenter::Resources().gold = 100;
  Receive(Added, {{1}, {.key = 2, .hero = 77}, {.key = 3, .grade = 3}, {.key = 4, .id = 2}});
  // The row's 2,000,000,000 times the constant 2 is 4,000,000,000. In a signed 32-bit number that
  // wraps to -294,967,296, which 100 gold would seem to cover.
  EXPECT_FALSE(Center::CanStrong(1)) << "the price exceeds 32 bits";
  Receive(Added, {{.key = 5, .level = 6}, {.key = 6, .level = 2}});
  EXPECT_FALSE(Center::CanStrong(5)) << "at the cap";
  // The only cost row has ID 1, so a piece at level 2 finds none and is not held back by a price.
  EXPECT_TRUE(Center::CanStrong(6)) << "no cost row";
  // Piece 1 cannot feed itself, 2 is worn, 3 has another grade and 4 is another artifact. Of the
  // two left, the single choice below is 6, the one with the lower level.
  EXPECT_THAT(Center::GetCanBeMaterialArtifactList(1, 1, 2), ElementsAre(5, 6));
  EXPECT_EQ(Center::GetCanBeMaterialArtifact(1, 1, 2)->Key(), 6);
  EXPECT_FALSE(Center::CanUpGrade(1));
  ReceiveHeroes({Hero(9, 15)});
  EXPECT_TRUE(Center::CanUpGrade(1));
  EXPECT_TRUE(Center::LeadOfStrongArtifact(9));
  // The price is exactly 100, so one gold less is enough to refuse the advance.
  RoleDataCenter::Resources().gold = 99;
  EXPECT_FALSE(Center::CanUpGrade(1));
}

TEST_F(ArtifactTest, OneIsBetterByGradeThenLevel) {
  ReceiveHeroes({Hero(9, 15)});
  // Level 30 does not make up for the lower grade. Level 12 at grade 3 then beats level 10 at the
  // same grade.
  Receive(Added, {{.key = 1, .grade = 3, .hero = 9, .level = 10}, {.key = 2, .grade = 2, .level = 30}});
  EXPECT_FALSE(Center::LeadOfStrongArtifact(9));
  Receive(Added, {{.key = 3, .grade = 3, .level = 12}});
  EXPECT_TRUE(Center::LeadOfStrongArtifact(9));
  Receive(Changed, {{.key = 3, .grade = 3, .hero = 77, .level = 12}});
  EXPECT_FALSE(Center::LeadOfStrongArtifact(9)) << "somebody else carries it";
}

TEST_F(ArtifactTest, ValuesAndLooksFollowTheGrade) {
  // The artifact's own value, and that of the level where there is one.
  constexpr int32_t kArtifact = 1, kLevel = 2, kGrade = 2;
  // Two rows give property 3 for this grade, 10 and 20, and two give it for the level, 5 and 7.
  // The later row counts in both, so the sum is 27 and not 42.
  EXPECT_EQ(Center::GetAttrValue(kArtifact, kLevel, kGrade, /*prop=*/3), 20 + 7);
  EXPECT_EQ(Center::GetAttrValue(kArtifact, kLevel, kGrade, /*prop=*/1), 40);
  // Basic grade 2 shows Icon1 and grade 3 shows Icon2. Grades outside that range fall back to
  // Icon5.
  for (const auto& [grade, icon] : {std::pair(1, 15), {2, 11}, {3, 12}, {9, 15}})
    EXPECT_EQ(Center::GetShowIconByGrade(grade, *Center::GetArtifactVO(15)), icon) << grade;
  // The first non-empty part decides: ",12,3" gives 12, while "x,3" gives 0 because x is no number
  // and the 3 is not tried.
  for (const auto& [text, id] : {std::pair(",12,3", 12), {"x,3", 0}, {",", 0}})
    EXPECT_EQ(Center::ParseSkill(text), id) << text;

  const auto fresh = Center::MakeArtifact(RecordOf({1}));
  // The next grade is worked out on a separate artifact. The second check shows that the one
  // passed in is still as it was.
  EXPECT_FALSE(Center::CheckIsInitArtifact(*Center::GetNextGradeInfo(*fresh)));
  EXPECT_TRUE(Center::CheckIsInitArtifact(*fresh));

  Receive(Added, {{.key = 1, .grade = 3, .hero = 77}, {2}});
  // The first number is the grade less one, here 3 - 1, and the second is the model from the
  // artifact's row.
  EXPECT_EQ(Center::GetLoadArtifactInfo(77), (Center::HeldModel{2, 72}));
  // Piece 2 is unworn and has hero key 0, yet asking for hero 0 must not find it.
  EXPECT_EQ(Center::GetLoadArtifactInfo(0), Center::HeldModel());
}

TEST_F(ArtifactTest, AnotherPlayersHeroHoldsItsArtifactOnlyWhileTheLineUpIsOpen) {
  const auto hero = MakeShared<ArenaHeroInfo>();
  hero->key = 5;
  hero->artifactcode = 1;
  hero->artifactquality = 4;
  OtherPlayerDataCenter::Inspected().othersInfo = MakeShared<ArenaInfo>();
  OtherPlayerDataCenter::Inspected().othersInfo->arenaHeroList = ListOf({hero});
  // The inspected line-up is already stored, but it is not consulted until the screen fills its
  // slot. Quality 4 then gives 3 as the first number.
  EXPECT_EQ(Center::GetLoadArtifactInfo(5), Center::HeldModel());
  OthersFormationScreen screen;
  const auto open = ScreenSlot<OthersFormationScreen>::Fill(screen);
  EXPECT_EQ(Center::GetLoadArtifactInfo(5), (Center::HeldModel{3, 72}));
}

TEST_F(ArtifactTest, AutomaticRefiningStopsAtWishedUnlockedProperties) {
  const auto wish = [](int32_t kind, int32_t id) {
    auto entry = MakeShared<SuccinctConf>();
    entry->propKind = kind;
    entry->propValues = MakeShared<List<int32_t>>(1, id);
    return entry;
  };
  const auto artifact = Center::MakeArtifact(RecordOf({1}));
  // Two wishes share the hero-only kind. The cases below show that the first of them, 8, counts
  // and 9 does not.
  artifact->artifactBagInfo->succinctConf = ListOf({wish(kHeroOnly, 8), wish(1, 7), wish(kHeroOnly, 9)});
  const auto property = MakeShared<SuccinctPropData>();
  property->propValue = 1250;
  artifact->artifactBagInfo->succinctPropList = ListOf({property});
  // Each case gives the property's id, its exclusive type, its lock and whether refining stops. A
  // lock rules out even a wished property, and id 8 matches only with the hero-only type. The last
  // case leaves the property as an unlocked 7, which the text below describes.
  const std::tuple<int, int, int, bool> cases[] = {
      {7, 0, 1, false}, {8, 0, 0, false}, {9, kHeroOnly, 0, false}, {8, kHeroOnly, 0, true}, {7, 0, 0, true}};
  for (const auto& [id, exclusive, lock, stops] : cases) {
    property->propKind = id;
    property->exclusiveType = exclusive;
    property->lockState = lock;
    EXPECT_EQ(!Center::DescribeFoundWishes(*artifact).empty(), stops) << id << " " << exclusive;
  }
  Localization::Install("ArtifactRefine_NotLock_AttDetail = {1} +{2}\nspeed = Speed");
  EXPECT_THAT(Center::DescribeFoundWishes(*artifact), testing::EndsWith("]Speed +12.5%[-] "));
  Localization::Clear();
}

TEST_F(ArtifactTest, TheCrystalsDotNeedsAFreeSlotAndASpareArtifact) {
  // Sends the crystal's state again before reading the dot, so that a newly added artifact is
  // taken into account.
  const auto show = [&] {
    Receive<GC_Show_Artifact_Info_Msg>([](auto& answer) {
      answer.posNum = 1;
      answer.artifactKeys = MakeShared<List<int64_t>>(List<int64_t>{40, 9});
    });
    return IsDotLit(EmRedPointType::ResonanceArtifactRedPoint);
  };
  Receive(Added, {{40}, {9}, {.key = 3, .trial = 1}});
  // One position is open, but 40 and 9 are already in use and 3 is on trial, so no spare piece is
  // left. Adding 4 supplies one.
  EXPECT_FALSE(show());
  EXPECT_EQ(Crystal::GetBaselineArtifactData(1)->GetArtifactKey(), 9);
  EXPECT_EQ(Crystal::State().AllSlotDataArtifactList.size(), 2);
  Receive(Added, {{4}});
  EXPECT_TRUE(show());
  Receive<GC_Artifact_Hero_Operate_Msg>([](auto& answer) {
    answer.crystalPosList = MakeShared<CrystalPos>();
    answer.crystalPosList->crystalPos = 1;
    // In this message heroKey carries the key of the artifact placed, here piece 4, and heroCode
    // its artifact id.
    answer.crystalPosList->heroKey = 4;
    answer.crystalPosList->heroCode = 1;
  });
  EXPECT_EQ(Crystal::LevelTextChangeColor("6", 4), "[88C7E7]6[-]");
  // The single open position now holds piece 4. Buying a second one makes room again.
  EXPECT_FALSE(Crystal::HasFreeArtifactSlot());
  Receive<GC_Artifact_Buy_Pos_Msg>([](auto& answer) { answer.posNum = 2; });
  EXPECT_TRUE(Crystal::HasFreeArtifactSlot());
}

}  // namespace
}  // namespace game
