#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/math.h"

// Numbers and texts by which the game's content names its images, effects and skills. Most wait for a screen
// or a script that uses them.
namespace game::CommonDefine {

using voidfunc = std::function<void()>;

inline constexpr float Equip_Refine_LevelUp_Param = 0.2f;  // for each level of refined equipment
inline constexpr float PRECISION = 0.000001f;              // floats that differ by less count as equal
inline constexpr int32_t CALCULATE_DENOMINATOR = 10000;    // shares in tables are ten-thousandths
inline constexpr int32_t FEEDBACK_SUCCESS = 1000;          // "feedback" of an answer that grants the request
inline constexpr int32_t RetrieveModelId = 50012;          // a model
inline constexpr int32_t RefreshTimeOneDay = 18'000'000;   // 5:00 in milliseconds, when the game's day begins
inline constexpr int64_t CSHARP_1970_TIME = 621'355'968'000'000'000;  // in steps of 100 ns since the year 1
inline constexpr int64_t defaultLong = -10'000'000'000;               // stands for "no value"
// How the player steers a hero on a map.
inline constexpr int32_t PLAYERCTRL_MASTER_TOUCH = 1, PLAYERCTRL_MASTER_JOYSTICK = 2;

// Image ids. The last five are speakers of dialogues: a narrator and figures of a tale.
inline constexpr int32_t GOLD_REWARD_ICONID = 9000502, DIAMOND_REWARD_ICONID = 9000501,
                         EXP_REWARD_ICONID = 9000501, PHYSICAL_ICONID = 9000506,
                         ID_WARHIGHESTSCORE_ICON = 9009169, IMAGE_ID_SECRET = 9020000,
                         IMAGE_ID_NOBEAST = 8200100, IMAGE_ID_JIESHAO = 9000046, IMAGE_ID_YUTUJING = 9000046,
                         IMAGE_ID_TAIBAI = 9000046, IMAGE_ID_SUNWUKONG = 9000046, IMAGE_ID_QIXIANNV = 9000046;
// The images of the first places in rankings, by rank.
inline constexpr int32_t RankingNum[] = {0, 9003003, 9003004, 9003005};
inline constexpr int32_t RankingNumIcon[] = {0, 9003009, 9003010, 9003011};
inline constexpr int32_t AllStarRankingNum[] = {0, 9003003, 9003004, 9003005, 9003005};
inline constexpr int32_t AllStarRankingNumIcon[] = {0, 9010101, 9010102, 9010103, 9010103, 9010104};
// The frame around a thing, by its quality from 1 to 5; otherwise 0.
constexpr int32_t GetSolidQualityFrameByID(int32_t index) {
  return index >= 1 && index <= 5 ? 9001110 + index : 0;
}
constexpr int32_t GetHollowQualityPicByID(int32_t index) {
  return index >= 1 && index <= 5 ? 9001100 + index : 0;
}

// Text keys.
inline constexpr std::string_view GOLD_NAME = "coinName1", DIAMOND_NAME = "coinName2", EXP_NAME = "coinName4",
                                  GOLD_DES = "coinType1", DIAMOND_DES = "coinType2", EXP_DES = "coinType4";

// Markers, and the colours of amounts that the player lacks or has.
inline constexpr std::string_view SkeletonFlag = "#", insufficientColorString = "[ff1800]",
                                  sufficientColorString = "[5eff19]";
inline constexpr Color insufficientColor = {1, 0.12f, 0, 1}, sufficientColor = {0.37f, 1, 0.1f, 1};

// Effect ids. Some names are partly Chinese: fuhuo is a revival, baoqi a hero's burst of power, zhongdian the
// end point that is defended, siwang its fall.
inline constexpr int32_t EFFECT_HIT = 1, EFFECT_HEAL = 2, EFFECT_HERO_BIRTH = 4, EFFECT_HERO_DEATH = 5,
                         EFFECT_FUHUO = 6, EFFECT_PATH_LEFT = 6, EFFECT_PATH_RIGHT = 7,
                         EFFECT_TOWER_NO_HERO = 8, EFFECT_TOWER_NO_HERO_SELECT = 9,
                         EFFECT_MELEE_HERO_SELECT = 10, EFFECT_TOWER_FLAG = 11, EFFECT_WARNING = 12,
                         EFFECT_BATTLE_START = 14, EFFECT_BOSS_APPEAR = 15, EFFECT_GRAVEFIRE = 16,
                         EFFECT_PVE_BAOQI = 17, EFFECT_PVP_BAOQI = 18, EFFECT_BOSS_SMOKE = 19,
                         EFFECT_PVP_DISAPEAR = 20, EFFECT_PVP_APEAR = 21, EFFECT_PVP_SECONDTEAM_APEAR = 22,
                         EFFECT_PVP_BOMB = 23, EFFECT_PORTAL_ALWAYS = 24, EFFECT_PORTAL_AWHILE = 25,
                         EFFECT_PORTAL_FLASH = 26, EFFECT_ZHONGDIAN_HURT = 27, EFFECT_ZHONGDIAN_SIWANG = 28,
                         EFFECT_ZHONGDIAN_LIGHTNING = 29, EFFECT_HERO_LEVELUP = 34, EFFECT_HERO_SECSTONE = 37,
                         EFFECT_AIRCRAFT_DEATH = 40, EFFECT_PVP_BOMB_AIRCRAFT = 41,
                         EFFECT_HERO_JUMP_OVER = 1201202;

// Skills and buffs of the fights between players.
inline constexpr int32_t PVP_AIRCRAFT_BORN = 39, PVP_ACTIVITYSKILL = 10012, PVP_PASSIVESKILL = 10013,
                         PVP_BEHIT = 10014, PVP_BORN = 10015, PVP_CHANGEPOS_01 = 10016,
                         PVP_CHANGEPOS_02 = 10017, BUFF_PVP_BOMBBUFFID = 52311342;

// The numbers by which the analytics of the publisher Talvik know the activities.
inline constexpr int32_t TalvikActivityLogSpot_Gift_FirstRecharge = 53, TalvikActivityLogSpot_Gift_Level = 54,
                         TalvikActivityLogSpot_Gift_Wave = 55, TalvikActivityLogSpot_Gift_Growth = 56,
                         TalvikActivityLogSpot_Gift_PriceOff = 57,
                         TalvikActivityLogSpot_SpecialRights_MonthCard = 58,
                         TalvikActivityLogSpot_SpecialRights_WeekCard = 59,
                         TalvikActivityLogSpot_SpecialRights_GrowthFund = 60,
                         TalvikActivityLogSpot_WonderfulActivity_Login = 61,
                         TalvikActivityLogSpot_WonderfulActivity_Level = 62,
                         TalvikActivityLogSpot_WonderfulActivity_Gift = 63,
                         TalvikActivityLogSpot_WonderfulActivity_Recall = 64,
                         TalvikActivityLogSpot_WonderfulActivity_FixedRecall = 65,
                         TalvikActivityLogSpot_WonderfulActivity_LimitedGod = 66,
                         TalvikActivityLogSpot_WonderfulActivity_WeekGift = 67,
                         TalvikActivityLogSpot_WonderfulActivity_MonthGift = 68,
                         TalvikActivityLogSpot_Gift_Growth2 = 156,
                         TalvikActivityLogSpot_MineralDoubleAward = 157;

// 0 for a type of activity that has none.
constexpr int32_t GetTalvikLogSpot(int32_t atype) {
  constexpr std::pair<int32_t, int32_t> logSpotDic[] = {
      {-1, TalvikActivityLogSpot_Gift_FirstRecharge},
      {156, TalvikActivityLogSpot_Gift_Level},
      {155, TalvikActivityLogSpot_Gift_Wave},
      {153, TalvikActivityLogSpot_Gift_Growth},
      {442, TalvikActivityLogSpot_Gift_PriceOff},
      {24, TalvikActivityLogSpot_WonderfulActivity_Login},
      {5, TalvikActivityLogSpot_WonderfulActivity_Level},
      {440, TalvikActivityLogSpot_WonderfulActivity_Gift},
      {18, TalvikActivityLogSpot_WonderfulActivity_Recall},
      {439, TalvikActivityLogSpot_WonderfulActivity_FixedRecall},
      {444, TalvikActivityLogSpot_WonderfulActivity_LimitedGod},
      {151, TalvikActivityLogSpot_WonderfulActivity_WeekGift},
      {152, TalvikActivityLogSpot_WonderfulActivity_MonthGift},
      {154, TalvikActivityLogSpot_Gift_Growth2},
      {450, TalvikActivityLogSpot_MineralDoubleAward}};
  for (const auto& [type, spot] : logSpotDic) {
    if (type == atype) return spot;
  }
  return 0;
}

}  // namespace game::CommonDefine

namespace game::MUtils {
// The effect on the models of these bosses.
inline constexpr std::string_view clubBbssEffectName = "tongyong_boss_mohua.prefab",
                                  worldbossEffectName = clubBbssEffectName;
}  // namespace game::MUtils
