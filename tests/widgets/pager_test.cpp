/*
 * Checks how a pager walks through a list of keys. Show gives it the list and the key it stands
 * on, without calling onTurn; OnNext and OnSlide then move it by one, report the new place through
 * onTurn and switch the arrows. The fixture collects these places in turned.
 */
#include "widgets/buttons/pager.h"

#include <gmock/gmock.h>

#include "engine/draw/text_direction.h"
#include "support/interface.h"

namespace game {
namespace {

using testing::ElementsAre;

class PagerTest : public testing::Test, protected Interface {
 protected:
  PagerTest() {
    pager.previous = &NewNode("previous", &pager.node());
    pager.next = &NewNode("next", &pager.node());
    pager.onTurn = [this](int place) { turned.push_back(place); };
  }
  std::pair<bool, bool> Arrows() const { return {pager.previous->IsActive(), pager.next->IsActive()}; }

  Pager& pager = Add<Pager>("pager");
  std::vector<int> turned;
};

TEST_F(PagerTest, EndsAtBothEndsOfTheList) {
  pager.Show({7, 8, 9}, 8);
  EXPECT_EQ(Arrows(), std::pair(true, true));
  pager.OnNext();
  pager.OnNext();
  EXPECT_EQ(Arrows(), std::pair(true, false));
  pager.OnSlide(EmSlideDirection::up);
  pager.OnSlide(EmSlideDirection::right);
  pager.OnSlide(EmSlideDirection::right);
  pager.OnSlide(EmSlideDirection::right);
  EXPECT_EQ(Arrows(), std::pair(false, true));
  // The second OnNext, the slide up and the third slide to the right find nowhere to go and report
  // nothing.
  EXPECT_THAT(turned, ElementsAre(2, 1, 0));
}

TEST_F(PagerTest, ASwipeBringsThePageFromTheSideWhereItLies) {
  pager.Show({7, 8, 9}, 8);
  // A setting outside the pager, so it is put back before the test ends. While it is set, a swipe
  // to the right leads on, from place 1 to 2.
  SetReadsFromRight(true);
  pager.OnSlide(EmSlideDirection::right);
  pager.OnSlide(EmSlideDirection::left);
  SetReadsFromRight(false);
  pager.OnSlide(EmSlideDirection::left);
  EXPECT_THAT(turned, ElementsAre(2, 1, 2));
}

TEST_F(PagerTest, FollowsItsKeyThroughChangesOfTheList) {
  pager.Show({7, 8, 9}, 9);
  pager.Show({9, 7}, 9);
  EXPECT_EQ(pager.Place(), 0);
  // The key 9 is gone, which leaves the pager before the first entry: there is no way back, and
  // OnNext turns to place 0.
  pager.Show({7, 8}, 9);
  EXPECT_EQ(Arrows(), std::pair(false, true));
  pager.OnNext();
  EXPECT_THAT(turned, ElementsAre(0));
  pager.Show({}, 9);
  EXPECT_EQ(Arrows(), std::pair(false, false));
}

TEST_F(PagerTest, PassesEntriesThatShareAKey) {
  pager.Show({7, 7, 8}, 7);
  pager.OnNext();
  // Shown again with the same key, the pager stays on the second 7. Going back to the first would
  // make OnNext report 1 forever and never reach 8.
  pager.Show({7, 7, 8}, 7);
  pager.OnNext();
  EXPECT_THAT(turned, ElementsAre(1, 2));
}

}  // namespace
}  // namespace game
