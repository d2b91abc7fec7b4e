#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/heroes/hero_store.h"

namespace game {

struct GC_Update_HeroFate_Info_Msg;

// Fates bind a hero to other heroes and to equipment. The tables call them stories.
class HeroFates : public HeroStore {
 public:
  static void OnHeroFateDataReceived(const GC_Update_HeroFate_Info_Msg& msg);
  static Shared<FateList> TakeNewFates();  // that have come true since the last call; null without any
  static bool IsFateHeroInFormation(const StoryTemplateVO& fate);  // the first hero whom it binds
  static FateList GetFateDatList(const Shared<HeroData>& hero);
  static bool HasGotAFate(std::string_view fateId, std::span<const std::string_view> fateIdList);
  static std::string GetFateAttributeName(int32_t att);
  // Names the active fates of those who stay that end when the chosen heroes leave; empty if none does.
  static std::string TellEndingFates(std::span<const int64_t> leaving);
  // Whether one of them has made somebody above level 1 stronger.
  static bool WeakensTrained(std::span<const int64_t> leaving);
  static bool IsBoundToEquipment(int32_t heroID, int32_t equipmentID);
  static std::vector<int32_t> HeroesBoundTo(int32_t heroID);  // by all its fates, also several times
};

}  // namespace game
