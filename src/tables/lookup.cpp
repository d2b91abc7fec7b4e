/*
 * Answers questions about the loaded tables. Look-ups by id go to the DataCenter of the row type,
 * those by other columns scan the rows in table order, and wave lists, images and the sum of card
 * weights come from the derived data of the load. Lookups() supplies what depends on the running
 * game: the language, the levels, the random draw and further openings. Most results point into
 * the tables or the derived data, so the caller owns nothing.
 */
#include <algorithm>
#include <chrono>

#include "tables/arena.h"
#include "tables/derived.h"
#include "tables/lookup_context.h"
#include "tables/rows/battle.h"
#include "tables/rows/campaign.h"
#include "tables/rows/charge.h"
#include "tables/rows/city.h"
#include "tables/rows/club.h"
#include "tables/rows/club_dungeon.h"
#include "tables/rows/equipment.h"
#include "tables/rows/functions.h"
#include "tables/rows/heroes.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rows/images.h"
#include "tables/rows/infinite_tower.h"
#include "tables/rows/items.h"
#include "tables/rows/mine_raids.h"
#include "tables/rows/ornaments.h"
#include "tables/rows/role.h"
#include "tables/rows/skills.h"
#include "tables/rows/tasks.h"
#include "tables/rows/treasure_hunt.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Where several rows fit, the first in table order wins; where none does, the result is null. Each
// call walks the rows from the start.
template <class Row>
Ptr<const Row> FirstWhere(auto fits) {
  for (const Row& row : DataCenter<Row>::All()) {
    if (fits(row)) return &row;
  }
  return nullptr;
}

// Keeps the table order, and gives an empty list where nothing fits. The pointers lead to the
// table's own rows.
template <class Row>
std::vector<const Row*> AllWhere(auto fits) {
  std::vector<const Row*> rows;
  for (const Row& row : DataCenter<Row>::All()) {
    if (fits(row)) rows.push_back(&row);
  }
  return rows;
}

// The result is a view into the derived data, not a copy. A new load replaces that data, so the
// view must not be kept across one. An unknown key gives an empty view.
std::span<const int32_t> ListOf(const DerivedTables::WaveLists& lists, int32_t key) {
  const auto found = lists.find(key);
  return found == lists.end() ? std::span<const int32_t>() : found->second;
}

// The id of the image that the current language has instead of this one.
template <class Row>
int32_t InLanguage(int32_t id) {
  // The language table has a column for a language, named like it, and a row for an image id. If
  // row 5 holds 905 in the column of the current language, 5 becomes 905. Without such a row or
  // column the id stays as it is. The column must hold a number.
  const auto pictures = DataCenter<Row>::GetTemplateVO(id, false);
  const Column* column = pictures ? Row::table.FindColumn(Lookups().Language()) : nullptr;
  return column ? column->Get<int32_t>(pictures.Get()) : id;
}

}  // namespace

// Defines a look-up that passes the id straight to the DataCenter of its row type. A look-up that
// needs more than the id is written out below.
#define ROW_BY_ID(name, Row) \
  Ptr<const Row> StaticDataCenter::name(int32_t id) { return DataCenter<Row>::GetTemplateVO(id, true); }
