/*
 * Checks how a hero's gear is shown and changed, on the player's own formation panel and on the
 * card of another player. Most tests tap through the panel and compare its texts, icons and
 * messages, while a few call WornPieces and ChoosePiece directly. The account decides what there
 * is to see: "veteran" has a hero with ornaments and an artifact, and "keeper" serves for class
 * gear. Refusing answers keep the gear as it was where a test needs the same start twice.
 */
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/developer_mode.h"
#include "data/role/role_data_center.h"
#include "features/formation/worn_slots.h"
#include "panels/FormationPanel.h"
#include "panels/HeroChooseEquimentPanel.h"
#include "support/game_test.h"

namespace game::formation {
namespace {

using testing::Contains;
using testing::StartsWith;
using testing::UnorderedElementsAre;

class HeroDisplayTest : public GameTest {
 protected:
  HeroDisplayTest() : GameTest("veteran") {}

  // Hero ids for the two reasons an artifact slot can give: the first hero lacks a star, the
  // second can never wield one.
  static constexpr int32_t kHeroWithAnArtifact = 10015, kHeroWithoutOne = 10111;
  static constexpr int64_t kNobody = -1;  // whose slots are all empty
};

TEST_F(HeroDisplayTest, MasteryNeedsAllEquipmentOrBothOrnaments) {
  // The second case lacks equipment slot 3 but has both ornaments, which is enough. In the third
  // the artifact does not make up for the missing ornament 5.
  const struct {
    std::vector<size_t> worn;  // 0 to 3 are equipment, 4 and 5 the ornaments, 6 is the artifact
    bool enabled;
  } cases[] = {{{0, 1, 2, 3}, true}, {{0, 1, 2, 4, 5}, true}, {{0, 1, 2, 4, 6}, false}};
  for (const auto& [slots, enabled] : cases) {
    WornPieces worn = WornPieces::OfOwnHero(kNobody);
    // Any id other than that of an empty slot would do. Starting from kNobody, nothing else is
    // worn.
    for (const size_t slot : slots) worn[slot].id = 1;
    EXPECT_EQ(worn.isEquipmentMasterEnabled(), enabled) << slots.size();
  }
}

TEST_F(HeroDisplayTest, OrnamentsAndTheArtifactAreShownAndADeveloperTakesThemOff) {
  // Has to come before the panel is used, since taking off ornaments and the artifact with one tap
  // is for developers.
  DeveloperMode::Toggle();
  Open(panels::FormationPanel);
  Tap("item 1/portrait");
  for (const char* slot : {"charm", "amulet", "artifact"})
    EXPECT_TRUE(IsShown(Join(slot, "/equipmentIcon"))) << slot;
  EXPECT_THAT(Texts("charm"), UnorderedElementsAre("Lv.8", "+2"));
  EXPECT_FALSE(IsShown("weapon/equipmentIcon"));
  Sent();
  // Refused requests still appear in Sent(), so they can be counted.
  Serve(Serving::Refusing);
  Tap("btnOneKeyTakeOff");
  const auto sent = Sent();
  // Each of the two ornaments has a message of its own, and the artifact has another kind.
  EXPECT_THAT(sent, Contains(StartsWith("CG_Unsnatch_Ornaments")).Times(2));
  EXPECT_THAT(sent, Contains(StartsWith("CG_Equip_Artifact")));
}

TEST_F(HeroDisplayTest, TheAttackBeforeNewGearCountsWhatTheServerAdds) {
  Open(panels::FormationPanel);
  Serve(Serving::Refusing);
  // Tapping putOn stores the attack from before the change, which is what is read here. As the
  // server refuses, the second call starts from the same gear, and the added 50 is the only
  // difference.
  const auto attack = [this] {
    Tap("putOn");
    Settle();
    return HeroStore::State().equipmentChangedHeroKXAtk;
  };
  const int64_t before = attack();
  for (const auto& hero : HeroQueries::GetAllHero()) hero->heroServerData->kxAttack += 50;
  EXPECT_EQ(attack(), before + 50);
}

TEST_F(HeroDisplayTest, NewGearTellsWhatItAddsToTheAttack) {
  Open(panels::FormationPanel);
  // The last text is the current value. During a comparison the texts are the label, the old value
  // and the new one.
  const std::string before = Texts("monsterAttack").back();
  Tap("putOn");
  const auto compared = Texts("monsterAttack");
  // The comparison is shown only for a while. Afterwards the last text is the new value alone.
  Pass(3);
  const std::string after = Texts("monsterAttack").back();
  EXPECT_NE(before, after);
  EXPECT_THAT(compared, testing::ElementsAre("Attack", before, after));
}

TEST_F(HeroDisplayTest, TheArtifactSlotSaysWhyItStaysEmpty) {
  const auto tap_for = [&](int32_t heroId) {
    const auto record = MakeShared<HeroAttributeBean>();
    record->heroId = heroId;
    // The last slot is the artifact's. The hero is built from a bare record with nothing but an
    // id, so the reason depends on which hero it is and on the stars a fresh record has.
    ChoosePiece(WornPieces::OfOwnHero(kNobody).back(), MakeShared<HeroData>(record));
    Frames(15);
    return Texts();
  };
  EXPECT_THAT(tap_for(kHeroWithAnArtifact), Contains("This hero needs another star to wield an artifact."));
  EXPECT_THAT(tap_for(kHeroWithoutOne), Contains("Only legendary heroes carry artifacts."));
}

struct BeginnersDisplayTest : GameTest {
  BeginnersDisplayTest() : GameTest("keeper") {}
};

TEST_F(BeginnersDisplayTest, ClassGearFillsThePlacesWithoutGearOfTheBag) {
  Open(panels::FormationPanel);
  for (const char* name : {"putOn", "armour", "btnXieXia"}) {
    Tap(name);
    Settle();
  }
  // The icon remains after btnXieXia, so it belongs to the class gear that fills the place.
  EXPECT_TRUE(IsShown("armour/equipmentIcon"));
  Tap("armour");
  EXPECT_TRUE(IsOpen(panels::HeroChooseEquimentPanel)) << "since the bag has something for this place";

  // Asking for one's own role key opens the same card that others see.
  OtherPlayerDataCenter::RequireOtherPlayInfo(RoleDataCenter::Info().roleKey);
  Settle();
  Settle();
  EXPECT_TRUE(IsShown("FormationOthersPanel/armour/equipmentIcon")) << "on the player's own card, too";
}

TEST_F(HeroDisplayTest, AnotherPlayersHeroIsAskedForOnceAndCanOnlyBeLookedAt) {
  constexpr int64_t other_player = 20030001;
  OtherPlayerDataCenter::RequireOtherPlayInfo(other_player);
  Settle();
  Settle();
  EXPECT_THAT(Texts(), Contains("Paper Golem"));  // the pet comes first, in its costume
  Tap("item 0/portrait");
  EXPECT_THAT(Texts(), Contains("Level 87/120"));
  EXPECT_TRUE(IsShown("weapon/equipmentIcon"));
  EXPECT_FALSE(IsShown("putOn"));
  // Forgets the requests made while the card opened and the first portrait was tapped.
  Sent();
  for (const char* node : {"item 1/portrait", "item 0/portrait", "weapon", "bigPortraitCtrl"}) Tap(node);
  // Four taps lead to just these two messages, both about one hero. Going back to a portrait seen
  // before asks for nothing, and neither do the weapon and the big portrait.
  EXPECT_THAT(Sent(), testing::ElementsAre("CG_Select_RoleHero roleKey=20030001 herokey=200300011",
                                           "CG_Requset_Hero_Data roleKey=20030001 heroKey=200300011"));
  EXPECT_TRUE(IsShown("FormationOthersPanel"));
}

}  // namespace
}  // namespace game::formation
