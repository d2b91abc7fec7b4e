#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/heroes/hero_data.h"
#include "data/resonance/crystal_slot.h"
#include "protocol/crystal.h"
#include "tables/rows/resonance.h"

namespace game {

// One of the heroes whose level the crystal lends.
struct ResonanceCrystalBaselineHeroData : Record {
  Shared<HeroData> heroData;  // null if the key is not owned

  int64_t GetKey() const { return heroData ? heroData->Key() : 0; }
  int32_t GetLevel() const { return heroData ? heroData->heroServerData->lv : 0; }
  Ptr<const HeroTemplateVO> GetHeroTemplate() const { return heroData ? heroData->heroTmpl : nullptr; }
  Shared<HeroAttributeBean> GetHeroServerData() const {
    return heroData ? heroData->heroServerData : nullptr;
  }
};

struct ResonanceCrystalOneSlotData : CrystalSlotAt<crystalPositionTemplateVO> {
  bool SlotIsUnlock() const;
  Shared<HeroData> GetHeroData() const;
};

struct ResonanceCrystalState {
  bool AlreadyHandleRedPoint = false;  // the main screen has shown the slots
  bool ShowOnceRedPoint = false;       // the player has tapped an empty slot
  int32_t UnlockSlotNum = 0;
  int32_t AutoDemountEquipMark = 0;  // 1: whoever leaves a slot is stripped of his gear, too
  int64_t SelectHeroKey = 0;
  std::vector<int64_t> BaselineHeroKeyList;
  std::vector<Shared<ResonanceCrystalBaselineHeroData>> BaselineHeroList;  // highest level first
  std::vector<Shared<CrystalPos>> ServerSlotDataList;
  std::vector<Shared<ResonanceCrystalOneSlotData>> AllSlotDataList;
};

// The crystal that lifts the heroes in its slots to the level of the baseline heroes.
class ResonanceCrystalDataCenter {
 public:
  static ResonanceCrystalState& State();
  static void HideFreeSlotDot() { State().ShowOnceRedPoint = true; }
  static void SlotsShown() { State().AlreadyHandleRedPoint = true; }
  static void ReceiveResonanceCrystalsInitMsg(const Shared<GC_Show_Crystal_Info_Msg>& msg);
  static void ReceiveResonanceCrystalOperateMsg(const Shared<GC_Crystal_Hero_Operate_Msg>& msg);
  static void ReceiveResonanceCrystalBuySlotMsg(const Shared<GC_Crystal_Buy_Pos_Msg>& msg);

  static Ptr<const crystalConsTemplateVO> GetCrystalConsTemplate();
  static int32_t GetClearCountdownCost();  // diamonds

  static Shared<ResonanceCrystalBaselineHeroData> GetBaselineHeroData(int32_t posId);  // from 1
  static bool JudgeBaselineHeroNumIsReached();
  static bool JudgeIsBaselineHero(int64_t heroKey);

  static Shared<CrystalPos> GetServerData(int32_t posId);
  static int32_t GetInSlotHeroNum();
  static bool JudgeSlotCanUnlock(int32_t posId);
  static bool JudgeHeroInTheSlot(int64_t heroKey);  // key 0 matches an empty slot
  static bool HasFreeSlot();
  static HeroList GetHeroDataList(int32_t selectCamp);  // those who may be put in

  static std::string_view GetColorValue() { return crystal::kLentLevelColor; }
  static std::string LevelTextChangeColor(std::string_view lv, int64_t heroKey);

  static bool JudgeCanShowRedPoint();
  static void HandleRedPoint();  // until the player has seen the slots
  static void UpdateDot();       // also after AlreadyHandleRedPoint
};

}  // namespace game
