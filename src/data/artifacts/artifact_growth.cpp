/*
 * Decides whether an artifact can be strengthened or advanced and supplies the numbers, texts and
 * previews around both. Nothing here changes the bag: the code reads the artifacts and the last
 * strengthening answer from the shared state and combines them with table rows. Both checks go
 * from a key to the artifact and on to its rows, and refuse when the artifact is missing.
 * SpareCopies is the one rule for what may be used up as material, shared by the count, the list
 * of keys and the choice of a single copy.
 */
#include <algorithm>

#include "data/artifacts/artifact_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/items/cost.h"
#include "data/lists.h"
#include "data/resonance/artifact_crystal.h"
#include "engine/text.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kStrengthenProperties = 6;

using FiveLevelRow = ArtifactFiveLevelTemplateVO;

// Those that nobody would miss: neither a hero nor the crystal has them.
ArtifactList SpareCopies(int64_t key, int32_t id, int32_t grade) {
  // The grade has to match exactly, so a higher copy does not qualify. Leaving out `key` keeps an
  // artifact from being counted as its own material. The id is compared through the row, which
  // excludes artifacts without one.
  return ArtifactDataCenter::State().artifactInBag.Where([=](const ArtifactDataInfo& each) {
    const ArtifactData& record = *each.artifactBagInfo;
    return each.artifactTempVO && each.artifactTempVO->artifactID == id && record.heroKey == 0 &&
           record.artifactGrade == grade && record.artifactKey != key &&
           !ArtifactResonanceCrystalDataCenter::JudgeArtifactInTheSlot(record.artifactKey);
  });
}

const List<Shared<CommonData>>& LastStrengthened() {
  const auto& answer = ArtifactDataCenter::State().strengthenArtifactCrit;
  return ItemsOf(answer ? answer->strengInfo : nullptr);
}

// Gives a copied record a list of its own.
template <class T>
void Detach(Shared<List<T>>& list) {
  // Only the list is new; its entries are still shared with the source. Levels may not be edited
  // through the copy without changing the original, too.
  list = MakeShared<List<T>>(ItemsOf(list));
}

}  // namespace

int32_t ArtifactDataCenter::GetTotalLevel(const Info& artifactInfo) {
  if (!artifactInfo) return 0;
  // One that nobody owns is shown as new, with each of its properties at level 1.
  return artifactInfo->artifactBagInfo ? artifactInfo->GetArtifactStrengLevel() : kStrengthenProperties;
}

Ptr<const ArtifactGradeTemplateVO> ArtifactDataCenter::GetArtifactGradeTemplateVO(int32_t grade) {
  return FirstBy<&ArtifactGradeTemplateVO::grade>(grade);
}

int32_t ArtifactDataCenter::GetArtifactMaxLvByGrade(int32_t grade) {
  const auto row = GetArtifactGradeTemplateVO(grade);
  // The row holds a level per property and the result is a total: 10 becomes 60. An unknown grade
  // gives 0, which makes CanStrong refuse.
  return row ? kStrengthenProperties * row->advanceNeedFiveLv : 0;
}

bool ArtifactDataCenter::CanStrong(int64_t artifactKey) {
  const Info artifact = GetArtifactByKey(artifactKey);
  const int32_t total = GetTotalLevel(artifact);
  // The null check has to come first, because the grade is read from the record right after it.
  // GetTotalLevel above accepts null by itself.
  if (!artifact || total >= GetArtifactMaxLvByGrade(artifact->artifactBagInfo->artifactGrade) ||
      ArtifactResonanceCrystalDataCenter::JudgeArtifactInTheSlot(artifactKey))
    return false;
  // The price depends on the total level, not on the level of a single property. If no row exists
  // for that total, there is nothing to pay.
  const auto cost = ArtifactEnhConsumeTemplateVODataCenter::GetTemplateVO(total, true);
  if (!cost) return true;
  const int32_t times = StaticDataCenter::GetConstVO()->artifactenhanceitemcost;
  // Both items are multiplied by the same constant: a row that asks for 2 and 5 needs 20 and 50 if
  // the constant is 10.
  return Enough({Cost(cost->itmeType1, cost->itmeID1, cost->number1).Times(times),
                 Cost(cost->itmeType2, cost->itmeID2, cost->number2).Times(times)});
}

