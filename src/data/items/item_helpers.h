#pragma once

#include <set>
#include <string>

#include "data/items/item_entry.h"
#include "protocol/common.h"

namespace game {
enum class EItemType : int32_t;
}  // namespace game

// Builds the records that grids and award rows show, and answers small questions of the tables.
namespace game::MUtils {

Shared<List<Shared<RewardData>>> MakeGiftTemplateVoToRewardDataList(
    int32_t giftTempId);  // null without a row

using ItemInfos = List<Shared<ItemInfo>>;
ItemInfos MakeItemInfo(const List<Shared<OtherHeroBean>>& otherHero);
ItemInfos MakeItemInfo(const List<Shared<ArenaHeroInfo>>& otherHero);
ItemInfos MakeUpToEightItem(const List<Shared<OtherHeroBean>>& otherHero);  // filled up with empty slots
Shared<ItemInfo> MakeItemInfo(int64_t key, int32_t itemId, int32_t count, int32_t itemLv, bool isCheck,
                              ItemInfo::HeroType heroType, EItemType itemType);
// These two take the template, level and state of the player's hero, if there is one.
Shared<ItemInfo> MakeItemInfo(int64_t itemKey, EItemType type, int32_t itemId);
Shared<ItemInfo> MakeItemInfoByID(int32_t itemid, EItemType type);

// Image ids of a hero: its skin's, its own, or `otherwise` without a row.
int32_t GetIcon(int32_t heroId, int32_t skinId, int32_t otherwise = 0);
int32_t GetCardIcon(int32_t heroId, int32_t skinId, int32_t otherwise = 0);
int32_t GetDrawing(int32_t heroId, int32_t skinId);  // the full figure; 0 without a row

bool InTimeLimitAssemble(int32_t functionid);  // listed on the panel of timed events, not by a button
std::set<std::string> GetResourceLevel(int32_t roleLv);  // the content that a role of this level needs

}  // namespace game::MUtils