ROW_BY_ID(GetBattleNormalTemplate, BattleNormalSetVO)
ROW_BY_ID(GetMonsterTemplate, MonsterTemplateVO)
ROW_BY_ID(GetHeroTemplate, HeroTemplateVO)
ROW_BY_ID(GetHeroFragmentTemplate, HeroFragmentTemplateVO)
ROW_BY_ID(GetBattleLevelInfoTemplate, BattleLevelInfoVO)
ROW_BY_ID(GetBattleSpoilsTemplate, BattleSpoilsTemplateVO)
ROW_BY_ID(GetSceneInteractiveTemplate, SceneInteractiveTemplateVO)
ROW_BY_ID(GetSkillTemplate, SkillTemplateVO)
ROW_BY_ID(GetTaskTemplateVO, TaskTemplateVO)
ROW_BY_ID(GetEquipTemplateVO, EquipTemplateVO)
ROW_BY_ID(GetItemTemplateVO, ItemTemplateVO)
ROW_BY_ID(GetGrowupskillTemplateVO, GrowupStarTemplateVO)
ROW_BY_ID(GetPlayerExpTemplateVO, PlayerExpTemplateVO)
ROW_BY_ID(GetHeroExpTemplateVO, heroExpTemplateVO)
ROW_BY_ID(GetGoToTemplateVO, GotoTemplateVO)
ROW_BY_ID(GetGifTemplateVO, giftTemplateVO)
ROW_BY_ID(GetEndlessDekaronTemplate, EndlessDekaronTemplateVO)
ROW_BY_ID(GetCoinTemplate, coinTemplateVO)
ROW_BY_ID(GetAttributeBonusTemplate, AttributeBonusTemplateVO)
ROW_BY_ID(GetMysticalTemplate, MysticalTemplateVO)
ROW_BY_ID(GetTreasureTemplate, TreasureTemplateVO)
ROW_BY_ID(GetClubTemplate, ClubTemplateVO)
#undef ROW_BY_ID

Ptr<const OrnamentsRefineTemplateVO> StaticDataCenter::GetOrnamentsRefineTemplateVO(int32_t ornament,
                                                                                    int32_t level) {
  return FirstWhere<OrnamentsRefineTemplateVO>(
      [=](auto& row) { return row.lv == level && row.ornamentsid == ornament; });
}

Ptr<const advanceTemplateVO> StaticDataCenter::GetAdvanceTemplateVO(int32_t equip, int32_t grade) {
  return FirstWhere<advanceTemplateVO>([=](auto& row) { return row.equipID == equip && row.grade == grade; });
}

Ptr<const RefineTemplateVO> StaticDataCenter::GetRefineTemplateData(int32_t grade, int32_t level) {
  return FirstWhere<RefineTemplateVO>([=](auto& row) { return row.refineLv == level && row.grade == grade; });
}

Ptr<const OrnamentsUpTemplateVO> StaticDataCenter::GetOrnamentsUpTemplateData(int32_t grade, int32_t level) {
  return FirstWhere<OrnamentsUpTemplateVO>([=](auto& row) { return row.lv == level && row.grade == grade; });
}

Ptr<const SuitTemplateVO> StaticDataCenter::GetSuitTempByEquipID(int32_t equip) {
  // The equipment may stand in any of the four places of the suit.
  return FirstWhere<SuitTemplateVO>([=](auto& row) {
    return row.equipid1 == equip || row.equipid2 == equip || row.equipid3 == equip || row.equipid4 == equip;
  });
}

Ptr<const PromotionTemplateVO> StaticDataCenter::GetPromotionTempVOByGradeAndStage(int32_t equip_type,
                                                                                   int32_t stage,
                                                                                   int32_t is_gold) {
  return FirstWhere<PromotionTemplateVO>([=](auto& row) {
    return row.equipType == equip_type && row.succinctStage == stage && row.isGold == is_gold;
  });
}

Ptr<const PromotionadditionTemplateVO> StaticDataCenter::GetPromotionAddVOByEqupId(int32_t equip,
                                                                                   int32_t stage) {
  return FirstWhere<PromotionadditionTemplateVO>(
      [=](auto& row) { return row.equipID == equip && row.succinctStage == stage; });
}

Ptr<const BattleResetTemplateVO> StaticDataCenter::GetBattleResetTemplate(int32_t type, int32_t times) {
  const auto found = FirstWhere<BattleResetTemplateVO>(
      [=](auto& row) { return row.battleType == type && row.frequency == times; });
  // Here a missing row is logged with both search values; the other scans return null silently.
  if (!found) {
    LogError("BattleResetTemplateVO battleType = ", type, ", resetTimes = ", times, " is no found");
  }
  return found;
}

