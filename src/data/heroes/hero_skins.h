#pragma once

#include <cstdint>
#include <span>

#include "data/heroes/hero_store.h"

namespace game {

struct SkinData;

// The skins that heroes wear.
class HeroSkins : public HeroStore {
 public:
  // Builds the lines of the hero's costumes, from which the next ones read, out of those that he may wear.
  static void RefreshHeroSkinInfoList(const Shared<HeroData>& hero,
                                      std::span<const Shared<SkinData>> available);
  static void OnReceiveHeroSkinListData(const GC_Show_Skin_Data_Msg& msg);
  static void OnReceiveHeroWearSkinData(const GC_Wear_Skin_Msg& msg);
  static Shared<HeroSkinInfo> GetWearHeroSkin();
  static int32_t GetWearHeroSkinIndex();
  static int32_t ShownSkinOf(const Shared<HeroData>& hero);  // 0 also for null
  static int32_t GetHeroModel(const Shared<HeroData>& hero);
  static int32_t GetHeroModel(const HeroTemplateVO& row, const HeroAttributeBean& record);
  static int32_t ModelIn(const HeroTemplateVO& row, int32_t skin);  // 0: his own clothes
  static Ptr<const skinTemplateVO> GetSkinTemplateVOBySkinList(std::span<const Shared<HeroSkin>> skinList);
};

}  // namespace game
