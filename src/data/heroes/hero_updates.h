#pragma once

#include <cstdint>

#include "data/heroes/hero_store.h"
#include "net/request_sink.h"

namespace game {

// Brings the owned heroes up to date from the server's answers, and tells the open screens what has changed.
class HeroUpdates : public HeroStore {
 public:
  static void OnHeroDetailedListReceived(const GC_HeroDetailedList_Show_Msg& msg);
  static void OnHeroDecomposeListReceived(const GC_HeroDecomposeList_Msg& msg);
  static void OnHeroResetListReceived(const GC_Hero_reset_Msg& msg);
  static void OnHeroSkillDataReceived(const GC_HeroSkill_Show_Msg& msg);
  // As many as there is room for. False with an offer of room if there is none.
  static bool CompoundHero(int32_t debrisId, int64_t debrisKey, int32_t compoundNum);
  static void RaiseLevel(int64_t key, bool isAutomatic);  // by one, or as far as it goes

  // Each sets a mark and returns what removes it again if the request fails:
  //   CG_UpStep_HeroInfo(key, true, HeroUpdates::ExpectAdvance(key));
  static RequestEnded ExpectEquipmentChange(int64_t heroKey);
  static RequestEnded ExpectHeroes(int32_t count);  // which come without a reveal
  static RequestEnded ExpectAdvance(int64_t heroKey);
  static RequestEnded ExpectAwakening(int64_t heroKey);
  static void OnPanelOpened();
  static void FlushStrenthedHero();  // tells the screen that RaiseLevel() has succeeded, once

  static void HeroStrengthed();
  static void HeroLevelledUp(const Bean& before, const Bean& after);
  static void HeroStarRaised(const Bean& before, const Bean& after);
  static void OnHeroAdvanced(const Bean& before, const Bean& after);
  static void OnHeroEquipmentChanged(const Bean& before, const Bean& after, float oldKXAtk);
  static void OnHeroAwakened(const Bean& before, const Bean& after);
};

}  // namespace game