Ptr<const mineTemplateVO> StaticDataCenter::GetMineDataByID(int32_t id) {
  return FirstWhere<mineTemplateVO>([=](auto& row) { return row.ID == id; });
}

Ptr<const produceTemplateVO> StaticDataCenter::GetProduceDataByID(int32_t id) {
  return FirstWhere<produceTemplateVO>([=](auto& row) { return row.ID == id; });
}

Ptr<const VipPrivilegeTemplateVO> StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(int32_t level) {
  return FirstWhere<VipPrivilegeTemplateVO>([=](auto& row) { return row.vipLv == level; });
}

std::vector<const mineTemplateVO*> StaticDataCenter::GetMineDataByPageAndArea(int32_t page, int32_t area) {
  auto mines = AllWhere<mineTemplateVO>([=](auto& row) { return row.tab == page && row.areaid == area; });
  // Sorted by ID whatever the order in the table; mines that share an ID keep their table order.
  std::ranges::stable_sort(mines, {}, &mineTemplateVO::ID);
  return mines;
}

std::vector<const ItemLibraryTemplateVO*> StaticDataCenter::GetItemLibraryTemplateVOList(int32_t library) {
  return AllWhere<ItemLibraryTemplateVO>([=](auto& row) { return row.libraryID == library; });
}

std::vector<const ClubFeeTemplateVO*> StaticDataCenter::GetClubFeeTemplateVOByType(int32_t type) {
  return AllWhere<ClubFeeTemplateVO>([=](auto& row) { return row.feeType == type; });
}

// Holds all waves of the level but the nightmare ones. An elite wave stands both here and in the
// list of its chapter.
std::span<const int32_t> StaticDataCenter::GetBattleNormalsInLevel(int32_t level) {
  return ListOf(DerivedData().normal_in_level, level);
}
std::span<const int32_t> StaticDataCenter::GetBattleSpecialsInChapter(int32_t chapter) {
  return ListOf(DerivedData().elite_in_chapter, chapter);
}
std::span<const int32_t> StaticDataCenter::GetBattleNightmaresInChapter(int32_t chapter) {
  return ListOf(DerivedData().nightmare_in_chapter, chapter);
}

// Gives the role level that opens the tower, or 0 where nothing holds it back. With openArgument
// 20, a role of level 15 gets 20 and one of level 20 gets 0. A tower without a row for the current
// level also gives 0.
int32_t StaticDataCenter::TowerLockedUntil(int32_t tower) {
  if (!BattleTowerTemplateVO::table.IsReady()) {
    LogError("BattleTowerTemplateVODataCenter is not initialized.");
    return 0;
  }
  const int32_t level = Lookups().LevelId();
  const auto post = FirstWhere<BattleTowerTemplateVO>(
      [=](auto& row) { return row.levelID == level && row.towerID == tower; });
  return post && Lookups().RoleLevel() < post->openArgument ? post->openArgument : 0;
}

int32_t StaticDataCenter::GetRandomCardIDByWeight() {
  const auto cards = CardTemplateVODataCenter::All();
  if (cards.empty()) return 0;
  const int32_t weights = DerivedData().card_weights;
  // The load has turned each weight into the end of the card's range.
  const int32_t drawn = weights > 0 ? Lookups().Draw(weights) : 0;
  // Weights 5, 0 and 3 are stored as 5, 0 and 8. A draw of 4 takes the first card and one of 5 the
  // third, since the stored 0 is never above the draw. This needs the cards in the order in which
  // their weights were summed. If all weights are 0, no card fits and the first one is taken.
  const auto card = std::ranges::find_if(cards, [=](auto& row) { return row.weight > drawn; });
  return (card == cards.end() ? cards.front() : *card).ID;
}

