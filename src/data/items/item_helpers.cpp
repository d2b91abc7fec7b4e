/*
 * Builds the entries that lists of heroes and items show, and looks up gifts, skills, portraits
 * and resource names for the screens. The entries start in OwnHeroEntry, which either reads a hero
 * of the player or leaves a plain entry; the overloads of MakeItemInfo then add what their callers
 * know. Portraits go through HeroImage, which prefers the skin's picture to the hero's.
 */
#include "data/items/item_helpers.h"

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skills.h"
#include "data/items/rewards.h"
#include "engine/text.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/city.h"
#include "tables/rows/heroes.h"
#include "tables/rows/items.h"
#include "tables/rows/skins.h"
#include "tables/rows/system.h"

namespace game::MUtils {
namespace {

constexpr size_t kTeamSlots = 8;

// The number becomes the enum as it is: 0 is Normal, 1 Trial, 2 Target. Without a hero it is
// Normal.
ItemInfo::HeroSourceType SourceOf(const Shared<HeroData>& hero) {
  return ItemInfo::HeroSourceType{hero ? hero->heroServerData->isTrial : 0};
}

Shared<ItemInfo> OtherHeroEntry(int64_t key, int32_t heroId, int32_t level, int32_t skinId) {
  auto entry = MakeItemInfo(key, heroId, 0, level, false, ItemInfo::HeroType::None, EItemType::Hero);
  // Set afterwards, as MakeItemInfo has no parameter for it.
  entry->skinId = skinId;
  return entry;
}

// A hero's own id replaces `itemId`, which stands only if there is no hero. heroKey is left at 0
// for the caller to fill.
Shared<ItemInfo> OwnHeroEntry(const Shared<HeroData>& hero, EItemType type, int32_t itemId) {
  auto entry = MakeShared<ItemInfo>();
  entry->itemType = static_cast<int32_t>(type);
  entry->itemId = itemId;
  if (!hero) return entry;
  entry->itemId = hero->heroServerData->heroId;
  entry->itemLv = hero->heroServerData->lv;
  entry->sourceType = SourceOf(hero);
  if (hero->heroServerData->stationedWaveId != 0) entry->heroType = ItemInfo::HeroType::Stationed;
  return entry;
}

// The member pointers choose the column in each table. A skin id without a row falls back to the
// hero's picture, and `otherwise` is used only if the hero has no row either.
int32_t HeroImage(int32_t heroId, int32_t HeroTemplateVO::*own, int32_t skinId,
                  int32_t skinTemplateVO::*of_skin, int32_t otherwise) {
  if (const auto skin = skinId > 0 ? skinTemplateVODataCenter::GetTemplateVO(skinId, false) : nullptr)
    return (*skin).*of_skin;
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  return hero ? (*hero).*own : otherwise;
}

}  // namespace

Shared<List<Shared<RewardData>>> MakeGiftTemplateVoToRewardDataList(int32_t giftTempId) {
  const auto gift = giftTemplateVODataCenter::GetTemplateVO(giftTempId, true);
  // An unknown gift gives null and not an empty list, so callers have to tell the two apart.
  return gift ? Rewards(gift->rewards()).ToRewardData() : nullptr;
}

ItemInfos MakeItemInfo(const List<Shared<OtherHeroBean>>& otherHero) {
  ItemInfos entries;
  for (const auto& hero : otherHero)
    entries.push_back(OtherHeroEntry(hero->heroKey, hero->heroModelId, hero->level, hero->skinCode));
  return entries;
}

ItemInfos MakeItemInfo(const List<Shared<ArenaHeroInfo>>& otherHero) {
  ItemInfos entries;
  for (const auto& hero : otherHero)
    entries.push_back(OtherHeroEntry(hero->key, hero->heroId, hero->lv, hero->skinId));
  return entries;
}

ItemInfos MakeUpToEightItem(const List<Shared<OtherHeroBean>>& otherHero) {
  ItemInfos entries = MakeItemInfo(otherHero);
  // A team of five gets three empty slots. One that already has eight or more entries stays as it
  // is.
  while (entries.size() < kTeamSlots)
    entries.emplace_back(OwnHeroEntry(nullptr, EItemType::Hero, 0))->SetEmpty();
  return entries;
}

// Here the arguments win: starting without a hero keeps the level and id that were passed, even if
// the player's hero of this key has others. The hero is looked up only for his source.
Shared<ItemInfo> MakeItemInfo(int64_t key, int32_t itemId, int32_t count, int32_t itemLv, bool isCheck,
                              ItemInfo::HeroType heroType, EItemType itemType) {
  auto entry = OwnHeroEntry(nullptr, itemType, itemId);
  entry->heroKey = key;
  entry->count = count;
  entry->itemLv = itemLv;
  entry->isCheck = isCheck;
  entry->heroType = heroType;
  entry->sourceType = SourceOf(HeroQueries::GetHeroDataByHeroKey(key));
  return entry;
}

// The reverse of the overload above: the hero's record gives id, level and the mark of being
// stationed. The id passed in counts only if no hero has this key.
Shared<ItemInfo> MakeItemInfo(int64_t itemKey, EItemType type, int32_t itemId) {
  auto entry = OwnHeroEntry(HeroQueries::GetHeroDataByHeroKey(itemKey), type, itemId);
  entry->heroKey = itemKey;
  return entry;
}

// Searches by the hero's id instead of his key, and the entry's heroKey stays 0.
Shared<ItemInfo> MakeItemInfoByID(int32_t itemid, EItemType type) {
  return OwnHeroEntry(HeroQueries::GetHeroDataByHeroId(itemid), type, itemid);
}

Shared<HeroSkillInfo> makeHeroSkillInfo(int32_t heroId, int32_t heroLv, int32_t skillId, int32_t skillIndex,
                                        int32_t iconId, int32_t skillLv, bool isOpen, std::string_view nameId,
                                        std::string_view desId) {
  auto skill = MakeShared<HeroSkillInfo>();
  skill->heroId = heroId;
  skill->heroLv = heroLv;
  skill->skillId = skillId;
  skill->skillIndex = skillIndex;
  skill->iconID = iconId;
  skill->skillLv = skillLv;
  skill->isOpen = isOpen;
  skill->skillName = TextOf(nameId);
  skill->skillDesc = TextOf(desId);
  // The level is found by the skill's place, not by its id. If it is 0 or less, openCondition
  // stays unset; for an open skill the text gets an empty argument in place of the level.
  const int32_t level = HeroSkills::GetSkillOpenLv(heroId, skillIndex);
  if (level > 0)
    skill->openCondition = TextOf("Id_General_Skill_Unlock", isOpen ? "" : std::to_string(level));
  return skill;
}

int32_t GetIcon(int32_t heroId, int32_t skinId, int32_t otherwise) {
  return HeroImage(heroId, &HeroTemplateVO::piture, skinId, &skinTemplateVO::icon, otherwise);
}

// With a skin this gives the same picture as GetIcon; the two differ only in the hero's own
// column.
int32_t GetCardIcon(int32_t heroId, int32_t skinId, int32_t otherwise) {
  return HeroImage(heroId, &HeroTemplateVO::heroCardIcon, skinId, &skinTemplateVO::icon, otherwise);
}

int32_t GetDrawing(int32_t heroId, int32_t skinId) {
  return HeroImage(heroId, &HeroTemplateVO::original, skinId, &skinTemplateVO::modelTextureId, 0);
}

// Activity types share their numbers with functions, so only the rows of functions count.
bool InTimeLimitAssemble(int32_t functionid) {
  return bool(
      FirstBy<&timeLimitedTemplateVO::functionId, &timeLimitedTemplateVO::activityType>(functionid, 0));
}

std::set<std::string> GetResourceLevel(int32_t roleLv) {
  std::set<std::string> names;
  for (const auto& row : resourcesLevelTemplateVODataCenter::All()) {
    // The bound is included: at role level 10 a row of level 10 counts, one of 11 doesn't. A name
    // found in several rows appears once in the set.
    if (row.resourcesLevel <= roleLv) names.emplace(row.resourcesName);
  }
  return names;
}

}  // namespace game::MUtils
