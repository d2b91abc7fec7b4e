#pragma once

#include "engine/ui/label.h"
#include "features/soul_gear/public/soul_gear.h"

namespace game::soul_gear {

inline const SecStoneTypeTemplateVO* SetOf(const YuHunData& gear) {
  return SecStoneTypeTemplateVODataCenter::GetTemplateVO(gear.templateData->typeID, true).Get();
}

// What sets do for a hero: green is in effect.
class YuHunSuitSkillCtrl : public Component {
 public:
  void ShowYuHunSuitSkill(const WornYuHun& worn);                         // of all sets
  void ShowYuHunSuitSkill(const YuHunData& gear, const WornYuHun& worn);  // of that stone's set

 private:
  Field<UILabel> suitSkillContentTwo{"suitSkillContentTwo"};
  Field<UILabel> suitSkillContenFour{"suitSkillContenFour"};
};

std::string BonusesOf(const SecStoneTypeTemplateVO& set);  // with the stones that they take; a line each

// Every set but that of experience stones.
std::vector<const SecStoneTypeTemplateVO*> SetsOfStones();

bool IsLessonOnStones();  // whether the guide is playing it

// For panel samples.
int64_t SampleWearer();
Shared<YuHunData> SampleStone();  // worn by the hero above

// The main attribute and the others, as far as there are lines below the node.
void ShowAttributeLines(const Node& lines, const YuHunData& gear);

}  // namespace game::soul_gear
