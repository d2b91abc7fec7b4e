/*
 * Answers questions that scripts put to the game's stores, from heroes and artifacts to tavern
 * quests and red points. It is one table of modules, and an entry forwards its arguments to a C++
 * function and hands back the result, if there is one. No state is kept here and nothing is
 * checked or cached, so the rules for odd ids or empty stores are those of the function called.
 * Most entries only read; the exceptions are mainly the castle request and the quest actions,
 * which ask a store to do something and return nothing.
 */
#include "data/adverts/adverts.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/battle_hymn/lost_battle_hymn_data_center.h"
#include "data/battle_hymn/on_hook_rooms.h"
#include "data/club/club_battle_data_center.h"
#include "data/club/club_boss_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/mines/mineral_data_center.h"
#include "data/money_tree/money_tree_data_center.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/recruit/limit_god_hero.h"
#include "data/recruit/recruit_data_center.h"
#include "data/resonance/artifact_crystal.h"
#include "data/resonance/resonance_crystal.h"
#include "data/role/city_dots.h"
#include "data/skins/skin_data_center.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data/system/stamina.h"
#include "data/talents/equip_gifts_data_center.h"
#include "data/tavern/tavern_quest_data_center.h"
#include "data/thief_hunt/wipe_out_thief_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "scripting/binding.h"
#include "tables/rows/pvp.h"
#include "tables/rows/system.h"

