/*
 * Turns numbers into words for the player. Each array holds text keys at the places of the numbers
 * they stand for, and TextOf() makes the words from the key found. A number outside its array
 * finds no key and gives an empty text, except in GetHeroAttibuteName(), which answers "Error".
 */
#include "data/heroes/hero_texts.h"

#include "data/heroes/hero_data.h"
#include "data/lists.h"
#include "shell/texts.h"

namespace game {
namespace {

// The place in the array is the attribute's number, so a new key belongs at the end and none may
// be moved. The empty first entry makes the numbers start at 1: 3 finds "Id_General_Hp2" and 14
// the last key.
constexpr std::string_view kBonusAttributeKeys[] = {"",
                                                    "Id_General_Attack2",
                                                    "Id_General_PhyDefense2",
                                                    "Id_General_Hp2",
                                                    "Id_General_Critical2",
                                                    "Id_General_Tinacity2",
                                                    "Id_General_Dodge2",
                                                    "Id_General_HitRate2",
                                                    "Id_General_Parry2",
                                                    "Id_General_Rudov2",
                                                    "Id_General_MagDefense2",
                                                    "Id_General_DamageAddition2",
                                                    "Id_General_DamageReduction2",
                                                    "Id_General_LastDamageAddition2",
                                                    "Id_General_LastDamageReduction2"};
// Not interchangeable with the array above: 3 has another text here, and 11 and 12 are other
// attributes. 11 is "Id_HeroSystem_FinalAttack2" here but "Id_General_DamageAddition2" there.
constexpr std::string_view kHeroAttributeNameKeys[] = {"",
                                                       "Id_General_Attack2",
                                                       "Id_General_PhyDefense2",
                                                       "Id_General_Hp3",
                                                       "Id_General_Critical2",
                                                       "Id_General_Tinacity2",
                                                       "Id_General_Dodge2",
                                                       "Id_General_HitRate2",
                                                       "Id_General_Parry2",
                                                       "Id_General_Rudov2",
                                                       "Id_General_MagDefense2",
                                                       "Id_HeroSystem_FinalAttack2",
                                                       "Id_HeroSystem_FinalDefense2"};
// Here 0 has a text of its own, so the camps run from 0 to 5.
constexpr std::string_view kCampKeys[] = {"campType_null",  "campType_camp1", "campType_camp2",
                                          "campType_camp3", "campType_camp4", "campType_camp5"};
// Taken off the type to get its place: 13 becomes 0 and 16 becomes 3, while 12 becomes -1 and has
// no name.
constexpr int32_t kFirstNamedSkillType = 13;
constexpr std::string_view kSkillTypeKeys[] = {"LeiXingNameKaiChang", "LeiXingNameBeiDongJiNeng",
                                               "LeiXingNameZiDongJiNing", "LeiXingNameZhuDongJineng"};

}  // namespace

std::string NameWithAdvances(const HeroData& hero) {
  const std::string name = hero.heroTmpl ? TextOf(hero.heroTmpl->nameType) : "";
  const int32_t advances = hero.heroServerData->stepLv;
  // With a stepLv of 0 the name stands alone, without " +0".
  return advances > 0 ? Join(name, " +", advances) : name;
}

std::string BonusAttributeName(int32_t attribute) { return TextOf(EntryAt(kBonusAttributeKeys, attribute)); }

std::string MUtils::GetHeroAttibuteName(EmHeroAttributes attr, bool colon) {
  const std::string_view key = EntryAt(kHeroAttributeNameKeys, static_cast<int32_t>(attr));
  // Number 0 is an "Error" too, as its key is empty. The colon is a text of its own, added only to
  // a name that was found.
  return HasText(key) ? TextOf(key) + TextOf(colon ? "Id_General_Colon" : "") : "Error";
}

std::string MUtils::GetCampName(int32_t campType) { return TextOf(EntryAt(kCampKeys, campType)); }

std::string MUtils::GetSkillTypeDesc(int32_t skillType) {
  return TextOf(EntryAt(kSkillTypeKeys, skillType - kFirstNamedSkillType));
}

}  // namespace game
