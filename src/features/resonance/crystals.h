#pragma once

#include "data/artifacts/artifact_data_center.h"
#include "data/resonance/artifact_crystal.h"
#include "data/resonance/resonance_crystal.h"
#include "enums/red_points.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/icon_ctrl.h"

// A resonance crystal lends the level of the player's best heroes, its baseline, to those in its slots.
// Whoever is taken out has his own level again, and his slot cools down. The crystals of heroes and of
// artifacts work alike. What differs is named here, once for each.
namespace game::resonance {

using Operation = ResonanceCrystalOperateType;

struct CrystalTexts {
  std::string_view help, baseline_missing, choose_first, put_in, taken_out;
};

struct HeroCrystal {
  using Store = ResonanceCrystalDataCenter;
  using Slot = ResonanceCrystalOneSlotData;
  using UnitData = HeroData;
  using Unit = Shared<HeroData>;
  using Face = HeroPortraitCtrl;
  static constexpr EmRedPointType kDot = EmRedPointType::ResonanceCrystalRedPoint;
  static constexpr CrystalTexts kTexts = {"crystalTips02", "crystalTips11", "crystalTips23", "crystalTips14",
                                          "crystalTips16"};

  static const auto& Slots() { return Store::State().AllSlotDataList; }
  static int32_t UnlockedSlots() { return Store::State().UnlockSlotNum; }
  static int32_t FilledSlots() { return Store::GetInSlotHeroNum(); }
  static int32_t ClearingCost() { return Store::GetClearCountdownCost(); }
  static bool BaselineIsFull() { return Store::JudgeBaselineHeroNumIsReached(); }
  static Unit InBaseline(int32_t place);
  static Unit InSlot(const Slot& slot) { return slot.GetHeroData(); }
  static void ShowFace(HeroPortraitCtrl& face, const HeroData& hero);
  static std::string Hint();
  static std::string ConfirmPutIn(int64_t key);
  // Whether a hero who is taken out also loses its gear; the server keeps the player's last choice.
  static int32_t GearMark() { return Store::State().AutoDemountEquipMark; }
  static void OpenBaselineSource();
  static void OpenPutIn(const Shared<Slot>& slot);
  static void OpenTakeOut(const Shared<Slot>& slot);

  static void Request();
  static void BuySlot(int32_t position, int32_t way);
  static void Operate(Operation operation, int32_t position, int64_t key, int32_t gear_mark);
};

struct ArtifactCrystal {
  using Store = ArtifactResonanceCrystalDataCenter;
  using Slot = ResonanceCrystalOneSlotArtifactData;
  using UnitData = ArtifactDataInfo;
  using Unit = Shared<ArtifactDataInfo>;
  using Face = UIIconCtrl;
  static constexpr EmRedPointType kDot = EmRedPointType::ResonanceArtifactRedPoint;
  static constexpr CrystalTexts kTexts = {"crystalArtifactTips01", "crystalArtifactTips06",
                                          "crystalArtifactTips12", "crystalArtifactTips07",
                                          "crystalArtifactTips09"};

  static const auto& Slots() { return Store::State().AllSlotDataArtifactList; }
  static int32_t UnlockedSlots() { return Store::State().UnlockSlotArtifactNum; }
  static int32_t FilledSlots() { return Store::GetInSlotArtifactNum(); }
  static int32_t ClearingCost() { return Store::GetClearCountdownCostArtifact(); }
  static bool BaselineIsFull() { return Store::JudgeBaselineArtifactNumIsReached(); }
  static Unit InBaseline(int32_t place);
  static Unit InSlot(const Slot& slot) { return slot.GetArtifactData(); }
  static void ShowFace(UIIconCtrl& face, const ArtifactDataInfo& artifact);
  static std::string Hint();
  static std::string ConfirmPutIn(int64_t key);
  static int32_t GearMark() { return 0; }
  static void OpenBaselineSource();
  static void OpenPutIn(const Shared<Slot>& slot);
  static void OpenTakeOut(const Shared<Slot>& slot);

  static void Request();
  static void BuySlot(int32_t position, int32_t way);
  static void Operate(Operation operation, int32_t position, int64_t key, int32_t gear_mark);
};

// The first slot in this state, for panel samples.
template <class Crystal>
Shared<typename Crystal::Slot> SampleSlot(bool filled) {
  for (const auto& slot : Crystal::Slots()) {
    if (slot->SlotIsUnlock() && slot->SlotHaveHero() == filled) return slot;
  }
  return nullptr;
}

}  // namespace game::resonance
