#include "data/items/owned.h"

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/beasts/god_beast_data_center.h"
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/festival_board/zillionaire_data_center.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_queries.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/role/role_data_center.h"
#include "data/skins/skin_data_center.h"
#include "data/system/stamina.h"
#include "data/tasks/daily_tasks.h"
#include "data/treasure_search/search_treasure.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "enums/items.h"

namespace game {
namespace {

template <auto kField>
int64_t InPurse(int32_t) {
  return RoleDataCenter::Resources().*kField;
}
template <auto kField>
int64_t InRole(int32_t) {
  return RoleDataCenter::Info().*kField;
}
int64_t InBag(int32_t id) { return id == 0 ? 0 : BagDataCenter::GetItemNumLongByID(id); }
template <int32_t kItemId>
int64_t FixedItem(int32_t) {
  return InBag(kItemId);
}
int64_t EquipmentOrFragments(int32_t id) {
  const int32_t pieces = BagDataCenter::GetEquipNumById(id);
  return pieces > 0 ? pieces : BagDataCenter::GetFragmentDataCountByID(id);
}
int64_t OrnamentsOrChips(int32_t id) {
  const int32_t ornaments = OrnamentDataCenter::GetOrnamentCount(id);
  return ornaments > 0 ? ornaments : OrnamentDataCenter::GetOrnamentChipCount(id);
}
int64_t ArtifactCopies(int32_t id) { return ArtifactDataCenter::GetArtifactCountByID(id); }
int64_t ArtifactFragments(int32_t id) { return ArtifactDataCenter::GetArtifactDebrisCountByID(id); }
int64_t StaminaLeft(int32_t) { return StrengthRaiseDataCenter::Stamina(); }
int64_t EnergyLeft(int32_t) { return StrengthRaiseDataCenter::Energy(); }
int64_t TreasureShopScore(int32_t) {
  return SearchTreasureActivityDataCenter::Data().exchangeShopItemDatas.cashNum;
}
int64_t NormalDice(int32_t) { return ZillionaireDataCenter::State().NormalDiceNum; }
int64_t TaskPoints(int32_t) { return DailyTaskDatacenter::State().integral; }
int64_t HeroFragments(int32_t id) { return HeroFragments::GetHeroDebrisCountByID(id); }
int64_t SkinFragments(int32_t id) {
  const auto& all = SkinDataCenter::GetAllSkinFragment();
  const auto owned = std::ranges::find(all, id, [](const auto& one) { return one->skinFragmentId; });
  return owned == all.end() ? 0 : (*owned)->count;
}
int64_t SkinCopies(int32_t id) { return SkinDataCenter::GetCountByID(id); }
int64_t BeastSouls(int32_t id) { return GodBeastDataCenter::GetSoulCount(id); }
int64_t StatueParts(int32_t id) { return PantheonDataCenter::GetPartCount(id); }
int64_t HeroCopies(int32_t id) { return HeroQueries::GetHeroCountByHeroId(id); }
int64_t HasHeroLine(int32_t id) { return HeroQueries::IsHeroOwned_Reincarnation(id); }
int64_t TowerStamina(int32_t) {
  const auto status = DoubleClimbTowerDataCenter::GetInitMsg();
  return status ? status->physical : 0;
}
int64_t ClubContribution(int32_t) {
  const auto& in_club = ClubDataCenter::State().myInfo;
  const auto& member = in_club ? in_club : RoleDataCenter::Info().myInfo;
  return member ? member->curContribute : 0;
}
int64_t ClubExperience(int32_t) {
  const auto& club = ClubDataCenter::State().clubInfo;
  return club ? club->clubExp : 0;
}
int64_t AllianceStrength(int32_t) { return CrossAllianceDataCenter::CurrentPhysical(); }
int64_t PlaneCoins(int32_t) { return PlaneWarDataCenter::State().shopCoinNum; }
int64_t PlaneStarMaterial(int32_t) {
  const auto& ship = PlaneWarDataCenter::State().equipmentNetData;
  return ship ? ship->planeStarNum : 0;
}

constexpr int kByScript = 0;  // every view asks its script entry, whose built-in answer is OwnedCount
constexpr int kAsMoney = 1, kAsCost = 2, kAsGoods = 4, kAsCell = 8, kAsAny = 15;
constexpr int32_t kHeroExpItem = 1001, kHeroAdvanceItem = 1002, kDiceItem = 1014;

// Where views count a kind differently it has several lines, and OwnedCount takes the first.
struct Holding {
  EItemType kind;
  int views;
  int64_t (*count)(int32_t id);
};
constexpr Holding kHoldings[] = {
    {EItemType::Silver, kAsAny, InPurse<&RoleResBean::gold>},
    {EItemType::Diamond, kAsAny, InPurse<&RoleResBean::diamond>},
    {EItemType::NormalItem, kAsAny, InBag},
    {EItemType::HeroExp, kAsCell, FixedItem<kHeroExpItem>},
    {EItemType::Strength, kByScript, StaminaLeft},
    {EItemType::Energy, kByScript, EnergyLeft},
    {EItemType::Honor, kAsAny, InPurse<&RoleResBean::exploit>},
    {EItemType::EquipmentAndDebris, kAsGoods | kAsCell, EquipmentOrFragments},
    {EItemType::HeroDebris, kAsGoods | kAsCell, HeroFragments},
    {EItemType::Hero, kAsGoods, HeroCopies},
    {EItemType::Hero, kAsCell, HasHeroLine},
    {EItemType::ornaments, kAsGoods | kAsCell, OrnamentsOrChips},
    {EItemType::Artifact, kAsCell, ArtifactCopies},
    {EItemType::ArtifactDebris, kAsCell, ArtifactFragments},
    {EItemType::SkinFragment, kByScript, SkinFragments},
    {EItemType::Skin, kByScript, SkinCopies},
    {EItemType::flag, kAsGoods | kAsCell, BeastSouls},
    {EItemType::StatuePart, kAsMoney | kAsCell, StatueParts},
    {EItemType::GoodieBag, kAsGoods | kAsCell, InBag},
    {EItemType::ExpItem, kAsGoods | kAsCell, InBag},
    {EItemType::ExpItem, kAsMoney, FixedItem<kHeroExpItem>},
    {EItemType::herosoul, kAsAny, InPurse<&RoleResBean::herosoul>},
    {EItemType::vipnumber, kAsAny, InRole<&RoleInfoBean::vipIntegral>},
    {EItemType::Essence, kAsAny, InPurse<&RoleResBean::essence>},
    {EItemType::ClubContribute, kAsAny, ClubContribution},
    {EItemType::OwnFeats, kAsAny, ClubContribution},
    {EItemType::ClubExp, kAsAny, ClubExperience},
    {EItemType::CrossAllianceStrength, kAsCost | kAsCell, AllianceStrength},
    {EItemType::PlaneWarUpstarMat, kAsCost | kAsCell, PlaneStarMaterial},
    {EItemType::PlaneWarCoin, kAsCost | kAsCell, PlaneCoins},
    {EItemType::ShakeDice, kAsAny, InPurse<&RoleResBean::goldPetScore>},
    {EItemType::CompetitionJiFen, kAsAny, InPurse<&RoleResBean::contestScore>},
    {EItemType::MiddleHonor, kAsMoney | kAsCost | kAsGoods, InPurse<&RoleResBean::honour_M>},
    {EItemType::AdvanceHonor, kAsMoney | kAsCost | kAsGoods, InPurse<&RoleResBean::honour_H>},
    {EItemType::HeroGiftBag, kAsCell, InBag},
    {EItemType::RouletteScore, kAsAny, InPurse<&RoleResBean::turntableEssence>},
    {EItemType::InstanceMaterial, kAsCell, InBag},
    {EItemType::Mineral, kAsAny, InPurse<&RoleResBean::mineral>},
    {EItemType::WuExploit, kAsAny, InPurse<&RoleResBean::wuExploit>},
    {EItemType::LadderMatchMedal, kAsAny, InPurse<&RoleResBean::medalTotal>},
    {EItemType::LadderMatchScore, kAsAny, InPurse<&RoleResBean::ladderscore>},
    {EItemType::MysteryLandStrength, kAsCell, InPurse<&RoleResBean::treasure>},
    {EItemType::DoubleTowerVit, kAsCell, TowerStamina},
    {EItemType::HeroDebrisNotSingle, kAsGoods | kAsCell, HeroFragments},
    {EItemType::HeroAdvanceItem, kAsMoney, FixedItem<kHeroAdvanceItem>},
    {EItemType::FriendShip, kAsMoney | kAsCell, InPurse<&RoleResBean::friendship>},
    {EItemType::TimeItem, kAsCell, InBag},
    {EItemType::LimitHeadFrame, kAsCell, InBag},
    {EItemType::AllStarIntegral, kAsCost | kAsCell, InPurse<&RoleResBean::allstarScore>},
    {EItemType::Dice, kAsMoney, FixedItem<kDiceItem>},
    {EItemType::LimitHeadIcon, kAsCell, InBag},
    {EItemType::YuhunGift, kAsCell, InBag},
    {EItemType::Integral, kAsCell, TaskPoints},
    {EItemType::BattlePassPoint, kAsCell, InRole<&RoleInfoBean::battlepassPoint>},
    {EItemType::CrossServAllStar, kAsCost | kAsCell, InPurse<&RoleResBean::crossAllstarScore>},
    {EItemType::ChangeColor, kAsCell, InBag},
    {EItemType::NewBattlePassPoint, kAsCell, InRole<&RoleInfoBean::battlepass2Point>},
    {EItemType::LAMP_SCORE, kAsCost | kAsCell, InPurse<&RoleResBean::lampScore>},
    {EItemType::LAMP_COLLECT, kAsCell, InBag},
    {EItemType::ZillionaireDice, kAsCell, NormalDice},
    {EItemType::SearchTreasureScore, kAsGoods, TreasureShopScore},
    {EItemType::SearchTreasureScore, kAsCell, InPurse<&RoleResBean::treasure>},
    {EItemType::EquipGiftsSpeedItem, kAsMoney | kAsCell, InBag},
    {EItemType::NewCopyBattlePassPoint, kAsCell, InRole<&RoleInfoBean::battlepass3Point>},
    {EItemType::CrossArenaCoin, kAsCost | kAsCell, InPurse<&RoleResBean::crossArenaCoin>},
    {EItemType::PantheonCurrency, kAsCost | kAsCell, InPurse<&RoleResBean::pantheonBadge>},
    {EItemType::MaterialHero, kAsCell, HeroMaterialControl::GetItemCount},
};

}  // namespace

int64_t OwnedCount(EItemType kind, int32_t id) {
  for (const Holding& holding : kHoldings) {
    if (holding.kind == kind) return holding.count(id);
  }
  return 0;
}

std::optional<int64_t> OwnedAs(OwnedView view, EItemType kind, int32_t id) {
  for (const Holding& holding : kHoldings) {
    if (holding.kind == kind && (holding.views & static_cast<int>(view))) return holding.count(id);
  }
  return std::nullopt;
}

}  // namespace game
