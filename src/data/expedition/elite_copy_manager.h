#pragma once

#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

#include "protocol/elisitcopy.h"

namespace game {

enum class EnumEliteCopyCardType : int32_t;
enum class EnumEliteCopySpecialEvent : int32_t;
struct ChallengeBattleTemplateVO;
struct ChallengeEventTemplateVO;

// What lasts for one login.
struct EliteCopyState {
  Shared<GC_Elisitcopy_Info_Msg> EliteCopyInfoData;  // the layer; opening a card patches it
  std::map<EnumEliteCopySpecialEvent, Ptr<const ChallengeEventTemplateVO>> EliteCopySpecialEventList;
  std::vector<int64_t> EliteCopyFormation;

  // Of the fight being started.
  int32_t pointBoxId = 0;
  EnumEliteCopyCardType EliteBattleType{};
  Ptr<const ChallengeBattleTemplateVO> challengBattleTemplate;
};

// The expedition: layers of cards that hide monsters, boxes and events. Its panel hands in the present layer.
// Without a layer, queries give null, 0 or false.
class EliteCopyManager {
 public:
  using CardType = EnumEliteCopyCardType;

  // Tags of the tips that are shown once.
  static constexpr std::string_view FirstOpenTipShow = "EliteCopy_FirstOpenTipShow";
  static constexpr std::string_view FirstTipCardType_Box = "EliteCopy_FirstTipCardType_Box";
  static constexpr std::string_view FirstCardType_SpecialEvent = "EliteCopy_FirstCardType_SpecialEvent";
  static constexpr std::string_view FirstCardType_EliteMonster = "EliteCopy_FirstCardType_EliteMonster";
  static constexpr std::string_view FirstCardType_Boss = "EliteCopy_FirstCardType_Boss";
  static constexpr std::string_view FirstCardType_JokerBox = "EliteCopy_FirstCardType_JokerBox";
  static constexpr std::string_view FirstCardType_HappinessBox = "EliteCopy_FirstCardType_HappinessBox";
  static constexpr std::string_view FirstCardType_LoseBox = "EliteCopy_FirstCardType_LoseBox";
  static constexpr std::string_view FirstCardType_NullBox = "EliteCopy_FirstCardType_NullBox";

  static EliteCopyState& State();
  static int32_t RowOfLayer(int32_t layer);  // its id; all layers below the last row are like that one
  static void Clear();                       // the events and the fight

  static void SetInfoDataInfo(const Shared<GC_Elisitcopy_Info_Msg>& layer);
  // The lists are parallel: each event with the card that carries it.
  static void SetEliteSpecialEvent(Shared<List<int32_t>> eventIds, Shared<List<int32_t>> boxIds);
  static void UpdateInfo(const Shared<CheckpointBoxBean>& card);
  static void SetStamina(int32_t n);
  static void SetkeyFragment(int32_t n);
  static void SetBattleData(int32_t layer, int32_t boxId, CardType kind);
  static bool IsFighting();                          // a card; the labyrinth's fights have the same type
  static void SendCardFinished(int32_t endPointHp);  // its fight is won, with so much life left
  static void SetEliteCopyRedPoint();

  static std::string_view GetCardIconName(CardType kind);
  static std::string_view GetSpecialEventIconName(EnumEliteCopySpecialEvent event);
  static int32_t GetEliteCopyTipState(std::string_view tag);
  static void SetEliteCopyTipState(std::string_view tag, int32_t value);
  // The saved formation, or else the strongest heroes.
  static const std::vector<int64_t>& GetEliteCopyFormationHeroData();

  static Shared<CheckpointBoxBean> GetCheckPointBoxBean(int32_t boxId);
  static Shared<CheckpointBoxBean> GetBoxBeanByType(CardType kind);
  static int32_t GetEliteSpecialEvent(EnumEliteCopySpecialEvent event);  // its parameter, if it is active
  static int32_t GetSpecialMoneySort();  // 1 if money is halved before it is doubled
  // Percent, for the fight being started.
  static int32_t GetCurrentHpRatio();
  static int32_t GetCurrentAtkRatio();
  static int32_t GetCurrentArmorRatio();
  static int32_t GetCurrentMagicResistanceRatio();
  static bool IsFinishAllBattle();  // all that the layer's row promises
  static bool IsHaveBattleCard();
  static int32_t GetKilldMonsterCount(CardType kind);
  static bool CheckGetAllCard();     // whether every card is turned up
  static bool CheckIsAllFinished();  // and every fight is won
};

}  // namespace game
