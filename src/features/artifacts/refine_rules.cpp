/*
 * Turns the refine tables into rows of attribute kinds with a mark per grade, and tells which good
 * attributes a refine would take away. RefineKindsOf builds the rows and restores earlier wishes,
 * MarkKept takes out what a locked slot holds, the toggles change the marks, and WishesOf turns
 * them back into the protocol's form. The marks live in the shared RefineKind records. LossesOf,
 * WithoutSilenced and TextOfLosses make the warning, and the silenced losses live in two player
 * preferences.
 */
#include "features/artifacts/refine_rules.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/numbers.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/system/server_day.h"
#include "engine/text.h"
#include "features/artifacts/card.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game::artifacts {

static bool IsExclusive(int32_t type) { return type == StaticDataCenter::GetConstVO()->exclusiveValue; }

// An exclusive attribute is one that only this artifact can have.
static void DescribeExclusive(RefineKind& kind, int32_t artifact) {
  using Row = ExclusiveTemplateVO;
  kind.grades = {};
  for (const Row* row : AllBy<&Row::artifactID>(artifact)) {
    // Attribute grade 4 goes to index 2, since the first is 2; grade 7 would be index 5 and is
    // skipped. Of several rows for one grade the first stays.
    const int32_t grade = row->attributeGrade - kFirstRefineGrade;
    if (kind.name.empty()) kind.name = TextOf(row->attributeDes);
    if (grade >= 0 && grade < kRefineGrades && kind.grades[grade].id == 0)
      kind.grades[grade] = {row->ID, row->value1};
  }
}

// Each table row from one of the artifact's pools adds a grade to the kind of its pro1. An unknown
// artifact gives an empty list.
RefineKinds RefineKindsOf(int32_t artifact, const RefineWishes& wishes) {
  const auto row = ArtifactTemplateVODataCenter::GetTemplateVO(artifact, true);
  if (!row) return {};
  const int32_t pools[] = {row->succinctId1, row->succinctId2, row->succinctId3, row->succinctId4,
                           row->succinctId5};
  RefineKinds kinds;
  for (const ArtifactRefineTemplateVO& each : ArtifactRefineTemplateVODataCenter::All()) {
    if (!Contains(pools, each.succinctId)) continue;
    auto kind = FirstWhere(kinds, [&](const auto& known) { return known->type == each.pro1; });
    if (!kind) {
      kinds.push_back(kind = MakeShared<RefineKind>());
      kind->type = each.pro1;
      kind->order = each.displaylist;
      kind->exclusive = IsExclusive(each.pro1);
      if (kind->exclusive) {
        // Fills all grades at once from another table, so later rows of the same type are kept off
        // them by the check below.
        DescribeExclusive(*kind, artifact);
      } else {
        kind->name = TextOf(each.attributeDes);
      }
    }
    const int32_t grade = each.attributeGrade - kFirstRefineGrade;
    if (!kind->exclusive && grade >= 0 && grade < kRefineGrades && kind->grades[grade].id == 0)
      kind->grades[grade] = {each.ID, each.value1};
  }
  std::ranges::stable_sort(kinds, {}, [](const auto& kind) { return kind->order; });
  for (const auto& kind : kinds) {
    for (const auto& wish : wishes) {
      // The two sorts of kind take their ids from different tables, so the same number may stand
      // in both. A wish is compared only with its own sort; after that the id alone decides, not
      // the type.
      if (IsExclusive(wish->propKind) != kind->exclusive) continue;
      for (auto& entry : kind->grades) {
        entry.wanted |= entry.id != 0 && Contains(ItemsOf(wish->propValues), entry.id);
      }
    }
  }
  return kinds;
}

void MarkKept(const RefineKinds& kinds, const ArtifactData& artifact, const std::vector<bool>& locks) {
  size_t place = 0;
  for (const auto& slot : ItemsOf(artifact.succinctPropList)) {
    // The locks run parallel to the slots, so place has to advance before any continue. A slot
    // beyond the end of locks counts as unlocked.
    const bool locked = place < locks.size() && locks[place];
    ++place;
    const RefinedAttribute attribute = RefinedAttribute::Of(*slot);
    if (!locked || attribute.value == 0) continue;
    for (const auto& kind : kinds) {
      if (kind->type != attribute.type) continue;
      kind->kept = true;
      for (auto& entry : kind->grades) entry.wanted = false;
    }
  }
}

static bool CanWant(const RefineKind& kind, int32_t grade) {
  return !kind.kept && kind.grades[grade].id != 0;
}

// A kept kind or a missing grade ends up unwanted here, whatever it was before. From index 3, the
// marks 3 and 4 are set anew and 0 to 2 stay.
static void Want(RefineKind& kind, int32_t from_grade) {
  for (int32_t grade = from_grade; grade < kRefineGrades; ++grade)
    kind.grades[grade].wanted = CanWant(kind, grade);
}

void ToggleGrade(RefineKind& kind, int32_t grade) {
  if (!kind.grades[grade].wanted) return Want(kind, grade);
  kind.grades[grade].wanted = false;
}

void ToggleKind(RefineKind& kind) {
  // Has to be read before Want, or a partly wanted kind would look full and be cleared at once.
  const bool all = WantedOf(kind) == Wanted::All;
  Want(kind, 0);
  if (!all) return;
  for (auto& entry : kind.grades) entry.wanted = false;
}

