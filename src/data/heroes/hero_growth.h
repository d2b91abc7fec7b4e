#pragma once

#include <cstdint>
#include <vector>

#include "data/heroes/hero_store.h"

namespace game {

struct Amount;
struct formulaTemplateVO;
struct heroExpTemplateVO;

// How far heroes can rise, and what it takes.
class HeroGrowth : public HeroStore {
 public:
  static int32_t GetHeroMaxLevel(int32_t heroID);
  // The first item, the second if there is one, and the silver: the order in which a lack is reported.
  static std::vector<Amount> CostsOf(const heroExpTemplateVO& level);
  // Whether the next level can be paid: out of the pool of experience, or with gold and material.
  static bool CouldStrength(const Shared<HeroData>& hero);
  static bool CouldLevelUp(const Shared<HeroData>& hero);
  static bool IsMaterialEnough(int32_t itemType, int32_t itemID, int32_t needCount);
  // The same for the levels that take a second material, too.
  static bool HeroCanSpecialLvUp(int32_t heroLv, int32_t heroStar);
  static int32_t GetHeroNextStar(int32_t heroStar);
  static bool CouldUpStar(const Shared<HeroData>& hero);
  // Whether a hero of this row has the page for more stars: he has enough of them, and may rise or has risen
  // to the highest.
  static bool HasStarUpPage(const HeroTemplateVO& row);
  static Ptr<const formulaTemplateVO> GetCompoundFormulaTempDataByMainMaterial(int32_t heroId,
                                                                               int32_t heroCamp);
  static Ptr<const formulaTemplateVO> GetUpstarFormulaTempData(int32_t heroId);
  // How many of the heroes that have to be there before this star the player owns, and whether that will do.
  static int32_t CompanyFor(const formulaTemplateVO& star);
  static bool HasCompanyFor(const formulaTemplateVO& star);
  static std::vector<const formulaTemplateVO*> GetAllCompoundDataByCamp(int32_t camp);
  // These two have no dots.
  static bool CouldStepUp(const Shared<HeroData>&) { return false; }
  static bool CouldAdvance(const Shared<HeroData>&) { return false; }
  static int32_t GetHeroMaxStep(int32_t heroID);
  static bool CouldAwaken(const Shared<HeroData>& hero);
  static bool CouldAwaken_IsMaterialEnough(int32_t itemId);  // of a named hero
  static int32_t CouldAwaken_GetNonredundantHeroCount(int32_t grade);
  static bool DoesHeroHasAwaken(const HeroTemplateVO& row);
  static bool IsHeroTrained(const Shared<HeroData>& hero);
};

}  // namespace game
