/*
 * Drives a reward grid through its display calls, then reads back the cells that are active, with
 * their counts and places. The fixture installs small tables and a text for thousands, and numbers
 * the rewards from 1, so that a count also tells which reward a cell shows. Taps then show who
 * hears of a reward: the tips, a click function, or the row around it.
 */
#include <gmock/gmock.h>

#include "shell/texts.h"
#include "support/interface.h"
#include "support/tables.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/award_grid.h"

namespace game {
namespace {

using testing::ElementsAre;

// Kinds of rewards, as EItemType.
constexpr int kNothing = 0, kItem = 8;

class AwardsTest : public testing::Test, protected Interface {
 protected:
  AwardsTest() {
    // Gift 6 fills only its first and its thirtieth slot, so the gaps between must be skipped. The
    // first holds one piece of item 2, whose trait is 4, the other 18690 pieces.
    LoadTables({{"ItemTemplateVO", "itmeID,nameID,piture,trait\n1,tonic,0,2\n2,ring,0,4\n"},
                {"coinTemplateVO", "ID,nameID,piture,trait\n1,gold,0,0\n"},
                {"giftTemplateVO",
                 "giftID,itmeType1,itmeID1,number1,itmeType30,itmeID30,number30\n"
                 "6,8,2,1,1,0,18690\n"}});
    Localization::Install("kilo = {0}K");
    grid.itemPerLine = 5;
    grid.lineGap = 10;
  }
  // The installed texts outlive the fixture unless they are cleared here.
  ~AwardsTest() override { Localization::Clear(); }
  static AwardList Rewards(int count) {
    const auto list = MakeShared<List<Shared<RewardData>>>();
    for (int i = 0; i < count; ++i) AwardGridCtrl::AddReward(list, 1, kItem, i + 1);
    AwardGridCtrl::AddReward(list, 1, kNothing, 1);  // leaves the list as it is
    return list;
  }
  // Counts of the rewards in sight, with their places.
  std::vector<std::tuple<std::string, float, float>> Seen() {
    std::vector<std::tuple<std::string, float, float>> seen;
    for (const auto& cell : grid.listAwardCtrl()) {
      if (!cell->node().IsActive() || !cell->iconGroup->IsActive()) continue;
      // Places are taken relative to the holder, so the grid's own offset of 37 would show if the
      // layout did not make up for it.
      const Vec3 place = holder.FromWorld(cell->node().WorldPosition());
      seen.emplace_back(cell->IconCtrl().lblNumber->Text(), std::round(place.x), std::round(place.y));
    }
    return seen;
  }

