/*
 * Brings items, heroes and equipment pieces into the common list shape and works out what a piece
 * gives a hero. For a piece, SetData stores the record, finds its row and caches the values at its
 * current level, which PropertiesFor and WorthFor then read. A record whose level or id has
 * changed must therefore pass through SetData again, or the cached values stay those of the old
 * one.
 */
#include "data/equipment/props.h"

#include "core/split.h"
#include "data/bag/bag_entries.h"
#include "data/equipment/levels.h"
#include "data/heroes/hero_queries.h"
#include "engine/base/math.h"
#include "engine/text.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rows/images.h"
#include "tables/rows/items.h"
#include "tables/rules/shares.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// In single precision and cut off, as the server counts.
int64_t TenThousandths(int64_t value, int32_t share) {
  // A float holds whole numbers exactly only up to 2^24, so large values can differ a little from
  // what integers or doubles would give. Changing the type or the order of the steps changes
  // results.
  return TruncTo<int64_t>(static_cast<float>(value) * static_cast<float>(share) / kWholeShare);
}

std::string SpriteOfImage(int32_t id) {
  const auto image = StaticDataCenter::GetIconImageData(id);
  return image ? std::string(image->imageName) : "";
}

}  // namespace

PropItemInfo::PropItemInfo(const ItemDataInfo& stack) {
  ID = stack.itemBagInfo->key;
  Count = stack.itemBagInfo->count;
  Conf.confID = stack.itemBagInfo->itemId;
  // Without a row Conf keeps the item's id and nothing else.
  if (const auto row = stack.itemTemplateVO)
    Conf = {row->itmeID, row->piture, row->trait, row->type, row->sort, row->nameID, row->displayID};
}

PropHeroInfo::PropHeroInfo(Shared<HeroData> hero) : hero_(std::move(hero)) {
  ID = hero_->Key();
  Conf.confID = hero_->heroServerData->heroId;
  if (const auto row = hero_->heroTmpl)
    Conf = {row->heroID, row->piture, row->heroQuality, 0, 0, row->nameType, row->typeID};
}

EquipmentInfo::EquipmentInfo(const Shared<EquipInfoNData>& record) {
  // Set here and not in SetData, so a new record leaves the ID alone and OfReward can put the
  // row's id in its place.
  ID = record->equipKey;
  SetData(record);
}

Shared<EquipmentInfo> EquipmentInfo::OfReward(const RewardData& reward) {
  const auto record = MakeShared<EquipInfoNData>();
  record->equipId = reward.rewardId;
  const auto parts = Split(reward.param, '|', EmptyPieces::Kept);
  // Both parts must be numbers: "3|10" gives camp 3 and level 10, while "3" or "3|x" takes the
  // camp from the kind of reward and level 0.
  const auto camp = parts.size() == 2 ? ParseNumber<int32_t>(parts[0]) : std::nullopt;
  const auto level = camp ? ParseNumber<int32_t>(parts[1]) : std::nullopt;
  record->equipCamp = level ? *camp : EquipTypeToCountry(reward.rewardKind);
  record->strengLv = level.value_or(0);
  const auto piece = MakeShared<EquipmentInfo>(record);
  piece->ID = reward.rewardId;
  return piece;
}

QualityInfo EquipmentInfo::GetQualityInfo() const {
  const auto row = EquipmentQualityTemplateVODataCenter::GetTemplateVO(Conf.quality, true);
  return row ? QualityInfo{SpriteOfImage(row->qualityIcon), SpriteOfImage(row->qualityIcon2), row->isPlus > 0}
             : QualityInfo{};
}

void EquipmentInfo::SetData(Shared<EquipInfoNData> record) {
  data_ = std::move(record);
  row_ = EquipmentTemplateVODataCenter::GetTemplateVO(data_->equipId, true);
  Conf = row_ ? PropConf{row_->equipID, row_->icon, row_->grade, row_->career, row_->equipOrder, row_->nameID}
              : PropConf{data_->equipId};
  // Comes after the row is found, because GetProperties reads row_ and gives zeros without it.
  properties_ = GetProperties(GetLevel());
}

// 0 is no enumerator, so a piece without a row matches no slot.
EquipmentPartType EquipmentInfo::GetPartType() const { return EquipmentPartType{row_ ? row_->equipType : 0}; }

Shared<HeroData> EquipmentInfo::GetOwnerHero() const {
  return IsWorn() ? HeroQueries::GetHeroDataByHeroKey(data_->heroKey) : nullptr;
}