Ptr<const FiveLevelRow> ArtifactDataCenter::GetFiveLevelVO(int32_t lv, int32_t type) {
  const auto row = FirstBy<&FiveLevelRow::fiveLevel, &FiveLevelRow::pro1>(lv, type);
  if (!row) LogInfo("Level: ", lv, " Type: ", type, " is Not in ArtifactFiveLevelTemplateVO");
  return row;
}

int32_t ArtifactDataCenter::GetAttrValue(int32_t artifactId, int32_t level, int32_t grade, int32_t prop) {
  using BasicRow = ArtifactBasicAttribuTemplateVO;
  int32_t basic = 0;
  for (const BasicRow* row : AllBy<&BasicRow::artifactID, &BasicRow::grade1>(artifactId, grade)) {
    for (const Attribute& attribute : row->attributes()) {
      // If several entries name the property, the last one wins and they are not added up. The
      // same goes for the level rows below, of which the last is taken. A basic value of 100 and a
      // level value of 20 give 120; a missing part counts as 0.
      if (attribute.pro == prop) basic = attribute.value;
    }
  }
  const auto levels = AllBy<&FiveLevelRow::fiveLevel, &FiveLevelRow::pro1>(level, prop);
  return basic + (levels.empty() ? 0 : levels.back()->value1);
}

bool ArtifactDataCenter::GetIsStrengthenCrit(int32_t type) {
  return std::ranges::any_of(LastStrengthened(), [=](const auto& entry) { return entry->id == type; });
}

int32_t ArtifactDataCenter::GetStrengthenAddExp(const ArtifactData& oldArtifact,
                                                const ArtifactData& newArtifact, int32_t type) {
  const auto &before = ItemsOf(oldArtifact.StrengPropList), &after = ItemsOf(newArtifact.StrengPropList);
  int32_t gained = 0;
  // Entries are paired by position and the kind is checked in the old list only, so both lists
  // have to keep their properties in the same order. Experience of 30 before and 45 after gives
  // 15. The shorter list sets the end.
  for (size_t at = 0; at < std::min(before.size(), after.size()); ++at) {
    if (before[at]->propKind == type) gained = after[at]->propExp - before[at]->propExp;
  }
  return gained;
}

int32_t ArtifactDataCenter::GetCurFiveTypeByIndex(int32_t index) {
  const auto entry = EntryAt(LastStrengthened(), index);
  return entry ? entry->id : -1;
}

bool ArtifactDataCenter::CanUpGrade(int64_t artifactKey) {
  const Info artifact = GetArtifactByKey(artifactKey);
  if (!artifact || !artifact->artifactTempVO) return false;
  const auto step =
      ArtifactGradeTemplateVODataCenter::GetTemplateVO(artifact->artifactBagInfo->artifactGrade, true);
  const ArtifactTemplateVO& row = *artifact->artifactTempVO;
  // Item type 0 marks a grade from which no advance is offered. The artifact's own maxgrade may
  // end its path earlier than the grade table does.
  if (!step || step->advanceItmeType == 0 || artifact->artifactBagInfo->artifactGrade >= row.maxgrade)
    return false;
  // The grade of the material comes from the step and need not be the artifact's own.
  return Cost(step->advanceItmeType, step->advanceItmeID, step->advanceItmeNum).Enough() &&
         GetCanBeMaterialArtifactCountByID(artifactKey, row.artifactID, step->advanceNeedArtifactGrade) >=
             step->advanceArtifactNum &&
         HasHeroFor(row, *step);
}

bool ArtifactDataCenter::HasHeroFor(const ArtifactTemplateVO& artifact, const ArtifactGradeTemplateVO& step) {
  constexpr int32_t kLegendary = 3;
  // Only the hero that this look-up returns is tested, for stars and quality alike; without one
  // the advance is refused.
  const auto hero = HeroQueries::GetHighestStarHeroDataByBaseID(artifact.ownHero);
  return hero && hero->heroTmpl->star >= step.needHeroAdvance && hero->heroTmpl->heroQuality == kLegendary;
}

