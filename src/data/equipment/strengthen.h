#pragma once

#include "data/equipment/levels.h"
#include "data/equipment/props.h"

namespace game {

// Why an equipment screen refuses.
enum class EquipmentError {
  NONE = 0,
  GOLD_NOT_ENOUGH,
  MAX_LEVEL,
  MATERIAL_NOT_ENOUGH,
  MAX_EXP_INPREVIEW = 10,
  SELECTEEDALL,
  CANNOT_SELECT_LEGEND,
  STRENGTHEN_SELECT_TIPS,
  NOT_WEARED = 20,
  BESTWEAREDEQUIPMENT,
  FINER_MAKES_WEAKER,  // what stays in the bag
  NO_EQUIPMENT_TO_WEAR,
};

struct EquipmentTools {
  static void ShowErrorTips(EquipmentError code);
  static void ShowAddExpTips(int64_t exp);
  static int64_t GetStrengthenAddExp(const PropInfo& prop);  // of one unit; 0 without a row
  static int64_t GetNeedMoney(int64_t curExp, int64_t targetExp);
};

// One line of the materials: a stack of items, or all unworn pieces of one kind.
struct EquipmentMaterial : Record {
  const PropInfo& GetProp() const { return *PropList.front(); }
  int64_t HaveCount() const { return GetProp().Count * std::ssize(PropList); }
  int64_t GetCanSelectCount() const { return HaveCount() - selectCount; }
  bool IsLegendQuality() const;
  void ChangeSelectCount(int64_t plusSelectCount);

  std::vector<Shared<PropInfo>> PropList;
  int64_t unitExp = 0;
  int64_t selectCount = 0;
};

struct StrengthenPreviewInfo {
  int64_t TotalExp = 0, NeedMoney = 0;
  EquipmentLevelUpData LevelData;  // what TotalExp reaches, up to the piece's highest level
  std::vector<PropertyValue> CurProperties, NextProperties;
  bool IsLevelUpInPreview = false;
  bool IsLastProcess = false;  // at the highest level

  // The bar.
  int32_t LastLevel = 0, NextLevel = 0;
  int64_t MaxExp = 0;
  float SliderValue = 0;
};

// The choice of materials on one strengthening screen.
class UIStrengthenDataController {
 public:
  using Materials = std::vector<Shared<EquipmentMaterial>>;
  explicit UIStrengthenDataController(Shared<EquipmentInfo> piece);

  void RefreshMaterials();  // with nothing chosen
  void FollowBag();         // with what was chosen, as far as it is still there
  const Materials& GetMaterials() const { return materials_; }
  Materials GetSelectedMaterials() const;
  int64_t GetExpBySelectedProps() const;
  bool IsExistLegendInSelectedEquipments() const;
  StrengthenPreviewInfo GetPreviewStrengthenInfo() const;

  // Chooses what the next level takes, as far as materials and gold go. An error changes nothing.
  struct OneClick {
    EquipmentError error;
    int32_t endIndex = -1;  // of the last material chosen
  };
  OneClick SelectMaterialWithOneClick();
  void SendStrengthenMessage() const;

  bool IsLevelUp() const { return piece_->GetLevel() > last_level_; }  // since the start or RefreshEquipment
  void RefreshEquipment() { last_level_ = piece_->GetLevel(); }

  // Whether pieces of legend quality are never chosen as materials.
  static bool SparesLegends();
  static void SpareLegends(bool spare);

 private:
  void FillBar(StrengthenPreviewInfo& preview) const;

  Shared<EquipmentInfo> piece_;
  EquipmentLevels levels_;
  Materials materials_;
  int32_t last_level_;
};

bool IsShowStrengthenRedPoint(const Shared<EquipmentInfo>& piece);  // one click would raise its level
bool IsExistStrengthenEquipments(const HeroData& hero);

}  // namespace game
