/*
 * Checks the ornament store through the messages that add, change and remove pieces and chips. The
 * helpers turn short descriptions into such messages, and the tests then read the lists, the red
 * dot, the requests sent or the screens registered in a slot. Table rows supply grade, type and
 * experience, and a piece without a row is stored but left out of the lists.
 */
#include <gmock/gmock.h>

#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_screens.h"
#include "data/pvp/pvp_data_center.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "shell/screen_slot.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::ElementsAre;

struct OrnamentTest : testing::Test, Stores {
  using Center = OrnamentDataCenter;
  using Stores::Receive;
  // The values 0, 1 and 2 are sent as statusType, so the order of the names matters.
  enum Status { Removed, Added, Changed };
  // The defaults describe a fresh, unworn ornament 3, so a test names just what differs.
  // Designated fields have to follow the declaration order.
  struct Piece {
    int64_t key;
    int32_t id = 3, level = 0;
    int64_t hero = 0;
    int32_t refined = 0;
  };

  OrnamentTest() {
    LoadTables({{"OrnamentsTemplateVO",
                 "ornamentsID,grade,equipType,stack,attack,attackUp,hp,exp,basis\n"
                 "3,3,5,2,30,1,200,50,0\n4,4,5,1,0,0,0,0,1\n6,2,6,0,0,0,0,0,0\n7,1,7,0,0,0,0,0,0\n"
                 "301,3,5,0,0,0,0,0,0\n302,3,5,0,0,0,0,0,0\n"},
                {"OrnamentsUpTemplateVO", "ID,grade,lv,totalExp\n1,3,3,70\n"}});
  }

  void Receive(Status status, std::vector<Piece> pieces) {
    Receive<GC_UpDate_OrnamentsInfo_List_Msg>([&](auto& answer) {
      answer.statusType = status;
      answer.updateOrnamentsList = MakeShared<List<Shared<OrnamentsInfo>>>();
      for (const Piece& piece : pieces) {
        auto& record = *answer.updateOrnamentsList->emplace_back(MakeShared<OrnamentsInfo>());
        record.key = piece.key;
        record.itemId = piece.id;
        record.lv = piece.level;
        record.heroKey = piece.hero;
        record.refinelv = piece.refined;
      }
    });
  }
  // Returns whether the dot is lit afterwards.
  bool ReceiveChips(Status status, int32_t code, int32_t count) {
    const auto chips = MakeShared<OrnamentsChipInfo>();
    chips->key = code;
    chips->code = code;
    chips->count = count;
    Receive<GC_UpDate_OrnamentsChipInfo_List_Msg>([&](auto& answer) {
      answer.statusType = status;
      answer.updateOrnamentsChipList = ListOf({chips});
    });
    // Dots are flushed before the answer is read, so that the change just received is taken into
    // account.
    FlushDots();
    return IsDotLit(EmRedPointType::OrnementCanComposite);
  }
  // Takes the list by value, so sorting leaves the caller's copy alone. Without an order the keys
  // come as stored; the stable sort keeps that order among equals.
  static std::vector<int64_t> Keys(OrnamentList list,
                                   bool (*less)(const Center::Entry&, const Center::Entry&) = {}) {
    if (less) std::ranges::stable_sort(list, less);
    std::vector<int64_t> keys;
    for (const auto& ornament : list) keys.push_back(ornament->Key());
    return keys;
  }
};

TEST_F(OrnamentTest, AChangeKeepsTheEntryAndTellsOnlyOfRefining) {
  struct Screen : OrnamentGrowthScreen {
    void OrnamentRefineRaised(const Shared<OrnamentsInfo>& before,
                              const Shared<OrnamentsInfo>& after) override {
      steps.push_back(after->refinelv - before->refinelv);
    }
    std::vector<int> steps;
  } screen;
  // Declared after the screen, so this record is released before the screen goes away.
  const auto open = ScreenSlot<OrnamentGrowthScreen>::Fill(screen);
  Receive(Added, {{1}});
  const auto ornament = Center::GetOrnamentByKey(1);
  // Key 9 was never added, and a change does not create it: the bag still holds only key 1.
  Receive(Changed, {{.key = 1, .level = 3}, {9}});
  Receive(Changed, {{.key = 1, .level = 3, .refined = 2}});
  // Read through the pointer fetched before the changes, which shows that the entry was updated in
  // place.
  EXPECT_EQ(ornament->fight, 500);
  // The row gives 50, and level 3 of grade 3 adds the 70 already spent on it.
  EXPECT_EQ(ornament->provideExp, 120);
  EXPECT_THAT(screen.steps, ElementsAre(2));
  EXPECT_THAT(Keys(Center::GetOrnamentsInBag()), ElementsAre(1));
  LogOut();
  EXPECT_EQ(Center::GetOrnamentCount(3), 0);
}

