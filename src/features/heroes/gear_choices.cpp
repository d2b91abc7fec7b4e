/*
 * Turns what the stores hold for one place on a hero into a sorted list of uniform choices.
 * GearChoicesOf finds the kind of the position, fetches the matching records and passes each
 * through the ChoiceOf overload for its type, which copies the plain values and formats the
 * attribute lines. Equipment and ornaments are then marked for the hero's bonds and sorted. The
 * mark has to come before the sort, which reads it.
 */
#include "features/heroes/gear_choices.h"

#include <algorithm>

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/equip_attributes.h"
#include "data/bag/refine.h"
#include "data/heroes/hero_fates.h"
#include "data/ornaments/ornament_data_center.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/heroes/common.h"
#include "shell/percent.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/equipment.h"
#include "tables/rows/ornaments.h"

namespace game::heroes {
namespace {

using Choices = std::vector<Shared<GearChoice>>;
using Attr = EmHeroAttributes;

// Reads the choice's key, id and refine_level, so the caller has to fill those first.
void AddRefineLines(GearChoice& choice) {
  if (const auto row = SuccinctTemplateVODataCenter::GetTemplateVO(choice.id, false)) {
    const auto refined = EquipRefine::GetEquipRefineInfoByKey(choice.key);
    const auto values = EquipRefine::ConfirmedValues(*refined);
    size_t i = 0;
    for (const auto [attribute, limit] : row->limits()) {
      // The index moves on before an empty attribute is skipped, because values and limits run
      // side by side. Skipping first would pair later limits with the wrong values.
      const int32_t value = values[i++];
      if (attribute == 0) continue;
      const int32_t whole = EquipRefine::GetEquipmentRefineAttValue(*row, *refined, attribute);
      // What refining can still add: the raised limit less the confirmed value. With a whole of
      // 500, a confirmed value of 120 and a raised limit of 200 the room is 80, and the line reads
      // "500 / 580".
      const int32_t room = EquipRefine::RaisedLimit(limit, refined->equipFinishSuccinct->grade) - value;
      choice.refine_lines.push_back({attribute, Format("{0:N0} / {1:N0}", whole, whole + room)});
    }
  }
  // Stands outside the block above, so a piece without a row of limits can still get this line.
  if (const auto advance = StaticDataCenter::GetAdvanceTemplateVO(choice.id, choice.refine_level))
    choice.refine_lines.push_back({advance->succinct, PercentText(advance->value)});
}

Shared<GearChoice> ChoiceOf(const Shared<EquipDataInfo>& piece) {
  const EquipTemplateVO& row = *piece->equipTemplateVO;
  const auto choice = MakeShared<GearChoice>();
  choice->entry = piece;
  choice->key = piece->Key();
  choice->wearer = piece->equipBagInfo->heroKey;
  choice->item_type = EItemType::EquipmentAndDebris;
  choice->id = row.equipID;
  choice->grade = row.grade;
  choice->level = piece->equipBagInfo->lv;
  // Looked up by the key, which therefore has to be set already.
  choice->refine_level = EquipRefine::GetEquipRefineLev(choice->key);
  choice->name = row.nameID;
  choice->about = row.typeID;
  // This attack is no part of the loop below. It comes first, and only when it is above zero.
  if (row.KXattack > 0)
    choice->lines.push_back({static_cast<int32_t>(Attr::KXAttack), Format("{0:N0}", row.KXattack)});
  for (const EquipAttribute& each : AttributesOf(row))
    choice->lines.push_back({static_cast<int32_t>(each.type), Format("{0:N0}", each.ValueOf(*piece))});
  // Pieces below this grade keep an empty refine_lines, which the chooser takes as a sign to hide
  // that block.
  constexpr int32_t kLowestRefinedGrade = 3;
  if (row.grade >= kLowestRefinedGrade) AddRefineLines(*choice);
  return choice;
}

// Ties an attribute to its columns in two tables through member pointers, so that one loop can
// serve all the attributes.
struct OrnamentAttribute {
  Attr attribute;
  int32_t OrnamentsTemplateVO::*base, OrnamentsTemplateVO::*per_level, OrnamentsRefineTemplateVO::*refined;
};
using Ornament = OrnamentsTemplateVO;
using Refined = OrnamentsRefineTemplateVO;
// The order matters: where an ornament has more than three attributes, those that stand first here
// get the lines.
constexpr OrnamentAttribute kOrnamentAttributes[] = {
    {Attr::Attack, &Ornament::attack, &Ornament::attackUp, &Refined::attackUp2},
    {Attr::HP, &Ornament::hp, &Ornament::hpUp, &Refined::hpUp2},
    {Attr::HitRate, &Ornament::hit, &Ornament::hitUp, &Refined::hitUp2},
    {Attr::Critical, &Ornament::crit, &Ornament::critUp, &Refined::critUp2},
    {Attr::Dodge, &Ornament::dodge, &Ornament::dodgeUp, &Refined::dodgeUp2},
    {Attr::Tenacity, &Ornament::tenacity, &Ornament::tenacityup, &Refined::tenacityup2},
    {Attr::Parry, &Ornament::block, &Ornament::blockup, &Refined::blockUp2},
    {Attr::Rudov, &Ornament::rudov, &Ornament::stormup, &Refined::rudovUp2}};

void AddOrnamentLines(GearChoice& choice, const Ornament& row) {
  constexpr size_t kMaxLines = 3;
  constexpr int32_t kFirstRefinedGrade = 2;
  // A null row, for a low grade or a failed lookup, means no refined lines. The loop tests it
  // before each use.
  const auto refined = row.grade >= kFirstRefinedGrade
                           ? StaticDataCenter::GetOrnamentsRefineTemplateVO(choice.id, choice.refine_level)
                           : nullptr;
  for (const OrnamentAttribute& each : kOrnamentAttributes) {
    const auto attribute = static_cast<int32_t>(each.attribute);
    // A base of 100 with 20 per level gives 200 at level 5.
    const int32_t value = row.*each.base + row.*each.per_level * choice.level;
    const bool flat = each.attribute == Attr::Attack || each.attribute == Attr::HP;
    // Growth per level decides whether an attribute is listed, so a base value without growth gets
    // no line. The limit of three is counted for each of the two lists on its own.
    if (row.*each.per_level != 0 && choice.lines.size() < kMaxLines)
      choice.lines.push_back({attribute, flat ? Format("{0:N0}", value) : PercentText(value)});
    // Refined values are percentages for every attribute, including attack and health, which are
    // plain numbers above.
    if (refined && (*refined).*each.refined != 0 && choice.refine_lines.size() < kMaxLines)
      choice.refine_lines.push_back({attribute, PercentText((*refined).*each.refined)});
  }
}

Shared<GearChoice> ChoiceOf(const Shared<OrnamentDataInfo>& ornament) {
  const Ornament& row = *ornament->ornamentsTempVO;
  const auto choice = MakeShared<GearChoice>();
  choice->entry = ornament;
  choice->key = ornament->Key();
  choice->wearer = ornament->Wearer();
  choice->item_type = EItemType::ornaments;
  choice->id = row.ornamentsID;
  choice->grade = row.grade;
  choice->level = ornament->OrnamentBagInfo->lv;
  choice->refine_level = ornament->OrnamentBagInfo->refinelv;
  choice->name = row.nameID;
  choice->about = row.ornamentsTypeID;
  AddOrnamentLines(*choice, row);
  return choice;
}

Shared<GearChoice> ChoiceOf(const Shared<ArtifactDataInfo>& artifact) {
  // Sets neither attribute lines nor a refine level, so these keep their defaults. The grade comes
  // from the bag's record and not from the template, and the level is a total that the data center
  // works out.
  const auto choice = MakeShared<GearChoice>();
  choice->entry = artifact;
  choice->key = artifact->Key();
  choice->wearer = artifact->artifactBagInfo->heroKey;
  choice->item_type = EItemType::Artifact;
  choice->id = artifact->artifactTempVO->artifactID;
  choice->grade = artifact->artifactBagInfo->artifactGrade;
  choice->level = ArtifactDataCenter::GetTotalLevel(artifact);
  choice->name = artifact->artifactTempVO->artifactName;
  choice->about = artifact->artifactTempVO->artifactDes;
  return choice;
}

Choices ChoicesFrom(const auto& entries) {
  Choices choices;
  // The entry's type picks the overload of ChoiceOf. The order of the store is kept.
  for (const auto& entry : entries) choices.push_back(ChoiceOf(entry));
  return choices;
}

}  // namespace

GearKind KindOfPosition(int32_t position) {
  constexpr int32_t kLastOfEquipment = 4, kLastOfOrnaments = 6;
  // Places 1 to 4 are equipment, 5 and 6 ornaments, and anything higher the artifact. There is no
  // lower bound, so 0 would count as equipment too.
  if (position <= kLastOfEquipment) return GearKind::Equipment;
  return position <= kLastOfOrnaments ? GearKind::Ornament : GearKind::Artifact;
}

Choices GearChoicesOf(const HeroData& hero, int32_t position) {
  const auto is_own = [key = hero.Key()](const Shared<GearChoice>& choice) { return choice->wearer == key; };
  const GearKind kind = KindOfPosition(position);
  if (kind == GearKind::Artifact) {  // which come in the bag's order
    // Looked up by the hero's base id instead of the position. This branch returns before the
    // bonds are marked, so in_fate stays false for artifacts.
    Choices choices = ChoicesFrom(ArtifactDataCenter::GetArtifactListByHeroID(hero.heroTmpl->baseheroID));
    std::ranges::stable_partition(choices, is_own);
    return choices;
  }
  Choices choices = kind == GearKind::Equipment
                        ? ChoicesFrom(BagDataCenter::GetEquipsInBag(position))
                        : ChoicesFrom(OrnamentDataCenter::GetOrnamentsInBagByType(position));
  for (const auto& choice : choices)
    choice->in_fate = HeroFates::IsBoundToEquipment(hero.heroTmpl->heroID, choice->id);
  // With std::greater true comes before false and larger numbers before smaller ones. The wearer's
  // key is compared before the grade, so a piece of grade 3 with a positive wearer key precedes a
  // free one of grade 5 whose key is 0, if neither is the hero's own and their bond marks agree.
  std::ranges::stable_sort(choices, std::greater(), [&](const Shared<GearChoice>& choice) {
    return std::tuple(is_own(choice), choice->in_fate, choice->wearer, choice->grade, choice->refine_level,
                      choice->level);
  });
  return choices;
}

}  // namespace game::heroes
