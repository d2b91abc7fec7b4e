#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/heroes/hero_data.h"

namespace game {

// A stack of material heroes: stand-ins that a compound consumes like a hero of the same camp and star.
struct HeroMaterialData : Record {
  explicit HeroMaterialData(Shared<HeroMaterialNData> record);

  Shared<HeroMaterialNData> serverBean;
  Ptr<const materialHeroTemplateVO> templateData;

  void UpdateBean(Shared<HeroMaterialNData> record) { serverBean = std::move(record); }
  int32_t GetID() const { return serverBean->heroMaterialId; }
  int32_t GetCount() const { return serverBean->count; }
  int64_t GetKey() const { return GetID(); }
  int32_t GetSortID() const { return Row().sort; }
  int32_t GetStar() const { return Row().star; }
  int32_t GetCamp() const { return Row().campType; }
  int32_t GetIconID() const { return Row().icon; }
  int32_t GetQuality() const { return Row().trait; }
  int32_t GetLv() const { return Row().lvl; }
  std::string_view GetNameKey() const { return Row().name; }
  std::string_view GetTipKey() const { return Row().key; }

 private:
  const materialHeroTemplateVO& Row() const;  // a blank one if the table lacks the id
};

// One unit of a stack. Units are numbered from 1, anew after every change of the store.
struct HeroMaterialPackData : Record {
  HeroMaterialPackData(int64_t key, Shared<HeroMaterialData> stack)
      : identifier(key), materialData(std::move(stack)) {}

  int64_t identifier;
  Shared<HeroMaterialData> materialData;

  int64_t GetKey() const { return identifier; }
};
using MaterialPackList = std::vector<Shared<HeroMaterialPackData>>;

// An owned hero, or a unit of a material hero, that the player may choose. Keys of the two kinds may be
// equal.
struct CompoundMaterial {
  int64_t key = 0;
  int32_t material_id = 0;  // 0 for a hero
  bool operator==(const CompoundMaterial&) const = default;

  bool IsHero() const { return material_id == 0; }
  int64_t SentAs() const { return IsHero() ? key : material_id; }
  bool Exists() const;  // units are numbered anew whenever their store changes
  bool MayBeUsedUp() const;
};
using CompoundMaterials = std::vector<CompoundMaterial>;
std::vector<int64_t> HeroKeysOf(const CompoundMaterials& materials);

// The same with what decides where it fits, read once, since long lists are searched again and again.
struct HeroAndMaterialHeroData {
  explicit HeroAndMaterialHeroData(const HeroData& hero);
  explicit HeroAndMaterialHeroData(const HeroMaterialPackData& unit);

  CompoundMaterial material;
  int32_t id = 0, camp = 0, star = 0, level = 0;

  bool IsHero() const { return material.IsHero(); }
};

class HeroMaterialControl {
 public:
  static void ReceiveHeroMaterialInitData(const Shared<GC_Init_Hero_Material_Msg>& msg);
  static void ReceiveHeroMaterialUpdateData(const Shared<GC_Update_Hero_Material_Msg>& msg);

  static const std::vector<Shared<HeroMaterialData>>& HeroMaterialList();  // by id
  static int64_t GetItemCount(int32_t id);
  static int32_t GetSortID();
  static const MaterialPackList& GetMaterialPackList();
  static Shared<HeroMaterialPackData> GetHeroMaterialPackByKey(int64_t key);
};

}  // namespace game