bool EquipmentInfo::IsSameCampWithHero() const {
  const auto hero = GetOwnerHero();
  return hero && hero->heroTmpl && hero->heroTmpl->campType == data_->equipCamp;
}

BattleProperties EquipmentInfo::PropertiesFor(int32_t camp) const {
  if (!row_ || camp != data_->equipCamp) return properties_;
  // The camp's bonus is a share of the strengthened value, and each of the four is cut off by
  // itself.
  const auto raised = [&](int64_t value) { return value + TenThousandths(value, row_->countryAdd); };
  const auto& [attack, defense, health, duel_attack] = properties_;
  return {raised(attack), raised(defense), raised(health), raised(duel_attack)};
}

BattleProperties EquipmentInfo::GetProperties(int32_t level) const {
  if (!row_) return {};
  // Level 3 takes the first three entries. A level beyond the table takes them all, a negative one
  // none.
  const auto steps = row_->starAdd.first(std::clamp<ptrdiff_t>(level, 0, std::ssize(row_->starAdd)));
  const auto grown = [&](int64_t base) {
    int64_t value = base;
    // Each step is a share of the base, not of the value grown so far, and is cut off before it is
    // added: two steps of a tenth on 105 add 10 and 10, which makes 125 and not 126.
    for (const int32_t step : steps) value += TenThousandths(base, step);
    return value;
  };
  return {grown(row_->attack), grown(row_->armor), grown(row_->hp), grown(row_->KXattack)};
}

double EquipmentInfo::WorthFor(int32_t camp) const {
  if (!row_) return 0;
  // Each value counts as much as the piece is made for it: by its own unstrengthened value.
  const auto weighted = [](int64_t value, int32_t weight) { return static_cast<double>(value) * weight; };
  // Attack 120 grown from 100 and health 12 grown from 10 are worth 120 * 100 + 12 * 10 = 12120.
  // The duel attack does not count.
  const double worth = weighted(properties_.Attack, row_->attack) +
                       weighted(properties_.Defense, row_->armor) + weighted(properties_.Hp, row_->hp);
  const bool own_camp = camp == data_->equipCamp;
  return own_camp ? worth * (1 + row_->countryAdd / static_cast<double>(kWholeShare)) : worth;
}

int32_t EquipmentInfo::GetMaxLevel() const {
  // The lower of the row's limit and the quality's last level. Without a row it is 0, so that
  // IsMaxLevel holds from level 0 on.
  return row_ ? std::min(row_->maxStar, EquipmentLevels(Conf.quality).GetMaxLv()) : 0;
}
bool EquipmentInfo::IsCanStrenthen() const {
  return row_ && row_->maxStar >= 1 && !EquipmentLevels(Conf.quality).Levels().empty();
}
bool EquipmentInfo::IsCanRecast() const {
  return Conf.quality >= StaticDataCenter::GetConstVO()->recastQuality && data_->equipCamp > 0;
}
bool EquipmentInfo::IsLegendQuality() const {
  return Conf.quality >= StaticDataCenter::GetConstVO()->legendQuality;
}

int32_t EquipTypeToCountry(int32_t rewardKind) {
  // One above EquipmentType1 is camp 1. EquipmentType1 itself and kinds past EquipmentType6 give
  // 0.
  const int32_t camp = rewardKind - static_cast<int32_t>(EItemType::EquipmentType1);
  return camp > 0 && EItemType{rewardKind} <= EItemType::EquipmentType6 ? camp : 0;
}

std::vector<PropertyValue> GetPropertyDetailList(const BattleProperties& values, bool isIgnoreZeroValue) {
  using enum EmHeroAttributes;
  const std::tuple<int64_t, std::string_view, std::string_view, EmHeroAttributes> lines[] = {
      {values.Attack, "secStoneInterface21", "Icon_Shuxing_Gongji", Attack},
      {values.Defense, "secStoneInterface22", "Icon_Shuxing_Wufang", PhyDefense},
      {values.Hp, "secStoneInterface23", "Icon_Shuxing_Shengming", HP},
      {values.KXAttack, "heroTryOut7", "Icon_Shuxing_TFgongjili", KXAttack}};
  std::vector<PropertyValue> list;
  for (const auto& [value, key, sprite, attribute] : lines) {
    // With zeros kept, two lists have the same attributes in the same order and can be compared by
    // index.
    if (value != 0 || !isIgnoreZeroValue)
      list.push_back({Localization::Get(key), static_cast<double>(value), sprite, attribute});
  }
  return list;
}

}  // namespace game