Ptr<const ImageResData> StaticDataCenter::GetIconImageData(int32_t id) {
  // A negative id gives null without a message, and before the language is asked.
  if (id < 0) return nullptr;
  // From here on the id is that of the language, also in the message below. The language's cell
  // may be 0, which then counts as no image and is not logged.
  id = InLanguage<multiLanguageIconTemplateVO>(id);
  const auto found = DerivedData().images.find(id);
  if (found != DerivedData().images.end()) return found->second;
  if (id != 0) LogError("GetIconImageData: image is not existed. imageId=", id);
  return nullptr;
}

Ptr<const TextureData> StaticDataCenter::GetTextureData(int32_t id) {
  return TextureDataDataCenter::GetTemplateVO(InLanguage<multiLanguageTextureTemplateVO>(id), true);
}

int32_t StaticDataCenter::GetMinePageCount(int32_t area) {
  // The page count is the highest tab in the area, not the number of different tabs: tabs 1, 1 and
  // 3 give 3. An area without mines gives 0.
  int32_t pages = 0;
  for (const mineTemplateVO& mine : mineTemplateVODataCenter::All()) {
    if (mine.areaid == area) pages = std::max(pages, mine.tab);
  }
  return pages;
}

Ptr<const VipTemplateVO> StaticDataCenter::GetNextVipWithIcon(int32_t level) {
  Ptr<const VipTemplateVO> vip;
  do {
    // Counts up from the level after the given one and passes over rows without an icon. From 3,
    // with no icon at 4 and one at 5, the result is the row of 5. The first id without a row ends
    // the search with null, so a gap in the ids hides what lies above it.
    vip = VipTemplateVODataCenter::GetTemplateVO(++level, false);
  } while (vip && vip->iconId == 0);
  return vip;
}

Ptr<const VipPrivilegeTemplateVO> StaticDataCenter::GetNextVipWithMoreBets(int32_t level) {
  // The ids begin at 1, the levels at 0.
  const auto own = VipPrivilegeTemplateVODataCenter::GetTemplateVO(level + 1, true);
  if (!own) return nullptr;
  // Takes the first fitting row in table order, which is the next level up as long as the table is
  // sorted by level. Null means that no higher level has a greater mammon.
  return FirstWhere<VipPrivilegeTemplateVO>(
      [&](auto& row) { return row.vipLv > level && row.mammon > own->mammon; });
}

std::vector<NewFunctionTemplateVO> StaticDataCenter::GetNewFunctionOpenData(int32_t level, int32_t count) {
  const auto rows = NewFunctionTemplateVODataCenter::All();
  // Works on copies, because rows from the table and from Lookups() are filtered and sorted
  // together.
  std::vector<NewFunctionTemplateVO> list(rows.begin(), rows.end());
  for (const NewFunctionTemplateVO& row : Lookups().OtherOpenings(level)) list.push_back(row);
  constexpr int32_t kListed = 1, kNeverShown = 128;
  // A function that opens at exactly the given level stays in the list. With level 10 and a count
  // of 2, listed rows that open at 12, 10, 9 and 11 come out as 10 and 11.
  std::erase_if(
      list, [=](auto& row) { return row.banList != kListed || row.openLv < level || row.ID == kNeverShown; });
  // Functions of the same level keep their order, those of the table before the others.
  std::ranges::stable_sort(list, {}, &NewFunctionTemplateVO::openLv);
  // A negative count is raised to 0 before the cast. As a size_t it would be huge, and the whole
  // list would stay.
  list.resize(std::min(list.size(), static_cast<size_t>(std::max(count, 0))));
  return list;
}

StaticDataCenter::LevelRewards StaticDataCenter::GetOneLevelRewardData(int32_t level) {
  const auto row = ClubLevelTemplateVODataCenter::GetTemplateVO(level, false);
  // A level without a row gives three empty lists.
  if (!row) return {};
  const auto list = [](const auto& entries) { return std::vector<Reward>(entries.begin(), entries.end()); };
  // The order of the three lists has to match the fields of LevelRewards. They are copies, which
  // the caller may keep or change.
  return {list(row->powerRewards()), list(row->winRewards()), list(row->passRewards())};
}

}  // namespace game
