/*
 * Answers questions about one statue by joining the server's record of it with the template
 * tables. Installed parts come from the record, while parts still in the bag are counted through
 * PantheonDataCenter. Attributes are built part by part with the part_growth functions and then
 * combined for the whole statue. The growth checks compare levels with the limits in the tables
 * and then the costs with what the player owns, and the Has methods ask them for each part of the
 * template.
 */
#include "data/pantheon/statue.h"

#include <algorithm>

#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pantheon/pantheon_data_center.h"
#include "tables/rows/skills.h"

namespace game {
namespace {

constexpr int32_t kStatueSites = 11;

Ptr<const statuePartsTemplateVO> PartRow(int32_t partId) {
  return statuePartsTemplateVODataCenter::GetTemplateVO(partId, false);
}

}  // namespace

// The record must not be null. It is stored first because Id() reads the template's key from it.
void PantheonStatue::SetServStatueData(Shared<StatueInfoNData> record) {
  record_ = std::move(record);
  statueTmpl = statueTemplateVODataCenter::GetTemplateVO(Id(), true);
}

std::span<const int32_t> PantheonStatue::PartIds() const {
  return statueTmpl ? statueTmpl->statuePartsId : std::span<const int32_t>();
}

// The site's position in statuePartsPlace selects the id at the same position in statuePartsId, so
// the two columns must stay parallel.
int32_t PantheonStatue::PartAt(int32_t site) const {
  if (!statueTmpl) return 0;
  const int32_t place = IndexWhere(statueTmpl->statuePartsPlace, [=](int32_t each) { return each == site; });
  return EntryAt(PartIds(), place);
}

// Null means that the part is not installed, which the other methods rely on to tell installed
// parts from the rest.
Ptr<const PartInfoNData> PantheonStatue::GetPart(int32_t partId) const {
  for (const auto& part : ItemsOf(record_->partInfoList)) {
    if (part->partCode == partId) return part.Get();
  }
  return nullptr;
}

// Only installed parts count, so levels 5 and 3 give 3 even if other places are empty. The empty
// case is handled first because a minimum needs at least one element.
int32_t PantheonStatue::GetPartLevel() const {
  const auto& parts = ItemsOf(record_->partInfoList);
  return parts.empty() ? 0
                       : std::ranges::min(parts, {}, [](const auto& part) { return part->partLv; })->partLv;
}

// The server's flag decides first. Without it, a statue with every part installed is only
// SPSS_Has, since it still has to be enabled.
StatuePartSlotStatus PantheonStatue::ActiveState() const {
  if (record_->isEnable) return StatuePartSlotStatus::SPSS_Active;
  const bool complete =
      statueTmpl && std::ranges::all_of(PartIds(), [this](int32_t id) { return bool(GetPart(id)); });
  return complete ? StatuePartSlotStatus::SPSS_Has : StatuePartSlotStatus::SPSS_None;
}

// For a single place, SPSS_Active means installed and SPSS_Has means that the part is waiting in
// the bag. Only installed places carry the statue's id, a level and a star; the others keep zeros
// there.
std::vector<PartShowData> PantheonStatue::GetStatueAllParts(int32_t showType) const {
  std::vector<PartShowData> places;
  for (const int32_t id : PartIds()) {
    if (const auto part = GetPart(id)) {
      places.push_back({Id(), id, StatuePartSlotStatus::SPSS_Active, part->partLv, part->partStar,
                        part->starPlan, showType});
    } else {
      const bool in_bag = PantheonDataCenter::GetPartCount(id) > 0;
      places.push_back({.partId = id,
                        .state = in_bag ? StatuePartSlotStatus::SPSS_Has : StatuePartSlotStatus::SPSS_None,
                        .showType = showType});
    }
  }
  return places;
}

// An enabled statue has a total from the server. Before that, the powers of its installed parts
// are summed here.
int64_t PantheonStatue::Fight() const {
  if (record_->isEnable) return record_->statuePower;
  int64_t sum = 0;
  for (const auto& part : ItemsOf(record_->partInfoList)) sum += part->partPower;
  return sum;
}

std::vector<AttrBlock> PantheonStatue::GetAttrBlock(int32_t partId) const {
  const auto part = GetPart(partId);
  const auto row = PartRow(partId);
  if (!part || !row) return {};
  const auto of_level = PartLevelAttrs({PartLevelRow(partId, part->partLv), GetPartBonus(*part)});
  // Copying into plain AttrBlocks drops the next level's value and keeps the current one, which
  // the star bonus has already scaled.
  std::vector<AttrBlock> blocks(of_level.begin(), of_level.end());
  for (const auto& extra : PartExtraAttrs(*row, part)) {
    // Extra attributes tied to one vocation are left out, so they do not enter the combined
    // attributes either.
    if (extra.isOpen && row->extraVocation == 0) blocks.push_back(extra);
  }
  return blocks;
}

std::vector<AttrBlock> PantheonStatue::combineAttrBlocks() const {
  std::vector<AttrBlock> blocks;
  for (const auto& part : ItemsOf(record_->partInfoList))
    std::ranges::move(GetAttrBlock(part->partCode), std::back_inserter(blocks));
  return CombineAttrBlocks(blocks);
}

// At the level limit each next value is -1. Below it, a missing row for the next level makes the
// whole result empty.
std::vector<PartUpLvBaseAttrBlock> PantheonStatue::GetPartBaseAttr(int32_t partId) const {
  const auto part = GetPart(partId);
  const auto row = PartRow(partId);
  if (!part || !row) return {};
  const ScaledLevel now = {PartLevelRow(partId, part->partLv), GetPartBonus(*part)};
  if (part->partLv >= row->lvLimit) return PartLevelAttrs(now);
  const auto next = PartLevelRow(partId, part->partLv + 1);
  // Both sides use the same bonus, because it depends on the star and its progress and not on the
  // level.
  return next ? PartLevelAttrs(now, {next, now.bonus}) : std::vector<PartUpLvBaseAttrBlock>();
}

// The part need not be installed, only belong to this statue. While it is not installed, all its
// extra attributes come back closed.
std::vector<PartUpLvAppendAttrBlock> PantheonStatue::GetPartAppendAttr(int32_t partId) const {
  const auto row = PartRow(partId);
  if (!row || std::ranges::count(PartIds(), partId) == 0) return {};
  return PartExtraAttrs(*row, GetPart(partId));
}

std::vector<std::string> PantheonStatue::wholeSkillEffs() const {
  std::vector<std::string> keys;
  if (!statueTmpl) return keys;
  const auto add = [&](std::string_view key, bool reached) {
    // A key is in force only if its level is reached and the statue is enabled. An extra skill for
    // level 10 on a statue at level 8 gets the prefix, and on a statue not yet enabled every key
    // gets it.
    keys.push_back(Join(reached && record_->isEnable ? "" : kLockedSkill, key));
  };
  const auto level = PantheonDataCenter::GetStatueLvTmpl(Id(), record_->statueLv);
  if (const auto skill = level ? SkillTemplateVODataCenter::GetTemplateVO(level->skill, false) : nullptr)
    add(skill->descId, true);
  for (size_t i = 0; i < std::min(statueTmpl->extraSkillKey.size(), statueTmpl->extraLv.size()); ++i)
    add(statueTmpl->extraSkillKey[i], record_->statueLv >= statueTmpl->extraLv[i]);
  return keys;
}

std::vector<std::string> PantheonStatue::affectSkillEffs() const {
  std::vector<std::string> keys = wholeSkillEffs();
  std::erase_if(keys, [](const std::string& key) { return key.starts_with(kLockedSkill); });
  return keys;
}

// The order of the checks decides which reason the caller sees. A statue at level 5 whose lowest
// part is also at 5 reports PartsTooLow, whatever the player owns, until that part reaches 6.
GrowthCheck PantheonStatue::CanLevelUp() const {
  if (!record_->isEnable || !statueTmpl) return GrowthCheck::No;
  if (record_->statueLv >= statueTmpl->lvLimit) return GrowthCheck::AtLimit;
  if (record_->statueLv >= GetPartLevel()) return GrowthCheck::PartsTooLow;
  const auto level = PantheonDataCenter::GetStatueLvTmpl(Id(), record_->statueLv);
  return level && Enough(Rewards(level->costs())) ? GrowthCheck::Yes : GrowthCheck::LacksMeans;
}

GrowthCheck PantheonStatue::CanLevelUp(int32_t partId) const {
  const auto part = GetPart(partId);
  const auto row = PartRow(partId);
  if (!part || !row) return GrowthCheck::No;
  if (part->partLv >= row->lvLimit) return GrowthCheck::AtLimit;
  // The price of the next level stands in the row of the current one.
  const auto level = PartLevelRow(partId, part->partLv);
  return level && Enough(Rewards(level->costs())) ? GrowthCheck::Yes : GrowthCheck::No;
}

// The cost in the current star's row is for one try and is multiplied by `times`, so a batch
// passes only if the player can pay for all of it.
GrowthCheck PantheonStatue::CanStarUp(int32_t partId, int32_t times) const {
  const auto part = GetPart(partId);
  const auto row = PartRow(partId);
  if (!part || !row) return GrowthCheck::No;
  if (part->partStar >= row->starLimit) return GrowthCheck::AtLimit;
  const auto star = PartStarRow(partId, part->partStar);
  return star && Cost(star->nextType, star->itemId, star->num).Times(times).Enough() ? GrowthCheck::Yes
                                                                                     : GrowthCheck::No;
}

// Walks the template's parts. Those not installed answer No and so never count.
bool PantheonStatue::HasLevelUp() const {
  return std::ranges::any_of(PartIds(), [this](int32_t id) { return CanLevelUp(id) == GrowthCheck::Yes; });
}

bool PantheonStatue::HasStarUp() const {
  return std::ranges::any_of(PartIds(), [this](int32_t id) { return CanStarUp(id) == GrowthCheck::Yes; });
}

// Looks for a part that is in the bag while its own place on this statue is still empty. Sites
// count from 1, and a site without a part yields 0 and is passed over.
bool PantheonStatue::HasCouldActivePart() const {
  for (int32_t site = 1; site <= kStatueSites; ++site) {
    const int32_t part = PartAt(site);
    if (part != 0 && PantheonDataCenter::GetPartCount(part) > 0 && !GetPart(part)) return true;
  }
  return false;
}

}  // namespace game