// What scripts may ask of the stores, though no built-in screen does.
namespace game::scripting {
namespace {

// An entry is found by the texts of its module and function, so they must stay as scripts write
// them, odd spellings such as "ReveieveQuest" and "CouldSKipPVP" included. The texts need not
// match the C++ side: "HeroDataCenter" gathers functions of HeroSkins, HeroQueries, HeroOrder,
// HeroGrowth and HeroFates, its "GetMemberLevelIsReach" calls CountMembersAtLevel, and
// "RedPointManager" leads to free functions. The lambdas' parameter types set the conversion of a
// script's numbers: quest ids and stamina times are 64 bits wide, and narrowing them to int32_t
// would cut off large values.
const BoundModule kQuestions[] = {
    {"AdvertManager",
     {{"GetTreasureActivityStatus", [] { return AdvertManager::GetTreasureActivityStatus(); }}}},
    {"LostBattleHymnDataCenter",
     {{"GetRobotName", [](int32_t level) { return LostBattleHymnDataCenter::GetRobotName(level); }}}},
    {"VuvazavOnHookDataCenter",
     {{"GetRoomItemStar",
       [](Shared<OneRoomData> room, int32_t condition) {
         // The room is passed on as a shared object here, while SortRoomData below takes
         // references and so needs two actual rooms. SortRoomData's result goes back unchanged,
         // which lets a script use it as the comparison when it sorts its own list.
         return VuvazavOnHookDataCenter::GetRoomItemStar(room, condition);
       }},
      {"SortRoomData",
       [](OneRoomData& a, OneRoomData& b) { return VuvazavOnHookDataCenter::SortRoomData(a, b); }}}},
    {"ClubBattleDataCenter",
     {{"RequestEnterCastle", [](int32_t castle) { ClubBattleDataCenter::RequestEnterCastle(castle); }}}},
    {"ClubBossDataCenter",
     {{"HasCanGetFirstKillReward",
       [](int32_t level) { return ClubBossDataCenter::HasCanGetFirstKillReward(level); }}}},
    {"CrossAllianceDataCenter",
     {{"CurrentBuyTime", [] { return CrossAllianceDataCenter::CurrentBuyTime(); }}}},
    {"EquipmentDataCenter",
     {{"GetDataListByConfID", [](int32_t row) { return EquipmentDataCenter::GetDataListByConfID(row); }}}},
    {"EliteCopyManager",
     {{"IsHaveBattleCard", [] { return EliteCopyManager::IsHaveBattleCard(); }},
      {"GetKilldMonsterCount",
       [](EnumEliteCopyCardType kind) { return EliteCopyManager::GetKilldMonsterCount(kind); }},
      {"CheckIsAllFinished", [] { return EliteCopyManager::CheckIsAllFinished(); }}}},
    {"HeroDataCenter",
     {{"GetWearHeroSkin", [] { return HeroSkins::GetWearHeroSkin(); }},
      {"GetHerosByHeroId", [](int32_t hero) { return HeroQueries::GetHerosByHeroId(hero); }},
      {"GetHeroHeighestStarByHeroBaseID",
       [](int32_t hero) { return HeroQueries::GetHeroHeighestStarByHeroBaseID(hero); }},
      {"GetPvPHeroData", [] { return HeroQueries::GetPvPHeroData(); }},
      {"GetHeroTemplateWhileStarIs",
       [](int32_t hero, int32_t star) { return HeroQueries::GetHeroTemplateWhileStarIs(hero, star); }},
      {"GetHeroFragmentID_Reincarnation",
       [](int32_t hero) { return HeroQueries::GetHeroFragmentID_Reincarnation(hero); }},
      {"GetMemberLevelIsReach", [](int32_t level) { return HeroOrder::CountMembersAtLevel(level); }},
      {"IsHeroTrained", [](Shared<HeroData> hero) { return HeroGrowth::IsHeroTrained(hero); }},
      {"IsMaterialEnough",
       [](int32_t kind, int32_t id, int32_t count) { return HeroGrowth::IsMaterialEnough(kind, id, count); }},
      {"GetFateAttributeName", [](int32_t kind) { return HeroFates::GetFateAttributeName(kind); }}}},
    {"ArtifactDataCenter",
     {{"GetIsStrengthenCrit", [](int32_t kind) { return ArtifactDataCenter::GetIsStrengthenCrit(kind); }},
      {"GetCurFiveTypeByIndex",
       [](int32_t index) { return ArtifactDataCenter::GetCurFiveTypeByIndex(index); }}}},
    {"InfiniteTowerDataCenter", {{"CouldSKipPVP", [] { return InfiniteTowerDataCenter::CouldSKipPVP(); }}}},
    {"MineralDataCenter",
     {{"GetSpriteNameByTier", [](int32_t tier) { return MineralDataCenter::GetSpriteNameByTier(tier); }}}},
    {"MoneyTreeDataCenter",
     {{"GetImageidByTimes",
       [](int32_t times, bool chosen) { return MoneyTreeDataCenter::GetImageidByTimes(times, chosen); }}}},
    {"OrnamentDataCenter",
     {{"CountUnwornCopies", [](int32_t id) { return OrnamentDataCenter::CountUnwornCopies(id); }}}},
    {"PantheonDataCenter",
     {{"GetQualityStatueEffect",
       [](int32_t quality) { return PantheonDataCenter::GetQualityStatueEffect(quality); }}}},
    {"HoroscopeDataCenter", {{"GetTotalRate", [] { return HoroscopeDataCenter::GetTotalRate(); }}}},
    {"LimitGodHeroDataCenter",
     {{"GetCountDownTime", [] { return LimitGodHeroDataCenter::GetCountDownTime(); }}}},
    {"RecruitDataCenter",
     {{"IsShowRemainAgain", [](int32_t id) { return RecruitDataCenter::IsShowRemainAgain(id); }},
      {"GetTopRecruitEnableVIP",
       [](bool with_items) { return RecruitDataCenter::GetTopRecruitEnableVIP(with_items); }}}},
    {"ArtifactResonanceCrystalDataCenter",
     {{"GetArtifactServerData",
       [](int32_t place) { return ArtifactResonanceCrystalDataCenter::GetArtifactServerData(place); }}}},
    {"ResonanceCrystalDataCenter",
     {{"GetServerData", [](int32_t place) { return ResonanceCrystalDataCenter::GetServerData(place); }}}},
    {"SkinDataCenter", {{"GetCountByID", [](int32_t skin) { return SkinDataCenter::GetCountByID(skin); }}}},
    {"YuHunDataCenter",
     {{"GetSelectionFixationnums",
       [](int32_t count) { return YuHunDataCenter::GetSelectionFixationnums(count); }}}},
    {"StrengthRaiseDataCenter",
     {{"GetCurDayTimeJavaLong", [] { return StrengthRaiseDataCenter::GetCurDayTimeJavaLong(); }},
      {"GetCurStrengthResumeTmpl",
       [](int64_t time) { return StrengthRaiseDataCenter::GetCurStrengthResumeTmpl(time); }},
      {"GetNextStrengthResumeTmpl",
       [](int64_t time) { return StrengthRaiseDataCenter::GetNextStrengthResumeTmpl(time); }}}},
    {"EquipGiftsDataCenter",
     {{"EquipGiftsTotalLevelExceed30", [] { return EquipGiftsDataCenter::EquipGiftsTotalLevelExceed30(); }},
      {"EquipGiftsTotalLevelExceed70", [] { return EquipGiftsDataCenter::EquipGiftsTotalLevelExceed70(); }}}},
    {"TavernQuestDataCenter",
     {{"RequestFinishQuest", [](int64_t quest) { TavernQuestDataCenter::RequestFinishQuest(quest); }},
      {"AcceptQuest",
       [](int64_t quest, std::vector<int64_t> heroes) {
         // A script's list arrives as a vector, but AcceptQuest takes its heroes in a container of
         // its own type, so one is built from the range. Heroes 11 and 12 arrive as those same two
         // ids, and an empty list gives an empty container. The copy belongs to this call, so
         // later changes to the script's list do not affect it.
         TavernQuestDataCenter::AcceptQuest(quest, {heroes.begin(), heroes.end()});
       }},
      {"ReveieveQuest", [](int64_t quest) { TavernQuestDataCenter::ReveieveQuest(quest); }},
      {"CancelQuest", [](int64_t quest) { TavernQuestDataCenter::CancelQuest(quest); }},
      {"SpeedUpQuest", [](int64_t quest) { TavernQuestDataCenter::SpeedUpQuest(quest); }},
      {"RefreshQuest", [] { TavernQuestDataCenter::RefreshQuest(); }},
      {"SetLockQuest", [](int64_t quest, bool locks) { TavernQuestDataCenter::SetLockQuest(quest, locks); }},
      {"TimeOverQuest", [] { TavernQuestDataCenter::TimeOverQuest(); }},
      {"GetQuest", [](int64_t quest) { return TavernQuestDataCenter::GetQuest(quest); }},
      {"GetTavernQuestData",
       [](int32_t filter) { return TavernQuestDataCenter::GetTavernQuestData(filter); }},
      {"GetQuestLevelStar", [](int32_t level) { return TavernQuestDataCenter::GetQuestLevelStar(level); }},
      {"GetQuestLevelBg", [](int32_t level) { return TavernQuestDataCenter::GetQuestLevelBg(level); }},
      {"GetCampSp", [](int32_t camp) { return TavernQuestDataCenter::GetCampSp(camp); }},
      {"GetJobSp", [](int32_t job) { return TavernQuestDataCenter::GetJobSp(job); }},
      {"GetStarSp", [](int32_t star) { return TavernQuestDataCenter::GetStarSp(star); }}}},
    {"WipeOutThierDataCenter",
     {{"GetTeamListExceptTeamID",
       [](int32_t team) { return WipeOutThierDataCenter::GetTeamListExceptTeamID(team); }}}},
    {"DoubleClimbTowerDataCenter",
     {{"GetRobotHeroTemplate",
       [](int32_t robot) { return DoubleClimbTowerDataCenter::GetRobotHeroTemplate(robot); }}}},
    {"RedPointManager",
     {{"IsMainUIPanelRedPointActive_OperationActivity",
       [] { return IsMainUIPanelRedPointActive_OperationActivity(); }},
      {"IsMainUIPanelRedPointActive_Formation", [] { return IsMainUIPanelRedPointActive_Formation(); }},
      {"IsSceneUIPanelRedPointActive_OrnamentGrab",
       [] { return IsSceneUIPanelRedPointActive_OrnamentGrab(); }}}},
};

}  // namespace
}  // namespace game::scripting