  Node& holder = NewNode("holder");
  AwardGridCtrl& grid = Add<AwardGridCtrl>("awards", &holder, {37, 0});
};

TEST_F(AwardsTest, LieInRowsAroundTheMiddle) {
  using Place = std::tuple<std::string, float, float>;
  grid.ShowAwards(Rewards(2), {.centerWhenOneRow = true});
  // Cells are 100 apart, so two lie at -50 and 50. Lines are 110 apart, gap included, and a single
  // centred line moves down by half of that, 55.
  EXPECT_THAT(Seen(), ElementsAre(Place("1", -50, -55), Place("2", 50, -55)));
  grid.ShowAwards(Rewards(6), {.centerWhenOneRow = true});
  EXPECT_EQ(Seen()[0], Place("1", -200, 0));
  EXPECT_EQ(Seen()[5], Place("6", -200, -110));

  // A shorter list uses the same cells, and none changes nothing.
  grid.ShowAwards(Rewards(3));
  grid.ShowAwards(AwardList());
  EXPECT_EQ(Seen().size(), 3u);
  EXPECT_EQ(grid.listAwardCtrl().size(), 6u);
  grid.itemPerLine = 0;
  grid.ShowAwards(Rewards(20));
  // With itemPerLine at 0 everything goes in one line: twenty cells span 19 * 100, so the last is
  // at 950.
  EXPECT_EQ(Seen()[19], Place("20", 950, 0));
}

TEST_F(AwardsTest, ShowWhatAGiftHolds) {
  grid.ShowGiftItem(6);
  ASSERT_EQ(Seen().size(), 2u);
  const UIIconCtrl& ring = grid.listAwardCtrl()[0]->IconCtrl();
  EXPECT_EQ(ring.qualityBg->SpriteName(), "ui/quality_red");
  // 18690 is cut to 18.6 and not rounded to 18.7.
  EXPECT_EQ(std::get<0>(Seen()[1]), "18.6K");
  // The server may give a thing another quality than its own.
  const auto better = Rewards(1);
  better->At(0)->quality = 3;
  grid.ShowAwards(better);
  EXPECT_EQ(ring.qualityBg->SpriteName(), "ui/quality_purple");
}

TEST_F(AwardsTest, ComeInOneAfterTheOther) {
  grid.ShowAwards(Rewards(3), {.delayShowTime = 0.5f});
  std::vector<size_t> seen;
  for (int i = 0; i < 8; ++i) {
    seen.push_back(Seen().size());
    Frames(8);  // a quarter of a second
  }
  // The seventh sample is taken after six waits of a quarter second, 1.5 s in; until then only the
  // first reward is seen.
  EXPECT_THAT(seen, ElementsAre(1, 1, 1, 1, 1, 1, 2, 2));
  // Other rewards end the wait.
  grid.ShowAwards(Rewards(1));
  Frames(60);
  EXPECT_EQ(Seen().size(), 1u);
}

TEST_F(AwardsTest, TellWhatTheyAreUnlessTheScreenHasOtherPlans) {
  struct Tips : ItemTips {
    void Show(const RewardData& reward, Node&) override { shown.push_back(reward.rewardCount); }
    std::vector<int> shown;
  } tips;
  grid.ShowAwards(Rewards(3));
  Frame();
  // Three rewards lie at -100, 0 and 100, so this tap meets the third. Without a click function it
  // goes to the tips.
  Tap({100, 0});
  EXPECT_THAT(tips.shown, ElementsAre(3));

  std::vector<int> taken;
  grid.ShowAwards(Rewards(3), AwardCtrl::ClickFunc([&](const Shared<RewardData>& reward) {
                    taken.push_back(reward->rewardCount);
                    // The function is replaced while it is still running, so the cell must not
                    // depend on it after the call.
                    grid.ShowAwards(Rewards(2), AwardCtrl::ClickFunc());
                  }));
  Tap({0, 0});
  EXPECT_THAT(taken, ElementsAre(2));
  grid.SetDisableClick();
  Tap({-50, 0});
  EXPECT_THAT(tips.shown, ElementsAre(3));
}

// A row that can be tapped as well gets only the taps beside its rewards, and those on an icon without a use.
TEST_F(AwardsTest, InARowATapIsForOneOfThem) {
  struct Row : UISuperGridItemCtrl {
    void OnClick() override { ++taps; }
    int taps = 0;
  };
  static const ComponentClass<Row> kRow;
  Node& node = NewNode("row");
  Row& row = node.AddComponent<Row>();
  AwardCtrl& award = MakePlainAward(node, "award", 100);
  award.SetRewardData(Rewards(1)->At(0));
  int taken = 0;
  award.SetOnClickFunc(Callback<>([&] { ++taken; }));
  const Ref<Node> icon = &award.node();
  Frame();
  PointerEvents::Notify(icon, &PointerTarget::OnClick);
  EXPECT_EQ(taken, 1);
  EXPECT_EQ(row.taps, 0);

  // This ends the component but leaves its node, so the same icon can be notified again and the
  // row now gets the tap.
  award.Destroy();
  Frame();
  PointerEvents::Notify(icon, &PointerTarget::OnClick);
  EXPECT_EQ(row.taps, 1);
}

}  // namespace
}  // namespace game
