#pragma once

#include <string>
#include <vector>

#include "data/heroes/hero_data.h"
#include "protocol/common.h"

namespace game {

enum class EmHeroAttributes : int32_t;
struct EquipmentTemplateVO;
struct ItemDataInfo;
struct ItemTemplateVO;

enum class EPropConfType { Item = 1, Hero, Equipment = 5 };
enum class EquipmentPartType { Weapon = 1, Head, Jacket, Shoes, SuperWeapon = 6 };

// What a list cell shows of a prop's row; all empty where the row is missing.
struct PropConf {
  int32_t confID = 0, icon = 0, quality = 0, propType = 0, sort = 0;
  std::string_view name = {}, desc = {};  // text keys
};

struct QualityInfo {
  std::string Img, Img2;  // sprites of the background and the frame
  bool IsPlus = false;
};

// Items, heroes and equipment in one shape, as lists show them together.
struct PropInfo : Record {
  virtual EPropConfType GetPropConfType() const = 0;
  virtual QualityInfo GetQualityInfo() const = 0;

  PropConf Conf;
  int64_t ID = 0;  // its key; of a prop that is only shown, the row's id
  int64_t Count = 1;
};

struct PropItemInfo : PropInfo {
  explicit PropItemInfo(const ItemDataInfo& stack);
  EPropConfType GetPropConfType() const override { return EPropConfType::Item; }
  QualityInfo GetQualityInfo() const override { return {}; }  // its cell goes by the grade
};

struct PropHeroInfo : PropInfo {
  explicit PropHeroInfo(Shared<HeroData> hero);
  EPropConfType GetPropConfType() const override { return EPropConfType::Hero; }
  QualityInfo GetQualityInfo() const override { return {}; }  // its cell goes by the stars
  const HeroData& GetData() const { return *hero_; }

 private:
  Shared<HeroData> hero_;
};

// A piece of the equipment that is strengthened and recast. The bag's equipment is another kind, with other
// keys. A piece whose row is missing has no values and fits nobody.
class EquipmentInfo : public PropInfo {
 public:
  explicit EquipmentInfo(const Shared<EquipInfoNData>& record);
  // To show a reward, whose `param` may be "camp|level".
  static Shared<EquipmentInfo> OfReward(const RewardData& reward);

  EPropConfType GetPropConfType() const override { return EPropConfType::Equipment; }
  QualityInfo GetQualityInfo() const override;

  void SetData(Shared<EquipInfoNData> record);
  const EquipInfoNData& GetData() const { return *data_; }
  Ptr<const EquipmentTemplateVO> Row() const { return row_; }
  int32_t GetLevel() const { return data_->strengLv; }
  EquipmentPartType GetPartType() const;
  bool IsWorn() const { return data_->heroKey > 0; }
  Shared<HeroData> GetOwnerHero() const;
  bool IsSameCampWithHero() const;

  const BattleProperties& Properties() const { return properties_; }
  BattleProperties PropertiesFor(int32_t camp) const;  // what a hero of this camp gains
  BattleProperties GetProperties(int32_t level) const;
  BattleProperties GetBaseProperties() const { return GetProperties(0); }
  // Tells which of two pieces strengthens a hero of this camp more. No screen shows it.
  double WorthFor(int32_t camp) const;

  int32_t GetMaxLevel() const;
  bool IsMaxLevel() const { return GetLevel() >= GetMaxLevel(); }
  bool IsCanStrenthen() const;
  bool IsCanRecast() const;
  bool IsLegendQuality() const;

 private:
  Shared<EquipInfoNData> data_;
  Ptr<const EquipmentTemplateVO> row_;
  BattleProperties properties_;
};
using EquipmentList = std::vector<Shared<EquipmentInfo>>;

int32_t EquipTypeToCountry(int32_t rewardKind);  // 0: no camp

struct PropertyValue {
  std::string Name;
  double Value = 0;
  std::string_view SpriteName;
  EmHeroAttributes attribute{};
};
std::vector<PropertyValue> GetPropertyDetailList(const BattleProperties& values, bool isIgnoreZeroValue);

}  // namespace game