TEST_F(OrnamentTest, OrdersAndFiltersLeaveOutWhatHasNoRow) {
  Receive(Added, {{.key = 1, .id = 404},
                  {.key = 2, .id = 6},
                  {.key = 3, .level = 3},
                  {.key = 4, .refined = 1},
                  {.key = 5, .id = 4},
                  {.key = 6, .id = 7, .hero = 77}});
  EXPECT_EQ(Center::GetOrnamentCount(404), 1);
  // Key 2 is the exception, key 6 is worn and key 1 has no row.
  EXPECT_THAT(Keys(Center::GetUnwornOrnamentsExcept(2)), ElementsAre(3, 4, 5));
  EXPECT_THAT(Keys(Center::GetUnwornMaterialsUpToQuality(2, 6)), ElementsAre(2, 6));
  const OrnamentList all = Center::GetOrnamentsInBag();
  // Grades fall from 4 to 1. The two pieces of grade 3 decide the rest: the bag puts the refined
  // key 4 first, the other two orders the levelled key 3. As material, key 6 leads in spite of its
  // low grade.
  EXPECT_THAT(Keys(all, OrnamentDataInfo::BagListSortFunc), ElementsAre(5, 4, 3, 2, 6));
  EXPECT_THAT(Keys(all, OrnamentDataInfo::EnhanceChooseMaterialSortFunc), ElementsAre(6, 5, 3, 4, 2));
  EXPECT_THAT(Keys(all, OrnamentDataInfo::PickShowSortFunc), ElementsAre(5, 3, 4, 2, 6));
}

TEST_F(OrnamentTest, AnImprovementBeatsTheWornOneByGradeThenLevel) {
  Receive(Added, {{.key = 1, .level = 5, .hero = 77},
                  {.key = 2, .level = 5},
                  {.key = 3, .id = 4, .level = 9, .hero = 88},
                  {.key = 4, .id = 6, .hero = 77}});
  // The spare key 2 equals the worn key 1 in grade and level, which is not enough. Hero 99 wears
  // nothing, so a spare of type 5 will do, but the sole piece of type 6 is worn by somebody else.
  EXPECT_FALSE(Center::LeadOfBetterOrnament(5, 77));
  EXPECT_TRUE(Center::LeadOfBetterOrnament(5, 99));
  EXPECT_FALSE(Center::LeadOfBetterOrnament(6, 99));
  Receive(Changed, {{.key = 2, .level = 6}});
  EXPECT_TRUE(Center::LeadOfBetterOrnament(5, 77));
  Receive(Added, {{.key = 5, .id = 4}, {.key = 6, .level = 5}});
  // Key 2 wins by level, 6 against 5, and key 5 by grade although its level is 0. Key 6 is merely
  // equal.
  EXPECT_THAT(Keys(Center::GetBetterOrnamentsInBag(5, 77)), ElementsAre(2, 5));
  Center::TakeOffOrnamentsInHero(77);
  // One request for each of the two pieces the hero wears, keys 1 and 4.
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Unsnatch_Ornaments", "CG_Unsnatch_Ornaments"));
}

TEST_F(OrnamentTest, ACompleteSetOfChipsLightsTheDot) {
  EXPECT_FALSE(ReceiveChips(Added, 301, 2));
  // A stack of zero does not count as owned, so ornament 3 still lacks the second of its two
  // chips.
  EXPECT_FALSE(ReceiveChips(Added, 302, 0));
  EXPECT_TRUE(ReceiveChips(Changed, 302, 1));
  EXPECT_EQ(Center::GetComposableOrnaments().size(), 2);
  EXPECT_EQ(OwnedCount(EItemType::ornaments, 301), 2);
  EXPECT_FALSE(ReceiveChips(Removed, 301, 0));
}

TEST_F(OrnamentTest, ARefusedCompositionLeavesNoMark) {
  const RequestEnded ended = Center::ExpectComposition(3);
  // A finished request keeps the mark; the refusal is what clears it.
  ended({RequestEnd::Done});
  EXPECT_EQ(Center::State().ComposeOrnamentID, 3);
  ended({RequestEnd::Refused});
  EXPECT_EQ(Center::State().ComposeOrnamentID, 0);
}

TEST_F(OrnamentTest, AResultGoesToTheAutomaticRunOrWaitsForItsReplay) {
  struct Run : AutoGrabScreen {
    int32_t autoStep() override { return kWaitsForResult; }
    // The run is waiting for a result, so a role list arriving now must not be handed to it.
    void SetAutoGrabRoleInfoList(const Shared<GC_Grab_RoleInfoList_Msg>&) override { ADD_FAILURE(); }
    void SetAutoGrabResult(const Shared<GC_Grab_Result_Msg>&) override { ++results; }
    int results = 0;
  } run;
  const auto open = ScreenSlot<AutoGrabScreen>::Fill(run);
  Receive<GC_Grab_RoleInfoList_Msg>([](auto&) {});
  for (const int status : {11, 49, 12}) {
    // Checked before each answer, so it proves that neither 11 nor 49 was stored for a replay.
    // Only 12 is, as the last line shows.
    EXPECT_FALSE(PvpDataCenter::State().pvpBattleResult);
    Receive<GC_Grab_Result_Msg>([=](auto& answer) { answer.status = status; });
  }
  EXPECT_EQ(run.results, 1);
  EXPECT_EQ(PvpDataCenter::State().pvpBattleResult->status, 12);
}

}  // namespace
}  // namespace game
