/*
 * Fits and compounds beast souls through the pet panel and checks the result both on screen and in
 * the data centre. The fixture opens the page of souls for each test. Results that arrive after an
 * animation need Wait, which lets the time pass and then settles what it has set off.
 */
#include "data/beasts/god_beast_data_center.h"
#include "data/role/role_data_center.h"
#include "panels/BeastSoulDetailPanel.h"
#include "panels/ChooseBeastSoulPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/PetPanel.h"
#include "support/game_test.h"

namespace game::beasts {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class BeastsTest : public GameTest {
 protected:
  BeastsTest() : GameTest("veteran") {
    Open(panels::PetPanel);
    Tap("souls");
  }
  void Wait(double seconds) {
    Pass(seconds);
    Settle();
  }
};

TEST_F(BeastsTest, ASoulIsFittedToAFreePositionAndStays) {
  constexpr int32_t kChosen = 407;
  ASSERT_THAT(GodBeastDataCenter::WornSouls(), ElementsAre(610, 205, 0, 0, 0));  // three places are free
  // The places are numbered from 1 in the interface and from 0 in WornSouls, so place3 is worn[2],
  // the first of the free ones.
  Tap("place3/place");
  Tap("ChooseBeastSoulPanel/listGrid/1");
  Tap("ChooseBeastSoulPanel/ok");
  EXPECT_FALSE(IsOpen(panels::ChooseBeastSoulPanel));
  const auto worn = GodBeastDataCenter::WornSouls();
  EXPECT_EQ(worn[2], kChosen);
  EXPECT_TRUE(IsShown("place3/iconCtrl"));
  SignInAgain();
  EXPECT_EQ(GodBeastDataCenter::WornSouls(), worn);
}

TEST_F(BeastsTest, ThreeSoulsBecomeOneAndMissingOnesAreBought) {
  const int64_t gems = RoleDataCenter::Resources().diamond;
  Tap("listGrid/1/iconCtrl");
  // The refused attempt comes first to show that the button still works afterwards and that
  // nothing was made or paid.
  Serve(Serving::Refusing);
  Tap("compoundBtn");
  Serve(Serving::Usual);
  const std::vector<std::string> made = Texts("nextLvName");
  Tap("compoundBtn");
  EXPECT_EQ(Texts("nextLvName"), made) << "until the souls have flown into the new one";
  Wait(1.2);
  EXPECT_TRUE(IsOpen(panels::BeastSoulDetailPanel));
  Tap("BeastSoulDetailPanel/closeButton");
  // The first soul is made of souls already owned and costs no gems. The next one has its missing
  // souls bought, so the gems fall only after that.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems);
  Tap("buyBtn");
  Tap("OKBtn");
  Wait(1.2);
  EXPECT_LT(RoleDataCenter::Resources().diamond, gems);
}

TEST_F(BeastsTest, CompoundingAllTellsWhatCameOfIt) {
  Tap("compoundAll");
  Tap("OKBtn");
  Wait(2);
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  // Nothing may be left to compound, including what the new souls could make among themselves.
  EXPECT_FALSE(GodBeastDataCenter::ThereIsBeastSoulToCompound());
}

}  // namespace
}  // namespace game::beasts
