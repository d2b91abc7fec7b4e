#pragma once

#include <string>
#include <vector>

#include "data/companions/harem_data_center.h"
#include "engine/base/value.h"
#include "tables/rows/companions.h"

// Companions are the player's heroes at home. Visits and gifts raise a companion's favour, which is how
// much he likes the player. The higher it is, the more he adds to the attributes of all heroes. Tables and
// messages call this the harem.
namespace game::companions {

struct SingleHaremData : Record {
  Ptr<const HaremTemplateVO> haremdata;
  bool isUnlock = false;  // the player has this hero
  int32_t fitNum = 0;     // the favour
};
// Those whom the player has come first, the dearest at the top.
std::vector<Shared<SingleHaremData>> Companions();
Shared<SingleHaremData> CompanionOf(int32_t hero);  // null for another hero

const HaremConstantTemplateVO& Rules();
std::string NameOf(int32_t companion);
int32_t GiftsWanted(int32_t companion);  // until he can't like the player better
int32_t VisitsLeft();                    // today
int32_t TotalBonus(int32_t attribute);   // what all companions add together

using Skill = HaremTemplateVO::Skill;
// "Health +120" of a skill at so many tenths of the highest favour.
std::string SkillText(const Skill& skill, int32_t tenths);
// The same for the list of all skills, which also tells what a skill may become. A locked one shows that.
std::string PromiseText(const Skill& skill, int32_t tenths, int32_t role_level);

// The screen of a companion hears when the player has spent some time with him.
class CompanionVisit {
 public:
  virtual ~CompanionVisit() = default;
  virtual void OnVisited() = 0;
  virtual void OnGiftsBought() = 0;
};
void EndVisit();

void AskForCompanions();
Args FirstCompanion();  // what the samples of panels open with

}  // namespace game::companions
