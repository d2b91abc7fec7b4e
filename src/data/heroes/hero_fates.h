#pragma once

#include "data/heroes/hero_store.h"

namespace game {

struct GC_Update_HeroFate_Info_Msg;

// Bonds between heroes, and the handbook.
class HeroFates : public HeroStore {
 public:
  static void OnHeroFateDataReceived(const GC_Update_HeroFate_Info_Msg& msg);
  static bool IsFateHeroInFormation(const StoryTemplateVO& story);
  static FateList GetFateDatList(const Shared<HeroData>& hero);
  static bool HasGotAFate(std::string_view fateId, std::span<const std::string_view> fateIdList);
  static std::string GetFateAttributeName(int32_t att);
  static bool IsEquimentHasFateWithHero(int32_t heroID, int32_t equipmentID);
  static HeroList GetEquipmentsFatedHeros(int32_t /*equipmentID*/) { return {}; }
  static std::vector<int32_t> GetHeroStoryList(int32_t heroID);
  static bool CheckHeroIsUnLocked(int32_t heroId);
  static std::vector<const heroCollectTemplateVO*> GetAllHandBookHeroTempListByCamp(int32_t camp);
};

}  // namespace game
