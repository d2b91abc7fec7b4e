/*
 * Checks two things the game tells players about companions: the toast for a rise in favour and
 * the list of skills still to be unlocked. Both tests install their own texts and clear them at
 * the end, since the texts are shared state.
 */
#include <gmock/gmock.h>

#include "data/companions/openings.h"
#include "protocol/harem.h"
#include "shell/texts.h"
#include "support/heroes.h"

namespace game {
namespace {

using testing::ElementsAre;

using CompanionsTest = HeroStoreTest;

TEST_F(CompanionsTest, ACompanionsFavourIsToastedOnlyWhenItRises) {
  Localization::Install("Harem_ReceiveFavor = +{0}");
  GC_Harem_Interact_Msg interact;
  interact.harems->haremId = 10;
  interact.harems->favor = 20;
  GC_Show_Harem_Info_Msg list;
  list.harems->push_back(interact.harems);
  Receive(list);
  // The favour is still 20, so no toast appears; the next answer raises it to 25 and shows the
  // difference, +5.
  Receive(interact);
  interact.harems->favor = 25;
  Receive(interact);
  EXPECT_THAT(messages.Take(), ElementsAre("tip +5"));
  Localization::Clear();
}

TEST_F(CompanionsTest, WhatTheyWillGiveIsListedByLevel) {
  Localization::Install("NewGuide_NewHaremHeroSkill = {0} {1}\nmira = Mira");
  LoadTables({{"HaremTemplateVO", "heroID,picture,unlockLevel1,unlockLevel2\n7,70,5,20\n"},
              {"HeroTemplateVO", "heroID,nameType\n7,mira\n"}});
  GC_Show_Harem_Info_Msg list;
  list.harems->push_back(MakeShared<Harem>());
  list.harems->back()->haremId = 7;
  list.harems->back()->haremStatu = 1;  // moved in
  Receive(list);
  // At level 10 the skill of level 5 is already open, so only the one of level 20 is listed. The 2
  // in "Mira 2" is the number of that skill, and the name is found through the hero table's
  // nameType.
  const auto openings = CompanionOpenings(10);
  ASSERT_EQ(openings.size(), 1u);
  EXPECT_EQ(openings[0].openLv, 20);
  EXPECT_EQ(openings[0].picture, 70);
  EXPECT_EQ(openings[0].desID, "Mira 2");
  Localization::Clear();
}

}  // namespace
}  // namespace game
