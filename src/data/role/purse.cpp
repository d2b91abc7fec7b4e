/*
 * Registers readers for the amounts kept in the role's records, so that they can be looked up by
 * item type. A row joins a type, the uses it answers for, and a reader built from a pointer to a
 * member. The readers fetch the record anew on each call, because an update replaces the whole
 * bean and a kept reference would go stale.
 */
#include "data/items/holding.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"

// The money and points that the role's own records count.
namespace game {
namespace {

// The field is a template argument, so each instance is a plain function. The unnamed parameter
// only completes the signature and is ignored.
template <auto kField>
int64_t InPurse(int32_t) {
  return RoleDataCenter::Resources().*kField;
}
template <auto kField>
int64_t InRole(int32_t) {
  return RoleDataCenter::Info().*kField;
}

// Item types and fields often differ in name: Silver reads gold, and Honor reads exploit. The
// flags limit where a row applies: MiddleHonor has no kAsCell, while MysteryLandStrength has
// nothing else. Defining this constant is what registers the rows.
const Registered<Holding> kPurse{
    {EItemType::Silver, kAsAny, InPurse<&RoleResBean::gold>},
    {EItemType::Diamond, kAsAny, InPurse<&RoleResBean::diamond>},
    {EItemType::Honor, kAsAny, InPurse<&RoleResBean::exploit>},
    {EItemType::herosoul, kAsAny, InPurse<&RoleResBean::herosoul>},
    {EItemType::vipnumber, kAsAny, InRole<&RoleInfoBean::vipIntegral>},
    {EItemType::Essence, kAsAny, InPurse<&RoleResBean::essence>},
    {EItemType::ShakeDice, kAsAny, InPurse<&RoleResBean::goldPetScore>},
    {EItemType::CompetitionJiFen, kAsAny, InPurse<&RoleResBean::contestScore>},
    {EItemType::MiddleHonor, kAsMoney | kAsCost | kAsGoods, InPurse<&RoleResBean::honour_M>},
    {EItemType::AdvanceHonor, kAsMoney | kAsCost | kAsGoods, InPurse<&RoleResBean::honour_H>},
    {EItemType::RouletteScore, kAsAny, InPurse<&RoleResBean::turntableEssence>},
    {EItemType::Mineral, kAsAny, InPurse<&RoleResBean::mineral>},
    {EItemType::WuExploit, kAsAny, InPurse<&RoleResBean::wuExploit>},
    {EItemType::LadderMatchMedal, kAsAny, InPurse<&RoleResBean::medalTotal>},
    {EItemType::LadderMatchScore, kAsAny, InPurse<&RoleResBean::ladderscore>},
    {EItemType::MysteryLandStrength, kAsCell, InPurse<&RoleResBean::treasure>},
    {EItemType::FriendShip, kAsMoney | kAsCell, InPurse<&RoleResBean::friendship>},
    {EItemType::AllStarIntegral, kAsCost | kAsCell, InPurse<&RoleResBean::allstarScore>},
    {EItemType::CrossServAllStar, kAsCost | kAsCell, InPurse<&RoleResBean::crossAllstarScore>},
    {EItemType::LAMP_SCORE, kAsCost | kAsCell, InPurse<&RoleResBean::lampScore>},
    {EItemType::CrossArenaCoin, kAsCost | kAsCell, InPurse<&RoleResBean::crossArenaCoin>},
    {EItemType::PantheonCurrency, kAsCost | kAsCell, InPurse<&RoleResBean::pantheonBadge>},
    {EItemType::BattlePassPoint, kAsCell, InRole<&RoleInfoBean::battlepassPoint>},
    {EItemType::NewBattlePassPoint, kAsCell, InRole<&RoleInfoBean::battlepass2Point>},
    {EItemType::NewCopyBattlePassPoint, kAsCell, InRole<&RoleInfoBean::battlepass3Point>},
};

}  // namespace
}  // namespace game