void ToggleColumn(const RefineKinds& kinds, int32_t grade) {
  // Asked once, before any row changes, so that all rows go the same way. A full column loses only
  // its own grade, while any other also gains the grades above.
  const bool all = WantedOf(kinds, grade) == Wanted::All;
  for (const auto& kind : kinds) {
    if (!all) Want(*kind, grade);
    if (all) kind->grades[grade].wanted = false;
  }
}

static Wanted WantedOutOf(int32_t wanted, int32_t all) {
  // None is tested first, so 0 of 0 is None and not All.
  if (wanted == 0) return Wanted::None;
  return wanted == all ? Wanted::All : Wanted::Some;
}

Wanted WantedOf(const RefineKind& kind) {
  const auto exists = [](const RefineKind::Entry& entry) { return entry.id != 0; };
  return WantedOutOf(static_cast<int32_t>(std::ranges::count(kind.grades, true, &RefineKind::Entry::wanted)),
                     static_cast<int32_t>(std::ranges::count_if(kind.grades, exists)));
}

Wanted WantedOf(const RefineKinds& kinds, int32_t grade) {
  int32_t wanted = 0, all = 0;
  for (const auto& kind : kinds) {
    wanted += kind->grades[grade].wanted;
    // Kept kinds and missing grades do not count, so a column can be All without them: three
    // kinds, one kept and two wanted, give 2 of 2.
    all += CanWant(*kind, grade);
  }
  return WantedOutOf(wanted, all);
}

int32_t CountWanted(const RefineKinds& kinds) {
  int32_t count = 0;
  for (const auto& kind : kinds)
    count += static_cast<int32_t>(std::ranges::count(kind->grades, true, &RefineKind::Entry::wanted));
  return count;
}

RefineWishes WishesOf(const RefineKinds& kinds) {
  RefineWishes wishes;
  for (const auto& kind : kinds) {
    if (WantedOf(*kind) == Wanted::None) continue;
    wishes.push_back(MakeShared<SuccinctConf>());
    wishes.back()->propKind = kind->type;
    wishes.back()->propValues = MakeShared<List<int32_t>>();
    for (const auto& entry : kind->grades) {
      if (entry.wanted) wishes.back()->propValues->push_back(entry.id);
    }
  }
  return wishes;
}

RefineLosses LossesOf(const ArtifactData& artifact, const std::vector<bool>& locks) {
  RefineLosses losses;
  size_t place = 0;
  for (const auto& slot : ItemsOf(artifact.succinctPropList)) {
    const bool locked = place < locks.size() && locks[place];
    ++place;
    const RefinedAttribute attribute = RefinedAttribute::Of(*slot);
    if (locked || attribute.value == 0 ||
        attribute.grade < StaticDataCenter::GetConstVO()->artifactsuccinctprompt)
      continue;
    // The value counts hundredths of a percent: 1250 becomes 12.5.
    const double percent = attribute.value / 100.0;
    const std::string text = TextOf("ArtifactRefine_NotLock_AttDetail",
                                    MUtils::GetGradeChineseStr(attribute.grade), attribute.name, percent);
    losses.push_back(
        {slot->propKind, MUtils::Colored(MUtils::GetItemQualityColor(attribute.grade), text + "%")});
  }
  return losses;
}

std::string TextOfLosses(const RefineLosses& losses) {
  std::string text;
  for (const RefineLoss& loss : losses) text += (text.empty() ? "" : ", ") + loss.text;
  return text;
}

static constexpr PreferEntry<std::string> kSilenced{"ArtifactAutoBaptizeTipIds"};  // a JSON list
static constexpr PreferEntry<std::string> kSilencedUntil{"ArtifactAutoBaptizeTipTime", "0"};

// Gives nothing once the stored time has passed; a time that cannot be read counts as 0. The
// brackets are cut off, so [3,7] gives 3 and 7, and [] is too short to hold an id.
static std::vector<int32_t> Silenced() {
  const std::string list = kSilenced.Get();
  const int64_t until = ParseNumber<int64_t>(kSilencedUntil.Get()).value_or(0);
  if (until <= ServerNow() || list.size() <= 2) return {};
  return MUtils::SplitToIntList(std::string_view(list).substr(1, list.size() - 2), ",");
}

void SilenceWarnings(const RefineLosses& losses) {
  std::string list;
  // Ids still silenced are carried over and share the new end time, while expired ones fall away.
  // This has to happen before the new time is stored, which would make an expired list count
  // again.
  std::vector<int32_t> ids = Silenced();
  for (const RefineLoss& loss : losses) ids.push_back(loss.id);
  for (const int32_t id : ids) list += Join(list.empty() ? "" : ",", id);
  kSilenced.Set("[" + list + "]");
  kSilencedUntil.Set(Join(ServerNow() + TimeToNextDay().count()));
}

RefineLosses WithoutSilenced(RefineLosses losses) {
  const std::vector<int32_t> silenced = Silenced();
  std::erase_if(losses, [&](const RefineLoss& loss) { return Contains(silenced, loss.id); });
  return losses;
}

}  // namespace game::artifacts
