/*
 * Taps one reward card twice and its neighbour once. The first must be chosen a single time, turn
 * its front up and be turned back by InitUI.
 */
#include "app/widget_gallery.h"

#include "tables/rows/battle.h"
#include "widgets/waiting/reward_card.h"

namespace game {
namespace {

TEST_F(WidgetGalleryTest, ACardTurnsOnceWhenItIsChosen) {
  Show("RewardCards");
  auto &left = Part<OrnamentPickResultCard>("left"), &right = Part<OrnamentPickResultCard>("right");
  std::vector<OrnamentPickResultCard*> chosen;
  left.onChosen = [&](OrnamentPickResultCard& card) {
    chosen.push_back(&card);
    // The tap only reports the choice; the card is opened from this callback.
    card.OpenCard(CardTemplateVODataCenter::All().front().ID);
  };
  for (int tap = 0; tap < 2; ++tap) left.OnClick();
  // This card has no onChosen, so its tap must leave it closed.
  right.OnClick();
  Frames(25);
  LeavePicture("reward_cards");
  EXPECT_THAT(chosen, testing::ElementsAre(&left));
  EXPECT_EQ(left.turning->cardFront->Scale().x, 1);
  EXPECT_EQ(left.turning->cardBack->Scale().x, 0);
  EXPECT_FALSE(right.isOpen());
  left.InitUI();
  EXPECT_EQ(left.turning->cardBack->Scale().x, 1);
}

}  // namespace
}  // namespace game
