/*
 * Checks the rules behind refining artifacts without opening a screen. A test builds the refine
 * kinds of an artifact, changes them by toggling grades, kinds or columns, and reads them back as
 * wanted rows or as wishes, from which the kinds can be built again. Further tests look at locked
 * slots, at the attributes a refine would lose and at the elements. Toggles change the kinds in
 * place, so their order within a test matters.
 */
#include "core/deadline.h"
#include "data/artifacts/artifact_data_center.h"
#include "features/artifacts/card.h"
#include "features/artifacts/refine_rules.h"
#include "support/game_test.h"

namespace game::artifacts {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class ArtifactRulesTest : public GameTest {
 protected:
  ArtifactRulesTest() : GameTest("veteran") {}

  static constexpr int32_t kStaff = 35001;
  static constexpr int64_t kRefined = 8101, kNew = 8103;  // keys of the player's artifacts
  // The rows of the grades that are wanted.
  static std::vector<int32_t> IdsOf(const RefineKind& kind) {
    std::vector<int32_t> ids;
    for (const auto& entry : kind.grades) {
      if (entry.wanted) ids.push_back(entry.id);
    }
    return ids;
  }
};

TEST_F(ArtifactRulesTest, WantingAGradeIncludesTheBetterOnes) {
  const RefineKinds kinds = RefineKindsOf(kStaff);
  ASSERT_TRUE(kinds.front()->exclusive);
  EXPECT_EQ(kinds.front()->name, "Aldous's Attack");
  RefineKind& attack = *kinds[1];
  // Grades count from 0 and the better ones follow, so wanting 2 brings 3 and 4 along: rows 54, 55
  // and 56. Taking 3 back afterwards removes row 55 alone.
  ToggleGrade(attack, 2);
  EXPECT_THAT(IdsOf(attack), ElementsAre(54, 55, 56));
  ToggleGrade(attack, 3);
  EXPECT_THAT(IdsOf(attack), ElementsAre(54, 56));
  EXPECT_EQ(WantedOf(attack), Wanted::Some);
  // A kind wanted in part becomes wanted in full, and a second toggle clears it. The count of the
  // columns below needs this empty start.
  ToggleKind(attack);
  EXPECT_EQ(WantedOf(attack), Wanted::All);
  ToggleKind(attack);
  EXPECT_EQ(WantedOf(attack), Wanted::None);

  // Column 3 brings column 4 with it, hence two wanted grades for each kind. Clearing column 3
  // leaves 4 as it is.
  ToggleColumn(kinds, 3);
  EXPECT_EQ(CountWanted(kinds), 2 * std::ssize(kinds));
  EXPECT_EQ(WantedOf(kinds, 4), Wanted::All);
  ToggleColumn(kinds, 3);
  EXPECT_EQ(WantedOf(kinds, 3), Wanted::None);
  EXPECT_EQ(WantedOf(kinds, 4), Wanted::All);
}

TEST_F(ArtifactRulesTest, TheServersWishesAreTickedAgain) {
  const RefineKinds kinds = RefineKindsOf(kStaff);
  // One grade here and two below, as grade 3 includes grade 4, make the three that are wanted
  // after the round trip.
  ToggleGrade(*kinds[0], 4);
  ToggleGrade(*kinds[2], 3);
  const RefineWishes wishes = WishesOf(kinds);
  ASSERT_THAT(wishes, SizeIs(2));
  EXPECT_EQ(wishes[0]->propKind, 301);
  EXPECT_THAT(*wishes[0]->propValues, ElementsAre(16));  // of this artifact, not of the general attribute
  const RefineKinds again = RefineKindsOf(kStaff, wishes);
  EXPECT_EQ(CountWanted(again), 3);
  EXPECT_THAT(IdsOf(*again[2]), ElementsAre(15, 16));
}

TEST_F(ArtifactRulesTest, WhatIsKeptInALockedSlotCantBeWanted) {
  const ArtifactData& record = *ArtifactDataCenter::GetArtifactByKey(kRefined)->artifactBagInfo;
  RefineKinds kinds = RefineKindsOf(record.artifactId);
  for (int32_t grade = 0; grade < kRefineGrades; ++grade) ToggleColumn(kinds, grade);
  kinds = RefineKindsOf(record.artifactId, WishesOf(kinds));  // as in former days
  const auto is_kept = [](const auto& kind) { return kind->kept; };
  // Everything was wanted before the lock is applied, so marking a kind as kept has to drop its
  // wish; hence one wish fewer than there are kinds.
  MarkKept(kinds, record, {true, false, false});
  ASSERT_EQ(std::ranges::count_if(kinds, is_kept), 1);
  RefineKind& kept = **std::ranges::find_if(kinds, is_kept);
  EXPECT_EQ(kept.type, RefinedAttribute::Of(*record.succinctPropList->front()).type);
  EXPECT_EQ(WishesOf(kinds).size(), kinds.size() - 1);
  ToggleKind(kept);
  ToggleColumn(kinds, 4);
  EXPECT_EQ(WantedOf(kept), Wanted::None);
}

TEST_F(ArtifactRulesTest, OnlyFreeSlotsWithHighAttributesAreLosses) {
  const ArtifactData& record = *ArtifactDataCenter::GetArtifactByKey(kRefined)->artifactBagInfo;
  EXPECT_THAT(LossesOf(record, {true, false, false}), IsEmpty());
  const RefineLosses losses = LossesOf(record, {false, false, false});
  ASSERT_THAT(losses, SizeIs(1));
  EXPECT_EQ(losses.front().id, 14);

  EXPECT_THAT(WithoutSilenced(losses), SizeIs(1));
  SilenceWarnings(losses);
  EXPECT_THAT(WithoutSilenced(losses), IsEmpty());
  const int64_t now = ServerNow();
  SetServerNow(now + 86400000);
  EXPECT_THAT(WithoutSilenced(losses), SizeIs(1));
  // EXPECT lets the test run on after a failure, so the clock is put back even then.
  SetServerNow(now);
}

TEST_F(ArtifactRulesTest, AnElementHasTheLastOfItsLevels) {
  auto artifact = ArtifactDataCenter::GetNextGradeInfo(*ArtifactDataCenter::GetArtifactByKey(kNew));
  List<Shared<StrengPropData>>& levels = *artifact->artifactBagInfo->StrengPropList;
  // The copy belongs to the same element as the first entry, which now has two levels in the list;
  // the later one, 3, counts.
  levels.push_back(MakeShared<StrengPropData>(*levels.front()));
  levels.back()->propLevel = 3;
  const auto elements = ElementsOf(*artifact);
  ASSERT_THAT(elements, SizeIs(6));
  EXPECT_EQ(elements[0].level, 3);
  EXPECT_EQ(elements[0].value, 24 + 12);
  artifact->artifactBagInfo = nullptr;  // only the row
  EXPECT_EQ(ElementsOf(*artifact)[0].value, 18);
}

}  // namespace
}  // namespace game::artifacts
