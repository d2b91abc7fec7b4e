#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/artifacts/artifact.h"
#include "data/resonance/crystal_slot.h"
#include "protocol/crystal2.h"
#include "tables/rows/resonance.h"

namespace game {

// One of the artifacts whose level the crystal lends.
struct ResonanceCrystalBaselineArtifactData : Record {
  Shared<ArtifactDataInfo> artifactData;  // null if the key is not owned

  int64_t GetArtifactKey() const { return artifactData ? artifactData->Key() : 0; }
  int32_t GetArtifactLevel() const { return artifactData ? artifactData->GetArtifactStrengLevel() : 0; }
  Ptr<const ArtifactTemplateVO> GetArtifactTemplate() const {
    return artifactData ? artifactData->artifactTempVO : nullptr;
  }
  Shared<ArtifactData> GetArtifactServerData() const {
    return artifactData ? artifactData->artifactBagInfo : nullptr;
  }
};

// The server's record names the artifact in the fields of a hero.
struct ResonanceCrystalOneSlotArtifactData : CrystalSlotAt<crystalArtifactPositionTemplate> {
  bool SlotIsUnlock() const;
  bool SlotHaveArtifact() const { return SlotHaveHero(); }
  int64_t GetArtifactKey() const { return GetHeroKey(); }
  Shared<ArtifactDataInfo> GetArtifactData() const;
};

struct ArtifactCrystalState {
  bool AlreadyHandleArtifactRedPoint = false;  // the main screen has shown the slots
  bool ShowOnceArtifactRedPoint = false;       // the player has tapped an empty slot
  int32_t UnlockSlotArtifactNum = 0;
  int64_t SelectArtifactKey = 0;
  std::vector<int64_t> BaselineArtifactKeyList;
  std::vector<Shared<ResonanceCrystalBaselineArtifactData>> BaselineArtifactList;  // highest level first
  std::vector<Shared<CrystalPos>> ServerSlotDataArtifactList;
  std::vector<Shared<ResonanceCrystalOneSlotArtifactData>> AllSlotDataArtifactList;
};

// The crystal that lifts the artifacts in its slots to the level of the baseline artifacts.
class ArtifactResonanceCrystalDataCenter {
 public:
  static ArtifactCrystalState& State();
  static void HideFreeSlotDot() { State().ShowOnceArtifactRedPoint = true; }
  static void SlotsShown() { State().AlreadyHandleArtifactRedPoint = true; }
  static void ReceiveResonanceArtifactInitMsg(const Shared<GC_Show_Artifact_Info_Msg>& msg);
  static void ReceiveResonanceArtifactOperateMsg(const Shared<GC_Artifact_Hero_Operate_Msg>& msg);
  static void ReceiveResonanceArtifactBuySlotMsg(const Shared<GC_Artifact_Buy_Pos_Msg>& msg);

  static Ptr<const crystaArtifactlConsTemplateVO> GetArtifactCrystalConsTemplate();
  static int32_t GetClearCountdownCostArtifact();  // diamonds

  static Shared<ResonanceCrystalBaselineArtifactData> GetBaselineArtifactData(int32_t posId);  // from 1
  static bool JudgeBaselineArtifactNumIsReached();
  static bool JudgeIsBaselineArtifact(int64_t artifactKey);

  static Shared<CrystalPos> GetArtifactServerData(int32_t posId);
  static int32_t GetInSlotArtifactNum();
  static bool JudgeSlotCanUnlock(int32_t posId);
  static bool JudgeArtifactInTheSlot(int64_t artifactKey);  // key 0 matches an empty slot
  static bool HasFreeArtifactSlot();
  static ArtifactList GetArtifactDataList();  // those that may be put in

  static std::string_view GetColorValue() { return crystal::kLentLevelColor; }
  static std::string LevelTextChangeColor(std::string_view lv, int64_t artifactKey);

  static bool JudgeCanShowArtifactRedPoint();
  static void HandleArtifactRedPoint();  // until the player has seen the slots
  static void UpdateDot();               // also after AlreadyHandleArtifactRedPoint
};

}  // namespace game