int32_t ArtifactDataCenter::GetCanBeMaterialArtifactCountByID(int64_t key, int32_t id, int32_t grade) {
  return static_cast<int32_t>(SpareCopies(key, id, grade).size());
}

std::vector<int64_t> ArtifactDataCenter::GetCanBeMaterialArtifactList(int64_t key, int32_t id,
                                                                      int32_t grade) {
  std::vector<int64_t> keys;
  for (const Info& copy : SpareCopies(key, id, grade)) keys.push_back(copy->Key());
  return keys;
}

Shared<ArtifactDataInfo> ArtifactDataCenter::GetCanBeMaterialArtifact(int64_t key, int32_t id,
                                                                      int32_t grade) {
  const ArtifactList copies = SpareCopies(key, id, grade);
  // Among equally strengthened copies the first in the bag's order is taken. The check for an
  // empty list is needed before the iterator is dereferenced.
  return copies.empty() ? nullptr : *std::ranges::min_element(copies, {}, GetTotalLevel);
}

Shared<ArtifactDataInfo> ArtifactDataCenter::GetNextGradeInfo(const ArtifactDataInfo& info) {
  auto preview = MakeShared<ArtifactDataInfo>(info);
  // Copying the artifact alone would share its record with the bag, and raising the grade below
  // would then change the owned artifact. The caller has to pass one that has a record.
  preview->artifactBagInfo = MakeShared<ArtifactData>(*info.artifactBagInfo);
  ArtifactData& record = *preview->artifactBagInfo;
  ++record.artifactGrade;
  Detach(record.StrengPropList);
  Detach(record.originalStrengPropList);
  Detach(record.succinctPropList);
  Detach(record.succinctConf);
  return preview;
}

std::string ArtifactDataCenter::GetArtifactSkillDes(const ArtifactTemplateVO& artifactVO, int32_t grade) {
  // Grade 2 reads index 0 and grade 5 index 3, so the range check below keeps grades such as 1 or
  // 6 out of the array.
  const std::string_view skills[] = {artifactVO.artifactSkillId2, artifactVO.artifactSkillId3,
                                     artifactVO.artifactSkillId4, artifactVO.artifactSkillId5};
  // Each column's number is its grade. The last one serves all others, too.
  const std::string_view skill = grade >= 2 && grade <= 5 ? skills[grade - 2] : artifactVO.artifactSkillId6;
  // Text without a readable number is looked up as 0, and a skill without a row gives an empty
  // description.
  const auto effect = SkillAddEffectTemplateVODataCenter::GetTemplateVO(ParseSkill(skill), true);
  return effect ? TextOf("skillAddEffectLink", TextOf(effect->nameId), TextOf(effect->descId)) : "";
}

int32_t ArtifactDataCenter::ParseSkill(std::string_view skillStr) {
  // Leading commas are skipped and the first entry is read: ",101,102" gives 101. In text that is
  // empty or all commas the search finds nothing, and the minimum limits the cut to the whole
  // length, which leads to 0.
  skillStr.remove_prefix(std::min(skillStr.find_first_not_of(','), skillStr.size()));
  return ParseNumber<int32_t>(skillStr.substr(0, skillStr.find(','))).value_or(0);
}

bool ArtifactDataCenter::CheckIsInitArtifact(const ArtifactDataInfo& info) {
  const ArtifactData& record = *info.artifactBagInfo;
  // Without a row the basic grade is unknown and the grade is not held against the artifact.
  const bool is_basic = !info.artifactTempVO || record.artifactGrade == info.artifactTempVO->basicgrade;
  // The grade is tested along with each property, so an empty list counts as initial at any grade.
  // One property at level 2, or with experience above 0, is enough for false.
  return std::ranges::all_of(ItemsOf(record.StrengPropList), [=](const auto& property) {
    return is_basic && property->propLevel == 1 && property->propExp == 0;
  });
}

}  // namespace game
